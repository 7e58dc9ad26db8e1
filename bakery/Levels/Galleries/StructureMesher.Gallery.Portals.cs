namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    // The headwall over each end of a gallery, with its name plate.
    sealed partial class Gallery
    {
        const float HeadwallThickness = 0.6f, HeadwallAboveCap = 0.25f;
        const int CapFirst = 4;         // of the outline's points that follow the cap

        /// <param name="dir">-1 for the headwall at the gallery's start, which looks back, and 1 for the one at its end.</param>
        void Portal(float d, int dir)
        {
            mesher.owner = d;
            Sec front = Sample(d), back = Sample(d - HeadwallThickness * dir);
            Vector3 n = front.t * dir, o = front.o;
            Vector2[] outline = Outline(front);
            Vector3 F(int i) => P(front, outline[i].X, outline[i].Y);
            Vector3 B(int i) => P(back, outline[i].X, outline[i].Y);
            void Across(int i, int j, Vector3 hint, Cell cell, float shade) => Quad(F(i), F(j), B(j), B(i), hint, cell, o, shade);

            foreach (var (i, j, k) in EarClip(outline)) Face([F(i), F(j), F(k)], n, Cell.Stained, o, 0.3f);
            for (int k = CapFirst; k < CapFirst + CapSegments + 2; k++) Across(k, k + 1, Vector3.Up, Cell.Moss, OwnShade);
            Across(14, 15, o, Cell.Stained, OwnShade);
            // On a slope a hair is left between the headwall and the pier below, through which the sky would show.
            Across(15, 16, Vector3.Down, Cell.Stained, OwnShade);
            Across(0, 1, Vector3.Down, Cell.Pale, 0.55f);
            Quad(B(0), B(1), P(back, outline[1].X, H), P(back, PillarIn(front), H), -n, Cell.Pale, o, 0.55f);
            Across(CapFirst - 1, CapFirst, -o, Cell.Stained, 0.4f);
            NamePlate(front, n);
        }

        /// <summary>From the lintel along the hill's wall, back over the cap and down the pillars.</summary>
        Vector2[] Outline(in Sec front)
        {
            float lintel = H - LintelDrop, wallTop = front.eU + front.top, pillarOut = PillarIn(front) + PillarDepth;
            Vector2[] cap = CapProfile(front);
            return
            [
                new(PillarIn(front), lintel), new(WallU(front, lintel), lintel), new(WallU(front, wallTop), wallTop), new(cap[^1].X, wallTop),
                .. cap.Reverse().Select(point => point + new Vector2(0f, HeadwallAboveCap)),
                new(pillarOut, cap[0].Y + HeadwallAboveCap), new(pillarOut, ParapetTop), new(PillarIn(front), ParapetTop),
            ];
        }

        /// <summary>The atlas holds four plates in its lowest row, two by two.</summary>
        void NamePlate(in Sec front, Vector3 n)
        {
            const float proud = 0.05f, halfWidth = 1.3f, halfHeight = 0.325f, overLintel = 0.25f, hair = 0.002f;
            Vector3 centre = P(front, 0f, H - LintelDrop + overLintel + halfHeight) + n * proud, o = front.o;
            Vector3 side = Vector3.Cross(n, Vector3.Up).Normalized(), e = side * halfWidth, f = Vector3.Up * halfHeight;
            int slot = Math.Max(span.nameplate, 0);
            Vector2 low = new(slot % 2 * 0.5f + hair, CellSize - 0.125f * (slot / 2 + 1) + hair), size = new(0.5f - 2f * hair, 0.125f - 2f * hair);

            Vector3[] q = [centre - e - f, centre + e - f, centre + e + f, centre - e + f];
            int first = mesher.vertices.Count;
            foreach (var (point, corner) in q.Zip((Vector2[])[new(0f, 0f), new(1f, 0f), new(1f, 1f), new(0f, 1f)]))
                mesher.Vert(point, n, low + size * corner, default, new Color32(40, 0, 0, 255));
            bool forward = Vector3.Dot(n, Vector3.Cross(q[1] - q[0], q[2] - q[0])) > 0f;
            Fan(Sub.Gallery, first, q.Length, forward);

            Vector3 b = n * -proud;
            Quad(q[0], q[1], q[1] + b, q[0] + b, Vector3.Down, Cell.Joint, o, 0.5f);
            Quad(q[3], q[2], q[2] + b, q[3] + b, Vector3.Up, Cell.Joint, o, 0.2f);
            Quad(q[0], q[3], q[3] + b, q[0] + b, -side, Cell.Joint, o, 0.4f);
            Quad(q[1], q[2], q[2] + b, q[1] + b, side, Cell.Joint, o, 0.4f);
        }

        /// <summary>Cuts a simple polygon into triangles, given by the numbers of their corners.</summary>
        static List<(int, int, int)> EarClip(IReadOnlyList<Vector2> poly)
        {
            List<int> idx = [.. Enumerable.Range(0, poly.Count)];
            List<(int, int, int)> result = [];
            float turn = Area([.. poly]) < 0f ? -1f : 1f;
            while (idx.Count > 3)
            {
                int ear = Enumerable.Range(0, idx.Count).FirstOrDefault(IsEar, -1);
                if (ear < 0) return result;
                result.Add(Around(ear));
                idx.RemoveAt(ear);
            }
            if (idx.Count == 3) result.Add((idx[0], idx[1], idx[2]));
            return result;

            (int, int, int) Around(int k) => (idx[(k + idx.Count - 1) % idx.Count], idx[k], idx[(k + 1) % idx.Count]);

            bool IsEar(int k)
            {
                var (prev, cur, next) = Around(k);
                Vector2 a = poly[prev], b = poly[cur], c = poly[next];
                if (turn * Cross(b - a, c - a) <= 1e-6f) return false;
                return !idx.Exists(i => i != prev && i != cur && i != next && InTri(poly[i], a, b, c));
            }
        }

        static float Cross(Vector2 a, Vector2 b) => a.X * b.Y - a.Y * b.X;

        /// <summary>Points on the rim count as inside.</summary>
        static bool InTri(Vector2 p, Vector2 a, Vector2 b, Vector2 c)
        {
            float d1 = Cross(p - b, a - b), d2 = Cross(p - c, b - c), d3 = Cross(p - a, c - a);
            return MathF.Min(d1, MathF.Min(d2, d3)) >= 0f || MathF.Max(d1, MathF.Max(d2, d3)) <= 0f;
        }
    }
}
