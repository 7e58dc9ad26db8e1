/*
 * Appends the faces of simple solids to a mesh buffer. Build turns the four numbers into
 * half-width, half-length, full height and a clamped fourth number, then calls the method for that
 * shape, which adds flat or smooth faces, each with a role. A face's corners may run round it
 * either way, since the buffer turns them to suit the outward hint or the normals given. Nothing
 * here clears the buffer, so calls add up.
 */
using static Vantor.Car.FabricationSlotRole;

namespace Vantor.Car;

/// <summary>The shapes that are made from four numbers. They stand on z = 0 and have no bottom.</summary>
public static class FabricationPrimitives
{
    /// <summary>
    /// Fixed, because the fourth number already sets the bore of a tube and the tip of a cone.
    /// </summary>
    const int TubeSides = 8, ConeSides = 8;
    /// <summary>
    /// SlatFoot lies above PlateHeight so that a slat's low edge clears the black plate.
    /// </summary>
    const float LeastWidth = .002f, LeastHeight = .001f, PlateHeight = .0015f, SlatFoot = .002f, Flat = .0005f;

    static readonly Vector3 Up = Vector3.UnitZ, Front = Vector3.UnitY, Side = Vector3.UnitX;

    /// <param name="shape">Width, length and height in metres, and something more from 0 to 1.</param>
    public static void Build(FabricationMeshBuffer buffer, FabricationPrimitive kind, Vector4 shape)
    {
        // Halved because the shapes are centred on the origin: a width of .2 runs from -.1 to .1.
        // The lower limit keeps w and l at .001 or more, so RingNormal never divides by zero.
        float w = Math.Max(shape.X, LeastWidth) * .5f, l = Math.Max(shape.Y, LeastWidth) * .5f, h = Math.Max(shape.Z, LeastHeight);
        float t = Maths.Clamp01(shape.W);
        switch (kind)
        {
            case FabricationPrimitive.Box: Box(buffer, w, l, h, Primary); break;
            case FabricationPrimitive.Wedge: Wedge(buffer, w, l, h, t); break;
            case FabricationPrimitive.Cylinder: Ring(buffer, w, l, h, topScale: 1, Sides(t), cap: true); break;
            case FabricationPrimitive.Tube: Tube(buffer, w, l, h, .2f + .72f * t); break;
            // The fourth number is the top's share of the base; at .02 or less the tip gets no
            // cap.
            case FabricationPrimitive.Cone: Ring(buffer, w, l, h, t, ConeSides, cap: t > .02f); break;
            case FabricationPrimitive.Louver: Louver(buffer, w, l, h, Maths.RoundToInt(t * 5) + 3); break;
            case FabricationPrimitive.VentFrame: VentFrame(buffer, w, l, h, .08f + .32f * t); break;
            case FabricationPrimitive.Lens: Box(buffer, w, l, h, Lens); break;
        }
    }

    public static int Sides(float t) => t < .34f ? 6 : t < .67f ? 8 : 12;

    static void Box(FabricationMeshBuffer to, float w, float l, float h, FabricationSlotRole top)
    {
        to.Quad(new(-w, -l, h), new(w, -l, h), new(w, l, h), new(-w, l, h), Up, top);
        to.Quad(new(-w, l, 0), new(w, l, 0), new(w, l, h), new(-w, l, h), Front, Primary);
        to.Quad(new(-w, -l, 0), new(w, -l, 0), new(w, -l, h), new(-w, -l, h), -Front, Primary);
        to.Quad(new(w, -l, 0), new(w, l, 0), new(w, l, h), new(w, -l, h), Side, Primary);
        to.Quad(new(-w, -l, 0), new(-w, l, 0), new(-w, l, h), new(-w, -l, h), -Side, Primary);
    }

    static void Wedge(FabricationMeshBuffer to, float w, float l, float h, float taper)
    {
        float front = h * taper;
        to.Quad(new(-w, -l, h), new(w, -l, h), new(w, l, front), new(-w, l, front), new(0, h - front, 2 * l), Primary);
        to.Quad(new(-w, -l, 0), new(w, -l, 0), new(w, -l, h), new(-w, -l, h), -Front, Primary);
        foreach (float side in (ReadOnlySpan<float>)[1, -1])
        {
            float x = w * side;
            // A front edge of half a millimetre or less counts as sharp, so the side is a
            // triangle. The front face below goes by the same test.
            if (front > Flat) to.Quad(new(x, -l, 0), new(x, l, 0), new(x, l, front), new(x, -l, h), Side * side, Primary);
            else to.Tri(new(x, -l, 0), new(x, l, 0), new(x, -l, h), Side * side, Primary);
        }
        if (front > Flat) to.Quad(new(-w, l, 0), new(w, l, 0), new(w, l, front), new(-w, l, front), Front, Primary);
    }

    static void Ring(FabricationMeshBuffer to, float w, float l, float h, float topScale, int sides, bool cap)
    {
        for (int i = 0; i < sides; i++)
        {
            Vector3 a = OnRing(i, sides, w, l, 0), b = OnRing(i + 1, sides, w, l, 0);
            Vector3 c = OnRing(i + 1, sides, w * topScale, l * topScale, h), d = OnRing(i, sides, w * topScale, l * topScale, h);
            // The upper corners take the normals of the base, since at a top scale of 0 they sit
            // on the axis, where there is no direction to take. A cone is therefore lit like an
            // upright wall.
            to.SmoothQuad(a, b, c, d, RingNormal(a, w, l), RingNormal(b, w, l), Primary);
            if (cap) to.Tri(new(0, 0, h), d, c, Up, Primary);
        }
    }

    static void Tube(FabricationMeshBuffer to, float w, float l, float h, float inner)
    {
        for (int i = 0; i < TubeSides; i++)
        {
            Vector3 a = OnRing(i, TubeSides, w, l, 0), b = OnRing(i + 1, TubeSides, w, l, 0), up = Up * h;
            // Scaling an ellipse evenly keeps its normals, so the bore takes the outer ones turned
            // round.
            Vector3 atA = RingNormal(a, w, l), atB = RingNormal(b, w, l), bore = new(inner, inner, 1);
            to.SmoothQuad(a, b, b + up, a + up, atA, atB, Primary);
            to.SmoothQuad(a * bore, b * bore, b * bore + up, a * bore + up, -atA, -atB, Black);
            to.Quad(a + up, b + up, b * bore + up, a * bore + up, Up, Primary);
        }
    }

    static void Louver(FabricationMeshBuffer to, float w, float l, float h, int slats)
    {
        to.Quad(new(-w, -l, PlateHeight), new(w, -l, PlateHeight), new(w, l, PlateHeight), new(-w, l, PlateHeight), Up, Black);
        float pitch = 2 * l / slats;
        for (int slat = 0; slat < slats; slat++)
        {
            // With l .1 and 4 slats the pitch is .05: the first slat runs from -.1 to -.0575, and
            // the black plate lies open in the .0075 left.
            float from = pitch * slat - l, to1 = from + .85f * pitch;
            to.Quad(new(-w, from, SlatFoot), new(w, from, SlatFoot), new(w, to1, h), new(-w, to1, h), new(0, -h, to1 - from), Primary);
            to.Quad(new(-w, to1, h), new(w, to1, h), new(w, to1, SlatFoot), new(-w, to1, SlatFoot), Front, Primary);
        }
    }

    static void VentFrame(FabricationMeshBuffer to, float w, float l, float h, float rimShare)
    {
        // With w .1, l .2 and a share of .24 the rim is .024, so iw is .052 and il .152.
        float rim = Math.Min(w, l) * rimShare, iw = Math.Max(w - 2 * rim, .001f), il = Math.Max(l - 2 * rim, .001f), floor = .15f * h;
        foreach (float s in (ReadOnlySpan<float>)[-1, 1])
        {
            to.Quad(new(-w, l * s, 0), new(w, l * s, 0), new(iw, il * s, h), new(-iw, il * s, h), new(0, s, 1), Primary);
            to.Quad(new(w * s, -l, 0), new(w * s, l, 0), new(iw * s, il, h), new(iw * s, -il, h), new(s, 0, 1), Primary);
            to.Quad(new(-iw, il * s, h), new(iw, il * s, h), new(iw, il * s, floor), new(-iw, il * s, floor), Front * -s, Black);
            to.Quad(new(iw * s, -il, h), new(iw * s, il, h), new(iw * s, il, floor), new(iw * s, -il, floor), Side * -s, Black);
        }
        to.Quad(new(-iw, -il, floor), new(iw, -il, floor), new(iw, il, floor), new(-iw, il, floor), Up, Black);
    }

    static Vector3 OnRing(int index, int sides, float w, float l, float z)
    {
        // The modulo brings the last corner back onto the first exactly, so the ring closes
        // without a gap.
        float angle = MathF.Tau / sides * (index % sides);
        return new(MathF.Cos(angle) * w, MathF.Sin(angle) * l, z);
    }

    /// <summary>
    /// This is the gradient of the ellipse, not the direction from its centre: with w 2 and l 1 the
    /// point (1.41, .71) gives (.45, .89).
    /// </summary>
    static Vector3 RingNormal(Vector3 point, float w, float l) => new Vector3(point.X / (w * w), point.Y / (l * l), 0).Normalized();
}
