using static Vantor.Bakery.Levels.BuildHash;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Hangs the wires between poles as strips of no width. The wire's material widens them: the normal is the direction of
/// the wire, and the texture coordinate holds the side (-1 or +1) and the half width.
/// </summary>
public static class WireMesher
{
    const int LeastSegments = 3, MostSegments = 14;
    const float LeastChordError = 0.005f, ShortestWire = 0.5f;

    /// <summary>The fewest straight pieces that keep within the error: n pieces of a parabola miss it by sag / n².</summary>
    public static int Segments(float sag, float chordError)
    {
        float pieces = MathF.Ceiling(MathF.Sqrt(MathF.Abs(sag) / MathF.Max(chordError, LeastChordError)));
        return float.IsFinite(pieces) ? (int)Maths.Clamp(pieces, LeastSegments, MostSegments) : LeastSegments;
    }

    public static Vector3 Point(Vector3 a, Vector3 b, float sag, float t) =>
        Vector3.LerpClamped(a, b, t) + Vector3.Down * (4 * sag * t * (1 - t));

    /// <summary>Appends the spans that a range owns, whole, even where they reach into the next sector.</summary>
    public static void Append(float start, float end, PlacementStyle style, MeshBuilder builder, int firstSubmesh)
    {
        if (style == null) return;
        foreach (var span in Owned(start, end))
        {
            float length = Vector3.Distance(span.a, span.b);
            if (span.tier < 0 || span.tier >= style.wireTiers.Length || length < ShortestWire) continue;

            var tier = style.wireTiers[span.tier];
            float sag = length * tier.sagPerMetre;
            int segments = Segments(sag, style.wireChordError), submesh = firstSubmesh + style.WireSub(span.tier);
            for (int i = 0; i <= segments; i++)
            {
                float t = i / (float)segments;
                var point = Point(span.a, span.b, sag, t);
                var tangent = (span.b - span.a + Vector3.Down * (4 * sag * (1 - 2 * t))).Normalized();
                int pair = builder.AddVertex(point, tangent, new(-1, tier.halfWidth), Color32.Black);
                builder.AddVertex(point, tangent, new(1, tier.halfWidth), Color32.Black);
                if (i > 0) builder.AddQuad(pair - 1, pair - 2, pair, pair + 1, submesh);
            }
        }
    }

    public static void Mix(ref uint h, float start, float end, PlacementStyle style)
    {
        if (style == null) return;

        MixF(ref h, style.wireChordError);
        foreach (var (index, tier) in style.wireTiers.Index()) MixF(ref h, tier.halfWidth, tier.sagPerMetre, style.WireSub(index));
        foreach (var span in Owned(start, end)) MixF(ref h, span.a.X, span.a.Y, span.a.Z, span.b.X, span.b.Y, span.b.Z, span.tier);
    }

    static IEnumerable<PlacementSites.Span> Owned(float start, float end) =>
        PlacementSites.Spans.Where(span => PlacementSites.Owns(span.along, start, end));
}
