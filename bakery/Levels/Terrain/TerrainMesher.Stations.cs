/*
 * Turns the road's samples into cross-sections that the ground is measured from. MakeStation
 * copies one sample of the geometry, and Between blends two stations. At does so within the
 * stations prepared for the sector, while Probe makes its own two from the geometry and so reaches
 * the whole road. The two differ in what they blend: At also interpolates the rise, wall and drop
 * heights, which Probe takes from the earlier sample. Sides are -1 for left and 1 for right
 * throughout.
 */
namespace Vantor.Bakery.Levels;

// The road as the terrain sees it.
public sealed partial class TerrainMesher
{
    /// <summary>One cross-section of the road. Heights of 0 stand for the style's own.</summary>
    public struct Station
    {
        /// <summary>
        /// The vector across may tilt with the road; Out flattens it, and Edge uses it as it is.
        /// </summary>
        public Vector3 center, forward, right, across;
        public float wl, wr;                // asphalt
        public float along;
        public float edgeL, edgeR;          // forest edge
        public float riseL, riseR, wallL, wallR, dropL, dropR;
        public float flatL, flatR;          // clear band past the asphalt
        public float shrinkL, shrinkR;
        /// <summary>
        /// Kept as integers and cast to their enums by Kind and Ground; they are never blended.
        /// </summary>
        public int kindL, kindR, groundL, groundR;
        /// <summary>
        /// Index of the geometry sample that the station was made from, or of the nearer one after
        /// At has blended two.
        /// </summary>
        public int sample;
        public int faceL, faceR;
        public float faceHL, faceHR;

        /// <summary>
        /// These accessors only test the sign, but Out and Edge multiply by the side, so it must be
        /// exactly -1 or 1.
        /// </summary>
        public readonly float Width(int side) => side < 0 ? wl : wr;
        /// <summary>
        /// Distance to the forest edge, unlike Edge, which is a point on the rim of the asphalt.
        /// </summary>
        public readonly float EdgeOut(int side) => side < 0 ? edgeL : edgeR;
        public readonly float Rise(int side) => side < 0 ? riseL : riseR;
        public readonly float Wall(int side) => side < 0 ? wallL : wallR;
        public readonly float Drop(int side) => side < 0 ? dropL : dropR;
        public readonly float Flat(int side) => side < 0 ? flatL : flatR;
        public readonly float Shrink(int side) => side < 0 ? shrinkL : shrinkR;
        public readonly EdgeKind Kind(int side) => (EdgeKind)(side < 0 ? kindL : kindR);
        public readonly GroundProfile Ground(int side) => (GroundProfile)(side < 0 ? groundL : groundR);
        public readonly int Face(int side) => side < 0 ? faceL : faceR;
        public readonly float FaceHeight(int side) => side < 0 ? faceHL : faceHR;

        /// <summary>The level direction away from the road.</summary>
        public readonly Vector3 Out(int side) => across.Flat.NormalizedOr(Vector3.Right) * side;

        /// <summary>
        /// Follows the tilt of the road, so the rim of a banked road is higher or lower than the
        /// centre, and its Lateral is a little less than the width.
        /// </summary>
        public readonly Vector3 Edge(int side) => center + across * (Width(side) * side);

        /// <summary>How far out from the centre line a point lies.</summary>
        public readonly float Lateral(int side, Vector3 point) => Vector3.Dot(Out(side), point - center);

        /// <summary>
        /// Undoes Lateral in plan: a point built with lateral 8 measures 8 again. The height is
        /// dropped.
        /// </summary>
        public readonly Vector2 Plan(int side, float lateral) => (center + Out(side) * lateral).XZ;
    }

    /// <summary>The station at any distance within the sector and its reach; the nearest one beyond that.</summary>
    public Station At(float along)
    {
        var (index, share) = run.Locate(along);
        // Returning here also avoids reading index + 1, which does not exist at the last station.
        // The result keeps its own distance, which beyond the ends differs from the one asked for.
        if (share == 0) return stations[index];

        ref readonly Station a = ref stations[index], b = ref stations[index + 1];
        var station = Between(a, b, share, along);
        // Between leaves the heights as they are in the first station, so they are blended here:
        // rises of 2 and 4 at a share of 0.25 give 2.5.
        station.riseL = Maths.Lerp(a.riseL, b.riseL, share);
        station.riseR = Maths.Lerp(a.riseR, b.riseR, share);
        station.wallL = Maths.Lerp(a.wallL, b.wallL, share);
        station.wallR = Maths.Lerp(a.wallR, b.wallR, share);
        station.dropL = Maths.Lerp(a.dropL, b.dropL, share);
        station.dropR = Maths.Lerp(a.dropR, b.dropR, share);
        station.sample = share < 0.5f ? a.sample : b.sample;
        return station;
    }

    /// <summary>The station at any distance of the whole road, such as the far portal of a long tunnel.</summary>
    Station Probe(float along)
    {
        var (from, to, share) = StationRun.Locate(geo, context, along);
        // Both ends get the distance asked for, not their own, as only the blended station is
        // returned.
        return Between(MakeStation(from, along), MakeStation(to, along), share, along);
    }

    /// <summary>
    /// A field not named below keeps the value of the first station, including kinds, grounds and
    /// faces, so a new field that should vary smoothly must be added here. Directions are
    /// normalized again because a blend of two unit vectors is shorter than either when they
    /// differ.
    /// </summary>
    static Station Between(in Station a, in Station b, float t, float along) => a with
    {
        along = along,
        center = Vector3.Lerp(a.center, b.center, t),
        forward = Vector3.Lerp(a.forward, b.forward, t).Normalized(),
        right = Vector3.Lerp(a.right, b.right, t).Normalized(),
        across = RoadFrame.LerpAcross(a.across, b.across, t),
        wl = Maths.Lerp(a.wl, b.wl, t),
        wr = Maths.Lerp(a.wr, b.wr, t),
        edgeL = Maths.Lerp(a.edgeL, b.edgeL, t),
        edgeR = Maths.Lerp(a.edgeR, b.edgeR, t),
        flatL = Maths.Lerp(a.flatL, b.flatL, t),
        flatR = Maths.Lerp(a.flatR, b.flatR, t),
        shrinkL = Maths.Lerp(a.shrinkL, b.shrinkL, t),
        shrinkR = Maths.Lerp(a.shrinkR, b.shrinkR, t),
    };

    /// <summary>
    /// The distance is passed in, not read from the sample, so the caller decides which distance
    /// this sample stands for.
    /// </summary>
    Station MakeStation(int i, float along)
    {
        var s = geo.Sample(i);
        var station = new Station { center = s.position, forward = s.forward, right = s.right, across = RoadFrame.Across(s) };
        (station.along, station.sample) = (along, i);
        (station.wl, station.wr) = (s.widthLeft, s.widthRight);
        (station.edgeL, station.edgeR) = (geo.Edge(i, -1), geo.Edge(i, 1));
        (station.riseL, station.riseR) = (s.riseLeft, s.riseRight);
        (station.wallL, station.wallR) = (s.wallLeft, s.wallRight);
        (station.dropL, station.dropR) = (s.dropLeft, s.dropRight);
        (station.flatL, station.flatR) = (geo.Clear(i, -1) - s.widthLeft, geo.Clear(i, 1) - s.widthRight);
        (station.shrinkL, station.shrinkR) = (s.shrinkLeft, s.shrinkRight);
        (station.kindL, station.kindR) = (s.Edge(-1), s.Edge(1));
        (station.groundL, station.groundR) = (s.Ground(-1), s.Ground(1));
        (station.faceL, station.faceR) = (s.faceLeft, s.faceRight);
        (station.faceHL, station.faceHR) = (s.faceHeightLeft, s.faceHeightRight);
        // The flat band was stored as the clear distance less the asphalt: 7.5 m clear with a
        // width of 5 leaves 2.5.
        return station;
    }
}
