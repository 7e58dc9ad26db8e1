/*
 * Builds the outline of a single tick in the shared static outline list and returns the axis along
 * which its length gradient runs. BuildTickOutline clears the list, places the tick by its tier's
 * anchor and alignment, and lets AddLine, AddArcBlock or AddDot append the points. The next call
 * overwrites the list, so the caller has to use it first.
 */
namespace Vantor.UI.Hud;

public sealed partial class GaugeTicks
{
    const float Tiny = 1e-4f;

    /// <summary>The line along a tick that its length gradient follows.</summary>
    readonly record struct TickAxis(Vector2 Origin, Vector2 Direction, float Length)
    {
        /// <summary>
        /// The floor on the length avoids a division by zero for a tick without length.
        /// </summary>
        public float ShareOf(Vector2 point) => Maths.Clamp01(Vector2.Dot(point - Origin, Direction) / MathF.Max(Length, Tiny));
    }

    TickAxis BuildTickOutline(GaugeTickTier tier, float angle, float lengthScale, float widthScale)
    {
        outline.Clear();
        float length = MathF.Max(tier.length * lengthScale, 0f);
        // With a radius of 100, no offset and a length of 20, Inward starts at 80, Centered at 90
        // and any other anchor at 100.
        float inner = Arc.radius + tier.radialOffset
            - tier.anchor switch { GaugeTickAnchor.Inward => length, GaugeTickAnchor.Centered => length / 2f, _ => 0f };
        float lean = tier.alignment == GaugeTickAlignment.Upright ? 0f : angle;
        Vector2 middle = PointAt(angle, inner + length / 2f);
        if (tier.shape == GaugeTickShape.Dot) return AddDot(tier, middle, lean, MathF.Max(tier.dotRadius * widthScale, 0f));

        TickAxis axis = tier.shape == GaugeTickShape.Arc
            ? AddArcBlock(tier, angle, inner, length, widthScale)
            : AddLine(middle, lean, length, MathF.Max(tier.width * widthScale, 0f), MathF.Max(tier.widthAtTip * widthScale, 0f));
        // A line whose tip width is zero has two corners at the same spot; one of them goes before
        // the corners are rounded.
        GaugeDialMesh.RemoveDuplicates(outline, Tiny);
        return axis;
    }

    static TickAxis AddLine(Vector2 middle, float lean, float length, float width, float widthAtTip)
    {
        // The tangent is halved here, so multiplying by the full width reaches half of it to
        // either side.
        Vector2 along = GaugeDialArc.Direction(lean), halfAcross = GaugeDialArc.Tangent(lean) / 2f;
        Vector2 foot = middle - along * length / 2f, tip = foot + along * length;
        if (width > 0f || widthAtTip > 0f)
            outline.AddRange([foot - halfAcross * width, tip - halfAcross * widthAtTip,
                tip + halfAcross * widthAtTip, foot + halfAcross * width]);
        return new TickAxis(foot, along, length);
    }

    TickAxis AddArcBlock(GaugeTickTier tier, float angle, float inner, float length, float widthScale)
    {
        float degrees = MathF.Max(tier.arcDegrees * widthScale, 0.01f), first = angle - degrees / 2f;
        int steps = Math.Clamp(tier.arcSegments, 1, 24);
        // Out along the outer edge and back along the inner one, which makes a closed outline: 5
        // steps give 12 points.
        for (int i = 0; i <= steps; i++) outline.Add(PointAt(first + degrees * i / steps, inner + length));
        for (int i = steps; i >= 0; i--) outline.Add(PointAt(first + degrees * i / steps, inner));
        return new TickAxis(PointAt(angle, inner), GaugeDialArc.Direction(angle), length);
    }

    static TickAxis AddDot(GaugeTickTier tier, Vector2 middle, float lean, float radius)
    {
        // A radius of zero adds no points, and the axis is still returned.
        int sides = radius > 0f ? Math.Clamp(tier.dotSides, 3, 32) : 0;
        for (int i = 0; i < sides; i++) outline.Add(middle + radius * GaugeDialArc.Direction(lean + i * 360f / sides));
        Vector2 along = GaugeDialArc.Direction(lean);
        return new TickAxis(middle - along * radius, along, 2f * radius);
    }
}
