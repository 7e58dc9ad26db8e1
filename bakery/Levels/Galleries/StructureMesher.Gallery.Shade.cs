/*
 * Lays thin sheets over road, kerb and wall whose vertex colours tell how much shade or sun falls
 * there. ShadeRoad works out how far the sun shifts the roof's shade, lays the band on the road
 * and the sheets on both sides, and then adds one sun patch for each bay that lets light in. A
 * patch starts as the bay's opening, is thrown along the sunbeams onto a plane fitted to the road,
 * clipped to what light can reach, and given a soft rim. The polygon helpers at the end work in
 * that plane and expect counter-clockwise corners.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    // The roof's shade on the road, and the patches of sun that fall between the pillars.
    sealed partial class Gallery
    {
        const float GuardrailTop = 0.8f, Feather = 0.1f, ShadeLift = 0.02f, EndFeather = 0.8f, ShortOfPillars = 0.1f;

        /// <summary>
        /// Red holds the sun, green the strength of the shade, and blue tells a patch from the
        /// plain shade.
        /// </summary>
        int ShadeVert(Vector3 p, Vector3 n, float sunValue, float weight, bool patch) =>
            mesher.Vert(p, n, default, default, new Color32(ByteOf(sunValue), ByteOf(weight), patch ? byte.MaxValue : byte.MinValue, 255));

        /// <summary>
        /// The corners must go round the quad in order, since both triangles share the diagonal
        /// from a to c.
        /// </summary>
        void FacingQuad(int a, int b, int c, int d, Vector3 facing)
        {
            mesher.Tri(Sub.Shade, a, b, c, facing);
            mesher.Tri(Sub.Shade, a, c, d, facing);
        }

        void ShadeRoad(List<float> pillars)
        {
            Vector3 sunDirLevel = sun.Flat.Normalized();
            // The level way a beam covers between the lintel's height and the road: a sun of 0.6
            // level and 0.8 up under a 4 m lintel gives 3 m. The floor of 0.05 keeps a low sun
            // from stretching it without end.
            float reach = sun.Flat.Length() / MathF.Max(sun.Y, 0.05f) * (H - LintelDrop);
            // The sun vector points to the sun, so shade moves against it.
            ShadeBand(span.start - reach * Vector3.Dot(sunDirLevel, Sample(span.start).t), span.end - reach * Vector3.Dot(sunDirLevel, Sample(span.end).t));
            ShadeSides();
            for (int i = 0; i + 1 < pillars.Count; i++) SunPatch(pillars, i, sunDirLevel);
        }

        /// <summary>The shade on the road itself, which the sun moves along from under the roof.</summary>
        void ShadeBand(float shiftStart, float shiftEnd)
        {
            float b0 = shiftStart - EndFeather, b1 = shiftEnd + EndFeather, previousAlong = 0f;
            int rows = Math.Max(2, Maths.CeilToInt(b1 - b0)), previous = -1;
            for (int j = 0; j <= rows; j++)
            {
                // The weight is 0 at the band's ends, half at the shifted edge of the roof and
                // full 0.8 m further in.
                float a = Maths.Lerp(b0, b1, (float)j / rows), weight = Maths.SmoothStep(MathF.Min(a - b0, b1 - a) / (2f * EndFeather));
                Sec sec = Sample(a);
                int row = mesher.vertices.Count;
                // Two centimetres towards the road, so the sheet stands clear of the kerb's face.
                float kerb = ShadeLift - (sec.hwU + mesher.edges.gutterSetback + mesher.edges.gutterWidth);
                float[] across = [kerb, -sec.hwU, -0.5f * sec.hwU, 0f, 0.5f * sec.hwV, sec.hwV, PillarIn(sec) - ShortOfPillars];
                // Over the kerb, and down its face.
                foreach (float u in (ReadOnlySpan<float>)[-(sec.hwU + sec.ditchW), kerb])
                    ShadeVert(P(sec, u, sec.eU + mesher.edges.curbHeight + ShadeLift), Vector3.Up, 0f, weight, patch: false);
                foreach (float u in across) ShadeVert(P(sec, u, RoadZ(sec, u) + ShadeLift), Vector3.Up, 0f, weight, patch: false);
                // The shifted band can reach past the gallery, so the owner is held within the
                // span. Each row has nine vertices, two on the kerb and seven on the road, which
                // makes eight strips; the second is upright, hence a facing that is both up and
                // outwards.
                mesher.owner = Maths.Clamp((previousAlong + a) / 2f, span.start, span.end - 0.01f);
                for (int m = 0; previous >= 0 && m <= across.Length; m++)
                    FacingQuad(previous + m, row + m, row + m + 1, previous + m + 1, Vector3.Up + sec.o);
                (previous, previousAlong) = (row, a);
            }
        }

        /// <summary>The shade on the hill's wall and on the valley's edge of the road.</summary>
        void ShadeSides()
        {
            const float offWall = 0.03f;
            float length = span.end - span.start;
            int rows = Math.Max(2, Maths.CeilToInt(length / 2f)), previous = -1;
            for (int j = 0; j <= rows; j++)
            {
                // The fade is shorter than most rows, so it stretches over the whole first and
                // last row: a span of 20 m has rows of 2 m with weights 0, 1 and so on to 1, 0.
                float a = span.start + length * j / rows, weight = Maths.Clamp01(MathF.Min(a - span.start, span.end - a) / EndFeather);
                Sec sec = Sample(a);
                // The normal leans back by the wall's run over its height; the floor of 0.01
                // guards against a wall without height.
                Vector3 wall = (sec.o + Vector3.Up * ((sec.outer - sec.ditchW) / MathF.Max(sec.top, 0.01f))).Normalized();
                int row = mesher.vertices.Count;
                foreach (float z in (ReadOnlySpan<float>)[sec.eU + ShadeLift, (sec.eU + H) / 2f, H])
                    ShadeVert(P(sec, WallU(sec, z), z) + wall * offWall, wall, 0f, weight, patch: false);
                foreach (float z in (ReadOnlySpan<float>)[sec.eV + 0.3f, sec.eV + 0.85f])
                    ShadeVert(P(sec, sec.hwV - offWall, z), -sec.o, 0f, 0.85f * weight, patch: false);

                mesher.owner = a - length / rows / 2f;
                // Of a row's five vertices the first three climb the wall and the last two the
                // valley's edge. Vertices 2 and 3 are not joined, as that sheet would hang across
                // the road.
                if (previous >= 0)
                {
                    FacingQuad(previous, row, row + 1, previous + 1, sec.o);
                    FacingQuad(previous + 1, row + 1, row + 2, previous + 2, sec.o);
                    FacingQuad(previous + 3, row + 3, row + 4, previous + 4, -sec.o);
                }
                previous = row;
            }
        }

        /// <summary>Throws an opening's outline onto the road along the sunbeams, and softens its edge.</summary>
        void SunPatch(List<float> pillars, int i, Vector3 sunDirLevel)
        {
            mesher.owner = (pillars[i] + pillars[i + 1]) / 2f;
            Bay bay = MakeBay(pillars[i], pillars[i + 1]);
            // The first and the last support are piers, with a half width of their own.
            float a0 = HalfWidth(pier: i == 0), a1 = bay.len - HalfWidth(pier: i == pillars.Count - 2);
            // A sun almost in line with the opening or behind it throws no patch, nor does an
            // opening under half a metre.
            if (Vector3.Dot(sunDirLevel, bay.z) <= 0.02f || a1 - a0 < 0.5f) return;

            List<Vector2> outline = Opening(bay, a0, a1);
            Sec sec = Sample(mesher.owner);
            // The chord over 2 m and the cross slope span the plane that stands in for the road in
            // this bay.
            Vector3 forward = (Sample(mesher.owner + 1f).c - Sample(mesher.owner - 1f).c).Normalized();
            Vector3 planeN = Vector3.Cross(forward, (sec.r + Vector3.Up * (sec.cross * s)).Normalized()).Normalized();
            if (planeN.Y < 0f) planeN = -planeN;

            // Light must pass the outer and the inner face of the opening.
            List<Vector2> poly = Clip(Project(wOut), Project(wIn));
            // Clipping keeps the patch between the gutter and the foot of the pillars. The second
            // call flips the normal, and with it the offset's sign, to keep the lower side.
            poly = ClipHalf(poly, new(0f, 1f), -(sec.hwU + mesher.edges.gutterSetback));
            poly = ClipHalf(poly, new(0f, -1f), -(PillarIn(sec) - ShortOfPillars));
            if (poly.Count < 3 || Area(poly) < 0.05f) return;
            // Both come from the same polygon, so their corners match one to one, as LayPatch
            // needs. If either is null, the bay gets no patch.
            if (Offset(poly, Feather) is { } inner && Offset(poly, -Feather) is { } outer) LayPatch(inner, outer);

            List<Vector2> Project(float w) => EnsureCcw([.. outline.Select(point =>
            {
                // Follows the beam down to the plane: with a sun of 0.6 level and 0.8 up, a point
                // 4 m over a level road goes 5 m along the beam and lands 3 m away.
                Vector3 x = bay.G(point.X, w, point.Y), onRoad = x - sun * (Vector3.Dot(sec.c - x, planeN) / -Vector3.Dot(sun, planeN)) - sec.c;
                return new Vector2(Vector3.Dot(sec.t, onRoad), Vector3.Dot(sec.o, onRoad));
            })]);

            void LayPatch(List<Vector2> inside, List<Vector2> rim)
            {
                int i0 = mesher.vertices.Count, n = inside.Count, o0 = i0 + n;
                foreach (Vector2 p in inside) ShadeVert(OnRoad(p), Vector3.Up, 1f, 1f, patch: true);
                foreach (Vector2 p in rim) ShadeVert(OnRoad(p), Vector3.Up, 0f, 1f, patch: true);
                // A fan from the first corner fills the inside, which holds because the clipped
                // outline is convex. The ring around it fades from sun to none.
                for (int m = 2; m < n; m++) mesher.Tri(Sub.Shade, i0, i0 + m - 1, i0 + m, Vector3.Up);
                for (int m = 0; m < n; m++) FacingQuad(i0 + m, o0 + m, o0 + (m + 1) % n, i0 + (m + 1) % n, Vector3.Up);
            }

            Vector3 OnRoad(Vector2 p)
            {
                const float overShade = 0.005f;
                Vector3 level = sec.t * p.X + sec.o * p.Y;
                // Gives back the height that the flat outline lost, then lifts the point 5 mm over
                // the shade so that the two do not flicker.
                return sec.c + level + Vector3.Up * (ShadeLift + overShade - Vector3.Dot(level, planeN) / MathF.Max(planeN.Y, 0.2f));
            }
        }

        /// <summary>The hole between two pillars over the guard rail, with its rounded upper corners.</summary>
        List<Vector2> Opening(Bay bay, float a0, float a1)
        {
            // The radius is at most half the width, so in a narrow opening the two arcs meet in
            // the middle and do not cross.
            float r = MathF.Min((a1 - a0) / 2f, HaunchSize), centre = BeamBottom - r;
            List<Vector2> outline = [new(a0, EdgeAt(bay, a0) + GuardrailTop), new(a1, EdgeAt(bay, a1) + GuardrailTop)];
            // The right arc runs from 0 to 90 degrees and the left from 90 to 180, which carries
            // on counter-clockwise from the two lower corners.
            foreach (var (x, turn) in (ReadOnlySpan<(float, float)>)[(a1 - r, 0f), (a0 + r, Maths.Pi / 2f)])
            {
                for (int m = 0; m <= HaunchSegments; m++)
                {
                    var (sin, cos) = MathF.SinCos(m * Maths.Pi / 2f / HaunchSegments + turn);
                    outline.Add(new(x + r * cos, centre + r * sin));
                }
            }
            return outline;
        }

        static List<Vector2> Clip(List<Vector2> subject, List<Vector2> clip)
        {
            // Cuts the subject by each edge of the other polygon in turn, which is right for a
            // convex one with its inside to the left.
            for (int m = 0; m < clip.Count && subject.Count > 0; m++)
            {
                Vector2 inward = Inward(clip[(m + 1) % clip.Count] - clip[m]);
                subject = ClipHalf(subject, inward, Vector2.Dot(inward, clip[m]));
            }
            return subject;
        }

        static List<Vector2> ClipHalf(List<Vector2> poly, Vector2 normal, float offset)
        {
            List<Vector2> kept = [];
            for (int m = 0; m < poly.Count; m++)
            {
                Vector2 p = poly[m], q = poly[(m + 1) % poly.Count];
                float dp = Vector2.Dot(normal, p) - offset, dq = Vector2.Dot(normal, q) - offset;
                if (dp >= 0f) kept.Add(p);
                // Where an edge crosses the line, the crossing is added: distances of 1 and -3 put
                // it a quarter of the way along. Their signs differ, so the divisor is not zero.
                if (dp >= 0f != dq >= 0f) kept.Add(p + (q - p) * (dp / (dp - dq)));
            }
            return kept;
        }

        /// <summary>
        /// The shoelace sum, positive for counter-clockwise corners; EarClip reads the turn from
        /// its sign.
        /// </summary>
        static float Area(List<Vector2> p) => 0.5f * p.Select((point, m) => Cross(point, p[(m + 1) % p.Count])).Sum();

        /// <summary>Moves every edge inwards by so much, or outwards; nothing when little is left.</summary>
        static List<Vector2> Offset(List<Vector2> poly, float delta)
        {
            // Compared with squared distances, so corners within 1 cm count as one. Left in, they
            // would give edges without a usable direction.
            const float same = 1e-4f, MostSpike = 4f;
            List<Vector2> p = [];
            foreach (Vector2 point in poly)
            {
                if (p.Count == 0 || Vector2.DistanceSquared(point, p[^1]) > same) p.Add(point);
            }
            if (p.Count > 2 && Vector2.DistanceSquared(p[^1], p[0]) <= same) p.RemoveAt(p.Count - 1);
            if (p.Count <= 2) return null;

            List<Vector2> moved = [];
            for (int m = 0; m < p.Count; m++)
            {
                Vector2 before = p[(m + p.Count - 1) % p.Count], c = p[m], after = p[(m + 1) % p.Count];
                Vector2 na = Inward(c - before), nb = Inward(after - c);
                // Parallel edges have no crossing, and a sharp corner would shoot far out. Past
                // four times the offset, the corner moves along the mean of both normals instead.
                bool meet = Intersect(before + na * delta, c + na * delta, c + nb * delta, after + nb * delta, out Vector2 hit)
                    && Vector2.Distance(hit, c) < MostSpike * MathF.Abs(delta);
                moved.Add(meet ? hit : c + (na + nb).Normalized() * delta);
            }
            // An inset that leaves 0.01 square metres or less counts as nothing; an outset is not
            // tested.
            return delta > 0f && Area(moved) <= 0.01f ? null : moved;
        }

        static List<Vector2> EnsureCcw(List<Vector2> p)
        {
            // Reverses the list it was given and hands back that same list.
            if (Area(p) < 0f) p.Reverse();
            return p;
        }

        /// <summary>
        /// The left side of an edge, which is the inside when corners run counter-clockwise: an
        /// edge along X gives +Y.
        /// </summary>
        static Vector2 Inward(Vector2 edge) => new Vector2(-edge.Y, edge.X).Normalized();

        static bool Intersect(Vector2 a0, Vector2 a1, Vector2 b0, Vector2 b1, out Vector2 hit)
        {
            // Takes both edges as endless lines, so the hit may lie beyond their ends. A turn near
            // zero means parallel, and the caller then must not use the hit.
            float turn = Cross(a1 - a0, b1 - b0);
            bool meet = MathF.Abs(turn) >= 1e-6f;
            hit = meet ? a0 + (a1 - a0) * (Cross(b0 - a0, b1 - b0) / turn) : a1;
            return meet;
        }
    }
}
