/*
 * Lays out the points of a tyre's cross-section and gives their normals. BuildProfile computes one
 * side from bead to tread edge, adds the crown's middle point, mirrors the side and records the
 * dimensions. NormalAt reads the stored points, so it needs BuildProfile first.
 */
namespace Vantor.Car.Look;

// The cross-section, in metres along the axle and from it: up one wall from the bead, over the tread and down the other wall.
public sealed partial class TireMeshBuilder
{
    const float Mm = 0.001f;

    readonly Vector2[] profile = new Vector2[64];

    /// <summary>
    /// A side has SideSpans + 1 points and the crown one more: 9 spans give 2 * 10 + 1 = 21. The
    /// array of 64 has room for 30 spans.
    /// </summary>
    int ProfileCount => 2 * steps.SideSpans + 3;

    void BuildProfile(in TireSpec spec, in TireShape shape, in TireAppearance appearance)
    {
        float section = spec.SectionWidthMm * Mm, halfBead = spec.BeadMm * Mm / 2;
        float opening = spec.OpeningMm * Mm / 2, outer = spec.OuterMm * Mm / 2, wall = outer - opening;
        // Limited by wall and bead: with a 100 mm wall and a 200 mm bead it is at most 10 mm, the
        // lesser of 12 and 10.
        float bevel = steps.Bevel == 0 ? 0 : Math.Min(shape.InnerBevelMm * Mm, Math.Min(0.12f * wall, 0.1f * halfBead));
        float crown = Math.Min(shape.CrownMm * Mm, 0.1f * wall);
        var shoulder = new Vector2(Math.Min(section * shape.ShoulderWidthRatio, 0.35f * wall), wall * shape.ShoulderHeightRatio);
        var treadEdge = new Vector2(section / 2 * shape.TreadWidthRatio, outer - crown);
        Vector2 wallFoot = new(halfBead, opening + bevel), wallHead = treadEdge + new Vector2(shoulder.X, -shoulder.Y);
        // What the middle of the straight wall lacks to half the section width. Section 225, foot
        // 100 and head 105 give 10 mm at full bulge; a wall already wider gives 0.
        float bulge = Math.Max(0, section - wallFoot.X - wallHead.X) / 2 * shape.SidewallBulge;

        int count = 0;
        profile[count++] = new Vector2(halfBead - bevel, opening);
        for (float i = 1; i <= steps.Bevel; i++)
            profile[count++] = wallFoot + (Vector2.FromAngle(90 * i / steps.Bevel - 90) + Vector2.Left) * bevel;
        // Starts at 1 because the wall's foot is already stored. The sine is zero at the end, so
        // the wall meets the shoulder exactly.
        for (float i = 1; i <= steps.Wall; i++)
            profile[count++] = Vector2.Lerp(wallFoot, wallHead, i / steps.Wall) + Vector2.Right * (bulge * float.SinPi(i / steps.Wall));
        // A quarter ellipse from the wall's head; it stops one step short because the tread edge
        // is added next.
        for (float i = 1; i < steps.Shoulder; i++)
            profile[count++] = treadEdge + (Vector2.FromAngle(90 * i / steps.Shoulder) + Vector2.Down) * shoulder;
        profile[count++] = treadEdge;
        profile[count++] = new Vector2(0, outer);

        float widest = 0;
        for (int i = steps.SideSpans; i >= 0; i--)
        {
            profile[count++] = profile[i].WithX(-profile[i].X);
            widest = Math.Max(widest, profile[i].X);
        }
        // The bore is a polygon, narrower across its flats: 24 segments give cos(180° / 24), about
        // 0.991 of the opening.
        Dimensions = new TireDimensions(2 * opening, 2 * opening * float.CosPi(1f / steps.Around), 2 * outer, 2 * halfBead, 2 * treadEdge.X,
            2 * widest, 2 * (halfBead - bevel), bevel, crown, wall, 2 * halfBead / section, TreadRepeats(appearance, spec.OuterMm));
    }

    /// <summary>
    /// An outer diameter of 634 mm has a circumference near 1992 mm, which at 165 mm a repeat gives
    /// 12.
    /// </summary>
    static int TreadRepeats(in TireAppearance look, float outerMm) => look.TreadRepeats != 0
        ? look.TreadRepeats
        : Math.Clamp(Maths.RoundToInt(outerMm * Math.PI / look.TargetTreadRepeatLengthMm), 1, TireAppearance.MostTreadRepeats);

    Vector2 NormalAt(int index)
    {
        if (index > 0 && index < ProfileCount - 1) return (SpanNormal(index - 1) + SpanNormal(index)).Normalized();

        // A bevel ends facing the axle; without one, wall and bore meet in a hard edge.
        return steps.Bevel > 0 ? Vector2.Down : SpanNormal(Math.Max(index - 1, 0));
    }

    /// <summary>
    /// Points outwards because the profile runs up the right wall and down the left; the other
    /// direction would turn the normals inwards.
    /// </summary>
    Vector2 SpanNormal(int from) => -(profile[from + 1] - profile[from]).Normalized().Perpendicular;
}
