/*
 * Traces pins and cards from a few corners, each with a rounding radius, into a closed ring of
 * points. Trace first lets AddCorner lay down the points, then derives for each a normal and a
 * miter, which At uses to move the outline in or out evenly. Pins are traced once, about the
 * origin, and kept; cards depend on their rect and are traced anew into one shared instance, so a
 * card must be used up before the next is requested.
 */
using static Vantor.UI.Widgets.MapMarkerGraphic;

namespace Vantor.UI.Widgets;

/// <summary>The outline of a map pin or card, clockwise, with the way outwards at each point.</summary>
sealed class MarkerOutline
{
    /// <summary>The side of the square in which pins are drawn.</summary>
    public const float PinBox = 136f;

    /// <summary>
    /// In the order of the enum's values, so that OfPin can index by the value itself.
    /// </summary>
    static readonly MarkerOutline[] Pins = [.. Enum.GetValues<PinShape>().Select(BuildPin)];
    static readonly MarkerOutline SharedCard = new();

    readonly List<Vector2> points = new(128), normals = new(128);
    readonly List<float> miters = new(128);

    public int Count => points.Count;

    public static MarkerOutline OfPin(PinShape shape) => Pins[(int)shape];

    /// <summary>Valid until the next card is asked for.</summary>
    public static MarkerOutline OfCard(CardCorners style, Rect rect, float cornerSize)
    {
        float l = rect.XMin, r = rect.XMax, b = rect.YMin, t = rect.YMax, middle = rect.Center.X;
        // Held to half the height, so that corners on one side do not overlap: a size of 30 on a
        // card 40 high becomes 20, and the notch k becomes 12.
        float c = MathF.Min(cornerSize, rect.Height / 2f), k = 0.6f * c;
        // Round and Bubble share the last arm below and differ in this radius alone. On a card 200
        // high with a corner of 30 it is 48 for Round and 30 for Bubble.
        float round = style == CardCorners.Round ? MathF.Min(1.6f * c, rect.Height / 2f) : c;
        return style switch
        {
            CardCorners.Hexagon => SharedCard.Trace(
                new(l + c, t, 6), new(r - c, t, 6), new(r, t - c, 6), new(r, b + c, 6),
                new(r - c, b, 6), new(l + c, b, 6), new(l, b + c, 6), new(l, t - c, 6)),
            CardCorners.Shield => SharedCard.Trace(
                new(l, t, 18), new(r, t, 18), new(r, b + 1.5f * c, 10), new(r - 2.1f * c, b, 10), new(l + 2.1f * c, b, 10),
                new(l, b + 1.5f * c, 10)),
            CardCorners.Ticket => SharedCard.Trace(
                new(l + c, t, 4), new(r - c, t, 4), new(r, t - c, 4), new(r, b, 20), new(l, b, 20), new(l, t - c, 4)),
            CardCorners.Beginner =>
                SharedCard.Trace(new(l, t, 16), new(middle, t - 0.7f * c, 4), new(r, t, 16), new(r, b, 20), new(l, b, 20)),
            CardCorners.Medal => SharedCard.Trace(
                new(l, t - k, 3), new(l + k, t - k, 3), new(l + k, t, 3), new(r - k, t, 3), new(r - k, t - k, 3), new(r, t - k, 3),
                new(r, b + k, 3), new(r - k, b + k, 3), new(r - k, b, 3), new(l + k, b, 3), new(l + k, b + k, 3), new(l, b + k, 3)),
            CardCorners.House => SharedCard.Trace(
                new(l, t - 0.8f * c, 4), new(middle, t, 6), new(r, t - 0.8f * c, 4), new(r, b, 12), new(l, b, 12)),
            _ => SharedCard.Trace(new(l, t, round), new(r, t, round), new(r, b, round), new(l, b, round)),
        };
    }

    /// <summary>
    /// The miter lengthens the step at a bend, so that the sides on either side of it move by the
    /// outset itself. A negative outset moves inwards.
    /// </summary>
    public Vector2 At(int index, float outset) => points[index] + normals[index] * miters[index] * outset;

    public Vector2 NormalAt(int index) => normals[index];

    /// <summary>
    /// Corners are x, y and radius about the centre, with y upwards, and must run clockwise or the
    /// normals would point inwards. Some tips pass the 68 units that PinBox leaves on each side,
    /// such as the beginner's at -76.
    /// </summary>
    static MarkerOutline BuildPin(PinShape shape) => new MarkerOutline().Trace(shape switch
    {
        PinShape.Circle => Star(48, 68f, 68f),
        PinShape.Rosette => Star(24, 70f, 60f),
        PinShape.Shield =>
            [
                new(0, 68, 4), new(60, 50, 7), new(58, -18, 10), new(46, -46, 10), new(0, -72, 6),
                new(-46, -46, 10), new(-58, -18, 10), new(-60, 50, 7),
            ],
        PinShape.Hexagon => [new(0, 72, 7), new(62.4f, 36, 7), new(62.4f, -36, 7), new(0, -72, 7), new(-62.4f, -36, 7), new(-62.4f, 36, 7)],
        PinShape.Ticket => [new(-46, 64, 3), new(46, 64, 3), new(64, 46, 3), new(64, -64, 9), new(-64, -64, 9), new(-64, 46, 3)],
        PinShape.Beginner => [new(-64, 66, 6), new(0, 42, 3), new(64, 66, 6), new(64, -28, 10), new(0, -76, 5), new(-64, -28, 10)],
        PinShape.Bubble =>
            [new(-64, 62, 11), new(64, 62, 11), new(64, -46, 11), new(12, -46, 0), new(0, -66, 2), new(-12, -46, 0), new(-64, -46, 11)],
        PinShape.TaillessBubble => [new(-64, 62, 11), new(64, 62, 11), new(64, -46, 11), new(-64, -46, 11)],
        _ => [new(0, 70, 4), new(62, 24, 4), new(62, -64, 7), new(-62, -64, 7), new(-62, 24, 4)],
    });

    /// <summary>
    /// Starts at the top and goes clockwise: of 24 points, number 6 points right. Two different
    /// radii need an even count to alternate all the way round. The zero radius keeps each point as
    /// it is.
    /// </summary>
    static Vector3[] Star(int count, float even, float odd) =>
        [.. Enumerable.Range(0, count).Select(i => new Vector3(Vector2.FromAngle(90f - 360f * i / count) * (i % 2 == 0 ? even : odd), 0f))];

    /// <param name="corners">Each is x, y and the radius that rounds it.</param>
    MarkerOutline Trace(params ReadOnlySpan<Vector3> corners)
    {
        // Emptied because the shared card goes through here again for each card; old points would
        // otherwise stay in its ring.
        points.Clear();
        normals.Clear();
        miters.Clear();
        for (int i = 0; i < corners.Length; i++)
            AddCorner(corners[Maths.Wrap(i - 1, corners.Length)].XY, corners[i].XY, corners[(i + 1) % corners.Length].XY, corners[i].Z);
        // A second pass, since a direction needs both neighbours, and those of the first and last
        // point lie across the seam.
        for (int i = 0; i < Count; i++)
        {
            Vector2 into = (points[i] - points[Maths.Wrap(i - 1, Count)]).Normalized(),
                onward = (points[(i + 1) % Count] - points[i]).Normalized();
            // Where the path doubles straight back the two directions cancel out, so the incoming
            // one stands in for their mean.
            Vector2 along = (into + onward).LengthSquared() > 1e-6f ? (into + onward).Normalized() : into;
            normals.Add(new Vector2(-along.Y, along.X));
            // One over the cosine of half the turn: a right angle gives about 1.41. The floor of
            // 0.25 prevents division by zero, and the cap of 2 takes over once the turn passes 120
            // degrees, to keep sharp tips from shooting out.
            miters.Add(MathF.Min(2f, 1f / MathF.Max(Vector2.Dot(into, along), 0.25f)));
        }
        return this;
    }

    void AddCorner(Vector2 before, Vector2 corner, Vector2 after, float radius)
    {
        if (radius <= 0f)
        {
            points.Add(corner);
            return;
        }
        // Each cut takes at most half of its side, leaving the other half to the neighbouring
        // corner.
        Vector2 from = corner + ((before - corner) / 2f).ClampLength(radius), to = corner + ((after - corner) / 2f).ClampLength(radius);
        int segments = radius > 20f ? 8 : 4;
        for (int i = 0; i <= segments; i++)
        {
            float t = (float)i / segments;
            // A quadratic curve pulled towards the corner, not a true arc. At a right angle with
            // radius 11 its middle lies 2.75 in from both sides.
            points.Add(Vector2.Lerp(Vector2.Lerp(from, corner, t), Vector2.Lerp(corner, to, t), t));
        }
    }
}
