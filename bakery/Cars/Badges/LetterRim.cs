namespace Vantor.Bakery.Cars;

/// <summary>A dark ground for letters, a little larger than they are, by which they are read on paint of any colour.</summary>
static class LetterRim
{
    /// <param name="letters">Seen by someone who looks along z. Raised ones are open where they stand.</param>
    /// <param name="raised">They were cut out of a grid, which nicks their corners.</param>
    public static SolidShape Round(SolidShape letters, float width, bool raised)
    {
        var rim = new SolidShape();
        foreach (Vector2[] outline in OutlinesOf(letters).Where(outline => Outlines.Area(outline) < 0f))
        {
            Vector2[] clean = raised ? WithoutNicks(outline, width / 4) : WithoutShortEdges(outline, width / 2);
            rim.Add(SolidShapes.Flat(Outlines.Inset(Outlines.Anticlockwise(clean), -width)));
        }
        return rim;
    }

    /// <summary>Next to a corner they would grow into spikes.</summary>
    static Vector2[] WithoutShortEdges(Vector2[] outline, float shortest)
    {
        List<Vector2> kept = [outline[^1]];
        foreach (Vector2 corner in outline[..^1])
            if (Vector2.Distance(corner, kept[^1]) > shortest && Vector2.Distance(corner, kept[0]) > shortest) kept.Add(corner);
        return [.. kept];
    }

    /// <summary>Corners that hardly leave their neighbours' line would grow into spikes.</summary>
    static Vector2[] WithoutNicks(Vector2[] outline, float depth)
    {
        List<Vector2> kept = [.. outline];
        while (kept.Count > 3)
        {
            int flattest = Enumerable.Range(0, kept.Count).MinBy(Depth);
            if (Depth(flattest) > depth) break;
            kept.RemoveAt(flattest);
        }
        return [.. kept];

        float Depth(int i)
        {
            Vector2 before = kept[Maths.Wrap(i - 1, kept.Count)], across = kept[(i + 1) % kept.Count] - before;
            return across == default ? 0 : Math.Abs(across.Normalized().PerpDot(kept[i] - before));
        }
    }

    /// <summary>Clockwise round the letters and anticlockwise round their holes.</summary>
    static IEnumerable<Vector2[]> OutlinesOf(SolidShape letters)
    {
        var edges = letters.Faces.SelectMany(face => face.Select((corner, i) =>
            (From: corner.Position, To: face[(i + 1) % face.Length].Position))).ToHashSet();

        // What two faces share is no edge of a letter.
        var open = edges.Where(edge => !edges.Contains((edge.To, edge.From))).ToList();
        while (open.Count > 0)
        {
            List<Vector3> outline = [];
            for (int next = 0; next >= 0; next = open.FindIndex(edge => edge.From == outline[^1]))
            {
                outline.Add(open[next].To);
                open.RemoveAt(next);
            }
            if (outline.Count > 2) yield return [.. outline.Select(corner => corner.XY)];
        }
    }
}
