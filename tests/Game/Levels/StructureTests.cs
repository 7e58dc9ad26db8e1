/*
 * Bakes one oval road with a tunnel, a gallery and a bridge on it and checks what comes out at
 * each stage. The road text is put together for a given sector length, baked by Roads.Bake, and
 * read back as sector meshes, as the lists in the baked path, or as colliders met by rays once a
 * bare track has been spawned from that path. The last test stops at the reader and looks at its
 * faults only.
 */
using Vantor.Bakery.Levels;
using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Tests.Levels;

/// <summary>Tunnels, bridges and galleries: their lines, their meshes, and what the game learns of them.</summary>
public sealed class StructureTests : SceneTest
{
    /// <summary>
    /// The blank last line leaves a line break at the end, so that a line added behind this text
    /// starts on its own row.
    /// </summary>
    const string Built = """
        side L back..near edge=wall
        tunnel "Hill" out+20..out+80
        gallery "Shed" R back+10..back+70
        bridge "Brook" back+100..back+140 depth=6 piers=2 river=4

        """;

    static string Road(int sector) => Roads.Oval + Roads.Styled + $"sector every={sector}\n" + Built;

    /// <summary>
    /// Bakes the same road in sectors of 40 and of 400 and compares each sub mesh by triangle count
    /// and area. A piece left out at a sector's border, or built by both neighbours, would change
    /// the sums.
    /// </summary>
    [Fact]
    public void SectorsShareOutAStructureWithoutGapOrDouble()
    {
        (int, float)[] Measured(int sector) => [.. Enumerable.Range(0, StructureMesher.SubCount).Select(sub =>
        {
            float area = 0f;
            int triangles = 0;
            foreach (Mesh mesh in Roads.Bake(Road(sector)).Build.sectors.Select(record => record.structures))
            {
                Vector3[] points = mesh.ReadPositions();
                foreach (int[] corner in mesh.ReadIndices(sub).Chunk(3))
                {
                    area += Vector3.Cross(points[corner[1]] - points[corner[0]], points[corner[2]] - points[corner[0]]).Length() / 2f;
                    triangles++;
                }
            }
            // Area is compared in steps of ten, since the order of adding floats differs with the
            // sectors; the triangle count is compared exactly.
            return (triangles, MathF.Round(area / 10f));
        })];

        var (fine, coarse) = (Measured(40), Measured(400));
        Assert.Equal(coarse, fine);
        Assert.All(fine, part => Assert.True(part.Item1 > 0));
    }

    [Fact]
    public void TheGameKnowsEveryRoof()
    {
        LevelPath path = Roads.Bake(Road(120)).Path;
        Vector2 tunnel = Assert.Single(path.tunnelSpans);
        RockShedGallery shed = Assert.Single(path.galleries);
        // A tunnel covers 3 more at each end than its span, so out+20..out+80 counts as 66 long,
        // while a gallery covers just its own length.
        Assert.Equal([tunnel.X - 3f, tunnel.Y + 3f, shed.startDistance, shed.endDistance], path.coveredSpans);
        Assert.InRange(Assert.Single(path.tunnelCrown), 6f, 9f);

        LevelTrack road = LevelTrack.SpawnBare(path);
        // The ray starts 2 above the road, clear of its surface, and needs the colliders that
        // SpawnBare has set up before.
        bool Roofed(float along) => Physics.Raycast(path.Point(along) + Vector3.Up * 2f, Vector3.Up, out _, 10f, 1 << Layers.CameraBlock);
        Assert.True(Roofed(tunnel.X + 5f) && Roofed(tunnel.Y - 5f) && Roofed(shed.startDistance + 20f));
        Assert.False(Roofed(tunnel.Y + 10f) || Roofed(shed.endDistance + 5f));
        Assert.True(road.IsTunnelInteriorAtDistance(tunnel.X + 1f, 0f));
    }

    [Fact]
    public void NoSillCrossesTheRoadInATunnelsMouth()
    {
        LevelPath path = Roads.Bake(Road(120)).Path;
        LevelTrack.SpawnBare(path);
        Vector2 tunnel = Assert.Single(path.tunnelSpans);
        // Looks 8 cm above the road, from 5 inside the mouth to 8 outside and back again, so that
        // a face which only stops rays from one side is met too.
        bool Crossed(float from, float to)
        {
            Vector3 start = path.Point(from) + Vector3.Up * 0.08f, way = path.Point(to) + Vector3.Up * 0.08f - start;
            return Physics.Raycast(start, way.Normalized(), out _, way.Length(), 1 << Layers.CameraBlock);
        }
        Assert.False(Crossed(tunnel.X + 5f, tunnel.X - 8f) || Crossed(tunnel.X - 8f, tunnel.X + 5f));
        Assert.False(Crossed(tunnel.Y - 5f, tunnel.Y + 8f) || Crossed(tunnel.Y + 8f, tunnel.Y - 5f));
    }

    [Theory]
    [InlineData("tunnel \"Short\" near+2..near+9", "too short")]
    [InlineData("bridge \"Low\" near+2..near+30", "depth= is missing")]
    [InlineData("gallery \"Lost\" near+2..near+40", "the side is missing", "the side cannot be")]
    [InlineData("bridge \"Twin\" out+70..out+95 depth=5", "meets \"Hill\"")]
    [InlineData("layby \"Mouth\" R back+40..back+60 depth=5", "opens into \"Shed\"")]
    public void AStructureThatCannotStandIsAFault(string line, params string[] said)
    {
        var faults = LevelReader.Read("Test", Road(120) + line).Faults;
        // One fault with one of the texts is enough; other faults on the same line do not matter.
        Assert.Contains(faults, fault => said.Any(fault.Text.Contains));
    }
}
