/*
 * Spreads flat artwork over a bent skin by giving the welded points near an anchor their places in
 * the artwork's plane. TryBegin fixes the plane and seeds the corners of the anchor's triangle,
 * Walk settles points outwards along the edges, and AssignUVs carries the plane from point to
 * point in the order Walk left behind. BridgeIslands may then seed detached pieces, which need
 * another Walk and an AssignUVs that starts at the index it last returned. The point table, queue
 * and settling order are shared by these steps and not reset, so an instance serves one layout.
 */
namespace Vantor.Car.Decals;

public static partial class GeodesicDecalGenerator
{
    /// <summary>Where the points of the skin come to lie in the artwork's plane.</summary>
    sealed class Layout(SurfaceData surface, ShapedSurface? shape)
    {
        readonly Vector3[] places = shape?.WeldPos ?? surface.WeldPos, normals = shape?.WeldNormal ?? surface.WeldNormal;
        readonly Point[] points = new Point[surface.WeldPos.Length];
        /// <summary>
        /// A point may wait here more than once: a shorter way adds a new entry and leaves the old
        /// one in place.
        /// </summary>
        readonly PriorityQueue<int, float> ahead = new(256);
        readonly List<int> order = new(256);

        Vector3 anchor, normal, right, up;
        Vector2 half;
        float reach;

        struct Point
        {
            public float Distance;
            /// <summary>
            /// A length along right and up from the anchor, so (0, 0) is the artwork's middle, not
            /// a corner.
            /// </summary>
            public Vector2 Uv;
            public Vector3 Right, Up;
            public bool IsReached, IsSettled, HasUv;
        }

        public bool Has(int point) => points[point].HasUv;
        public Vector2 UvOf(int point) => points[point].Uv;
        public Vector3 RightOf(int point) => points[point].HasUv ? points[point].Right : Vector3.Right;

        /// <summary>Sets up the artwork's plane and lays out the corners of the triangle that it is fixed to.</summary>
        public bool TryBegin(ReadOnlySpan<int> corners, in DecalRequest request)
        {
            Vector3 a = PlaceOf(corners[0]), b = PlaceOf(corners[1]), c = PlaceOf(corners[2]);
            Vector3 face = Vector3.Cross(b - a, c - a);
            // Negated so that a NaN fails here too, along with a triangle too thin to give a
            // normal.
            if (!(face.LengthSquared() >= NoDirection)) return false;

            float sum = request.Barycentric.X + request.Barycentric.Y + request.Barycentric.Z;
            // Weights need not add up to 1: (2, 1, 1) becomes (0.5, 0.25, 0.25). With next to no
            // sum the anchor falls on the first corner.
            Vector3 weights = sum < 1e-5f ? Vector3.UnitX : request.Barycentric / sum;
            anchor = a * weights.X + b * weights.Y + c * weights.Z;
            normal = Vector3.Normalize(face);
            right = Turn.About(normal, request.RotationDegrees) * GeneratorZeroTangent(normal);
            up = Vector3.Cross(right, normal);
            half = new Vector2(Math.Max(request.Width, Smallest), Math.Max(request.Height, Smallest)) / 2;
            // Scales with half the diagonal: a 0.6 by 0.8 artwork has half sizes 0.3 and 0.4, so
            // the reach is WalkReach times 0.5.
            reach = WalkReach * half.Length();
            foreach (int corner in corners)
            {
                if (!points[surface.Weld[corner]].HasUv) Seed(surface.Weld[corner]);
            }
            return anchor.IsFinite() && float.IsFinite(reach);
        }

        /// <summary>Settles the points in reach, nearest first.</summary>
        public void Walk()
        {
            while (ahead.TryDequeue(out int index, out float distance))
            {
                ref Point point = ref points[index];
                // Drops entries that a shorter way has overtaken, so a point enters the order at
                // its least distance.
                if (point.IsSettled || distance > point.Distance) continue;
                point.IsSettled = true;
                order.Add(index);
                int[] neighbours = surface.WeldAdjacency[index];
                Vector3 place = places[index];
                // A point out of reach is still followed if one of its edges is long enough to
                // span back. With a reach of 1, a point at 1.5 with an edge of 0.8 goes on, as 0.7
                // is within reach.
                if (distance > reach && distance - LongestEdge(place, neighbours) > reach) continue;
                foreach (int neighbour in neighbours)
                {
                    ref Point next = ref points[neighbour];
                    float length = distance + Vector3.Distance(place, places[neighbour]);
                    if (next.IsSettled || next.IsReached && length >= next.Distance) continue;
                    (next.Distance, next.IsReached) = (length, true);
                    ahead.Enqueue(neighbour, length);
                }
            }
        }

        /// <summary>Carries the artwork's plane outwards, point by point. Answers where the next pass begins.</summary>
        public int AssignUVs(int from)
        {
            for (int i = from; i < order.Count; i++)
            {
                ref Point point = ref points[order[i]];
                if (point.HasUv) continue;
                Vector2 uv = Vector2.Zero;
                float total = 0;
                int donor = -1;
                foreach (int neighbour in surface.WeldAdjacency[order[i]])
                {
                    ref Point known = ref points[neighbour];
                    if (!known.HasUv) continue;
                    Vector3 edge = places[order[i]] - places[neighbour];
                    float weight = 1 / Math.Max(edge.Length(), 1e-5f);
                    // Each known neighbour guesses the place by measuring the edge along its own
                    // axes, and near ones count more. Guesses of 0.10 over an edge of 0.1 and 0.16
                    // over one of 0.2 weigh 10 and 5, which gives 0.12.
                    uv += weight * (known.Uv + new Vector2(Vector3.Dot(edge, known.Right), Vector3.Dot(edge, known.Up)));
                    total += weight;
                    if (donor < 0 || known.Distance < points[donor].Distance) donor = neighbour;
                }
                // Without a known neighbour the total is 0 too, so this also keeps the division
                // below from failing.
                if (donor < 0) continue;
                var turn = Turn.FromTo(normals[donor], normals[order[i]]);
                point.Uv = uv / total;
                // The axes come from the one neighbour nearest the anchor, not from an average,
                // and are turned by the bend between the two normals to stay on the skin.
                point.Right = turn * points[donor].Right;
                point.Up = turn * points[donor].Up;
                point.HasUv = true;
            }
            return order.Count;
        }

        /// <summary>Lays out pieces of the body that no edge leads to, but that lie beside the anchor and face the same way.</summary>
        public bool BridgeIslands()
        {
            bool found = false;
            for (int i = 0; i + 2 < surface.Triangles.Length; i += 3)
            {
                int a = surface.Weld[surface.Triangles[i]], b = surface.Weld[surface.Triangles[i + 1]];
                int c = surface.Weld[surface.Triangles[i + 2]];
                if (points[a].HasUv && points[b].HasUv && points[c].HasUv || !LiesBeside(places[a], places[b], places[c])) continue;
                foreach (int point in (ReadOnlySpan<int>)[a, b, c])
                {
                    if (points[point].HasUv) continue;
                    // Replaces the whole entry, which clears IsSettled and lets the next Walk
                    // start from this point.
                    Seed(point);
                    found = true;
                }
            }
            return found;
        }

        bool LiesBeside(Vector3 a, Vector3 b, Vector3 c)
        {
            (a, b, c) = (a - anchor, b - anchor, c - anchor);
            Vector3 depths = new(Vector3.Dot(normal, a), Vector3.Dot(normal, b), Vector3.Dot(normal, c));
            if (Vector3.Abs(depths).Largest > BridgeDepth) return false;
            Vector3 x = new(Vector3.Dot(right, a), Vector3.Dot(right, b), Vector3.Dot(right, c));
            Vector3 y = new(Vector3.Dot(up, a), Vector3.Dot(up, b), Vector3.Dot(up, c));
            // Rejects a triangle wholly past one side of the artwork. With a half width of 0.5,
            // corners at 0.6, 0.7 and 0.9 give a largest -x of -0.6, below -0.5.
            if (x.Largest < -half.X || (-x).Largest < -half.X || y.Largest < -half.Y || (-y).Largest < -half.Y) return false;
            Vector3 face = Vector3.Cross(b - a, c - a);
            // Compares the cosine of the angle between the normals with BridgeFacing, multiplied
            // out so that a triangle without area causes no division by zero.
            return Vector3.Dot(normal, face) >= BridgeFacing * face.Length();
        }

        void Seed(int index)
        {
            Vector3 off = places[index] - anchor;
            var turn = Turn.FromTo(normal, normals[index]);
            // There is no path of edges to follow here, so distance and place are taken straight
            // from the anchor, the place by projection onto its plane.
            points[index] = new Point
            {
                Distance = off.Length(),
                Uv = new Vector2(Vector3.Dot(right, off), Vector3.Dot(up, off)),
                Right = turn * right,
                Up = turn * up,
                IsReached = true,
                HasUv = true,
            };
            ahead.Enqueue(index, points[index].Distance);
        }

        float LongestEdge(Vector3 place, int[] neighbours)
        {
            float longest = 0;
            foreach (int neighbour in neighbours) longest = Math.Max(longest, Vector3.Distance(place, places[neighbour]));
            return longest;
        }

        Vector3 PlaceOf(int corner) => shape == null ? surface.Vertices[corner] : shape.WeldPos[surface.Weld[corner]];
    }
}
