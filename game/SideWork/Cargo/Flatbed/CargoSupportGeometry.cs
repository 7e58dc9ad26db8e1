/*
 * Projects a tilted rectangular patch onto the XZ plane, cuts it against the four deck edges in
 * turn, and returns the area left over the area it started with. OverlapFraction drives this,
 * feeding each Clip result into the next and measuring with Area. The deck is centred on the
 * origin and height is ignored, so the centre must come in relative to the deck.
 */
namespace Vantor.Story;

/// <summary>How much of a car's footprint, seen from above, still lies over the deck.</summary>
public static class CargoSupportGeometry
{
    /// <summary>
    /// Each cut adds at most one corner to a convex shape, so four cuts on four corners need no
    /// more than 8 slots.
    /// </summary>
    const int MostCorners = 12, Sides = 4;

    public static float OverlapFraction(Vector3 center, Quaternion rotation, Vector3 patchCenter, Vector2 halfPatch, Vector2 halfDeck)
    {
        if (halfPatch is not { X: > 0f, Y: > 0f } || halfDeck is not { X: > 0f, Y: > 0f } || !CargoMath.Finite(center, rotation)) return 0f;
        Span<Vector2> polygon = stackalloc Vector2[MostCorners], clipped = stackalloc Vector2[MostCorners];
        for (int i = 0; i < Sides; i++)
        {
            // The corners run round the edge in order, which Clip and Area both rely on.
            var corner = new Vector3(i is 1 or 2 ? halfPatch.X : -halfPatch.X, 0f, i >= 2 ? halfPatch.Y : -halfPatch.Y);
            polygon[i] = (center + rotation * (patchCenter + corner)).XZ;
        }
        float whole = Area(polygon[..Sides]);
        if (whole < 1e-4f) return 0f;

        int count = Sides;
        for (int plane = 0; plane < Sides; plane++)
        {
            count = Clip(polygon[..count], clipped, halfDeck, plane);
            clipped.CopyTo(polygon);
        }
        return Maths.Clamp01(Area(polygon[..count]) / whole);
    }

    static int Clip(ReadOnlySpan<Vector2> polygon, Span<Vector2> inside, Vector2 half, int plane)
    {
        int count = 0;
        for (int i = 0; i < polygon.Length; i++)
        {
            Vector2 from = polygon[Maths.Wrap(i - 1, polygon.Length)], to = polygon[i];
            float before = PlaneDistance(from, half, plane), after = PlaneDistance(to, half, plane);
            // With before -0.2 and after 0.6, the crossing lies at -0.2 / -0.8 = 0.25 of the way.
            if (before >= 0f != after >= 0f) inside[count++] = Vector2.Lerp(from, to, before / (before - after));
            if (after >= 0f) inside[count++] = to;
        }
        return count;
    }

    static float PlaneDistance(Vector2 point, Vector2 half, int plane) => plane switch
    {
        0 => half.X + point.X,
        1 => half.X - point.X,
        2 => half.Y + point.Y,
        _ => half.Y - point.Y,
    };

    static float Area(ReadOnlySpan<Vector2> polygon)
    {
        float twice = 0f;
        for (int i = 0; i < polygon.Length; i++)
        {
            Vector2 from = polygon[i], to = polygon[(i + 1) % polygon.Length];
            twice += from.X * to.Y - to.X * from.Y;
        }
        return MathF.Abs(twice) / 2f;
    }
}
