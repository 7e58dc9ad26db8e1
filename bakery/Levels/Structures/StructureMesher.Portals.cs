/*
 * Builds the portal at one end of a tunnel as flat faces in the Portal submesh. BuildPortal turns
 * the bore's cross-section at the face into plane coordinates, sizes the slab around it and hands
 * both to Facade, once for the front and once for the back, then to SlabSides, Ring and Masonry.
 * These steps share the plane, whose x and y also serve as texture coordinates. The stations must
 * have been gathered before, since BuildPortal looks up the road in them.
 */
namespace Vantor.Bakery.Levels;

// The mouth of a tunnel: a slab of masonry with an arched opening, a ring around it and a field of stone blocks.
public sealed partial class StructureMesher
{
    /// <summary>The upright plane of a portal's front. Its points are metres to the right and up from the road's middle.</summary>
    readonly record struct PortalPlane(Vector3 Centre, Vector3 Right, Vector3 Normal)
    {
        public Vector3 Point(float x, float y) => Centre + Right * x + Vector3.Up * y;

        /// <summary>
        /// Undoes Point as long as Right is level and of unit length; any distance along Normal is
        /// lost.
        /// </summary>
        public Vector2 Local(Vector3 point) => new(Vector3.Dot(point - Centre, Right), point.Y - Centre.Y);

        /// <summary>
        /// The shift moves the position but not the texture coordinates, so front, back and raised
        /// faces are mapped alike.
        /// </summary>
        public Corner Corner(float x, float y, Vector3 shift = default) => new(Point(x, y) + shift, new(x, y), y);
    }

    /// <summary>How far a portal's slab reaches, in the coordinates of its plane.</summary>
    readonly record struct Slab(float Left, float Right, float Top, float Bottom);

    /// <param name="dir">-1 at the tunnel's start and 1 at its end.</param>
    /// <param name="dressed">With its ring and stones.</param>
    void BuildPortal(float face, int dir, bool dressed = true)
    {
        owner = face;
        var station = At(face);
        Profile profile = ProfileAt(station);
        var plane = new PortalPlane(station.center, Flat(station.across), station.forward * dir);
        Vector2[] opening = [.. profile.Outer.Select(plane.Local)], inner = [.. profile.Inner.Select(plane.Local)];
        float left = opening[0].X, right = opening[^1].X;

        // The deepest drop beside a rail within 8 m decides how far down the slab goes. With no
        // station that near it counts as 0, where Max alone would throw.
        float drop = stations.Where(s => MathF.Abs(s.along - face) <= 8f).Select(s => MathF.Max(s.dropL, s.dropR)).DefaultIfEmpty().Max();

        // The side width gives way to ribbon and roadside, but 1.5 m of slab beside the opening
        // wins over both. With left = -5, a side width of 3, a ribbon at 7 and the roadside at 9,
        // Reach gives 6.4 and Left becomes -6.5.
        var slab = new Slab(
            Left: -MathF.Max(Reach(-left, Sides.Left), 1.5f - left),
            Right: MathF.Max(Reach(right, Sides.Right), right + 1.5f),
            Top: style.shellThickness + profile.Crown + style.portalTopHeight,
            Bottom: -MathF.Max(style.portalFoundation, drop + 1.5f));

        Vector3 back = plane.Normal * -style.portalDepth;
        // The sill stays under a road that falls into the tunnel.
        float fall = MathF.Max(0f, station.center.Y - At(face - dir * style.portalDepth).center.Y);
        Facade(plane, default, plane.Normal, slab, opening, sink: 0f);
        Facade(plane, back, -plane.Normal, slab, opening, sink: fall);
        SlabSides(plane, back, slab);
        if (!dressed) return;
        Ring(plane, profile, opening, inner);
        Masonry(plane, slab, opening);

        // Beside the shell, but short of the forest's first ribbon.
        float Reach(float shell, int side) =>
            MathF.Min(shell + style.portalSideWidth, MathF.Min(station.Ribbon(side) - 0.6f, station.EdgeOut(side) - 0.5f));
    }

    /// <summary>
    /// Builds around the opening: a full-height column on each side, a strip from each piece of the
    /// arch to the top, and a sill under the feet.
    /// </summary>
    void Facade(PortalPlane plane, Vector3 shift, Vector3 normal, Slab slab, Vector2[] opening, float sink)
    {
        void Panel(Vector2 a, Vector2 b, Vector2 c, Vector2 d) => Face4(Sub.Portal, normal, plane.Corner(a.X, a.Y, shift),
            plane.Corner(b.X, b.Y, shift), plane.Corner(c.X, c.Y, shift), plane.Corner(d.X, d.Y, shift), height: true);

        float left = opening[0].X, right = opening[^1].X;
        Panel(new(slab.Left, slab.Bottom), new(left, slab.Bottom), new(left, slab.Top), new(slab.Left, slab.Top));
        Panel(new(right, slab.Bottom), new(slab.Right, slab.Bottom), new(slab.Right, slab.Top), new(right, slab.Top));
        foreach (var (a, b) in opening.Zip(opening.Skip(1)))
        {
            // The bore's upright walls have no width in this plane and would give panels without
            // area.
            if (MathF.Abs(a.X - b.X) >= 0.001f) Panel(a, b, new(b.X, slab.Top), new(a.X, slab.Top));
        }
        Panel(new(left, slab.Bottom), new(right, slab.Bottom), new(right, opening[^1].Y - sink), new(left, opening[0].Y - sink));
    }

    /// <summary>
    /// Closes the gap between front and back on the left, right and top. The bottom gets no face;
    /// it lies at least 1.5 m below the road's middle.
    /// </summary>
    void SlabSides(PortalPlane plane, Vector3 back, Slab slab)
    {
        float depth = style.portalDepth;
        foreach (var (x, normal) in (ReadOnlySpan<(float, Vector3)>)[(slab.Left, -plane.Right), (slab.Right, plane.Right)])
        {
            Vector3 low = plane.Point(x, slab.Bottom), high = plane.Point(x, slab.Top);
            Face4(Sub.Portal, normal, new(low, new(0f, slab.Bottom), slab.Bottom), new(low + back, new(depth, slab.Bottom), slab.Bottom),
                new(high + back, new(depth, slab.Top), slab.Top), new(high, new(0f, slab.Top), slab.Top), height: true);
        }
        Vector3 left = plane.Point(slab.Left, slab.Top), right = plane.Point(slab.Right, slab.Top);
        Face4(Sub.Portal, Vector3.Up, new(left, new(slab.Left, 0f), slab.Top), new(right, new(slab.Right, 0f), slab.Top),
            new(right + back, new(slab.Right, depth), slab.Top), new(left + back, new(slab.Left, depth), slab.Top), height: true);
    }

    /// <summary>The dressed stones around the opening, which stand out from the front.</summary>
    void Ring(PortalPlane plane, Profile profile, Vector2[] opening, Vector2[] inner)
    {
        float relief = style.ringRelief;
        Vector3 proud = plane.Normal * relief;
        for (int k = 1; k < opening.Length; k++)
        {
            int j = k - 1;
            Face4(Sub.Portal, plane.Normal, new(profile.Inner[j] + proud, inner[j], inner[j].Y), new(profile.Inner[k] + proud, inner[k], inner[k].Y),
                new(profile.Outer[k] + proud, opening[k], opening[k].Y), new(profile.Outer[j] + proud, opening[j], opening[j].Y), height: true);

            // Profile normals look into the bore, so their mean faces the inner band and its
            // reverse the outer one.
            Vector3 inward = (profile.Normal[j] + profile.Normal[k]).Normalized();
            Band(profile.Outer, opening, -inward);
            Band(profile.Inner, inner, inward);

            void Band(List<Vector3> points, Vector2[] at, Vector3 normal) => Face4(Sub.Portal, normal,
                new(points[j], new(at[j].X, 0f), at[j].Y), new(points[k], new(at[k].X, 0f), at[k].Y),
                new(points[k] + proud, new(at[k].X, relief), at[k].Y), new(points[j] + proud, new(at[j].X, relief), at[j].Y), height: true);
        }
    }

    void Masonry(PortalPlane plane, Slab slab, Vector2[] opening)
    {
        const float narrowest = 0.2f;
        // The lower limits keep the divisor and the step of the loops below above zero.
        float width = MathF.Max(style.stoneWidth, 0.5f), height = MathF.Max(style.stoneHeight, 0.25f);
        // Half the mortar gap is taken off each side of a stone, so neighbours stand a whole gap
        // apart. The gap is held to 30 % of the stone's smaller side.
        float relief = MathF.Max(style.stoneRelief, 0.01f), joint = MathF.Min(MathF.Min(width, height) * 0.3f, MathF.Max(style.mortarGap, 0.01f)) / 2f;
        for (int row = 0; row < Maths.CeilToInt(slab.Top / height); row++)
        {
            // The slab's top crops the last row: with a height of 0.5, a top of 5.2 and a joint of
            // 0.02, row 10 runs from 5.02 to 5.18.
            float low = row * height + joint, high = MathF.Min(slab.Top, (row + 1) * height) - joint;
            for (float x = slab.Left - width + row % 2 * width / 2f; x < slab.Right; x += width)
            {
                float left = MathF.Max(x + joint, slab.Left), right = MathF.Min(slab.Right, x + width - joint);
                if (low >= high || right - left < narrowest || MeetsOpening(opening, left, right, low, high)) continue;
                // The sum is taken before the mask, which gives 0 to 3 for negative x too: x = -6
                // in row 1 gives -65 & 3 = 3, and so 1.24 times the relief.
                int variant = Maths.RoundToInt(x * 11f) + row & 3;
                Block(plane, left, right, low, high, relief * (1f + 0.08f * variant));
            }
        }
    }

    /// <summary>
    /// Probes three by three points from corner to corner of the stone; i = 5 is its right edge at
    /// half height.
    /// </summary>
    static bool MeetsOpening(Vector2[] opening, float left, float right, float low, float high)
    {
        for (int i = 0; i < 9; i++)
        {
            var probe = new Vector2(left + (right - left) * (i % 3) / 2f, low + (high - low) * (i / 3) / 2f);
            // The outline ends at the feet, so the ground between them, up to 0.3 m above the left
            // foot, is kept free by a test of its own.
            bool besideRoad = probe.Y < opening[0].Y + 0.3f && probe.X > opening[0].X - 0.05f && probe.X < opening[^1].X + 0.05f;
            if (besideRoad || InPolygon(opening, probe)) return true;
        }
        return false;
    }

    /// <summary>
    /// A stone has a front and four sides but no back, which would lie against the slab.
    /// </summary>
    void Block(PortalPlane plane, float x0, float x1, float y0, float y1, float depth)
    {
        Vector3 n = plane.Normal, off = n * depth;
        Vector3 p0 = plane.Point(x0, y0), p1 = plane.Point(x1, y0), p2 = plane.Point(x1, y1), p3 = plane.Point(x0, y1);
        void Side(Vector3 normal, Corner a, Corner b, Corner c, Corner d) => Face4(Sub.Portal, normal, a, b, c, d, height: true);

        Side(n, plane.Corner(x0, y0, off), plane.Corner(x1, y0, off), plane.Corner(x1, y1, off), plane.Corner(x0, y1, off));
        Side(-plane.Right, new(p0, new(0f, y0), y0), new(p0 + off, new(depth, y0), y0), new(p3 + off, new(depth, y1), y1), new(p3, new(0f, y1), y1));
        Side(plane.Right, new(p1 + off, new(0f, y0), y0), new(p1, new(depth, y0), y0), new(p2, new(depth, y1), y1), new(p2 + off, new(0f, y1), y1));
        Side(Vector3.Up, new(p3, new(x0, 0f), y1), new(p3 + off, new(x0, depth), y1), new(p2 + off, new(x1, depth), y1), new(p2, new(x1, 0f), y1));
        Side(Vector3.Down, new(p0, new(x0, 0f), y0), new(p1, new(x1, 0f), y0), new(p1 + off, new(x1, depth), y0), new(p0 + off, new(x0, depth), y0));
    }

    static bool InPolygon(Vector2[] outline, Vector2 p)
    {
        bool inside = false;
        // j trails i and starts at the last point, so the edge from the right foot back to the
        // left one closes the outline.
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
        {
            Vector2 a = outline[i], b = outline[j];
            // Each edge crossed to the right of the point flips the result. Comparing both ends in
            // the same way counts a shared corner once, and skips level edges before their zero
            // height reaches the division.
            if (p.Y < b.Y != p.Y < a.Y && p.X < a.X + (p.Y - a.Y) * (b.X - a.X) / (b.Y - a.Y + 1e-9f)) inside = !inside;
        }
        return inside;
    }
}
