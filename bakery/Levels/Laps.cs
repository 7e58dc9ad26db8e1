namespace Vantor.Bakery.Levels;

/// <summary>Distances along a road that may be a loop. A lap length of 0 stands for an open road.</summary>
public static class Laps
{
    /// <summary>Moves a distance by whole laps to within half a lap of another.</summary>
    public static float Near(float a, float near, float lap)
    {
        if (lap <= 0f) return a;
        while (a - near > lap / 2f) a -= lap;
        while (near - a > lap / 2f) a += lap;
        return a;
    }

    /// <summary>Whether a distance lies in [start, end), on any lap.</summary>
    public static bool Inside(float a, float start, float end, float lap)
    {
        float local = Near(a, (start + end) / 2f, lap);
        return start <= local && local < end;
    }

    /// <summary>The copy of a span whose middle lies nearest to the middle of [a0, a1].</summary>
    public static (float start, float end) Beside(float start, float end, float a0, float a1, float lap)
    {
        float middle = Near((start + end) / 2f, (a0 + a1) / 2f, lap);
        float half = (end - start) / 2f;
        return (middle - half, middle + half);
    }

    /// <summary>Takes a gap out of a list of (start, end) pieces. Leftovers too short to paint go too; the order is lost.</summary>
    public static void CutOut(List<Vector2> pieces, float gapStart, float gapEnd)
    {
        const float shortestPiece = 0.05f;
        for (int i = pieces.Count - 1; i >= 0; i--)
        {
            Vector2 piece = pieces[i];
            if (gapEnd <= piece.X || gapStart >= piece.Y) continue;
            pieces.RemoveAt(i);
            if (gapStart - piece.X > shortestPiece) pieces.Add(new Vector2(piece.X, gapStart));
            if (piece.Y - gapEnd > shortestPiece) pieces.Add(new Vector2(gapEnd, piece.Y));
        }
    }

    public static void SortPieces(List<Vector2> pieces) => pieces.Sort((a, b) => a.X.CompareTo(b.X));
}
