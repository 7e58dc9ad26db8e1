/*
 * Works out the face that a cutting or a wall leaves beside the road, from its foot at the seat to
 * its crest. FaceProfile writes the face's measures into the Profile of a row side, FaceRise turns
 * them into height, and FaceOf takes them from SideProfile to describe the face in space. FaceAt
 * does this for one distance, FaceRows for the rows of a whole sector.
 */
namespace Vantor.Bakery.Levels;

// The faces that cuttings open in the hillside.
public sealed partial class TerrainMesher
{
    /// <summary>The face at one distance; false when the level has no ground.</summary>
    public static bool FaceAt(
        LevelGeometry g, RoadSurfaceContext ctx, LevelData data, int sector, float along, int side, out CuttingFace.Face face)
    {
        var terrain = BeginFrame(g, ctx, data, sector);
        face = terrain?.FaceOf(terrain.NewRow(along), side) ?? default;
        return terrain != null;
    }

    /// <summary>Refills the list with the face of every row of the sector on one side.</summary>
    public void FaceRows(int side, List<CuttingFace.Face> into)
    {
        into.Clear();
        into.AddRange(MakeRows(withNeighbours: false).Select(row => FaceOf(row, side)));
    }

    static float FaceRise(in Profile p, float pastSeat) => p.cutH * Maths.Clamp01(pastSeat / MathF.Max(p.cutRun, 0.0001f));

    /// <summary>
    /// On an early return faceT stays -1 and the other face fields are left as they came in.
    /// </summary>
    void FaceProfile(in Station s, int side, float wallWeight, float cutWeight, ref Profile p)
    {
        p.faceT = -1;
        if (edges == null) return;

        bool onWall = s.FaceHeight(side) > CuttingFace.MinHeight && wallWeight > Present;
        float weight = onWall ? wallWeight : cutWeight;
        float height = CuttingFace.WantHeight(onWall, s.FaceHeight(side), s.Wall(side), edges.wallHeight);
        if (weight <= Present || height <= CuttingFace.MinHeight) return;

        p.faceT = CuttingFace.Treatment(faces, s.Face(side));
        (p.faceW, p.onWall, p.cutH) = (weight, onWall, weight * height);
        p.covers = CuttingFace.Covers(faces, p.faceT);
        // The run follows from the height already scaled by weight: height 6 at weight 0.5 gives
        // cutH 3, which FaceOf divides by the weight to get 6 back.
        p.cutRun = CuttingFace.Run(p.cutH, CuttingFace.RunShare(faces, p.faceT));

        float room = p.end - p.seatX - CuttingFace.BandMargin;
        p.clamped = p.cutRun > room;
        // Only the run gives way to the lack of room; cutH stays, so a shortened run makes the
        // face steeper.
        if (p.clamped) p.cutRun = MathF.Max(room, CuttingFace.MinRun);
    }

    CuttingFace.Face FaceOf(Row row, int side)
    {
        side = side < 0 ? -1 : 1;
        var s = At(row.along);
        var p = SideProfile(s, side);
        // Without a face the crest falls on the foot and fullHeight is 0, which avoids dividing by
        // a zero weight.
        bool exists = !row.inside && p.HasFace;
        float crestX = p.seatX + p.cutRun;
        return new CuttingFace.Face
        {
            exists = exists,
            side = side,
            along = s.along,
            foot = p.seat,
            crest = exists ? s.Plan(side, crestX).AtHeight(ProfileHeight(p, crestX)) : p.seat,
            outward = s.Out(side),
            forward = s.forward.Flat.NormalizedOr(Vector3.Right),
            height = p.cutH,
            fullHeight = exists ? p.cutH / p.faceW : 0,
            run = p.cutRun,
            weight = p.faceW,
            treatment = p.faceT,
            kind = CuttingFace.Kind(faces, p.faceT),
            covers = p.covers,
            onWall = p.onWall,
            clamped = p.clamped,
        };
    }
}
