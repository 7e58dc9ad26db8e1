/*
 * Builds the gallery's ceiling and the planted earth above it. Roof first lays the soffit in rows
 * that follow the texture's repeats, with a sloped chamfer along the hill's wall, and then walks
 * the span again in steps of its own to lay the cap and strew shrubs on it. Neighbouring rows
 * share a section, so their edges meet. CapProfile gives the cap's outline at a section, and the
 * headwalls take the same outline. BlockRoof is a plainer way in that lays flat quads alone.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    // The roof: a soffit seen from the road, and above it a cap of earth with shrubs that runs on into the hill.
    sealed partial class Gallery
    {
        const float CapAboveSlab = 0.72f, CapBulge = 0.35f, CapIntoHill = 3f, CapHillRise = 1.8f, CapOverCrown = 0.9f, CapLumps = 0.18f;
        const float StepAlong = 2f, SoffitStep = 1.5f, SoffitShade = 0.7f, WallHaunch = 0.6f, ShrubShare = 0.34f;
        /// <summary>
        /// Portal counts on this number: its corners 14, 15 and 16 follow four points of the lintel
        /// and wall and the ten of the cap's profile.
        /// </summary>
        const int CapSegments = 8;

        void Roof()
        {
            Soffit();
            float length = span.end - span.start;
            // Rounding up keeps rows at 2 m or less: a span of 15 m gets 8 rows of 1.875 m. At
            // least one row also keeps the division below from meeting zero.
            int rows = Math.Max(1, Maths.CeilToInt(length / StepAlong));
            Sec prev = Sample(span.start);
            for (int i = 1; i <= rows; i++)
            {
                Sec cur = Sample(span.start + length * i / rows);
                mesher.owner = (prev.d + cur.d) / 2f;
                Vector2[] a = CapProfile(prev), b = CapProfile(cur);
                for (int k = 0; k + 1 < a.Length; k++)
                    CapQuad(P(prev, a[k].X, a[k].Y), P(cur, b[k].X, b[k].Y), P(cur, b[k + 1].X, b[k + 1].Y), P(prev, a[k + 1].X, a[k + 1].Y), prev.o);
                for (int k = 1; k <= CapSegments; k++) PlantShrub(31 * (i - 1) + k - 1, P(prev, a[k].X, a[k].Y), P(cur, b[k].X, b[k].Y), prev.o);
                prev = cur;
            }
        }

        /// <summary>The soffit alone, from the hill's wall to the pillars.</summary>
        public void BlockRoof()
        {
            // Each row is paired with the next, so fewer than two rows give no roof.
            List<float> rows = mesher.Rows(span.start, span.end);
            foreach (var (from, to) in rows.Zip(rows.Skip(1)))
            {
                Sec a = Sample(from), b = Sample(to);
                Quad(P(a, WallU(a, H), H), P(b, WallU(b, H), H), P(b, PillarIn(b), H), P(a, PillarIn(a), H), Vector3.Down, Cell.Pale, a.o);
            }
        }

        void Soffit()
        {
            const float sliver = 0.05f, intoWall = 0.3f, intoBeam = 0.25f;
            List<float> rows = [span.start];
            // Rows break at multiples of 1.5 m, half a texture repeat, so a repeat's border falls
            // on a row's edge. Multiples within 5 cm of either end are dropped to avoid slivers.
            for (float d = MathF.Ceiling(span.start / SoffitStep) * SoffitStep; d < span.end - sliver; d += SoffitStep)
            {
                if (d > span.start + sliver) rows.Add(d);
            }
            rows.Add(span.end);

            for (int row = 1; row < rows.Count; row++)
            {
                Sec prev = Sample(rows[row - 1]), cur = Sample(rows[row]);
                mesher.owner = (prev.d + cur.d) / 2f;
                // Measuring from the row's middle gives an end that lies on a border 3 and not 0:
                // a row from 4.5 to 6 runs from 1.5 to 3. After a dropped sliver the value can
                // fall just outside the repeat, and TiledFace clamps it.
                float ca = InTile(prev.d, mesher.owner), cb = InTile(cur.d, mesher.owner);
                float hillA = WallU(prev, H) - intoWall, hillB = WallU(cur, H) - intoWall;
                float valleyA = PillarIn(prev) + intoBeam, valleyB = PillarIn(cur) + intoBeam;
                // Cuts span the width that both sections have in common, so the inner ones run
                // straight along the road.
                List<float> cuts = TileCuts(MathF.Max(hillA, hillB), MathF.Min(valleyA, valleyB));
                for (int j = 0; j + 1 < cuts.Count; j++)
                {
                    // Only the outermost pieces follow each section's own ends.
                    bool firstPiece = j == 0, lastPiece = j == cuts.Count - 2;
                    float middle = (cuts[j] + cuts[j + 1]) / 2f;
                    float pl = firstPiece ? hillA : cuts[j], ql = firstPiece ? hillB : cuts[j];
                    float pr = lastPiece ? valleyA : cuts[j + 1], qr = lastPiece ? valleyB : cuts[j + 1];
                    TiledFace(Vector3.Down, Cell.Pale, SoffitShade, (P(prev, pl, H), new(ca, InTile(pl, middle))), (P(cur, ql, H), new(cb, InTile(ql, middle))),
                        (P(cur, qr, H), new(cb, InTile(qr, middle))), (P(prev, pr, H), new(ca, InTile(pr, middle))));
                }
                Chamfer(prev, cur, ca, cb, starts: row == 1, ends: row == rows.Count - 1);
            }
        }

        /// <summary>The slope where the soffit meets the hill's wall.</summary>
        void Chamfer(in Sec prev, in Sec cur, float ca, float cb, bool starts, bool ends)
        {
            const float intoWall = 0.05f, behindHeadwall = 0.05f;
            Vector3 Low(in Sec x) => P(x, WallU(x, H - WallHaunch) - intoWall, H - WallHaunch);
            Vector3 High(in Sec x) => P(x, WallU(x, H) + WallHaunch, H);
            Vector3 Corner(in Sec x) => P(x, WallU(x, H) - intoWall, H);

            Vector3 a = Low(prev), b = Low(cur), c = High(cur), d = High(prev);
            // Texture metres count down from the upper edge, so the soffit's side gets 0 and the
            // wall's side the slope's length. Taken at the first section, it serves both.
            float slope = Vector3.Distance(a, d);
            TiledFace((prev.o + Vector3.Down).Normalized(), Cell.Pale, RibBottomShade, (a, new(ca, slope)), (b, new(cb, slope)), (c, new(cb, 0f)), (d, new(ca, 0f)));
            if (starts) End(a, d, Corner(prev), -prev.t, prev.o);
            if (ends) End(b, c, Corner(cur), cur.t, cur.o);

            // In the headwall's own plane it would show through as a pale triangle.
            void End(Vector3 low, Vector3 high, Vector3 corner, Vector3 outwards, Vector3 o)
            {
                Vector3 back = outwards * -behindHeadwall;
                Face([low + back, high + back, corner + back], outwards, Cell.Pale, o, RibSideShade);
            }
        }

        /// <summary>The earth's surface from behind the parapet over the top of the hill's wall and into the hill.</summary>
        Vector2[] CapProfile(in Sec x)
        {
            const float intoParapet = 0.05f, leastBehindCrown = 0.5f;
            // The heights run from above the slab at the parapet to above the crown of the hill's
            // wall.
            float from = PillarMid(x) + wOut - ParapetThickness + intoParapet, low = SlabTop + CapAboveSlab, high = x.eU + x.top + CapOverCrown;
            var profile = new Vector2[CapSegments + 2];
            for (int i = 0; i <= CapSegments; i++)
            {
                // Bulge and lumps are zero at both ends, so the cap meets parapet and crown at
                // fixed heights. The noise depends on the distance along the road, which gives the
                // same lumps each time a section is asked for.
                float f = (float)i / CapSegments, lumps = i is 0 or CapSegments ? 0f : (2f * Noise.Perlin(x.d * 0.23f, i * 1.7f) - 1f) * CapLumps;
                profile[i] = new(Maths.Lerp(from, -x.crown, f), Maths.SmoothStep(low, high, f) + CapBulge * MathF.Sin(Maths.Pi * f) + lumps);
            }
            // The last point goes 3 m behind the crown but not past the hill, and at least 0.5 m
            // in any case: crown 6 and hill 8 give -8, while hill 6.2 gives -6.5.
            profile[^1] = new(MathF.Min(MathF.Max(-x.crown - CapIntoHill, -x.hill), -x.crown - leastBehindCrown), high + CapHillRise);
            return profile;
        }

        void CapQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 o)
        {
            // One shade for both triangles hides the diagonal. It is worked out here because
            // ShadeOf gives 0 to whatever faces up; level ground gets 0.25, and a slope towards
            // the valley less.
            Vector3 n = Vector3.Cross(b - a, d - a).Normalized();
            float shade = Maths.Clamp01(0.25f - 0.3f * Vector3.Dot(o, n.Y < 0f ? -n : n));
            // The four corners seldom lie in one plane, so the quad is laid as two flat triangles.
            Face([a, b, c], Vector3.Up, Cell.Cap, o, shade);
            Face([a, c, d], Vector3.Up, Cell.Cap, o, shade);
        }

        void PlantShrub(int key, Vector3 from, Vector3 to, Vector3 o)
        {
            // The draws depend on the key alone, so a rebuild plants the same shrubs. The luck
            // that passed the test also sets the turn.
            float luck = Hash(key + 32), size = Hash(key + 45);
            if (luck > ShrubShare) return;
            Vector3 at = Vector3.Lerp(from, to, Hash(key + 39));
            Shrub(at, 0.8f + 1.3f * size, 0.3f * size + 0.9f * size * Hash(key + 49) + 0.5f, 6.28f * luck, o);
        }

        void Shrub(Vector3 at, float radius, float height, float turn, Vector3 o)
        {
            const int corners = 6;
            // The lower ring sits 0.15 m under the ground point, so that no gap shows on a slope.
            // The upper ring is turned by 0.5 radians, about half a corner, which makes the sides
            // a zigzag of triangles.
            Vector3 Around(float angle, float reach, float rise) => at + new Vector3(MathF.Cos(angle) * reach, rise, MathF.Sin(angle) * reach);
            Vector3 Low(int i) => Around(i % corners * Maths.Tau / corners + turn, radius, -0.15f);
            Vector3 High(int i) => Around(i % corners * Maths.Tau / corners + turn + 0.5f, 0.7f * radius, 0.62f * height);

            for (int i = 0; i < corners; i++)
            {
                Leaf(Low(i), Low(i + 1), High(i));
                Leaf(Low(i + 1), High(i + 1), High(i));
                Face([High(i), High(i + 1), at + Vector3.Up * height], Vector3.Up, Cell.Shrub, o);
            }
            // The way from the foot to the triangle's middle serves as the hint, which turns the
            // leaf outwards.
            void Leaf(Vector3 a, Vector3 b, Vector3 c) => Face([a, b, c], ((a + b + c) / 3f - at).Normalized(), Cell.Shrub, o);
        }
    }
}
