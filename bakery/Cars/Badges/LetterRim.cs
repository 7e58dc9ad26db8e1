namespace Vantor.Bakery.Cars;

/// <summary>A band round letters, by which they are read on paint of any colour.</summary>
static class LetterRim
{
    /// <param name="letters">Seen by someone who looks along z. Raised ones are open where they stand.</param>
    public static SolidShape Round(SolidShape letters, float width)
    {
        var edges = letters.Faces.SelectMany(face => face.Select((corner, i) =>
            (From: corner.Position, To: face[(i + 1) % face.Length].Position))).ToHashSet();

        // What two faces share is no edge of a letter.
        var outline = edges.Where(edge => !edges.Contains((edge.To, edge.From))).ToArray();
        var leaving = outline.ToLookup(edge => edge.From, Outwards);
        var arriving = outline.ToLookup(edge => edge.To, Outwards);
        ShapeCorner Far(Vector3 corner)
        {
            Vector2 after = leaving[corner].FirstOrDefault(), before = arriving[corner].FirstOrDefault(after);
            return new(corner + new Vector3((before + after) * (width / MathF.Max(1f + Vector2.Dot(before, after), .5f)), 0f));
        }

        var rim = new SolidShape();
        foreach (var (from, to) in outline) rim.AddFace(new(from), Far(from), Far(to), new(to));
        return rim;
    }

    // Faces run clockwise, so a letter lies to the right of its edges.
    static Vector2 Outwards((Vector3 From, Vector3 To) edge) => (edge.To - edge.From).XY.Normalized().Perpendicular;
}
