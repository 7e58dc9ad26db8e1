/*
 * Builds the valley side of the shed bay by bay. ValleyFrame turns each pair of neighbouring
 * pillar stations into a straight Bay frame, and the other methods place their corners in it
 * through bay.G: metres along the pillars' line, metres from it towards the valley, and metres
 * above the road's middle. Parts meet at shared heights: pillars start on the sill's top, and
 * beam, parapet and ribs hang on H. Because bay.z turns round with the valley's side, corner order
 * alone does not settle which way a face looks, so each call also passes a direction.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    // What carries the roof towards the valley: pillars on a sill, a beam with rounded corners, a parapet, and ribs under the roof.
    sealed partial class Gallery
    {
        const float Overlap = 0.02f, FootingRise = 0.5f, FootingDrop = 1.6f, FootingIn = 0.1f, FootingOut = 0.15f;
        const float BeamDepth = 0.6f, ParapetHeight = 0.85f, ParapetThickness = 0.3f;
        const float HaunchSize = 0.95f, RibWidth = 0.6f, RibDepth = 0.45f, KneeSize = 0.6f, HazardHeight = 2.2f;
        const float RibSideShade = 0.66f, RibBottomShade = 0.68f;
        /// <summary>
        /// Measured from the pillars' centre line, positive towards the valley: 0.4 and -0.4.
        /// Haunch relies on the sign to tell the two faces apart.
        /// </summary>
        const float wOut = PillarDepth / 2f, wIn = -wOut;
        const int HaunchSegments = 4;

        /// <summary>
        /// Heights here count from the road's middle. With the lowest permitted H of 4.5, the
        /// beam's underside is at 3.9, the slab's top at 5.05 and the parapet's top at 5.9.
        /// </summary>
        float BeamBottom => H - BeamDepth;
        float SlabTop => H + SlabThickness;
        float ParapetTop => SlabTop + ParapetHeight;

        /// <summary>
        /// The interpolation is not clamped, so a negative distance or one beyond the bay's length
        /// continues the edge's slope. The outer halves of the end piers need this.
        /// </summary>
        static float EdgeAt(Bay bay, float along) => bay.Lerp(bay.a.eV, bay.b.eV, along);

        static float FootTop(Bay bay, float along) => EdgeAt(bay, along) + FootingRise;

        void ValleyFrame(List<float> pillars)
        {
            // Three pillars give two bays. With a single bay, first and last are both true, and it
            // gets both piers.
            for (int i = 0; i + 1 < pillars.Count; i++)
            {
                // Set before the bay's faces are made, to the road distance halfway between its
                // two pillars.
                mesher.owner = (pillars[i] + pillars[i + 1]) / 2f;
                Bay bay = MakeBay(pillars[i], pillars[i + 1]);
                bool first = i == 0, last = i == pillars.Count - 2;
                float h0 = HalfWidth(first), h1 = HalfWidth(last), end = bay.len;
                Sill(bay, first, last);
                // Bays meet at an angle, so the halves of a pillar overlap a little: light would shine through the joint.
                HalfPillar(bay, -Overlap, h0, pier: first, openingSideAtA1: true);
                HalfPillar(bay, end - h1, end + Overlap, pier: last, openingSideAtA1: false);
                // The outer half lies beyond the bay, from -0.7 to 0, and its open side is at a0,
                // facing away from the gallery.
                if (first) HalfPillar(bay, -h0, 0f, pier: true, openingSideAtA1: false, pierOuterHalf: true);
                if (last) HalfPillar(bay, end, end + h1, pier: true, openingSideAtA1: true, pierOuterHalf: true);
                Beam(bay, h0, end - h1);
                Haunch(bay, h0, 1f);
                Haunch(bay, end - h1, -1f);
                // Ordinary pillars stop at the slab's top, so the parapet runs over them to the
                // joint between bays. Piers rise to its full height, so there it stops at their
                // face.
                Parapet(bay, first ? h0 : 0f, last ? end - h1 : end);
                // The rib belongs to the bay's first pillar. Neither end pier gets one: the first
                // is skipped here, and the last begins no bay.
                if (!first) Rib(bay);
            }
        }

        static float HalfWidth(bool pier) => (pier ? PierWidth : PillarWidth) / 2f;

        void Sill(Bay bay, bool first, bool last)
        {
            const float underRoad = 0.05f, inner = wIn - FootingIn, outer = wOut + FootingOut;
            // At the gallery's ends the sill reaches under the outer half of the pier, 0.7 m past
            // the pillar's station.
            float s0 = first ? -PierWidth / 2f : 0f, s1 = bay.len + (last ? PierWidth / 2f : 0f);
            float low0 = EdgeAt(bay, s0), low1 = EdgeAt(bay, s1), top0 = low0 + FootingRise, top1 = low1 + FootingRise;
            Quad(bay.G(s0, outer, low0 - FootingDrop), bay.G(s1, outer, low1 - FootingDrop), bay.G(s1, outer, top1), bay.G(s0, outer, top0),
                bay.z, Cell.Dark, bay.z);
            Quad(bay.G(s0, inner, top0), bay.G(s1, inner, top1), bay.G(s1, outer, top1), bay.G(s0, outer, top0), Vector3.Up, Cell.Moss, bay.z);
            // The road side goes only 0.05 m below the road's edge, while the valley side goes
            // down 1.6 m.
            Quad(bay.G(s0, inner, low0 - underRoad), bay.G(s1, inner, low1 - underRoad), bay.G(s1, inner, top1), bay.G(s0, inner, top0),
                -bay.z, Cell.Dark, bay.z);
            if (first) End(s0, -bay.x);
            if (last) End(s1, bay.x);

            void End(float at, Vector3 hint)
            {
                float edge = EdgeAt(bay, at), low = edge - FootingDrop, top = edge + FootingRise;
                Quad(bay.G(at, inner, low), bay.G(at, outer, low), bay.G(at, outer, top), bay.G(at, inner, top), hint, Cell.Dark, bay.z);
            }
        }

        /// <summary>The half of a pillar that lies in a bay. The wider piers stand at the gallery's ends and rise to the parapet's top.</summary>
        void HalfPillar(Bay bay, float a0, float a1, bool pier, bool openingSideAtA1, bool pierOuterHalf = false)
        {
            // The foot is taken at both edges, so the pillar's lower end slopes with the sill and
            // leaves no wedge open.
            float f0 = FootTop(bay, a0), f1 = FootTop(bay, a1), top = pier ? ParapetTop : SlabTop;
            Upright(wOut, f0, f1, top, bay.z);
            Upright(wIn, f0, f1, H, -bay.z);
            if (pier)
            {
                Quad(bay.G(a0, wIn, top), bay.G(a1, wIn, top), bay.G(a1, wOut, top), bay.G(a0, wOut, top), Vector3.Up, Cell.Moss, bay.z);
                Upright(wIn, H, H, top, -bay.z);
            }

            // Only the side towards an opening is built; the other lies at the joint with the next
            // half. An ordinary pillar's side ends where the beam begins.
            float at = openingSideAtA1 ? a1 : a0, foot = FootTop(bay, at), high = pier ? top : BeamBottom;
            Vector3 side = openingSideAtA1 ? bay.x : -bay.x;
            Quad(bay.G(at, wIn, foot), bay.G(at, wOut, foot), bay.G(at, wOut, high), bay.G(at, wIn, high), side, Cell.Weathered, bay.z);
            if (pierOuterHalf) HazardPanel(bay, at, foot, side);

            void Upright(float w, float low0, float low1, float up, Vector3 hint) =>
                Quad(bay.G(a0, w, low0), bay.G(a1, w, low1), bay.G(a1, w, up), bay.G(a0, w, up), hint, Cell.Weathered, bay.z);
        }

        void HazardPanel(Bay bay, float at, float foot, Vector3 side)
        {
            // The panel stands 12 mm in front of the pier's side so that the two surfaces do not
            // coincide. It starts at the road-side edge and covers 0.55 m of the 0.8 m depth.
            const float width = 0.55f, proud = 0.012f;
            Vector3 Point(float w, float h) => bay.G(at, w, h) + side * proud;
            Quad(Point(wIn, foot), Point(wIn + width, foot), Point(wIn + width, foot + HazardHeight), Point(wIn, foot + HazardHeight),
                side, Cell.Hazard, bay.z, 0.1f);
        }

        void Beam(Bay bay, float from, float to)
        {
            float low = BeamBottom;
            // The outer face also covers the slab's edge, so it is 1.15 m high against 0.6 m for
            // the inner one, which ends at the soffit. The beam has no end faces, as it butts
            // against the pillars.
            Quad(bay.G(from, wOut, low), bay.G(to, wOut, low), bay.G(to, wOut, SlabTop), bay.G(from, wOut, SlabTop), bay.z, Cell.Stained, bay.z);
            Quad(bay.G(from, wIn, low), bay.G(to, wIn, low), bay.G(to, wIn, H), bay.G(from, wIn, H), -bay.z, Cell.Pale, bay.z);
            Quad(bay.G(from, wIn, low), bay.G(to, wIn, low), bay.G(to, wOut, low), bay.G(from, wOut, low), Vector3.Down, Cell.Pale, bay.z);
        }

        void Parapet(Bay bay, float p0, float p1)
        {
            const float inner = wOut - ParapetThickness, underCap = 0.1f;
            // The inner face starts 0.1 m below the level that CapAboveSlab sets, not at the slab.
            float low = SlabTop, top = ParapetTop, seen = SlabTop + CapAboveSlab - underCap;
            Quad(bay.G(p0, wOut, low), bay.G(p1, wOut, low), bay.G(p1, wOut, top), bay.G(p0, wOut, top), bay.z, Cell.Stained, bay.z);
            Quad(bay.G(p0, inner, seen), bay.G(p1, inner, seen), bay.G(p1, inner, top), bay.G(p0, inner, top), -bay.z, Cell.Weathered, bay.z);
            Quad(bay.G(p0, inner, top), bay.G(p1, inner, top), bay.G(p1, wOut, top), bay.G(p0, wOut, top), Vector3.Up, Cell.Moss, bay.z);
        }

        /// <summary>The rounded upper corner of an opening, from a pillar's face into the opening.</summary>
        void Haunch(Bay bay, float corner, float dir)
        {
            // dir is 1 when the opening lies further along than the corner, and -1 otherwise. The
            // arc starts on the pillar's face, HaunchSize below the beam, and ends under the beam,
            // HaunchSize from the pillar, in four steps of 22.5 degrees.
            Vector2 centre = new(corner + dir * HaunchSize, BeamBottom - HaunchSize);
            var arc = new Vector2[HaunchSegments + 1];
            for (int k = 0; k < arc.Length; k++)
            {
                var (sin, cos) = MathF.SinCos(k * Maths.Pi / 2f / HaunchSegments);
                arc[k] = centre + new Vector2(-dir * cos, sin) * HaunchSize;
            }
            foreach (float w in (ReadOnlySpan<float>)[wOut, wIn])
            {
                Face([bay.G(corner, w, BeamBottom), .. arc.Select(point => bay.G(point.X, w, point.Y))], w > 0f ? bay.z : -bay.z,
                    w > 0f ? Cell.Weathered : Cell.Pale, bay.z);
            }
            for (int k = 0; k < HaunchSegments; k++)
            {
                // From the chord's middle to the arc's centre is out of the concrete and into the
                // opening, which is the way this strip must look.
                Vector2 a = arc[k], b = arc[k + 1], inward = (centre - (a + b) / 2f).Normalized();
                Quad(bay.G(a.X, wIn, a.Y), bay.G(b.X, wIn, b.Y), bay.G(b.X, wOut, b.Y), bay.G(a.X, wOut, a.Y),
                    bay.x * inward.X + Vector3.Up * inward.Y, Cell.Pale, bay.z);
            }
        }

        /// <summary>A rib under the roof from the hill's wall to the bay's first pillar, with a knee where they meet.</summary>
        void Rib(Bay bay)
        {
            const float intoWall = 0.15f, half = RibWidth / 2f, kneeHalf = 0.28f;
            Sec sec = bay.a;
            // off moves along the pillars' line, not along the road, so the rib's width matches
            // the pillar's.
            Vector3 R(float u, float z, float off) => P(sec, u, z) + bay.x * off;

            float bottom = H - RibDepth;
            // The rib starts 0.15 m behind the wall's face, so no gap shows there, and ends at the
            // pillar's inner face.
            List<float> cuts = TileCuts(WallU(sec, H) - intoWall, PillarIn(sec));
            foreach (var (c0, c1) in cuts.Zip(cuts.Skip(1)))
            {
                // Neighbouring pieces share a cut, so each end is passed with the middle of its
                // own piece to tell them apart. No top is built, since it lies against the soffit.
                float x0 = InTile(c0, (c0 + c1) / 2f), x1 = InTile(c1, (c0 + c1) / 2f);
                TiledFace(Vector3.Down, Cell.Pale, RibBottomShade, (R(c0, bottom, -half), new(x0, 0f)), (R(c1, bottom, -half), new(x1, 0f)),
                    (R(c1, bottom, half), new(x1, RibWidth)), (R(c0, bottom, half), new(x0, RibWidth)));
                foreach (int end in Sides.Both)
                {
                    TiledFace(bay.x * end, Cell.Pale, RibSideShade, (R(c0, bottom, half * end), new(x0, RibDepth)),
                        (R(c1, bottom, half * end), new(x1, RibDepth)), (R(c1, H, half * end), new(x1, 0f)), (R(c0, H, half * end), new(x0, 0f)));
                }
            }

            float m = PillarIn(sec);
            // The knee is a triangle: 0.6 m down the pillar, 0.6 m back under the rib, and the
            // corner between them. It is 0.02 m narrower than the rib on each side.
            Vector3 k1 = R(m, bottom - KneeSize, 0f), k2 = R(m - KneeSize, bottom, 0f), k3 = R(m, bottom, 0f), q = bay.x * kneeHalf;
            Face([k1 - q, k2 - q, k3 - q], -bay.x, Cell.Pale, bay.z, RibSideShade);
            Face([k1 + q, k2 + q, k3 + q], bay.x, Cell.Pale, bay.z, RibSideShade);
            Quad(k1 - q, k1 + q, k2 + q, k2 - q, (Vector3.Down - bay.z).Normalized(), Cell.Pale, bay.z, RibBottomShade);
        }
    }
}
