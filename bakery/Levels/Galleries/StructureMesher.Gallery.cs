namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    /// <summary>
    /// One rock shed: a roof from the retaining wall on the hill's side of the road to a row of pillars on the valley's side. A point
    /// of its cross-section is given by u, metres from the road's middle towards the valley, and z, metres above it.
    /// </summary>
    sealed partial class Gallery
    {
        const float ShortestGallery = 20f;
        const float PillarInset = 0.45f, PillarDepth = 0.8f, PillarWidth = 0.7f, PierWidth = 1.4f;
        const float SlabThickness = 0.55f, LintelDrop = 0.35f;

        readonly StructureMesher mesher;
        readonly StructureSpans.Span span;
        readonly int s;                 // the valley's side
        readonly Vector3 sun;           // towards it
        readonly float H, spacing;      // the soffit's height, and the metres between pillars
        readonly int lampEvery;

        public Gallery(StructureMesher mesher, in StructureSpans.Span span)
        {
            (this.mesher, this.span, s) = (mesher, span, span.side >= 0 ? Sides.Right : Sides.Left);
            StructureStyle style = mesher.style;
            (H, spacing) = (MathF.Max(style.galleryClearance, 4.5f), MathF.Max(style.pillarSpacing, 2.5f));
            lampEvery = Math.Max(style.lampEveryBays, 1);
            var (high, level) = MathF.SinCos(Maths.Clamp(style.sunElevation, 10f, 80f) * Maths.Deg2Rad);
            var (east, north) = MathF.SinCos(style.sunAzimuth * Maths.Deg2Rad);
            sun = new Vector3(east * level, high, north * level);
        }

        /// <summary>The section at one distance. Offsets and heights are those of the road's edges and of the hill's retaining wall.</summary>
        record struct Sec(float d, Vector3 c, Vector3 t, Vector3 r, Vector3 o)
        {
            public float hwV, hwU;              // half widths towards the valley and the hill
            public float eV, eU, cross;         // heights of the two edges, and the rise per metre towards the valley
            public float ditchW, outer, top;    // the wall's foot and top, from the hill's edge, and its height
            public float crown, hill;           // the back of the wall, and how far the built ground reaches
        }

        public void Build()
        {
            if (span.end - span.start < ShortestGallery) return;
            List<float> pillars = PillarStations();
            ValleyFrame(pillars);
            Roof();
            Portal(span.start, -1);
            Portal(span.end, 1);
            ShadeRoad(pillars);
            if (span.lamps != NoLamps) Lamps(pillars);
        }

        Sec Sample(float d)
        {
            Station st = mesher.At(d);
            EdgeStyle edges = mesher.edges;
            Vector3 right = Level(st.right);
            float cross = st.across.Y * s, wall = st.Wall(-s), hwU = st.Width(-s), outer = edges.wallFootSetback + edges.wallBatter * wall;
            return new Sec(d, st.center, Level(st.forward), right, right * s)
            {
                hwV = st.Width(s),
                hwU = hwU,
                cross = cross,
                eV = cross * st.Width(s),
                eU = -cross * hwU,
                ditchW = edges.wallFootSetback,
                outer = outer,
                top = wall,
                crown = edges.wallCap + hwU + outer,
                hill = st.EdgeOut(-s) - 1f,
            };
        }

        static Vector3 P(in Sec x, float u, float z) => x.c + x.o * u + Vector3.Up * z;

        static Vector3 Level(Vector3 v) => v.Flat.NormalizedOr(Vector3.UnitZ);

        /// <summary>The face of the retaining wall, which leans back, at a height.</summary>
        static float WallU(in Sec x, float z) => -(x.hwU + x.ditchW + (x.outer - x.ditchW) * (z - x.eU) / MathF.Max(x.top, 0.01f));

        static float PillarIn(in Sec x) => x.hwV + PillarInset;

        static float PillarMid(in Sec x) => PillarIn(x) + PillarDepth / 2f;

        static float RoadZ(in Sec x, float u) => u >= x.hwV ? x.eV : u <= -x.hwU ? x.eU : x.cross * u;

        /// <summary>Pillars stand evenly along their own line, not along the road.</summary>
        List<float> PillarStations()
        {
            const float walkStep = 0.5f;
            Vector3 OnLine(float d)
            {
                Sec section = Sample(d);
                return P(section, PillarMid(section), 0f).Flat;
            }
            float Scale(float d) => MathF.Max(Vector3.Distance(OnLine(d + 1f), OnLine(d)), 0.2f);

            float first = span.start + PierWidth / 2f / Scale(span.start), last = span.end - PierWidth / 2f / Scale(span.end - 1f);
            List<float> walk = [first], length = [0f];
            for (int step = 1; walk[^1] < last; step++)
            {
                walk.Add(MathF.Min(first + step * walkStep, last));
                length.Add(length[^1] + Vector3.Distance(OnLine(walk[^1]), OnLine(walk[^2])));
            }
            int bays = Math.Max(1, Maths.RoundToInt(length[^1] / spacing));
            List<float> pillars = [];
            for (int i = 0, k = 0; i <= bays; i++)
            {
                float target = length[^1] * i / bays;
                while (k < walk.Count - 2 && length[k + 1] < target) k++;
                pillars.Add(Maths.Lerp(walk[k], walk[k + 1], Maths.InverseLerp(length[k], length[k + 1], target)));
            }
            return pillars;
        }

        /// <summary>The stretch between two pillars, as a straight frame of its own.</summary>
        readonly record struct Bay(Sec a, Sec b, Vector3 q0, Vector3 x, Vector3 z, float len)
        {
            /// <param name="along">Metres along the pillars' line from the first one.</param>
            /// <param name="w">Metres from that line towards the valley.</param>
            /// <param name="h">Metres above the road's middle.</param>
            public Vector3 G(float along, float w, float h) => (q0 + x * along + z * w).WithY(Lerp(a.c.Y, b.c.Y, along) + h);

            public float Lerp(float v0, float v1, float along) => v0 + (v1 - v0) * along / MathF.Max(len, 0.01f);
        }

        Bay MakeBay(float da, float db)
        {
            Sec a = Sample(da), b = Sample(db);
            Vector3 q0 = P(a, PillarMid(a), 0f), run = P(b, PillarMid(b), 0f) - q0, x = Level(run), z = new(-x.Z, 0f, x.X);
            return new Bay(a, b, q0, x, Vector3.Dot(z, a.o + b.o) < 0f ? -z : z, run.Flat.Length());
        }

        /// <summary>A fixed value from 0 to 1 for each number and gallery.</summary>
        float Hash(int key)
        {
            uint h = ((uint)key ^ span.nameHash) * 16777619;
            h = (h ^ h >> 13) * 0x5BD1E995;
            return (h & 0xFFFFFF ^ h >> 15) / 16777216f;
        }
    }
}
