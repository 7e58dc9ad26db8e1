/*
 * Places flat lamps in the middle of chosen bays between the pillars, and draws the light they
 * throw. GalleryLampPositions gathers the lamp points of the level's lit galleries, while Lamps
 * builds the meshes of one gallery. Both choose their bays through LampStations, so points and
 * meshes agree as long as the pillar stations do. At each station Lamps sets the mesher's owner,
 * then adds the housing with its lens, the pool on the road and the splash on the ceiling.
 */
namespace Vantor.Bakery.Levels;

public sealed partial class StructureMesher
{
    /// <summary>The middles of all gallery lamps of the level.</summary>
    public static List<Vector3> GalleryLampPositions(LevelGeometry g, RoadSurfaceContext ctx, StructureStyle style, EdgeStyle edges)
    {
        List<Vector3> lamps = [];
        if (style == null || edges == null) return lamps;
        var mesher = new StructureMesher(g, ctx, style, edges, 0f, 0f);
        foreach (StructureSpans.Span span in StructureSpans.All.Where(span => span.kind == StructureKind.Gallery && span.lamps != NoLamps))
        {
            // One mesher serves all spans, so GatherAround has to succeed for a span before its
            // Gallery is made. AddRange walks the lazy LampCentres at once, before the next span
            // is gathered.
            if (mesher.GatherAround(span)) lamps.AddRange(new Gallery(mesher, span).LampCentres());
        }
        return lamps;
    }

    // Flat lamps under the roof, with a pool of light on the road and a splash on the ceiling.
    sealed partial class Gallery
    {
        const float LampLength = 1.4f, LampWidth = 0.45f, LampHeight = 0.16f, PoolSize = 6f, SplashSize = 3f;
        const int Spokes = 16;

        static readonly float[] PoolRing = [0.15f, 0.3f, 0.5f, 0.7f, 0.85f, 1f];    // of the pool's half size
        /// <summary>
        /// Paired with PoolRing by position, so both need the same length: LightPool finds its
        /// vertices by PoolRing.Length. The last 0 lets the rim fade out.
        /// </summary>
        static readonly byte[] PoolAlpha = [184, 125, 64, 23, 6, 0];

        /// <summary>The middles of the bays that have a lamp.</summary>
        IEnumerable<float> LampStations(List<float> pillars)
        {
            // Starting half a step in spreads the unlit bays over both ends: with lampEvery 3 and
            // eight pillars, bays 1 and 4 of 0 to 6 get a lamp.
            for (int i = lampEvery / 2; i + 1 < pillars.Count; i += lampEvery) yield return (pillars[i] + pillars[i + 1]) / 2f;
        }

        /// <summary>
        /// The height is that of the housing's underside, where Lamp puts its lower plate.
        /// </summary>
        public IEnumerable<Vector3> LampCentres() => LampStations(PillarStations()).Select(along => P(Sample(along), 0f, H - LampHeight));

        void Lamps(List<float> pillars)
        {
            foreach (float a in LampStations(pillars))
            {
                mesher.owner = a;
                Sec sec = Sample(a);
                Lamp(sec);
                LightPool(sec, PoolSize, ceiling: false);
                LightPool(sec, SplashSize, ceiling: true);
            }
        }

        void Lamp(Sec sec)
        {
            const float rim = 0.04f, underHousing = 0.01f, x = LampLength / 2f, w = LampWidth / 2f;
            Vector3 L(float along, float across, float z) => P(sec, across, z) + sec.t * along;
            void Plate(float halfLength, float halfWidth, float z, Cell cell, float shade, Sub sub) =>
                Quad(L(-halfLength, -halfWidth, z), L(halfLength, -halfWidth, z), L(halfLength, halfWidth, z), L(-halfLength, halfWidth, z),
                    Vector3.Down, cell, sec.o, shade, sub);

            float d = H - LampHeight;
            // The mirrored side winds its corners the other way round, which Face sets right from
            // the hint.
            foreach (int side in Sides.Both)
            {
                Quad(L(-x, w * side, d), L(x, w * side, d), L(x, w * side, H), L(-x, w * side, H), sec.o * side, Cell.Housing, sec.o, 0.45f);
                Quad(L(x * side, -w, d), L(x * side, w, d), L(x * side, w, H), L(x * side, -w, H), sec.t * side, Cell.Housing, sec.o, 0.45f);
            }
            // The lens hangs 1 cm below the housing's plate, as two plates in one plane would
            // flicker.
            Plate(x - rim, w - rim, d - underHousing, Cell.Lens, 0f, Sub.GalleryLampLens);
            Plate(x, w, d, Cell.Housing, 0.5f, Sub.Gallery);
        }

        /// <summary>A soft disc that bends with the road and is squeezed between the wall and the pillars.</summary>
        void LightPool(Sec sec, float size, bool ceiling)
        {
            const float underCeiling = 0.03f, overRoad = 0.04f, stretch = 1.15f;
            // Across the road, u is negative towards the hill and positive towards the pillars.
            float uLo = ceiling ? WallU(sec, H) + 0.3f : -(sec.hwU + mesher.edges.gutterSetback);
            float uHi = PillarIn(sec) + (ceiling ? 0.2f : -ShortOfPillars), half = size / 2f;
            Vector3 n = ceiling ? Vector3.Down : Vector3.Up;

            int centre = mesher.Vert(Point(0f, 0f), n, default, default), rings = PoolRing.Length;
            // Vertices lie spoke by spoke after the centre, six to a spoke; the remainder joins
            // spoke 16 to spoke 0 and so closes the disc.
            int Ring(int spoke, int ring) => centre + 1 + spoke % Spokes * rings + ring;
            for (int k = 0; k < Spokes; k++)
            {
                var (sin, cos) = MathF.SinCos(k * Maths.Tau / Spokes);
                foreach (var (share, alpha) in PoolRing.Zip(PoolAlpha))
                    mesher.Vert(Point(stretch * half * cos * share, half * sin * share), n, default, default, new Color32(255, 255, 255, alpha));
            }
            for (int k = 0; k < Spokes; k++)
            {
                mesher.Tri(Sub.NightGlow, centre, Ring(k, 0), Ring(k + 1, 0), n);
                for (int m = 0; m + 1 < rings; m++)
                {
                    mesher.Tri(Sub.NightGlow, Ring(k, m), Ring(k, m + 1), Ring(k + 1, m + 1), n);
                    mesher.Tri(Sub.NightGlow, Ring(k, m), Ring(k + 1, m + 1), Ring(k + 1, m), n);
                }
            }

            Vector3 Point(float along, float u)
            {
                Sec at = Sample(sec.d + along);
                // A point beyond a limit is pushed back onto it but keeps its alpha, so the glow
                // ends hard at the wall instead of fading.
                float b = Maths.Clamp(u, uLo, uHi);
                return P(at, b, ceiling ? H - underCeiling : RoadZ(at, b) + overRoad);
            }
        }
    }
}
