/*
 * Builds the path, game data and meshes of a level small enough to be worked out by hand. Path and
 * Game share Sectors and SectorLength, so the road, the meshes and the visibility cells stay on
 * the same 400 m grid.
 */
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Tests.Track;

/// <summary>A straight level along z of three groups, 400 m and one sector each. A cell sees its own sector and the next.</summary>
static class SampleLevel
{
    public const int Sectors = 3;
    public const float SectorLength = 400f;

    public static LevelPath Path() => new TestRoad().Straight(Sectors * SectorLength).BuildPath();

    /// <summary>
    /// Meshes are ordered by group, then by part. In the visibility bits a sector takes five, the
    /// lowest for sector 0: the first cell has sectors 0 and 1, the second 1 and 2, the last itself
    /// alone.
    /// </summary>
    public static LevelGame Game() => new()
    {
        sectorCount = Sectors,
        sectorsPerGroup = 1,
        partsWritten = LevelGame.Parts,
        groupMeshes = [.. Enumerable.Range(0, Sectors * LevelGame.Parts).Select(index => Sliver(index / LevelGame.Parts))],
        sky = Assets.Load<LevelSky>("Environment/Skies/Pass"),
        visibility = new LevelVisibility
        {
            cellCount = Sectors,
            targetCount = Sectors * LevelVisibility.TargetsPerSector,
            wordsPerCell = 1,
            bits = [0b00000_11111_11111, 0b11111_11111_00000, 0b11111_00000_00000],
            cellPath = [.. Enumerable.Range(0, Sectors + 1).Select(cell => new Vector3(0f, 0f, cell * SectorLength))],
        },
    };

    public static bool Draws(this LevelRenderer level, int group, Part part) => !level.GroupRenderer(group, part).ForcedOff;

    public static Material Paint(string name) => new(null) { Name = name };

    static Mesh Sliver(int sector)
    {
        var mesh = new MeshBuilder();
        var start = new Vector3(0f, 0f, sector * SectorLength);
        mesh.AddTriangle(mesh.AddVertex(start), mesh.AddVertex(start + Vector3.Forward * SectorLength),
            mesh.AddVertex(start + Vector3.Right));
        return mesh.ToMesh();
    }
}
