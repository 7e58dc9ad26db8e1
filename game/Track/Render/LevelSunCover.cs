namespace Vantor.Track;

/// <summary>How much of the sun each cell of the road sees, for each of the sky's sun directions.</summary>
public sealed class LevelSunCover
{
    const float SameDirection = 0.9998f;

    public Vector3[] directions = [];

    /// <summary>In 255ths; cell c and direction d at c x the number of directions + d.</summary>
    public byte[] cover = [];

    public int cellCount;
    public string levelHash = "";
    public float bakeSeconds;

    public bool IsBaked => cellCount > 0 && directions.Length > 0 && cover.Length == cellCount * directions.Length;

    /// <summary>The baked direction that matches one, or -1.</summary>
    public int DirectionOf(Vector3 direction)
    {
        int best = -1;
        float bestDot = SameDirection;
        for (int i = 0; i < directions.Length; i++)
        {
            float dot = Vector3.Dot(directions[i], direction.Normalized());
            if (dot > bestDot) (best, bestDot) = (i, dot);
        }
        return best;
    }

    /// <summary>0 without a baked direction, 1 off the road.</summary>
    public float At(int cell, int direction)
    {
        if (!IsBaked || direction < 0 || direction >= directions.Length) return 0f;
        return cell < 0 || cell >= cellCount ? 1f : cover[cell * directions.Length + direction] / 255f;
    }
}
