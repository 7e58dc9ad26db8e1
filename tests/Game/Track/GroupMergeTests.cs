/*
 * Checks how the meshes of single sectors are merged into render groups of four sectors, and how
 * materials are split to go with them. Numbered gives each sub-mesh its own x, Sector fills a
 * build with such meshes, and Merged runs the merge and prints one part as text, so an expected
 * string shows where each piece ended up. The preview test drives the same merge through
 * LevelRenderer and switches between grouped and per-sector drawing.
 */
using Vantor.Bakery.Levels;
using Vantor.Track;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Tests.Track;

public class GroupMergeTests : SceneTest
{
    static readonly Material Sign = SampleLevel.Paint("Sign"), Flare = SampleLevel.Paint("Flare"), Pole = SampleLevel.Paint("Pole");
    static readonly Material Cedar = SampleLevel.Paint("Cedar"), Maple = SampleLevel.Paint("Maple");
    /// <summary>
    /// One wire tier and three palette entries fix the layout of eight placement sub-meshes: 70 for
    /// the wires, 71, then a pair for each palette entry, 72 and 73 for Sign up to 76 and 77 for
    /// Pole.
    /// </summary>
    static readonly PlacementStyle Style = new() { palette = [Sign, Flare, Pole], lampFlare = Flare, wireTiers = [new()] };

    /// <summary>Sub-mesh k is one triangle at x = first + k, which tells where it went.</summary>
    static Mesh Numbered(int subMeshes, int first = 0)
    {
        var mesh = new MeshBuilder();
        for (int sub = 0; sub < subMeshes; sub++)
        {
            int corner = mesh.AddVertex(new Vector3(first + sub, 0f, 0f));
            mesh.AddTriangle(corner, corner, corner, sub);
        }
        return mesh.ToMesh();
    }

    /// <summary>
    /// The five parts are the asphalt, two ribbons and two walls. Number ranges starting at 10, 20,
    /// 30 and so on keep sources apart where a merged part mixes them, as in "10 61".
    /// </summary>
    static SectorBuild Sector() => new()
    {
        parts = [Numbered(4), Numbered(2, 10), Numbered(1, 20), Numbered(1, 30), Numbered(1, 40)],
        ribbons = [new() { baked = true, materials = [Maple, Cedar] }, new()],
        edges = Numbered(16),
        structures = Numbered(11),
        ground = Numbered(3),
        paint = Numbered(1, 50),
        frontage = Numbered(3, 60),
        placements = Numbered(8, 70),
        faces = Numbered(2),
    };

    static string Merged(Part part, List<SectorBuild> sectors, int group = 0, bool styled = true)
    {
        var build = new LevelBuild { source = new LevelData { placementStyle = Style }, sectors = sectors };
        var meshes = new Mesh[LevelGame.Parts];
        RenderGroups.MergeGroup(build, group, 4, styled, [Cedar, Maple], meshes, 0);
        var mesh = meshes[(int)part];
        // Bars separate sub-meshes and an empty one prints as nothing. Distinct works on vertex
        // indices, not on x, so equal pieces from three sectors still show up as "0 0 0".
        return string.Join(" | ", Enumerable.Range(0, mesh.SubMeshes.Length)
            .Select(sub => string.Join(' ', mesh.ReadIndices(sub).Distinct().Select(vertex => mesh.ReadPositions()[vertex].X))));
    }

    /// <summary>
    /// The baked ribbon lists Maple before Cedar while the group's order is Cedar, Maple, so 11
    /// comes before 10; the unbaked ribbon follows as 20. Flare is the lamp flare, so its 74 moves
    /// to Glow and its slot in both placement parts stays empty, which keeps the later slots in
    /// palette order.
    /// </summary>
    [Theory]
    [InlineData(Part.Asphalt, "0")]
    [InlineData(Part.Overlays, "1 | 2 | 3")]
    [InlineData(Part.Ribbons, "11 | 10 | 20")]
    [InlineData(Part.Walls, "30 40")]
    [InlineData(Part.Structures, "0 | 1 | 2")]
    [InlineData(Part.Retaining, "3 | 4 | 5 | 6 | 7 | 10 61 | 62")]
    [InlineData(Part.Trim, "8 | 9")]
    [InlineData(Part.Fences, "11 | 12 | 13 | 14 | 15")]
    [InlineData(Part.Bores, "0 | 1 | 2")]
    [InlineData(Part.Props, "3 | 4 | 5 | 6")]
    [InlineData(Part.Glow, "7 | 8 | 9 | 10 | 74")]
    [InlineData(Part.Ground, "0 | 50")]
    [InlineData(Part.Water, "1 | 2")]
    [InlineData(Part.PlacementsNear, "72 |  | 76 | 71")]
    [InlineData(Part.Placements, "73 |  | 77 | ")]
    [InlineData(Part.Wires, "70")]
    [InlineData(Part.Pads, "60")]
    [InlineData(Part.Faces, "0 | 1")]
    public void EverySubMeshGoesToItsPart(Part part, string expected) => Assert.Equal(expected, Merged(part, [Sector()]));

    [Fact]
    public void TheLastGroupTakesWhatIsLeftAndMisfitsAreLeftOut()
    {
        List<SectorBuild> sectors = [.. Enumerable.Range(0, 7).Select(_ => Sector())];
        // Nine sub-meshes do not fit the eight that the style calls for.
        sectors[5].placements = Numbered(9, 70);

        // Group 1 holds sectors 4, 5 and 6. Sector 5 still gives its asphalt, but its misfit
        // placements are dropped, so just two wires remain.
        Assert.Equal("0 0 0", Merged(Part.Asphalt, sectors, group: 1));
        Assert.Equal("70 70", Merged(Part.Wires, sectors, group: 1));
        // Without styling the overlays are left out, yet their three sub-meshes remain as empty
        // slots.
        Assert.Equal(" |  | ", Merged(Part.Overlays, sectors, styled: false));
    }

    [Fact]
    public void APreviewDrawsABuildInGroupsOrSectorBySector()
    {
        var build = new LevelBuild { source = new LevelData(), sectors = [.. Enumerable.Range(0, 5).Select(_ => Sector())] };
        var preview = new LevelPreview(build) { surfaceMaterial = Sign };
        var level = new Node("Level").Add(new LevelRenderer { EditorBuild = preview });
        var lastAsphalt = level.GroupRenderer(1, Part.Asphalt);
        // Five sectors make a group of four and a group of one; 5 sectors times 5 parts give 25
        // targets.
        Assert.Equal((2, 25, Sign), (level.GroupCount, level.TargetCount, lastAsphalt.Material));
        Assert.Equal((true, false), (lastAsphalt.Enabled, level.Target(0).Enabled));

        build.sectors[4].parts[0] = Numbered(1, 99);
        // Sector 4 is alone in group 1, so its new mesh alone sets the bounds. Index 400 does not
        // exist and has to be passed over.
        level.RebuildGroups([4, 400]);
        Assert.Equal(99f, lastAsphalt.Mesh.Bounds.Center.X);

        (preview.ribbonDebug, preview.ribbonDebugMaterials) = (RibbonDebugView.Strips, [null, null, Pole, Flare, null]);
        level.ApplyMaterials();
        Assert.Equal((false, true), (lastAsphalt.Enabled, level.Target(0).Enabled));
        // Targets run through the parts sector by sector, so 1 and 2 are the two ribbons of sector
        // 0, each with its own debug material.
        Assert.Equal((Flare, Pole), (level.Target(1).Material, level.Target(2).Material));
    }

    [Fact]
    public void MaterialsAreSplitAsTheirSubMeshesAre()
    {
        Material[] all = [.. Enumerable.Range(0, 12).Select(index => SampleLevel.Paint($"{index}"))];
        static string Names(Material[] materials) => string.Join(' ', materials.Select(material => material?.Name ?? "-"));

        // Twelve materials end at index 11, so the fence slots beyond it come back as null,
        // printed as "-". Index 10 joins the retaining group after 7, just as its sub-mesh does.
        RenderGroups.SplitEdgeMaterials(all, out _, out var retaining, out var trim, out var fences);
        RenderGroups.SplitStructureMaterials(all, Style, out _, out var props, out var glow);

        Assert.Equal(["3 4 5 6 7 10", "8 9", "11 - - -", "3 4 5 6", "7 8 9 10 Flare"],
            new[] { retaining, trim, fences, props, glow }.Select(Names));
    }
}
