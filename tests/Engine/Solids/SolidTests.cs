/*
 * Reads solids written as text and checks the meshes, nodes, materials and error messages that
 * come out. Most tests go through Read, which names the source A.solid and answers every include
 * with null; the fault test passes its own lookup, and the rebuild test writes real files and runs
 * a ContentBuilder over them. Shapes are judged by measures such as volume, normals and bounds
 * instead of vertex lists, so a change in how faces are cut into triangles does not matter here.
 */
namespace Vantor.Engine.Tests;

public class SolidTests : SceneTest
{
    // The volume is only right if the body is closed and every face looks outwards.
    [Theory]
    [InlineData("box 1,2,3", 6)]
    [InlineData("box 2,2,2 bevel=1/2", 8 - 12 * 0.125 - 8 * 0.125 * 5 / 6)]
    [InlineData("box 1,2,3 scale=-1,2,1 turn=10,20,30 at=5,0,0", 12)]
    [InlineData("box 1,1,1 flip", -1)]
    [InlineData("cylinder 1 3 sides=4 taper=0 axis=x", 2)]
    [InlineData("sphere 1 sides=128", 4.186)]
    [InlineData("lathe 1,0 1,1 2,1 2,0 closed sides=4", 6)]
    [InlineData("extrude 2 0,0 0,3 1,3 1,1 2,1\n  2,3 3,3 3,0", 14)]
    [InlineData("extrude 1 0,0 2,0 2,2 0,2 round=1", 3.061)]
    [InlineData("extrude 2 0,0 2,0 2,2 0,2 bevel=1", 8 / 3.0)]
    [InlineData("tube 1 0,0,0 0,5,0 5,5,0 5,5,5 sides=4", 30)]
    [InlineData("tube 1 0,0,0 0,0,4 sides=4 wall=0.5", 6)]
    [InlineData("sweep -1,-1 1,-1 1,1 -1,1 along 0,0,0 9,0,0 9,0,9 0,0,9 closed", 144)]
    [InlineData("loft\n  ring 0,0 0,1 1,1 1,0\n  ring at=4,0,3", 3)]
    [InlineData("surface 4 2\n  let far=1-abs(2*v-1)\n  let x=far*sin(360*u) y=6*v z=far*cos(360*u)", 4)]
    [InlineData("mirror x\n  around 3\n    repeat 2 step=0,2,0\n      box 1,1+i,1 at=3,0,0", 18)]
    [InlineData("let a=2 b=max(a,3)*-(1-a)\nif a>b\n  box 9,9,9\ndefine Slab w=1\n  box w,a,b\nSlab\nSlab w=2", 18)]
    public void ShapesAreClosedAndFaceOutwards(string text, double volume)
    {
        // The expected volumes can be worked out by hand. The bevelled box of 8 loses twelve edge
        // prisms of 0.5 * 0.5 / 2 * 1 = 0.125, and each of its eight corner cubes of 0.125 keeps
        // one sixth. A scale of -1,2,1 doubles 6 to 12 without turning the sign, while flip turns
        // the unit box inside out and gives -1.
        Mesh mesh = Read(text).Get<MeshRenderer>().Mesh;
        (Vector3[] points, Vector3[] normals) = (mesh.ReadPositions(), mesh.ReadNormals());
        // For a closed body the sum below is the same from any point. Seen from the origin, a face
        // whose plane passes through it would add nothing, so its absence would go unnoticed; this
        // odd point avoids that for the shapes above.
        var offCentre = new Vector3(0.3f, 0.7f, -0.4f);
        float found = 0f;
        foreach (int[] corners in mesh.ReadTriangles().Chunk(3))
        {
            (Vector3 a, Vector3 b, Vector3 c) = (points[corners[0]], points[corners[1]], points[corners[2]]);
            // A sixth of the triple product is the signed volume of the tetrahedron between the
            // point and the triangle. It is positive where the corner order makes the face look
            // away from the point.
            found += Vector3.Dot(a - offCentre, Vector3.Cross(b - a, c - a)) / 6f;
            // 0.7 is about the cosine of 45 degrees: smoothed normals may lean away from their
            // face, but not point along it or backwards.
            Assert.All(corners, corner => Assert.True(Vector3.Dot(normals[corner], new Triangle(a, b, c).Normal) > 0.7f));
        }
        Assert.Equal(volume, found, 0.005);
    }

    [Fact]
    public void CurvesAreSmoothAcrossTheirSeamAndEdgesStaySharp()
    {
        Mesh mesh = Read("cylinder 1 2").Get<MeshRenderer>().Mesh;
        // With radius 1 and caps at y = -1 and 1, the positions themselves give the unit normals
        // to expect. A normal averaged across the rim, or one that differs at the seam, matches
        // neither case.
        foreach ((Vector3 point, Vector3 normal) in mesh.ReadPositions().Zip(mesh.ReadNormals()))
            Near.Equal(MathF.Abs(normal.Y) > 0.5f ? new(0f, point.Y, 0f) : point.Flat, normal);
    }

    [Fact]
    public void APictureOnAQuadIsTheRightWayRound()
    {
        // Moved by 1,1, the quad spans 0 to 2 both ways, just as its uv does, so each uv must
        // equal its position; a mirrored or turned picture breaks that.
        Mesh mesh = Read("quad 2,2 at=1,1,0 uv=0,0,2,2").Get<MeshRenderer>().Mesh;
        Assert.All(mesh.ReadNormals(), normal => Near.Equal(Vector3.Back, normal));
        Assert.All(mesh.ReadPositions().Zip(mesh.Read(VertexChannel.Uv0)), pair => Near.Equal(pair.First, pair.Second.AsVector3()));
    }

    [Fact]
    public void ColoursShareASubMeshAndMaterialsDoNot()
    {
        MeshRenderer renderer = Read("""
            material red #F00
            material glass #00F Materials/Basic/Sprite
            material green #0F0
            quad 1,1
            quad 1,1 use=glass
            quad 1,1 use=red
            """).Get<MeshRenderer>();
        // Red and green differ in colour alone and share "Plain", while glass brings a material of
        // its own. Three declared materials thus give two sub-meshes.
        Assert.Equal(["Plain", "Sprite"], renderer.Materials.Select(material => material.Name));
        Vector4[] colours = renderer.Mesh.Read(VertexChannel.Color);
        // The first quad names no material and takes green, the one declared last. The red quad
        // joins it in sub-mesh 0 although the glass quad stands between them.
        Assert.Equal([Color.Green, Color.Red], renderer.Mesh.ReadIndices(0).Select(vertex => (Color)colours[vertex]).Distinct());
    }

    [Fact]
    public void MirroredNodesAreUnscaledAndHoldMirroredFaces()
    {
        Node arm = Read("""
            mirror x
              node Arm{side} at=2,0,0 turn=0,90,0
                box 1,1,1 at=1,0,3
                point Tip at=1,0,3
            """).Find("Arm1");
        // The mirroring has to go into positions and faces: a negative scale on the node would be
        // handed on to whatever is attached to it.
        Assert.Equal(Vector3.One, arm.Scale);
        Near.Equal(Vector3.Left, arm.Forward);
        // Before mirroring, the turn carries local z to x and local x to -z, so 1,0,3 lands at 2 +
        // 3, 0, -1. The mirror then makes 5 into -5.
        Near.Equal(new(-5f, 0f, -1f), arm.Find("Tip").Position);
        Near.Equal(new(-5f, 0f, -1f), arm.Get<MeshRenderer>().WorldBounds.Center);
    }

    [Theory]
    [InlineData("blob 1", "A.solid(1): blob: expected one of box,")]
    [InlineData("# a remark\n\nbox 1,2", "A.solid(3): box: expected a size written x,y,z, not '1,2'")]
    [InlineData("around 5\n  box 1,1,1 bevle=2", "A.solid(2): box: expected one of the options at, bevel,")]
    [InlineData("group\n  let w=1\nsphere w", "A.solid(3): sphere: expected a number or a name")]
    [InlineData("sphere 1/0", "A.solid(1): sphere: expected a finite result")]
    [InlineData("sphere 0", "A.solid(1): sphere: expected a shape with some size")]
    [InlineData("tube 1 0,0,0 0,0,0", "A.solid(1): tube: expected at least 2 different points")]
    [InlineData("material m No/Such", "A.solid(1): material: expected a colour such as")]
    [InlineData("include Missing", "A.solid(1): include: expected the file Missing.shapes")]
    [InlineData("include Broken", "Broken.shapes(2): use: expected one of the materials")]
    [InlineData("define Twice\n  Twice\n  Twice\nTwice", "A.solid(2): Twice: expected at most")]
    public void AMistakeIsNamedOnceAndShows(string text, string fault)
    {
        Node root = SolidReader.Read("A.solid", text, file => file == "Broken.shapes" ? "\nuse wood" : null).Root;
        // Assert.Single hands back the one error and fails on a second. This matters for Twice,
        // which calls itself two times and could otherwise report a fault for every branch.
        Assert.StartsWith(fault, Assert.Single(TakeErrors()));
        Assert.NotNull(root.Find("StandIn"));
    }

    [Fact]
    public void ASolidIsBuiltAgainWhenWhatItIncludesChanges()
    {
        // Both rounds build into the same folder, so the second finds the first one's result
        // there. Five.solid keeps its text and Barrel.shapes alone changes.
        string built = Path.Combine(Scratch, "built");
        WriteContent("Rims/Five.solid", "include Rims/Barrel\nBarrel radius=2");
        foreach (int width in new[] { 1, 3 })
        {
            WriteContent("Rims/Barrel.shapes", $"define Barrel radius=1\n  cylinder radius {width} axis=x");
            Assert.Equal(new(1, 0), new ContentBuilder([new SolidRecipe()], ScratchContent, built).Build());
            var rim = (Template)AssetFile.Decode(File.ReadAllBytes(Path.Combine(built, "Rims/Five" + AssetFile.Ending)));
            // The width comes from the included file, 1 and then 3. The other two sides are 4
            // because Barrel is called with radius=2, which overrides its default of 1.
            Near.Equal(new(width, 4f, 4f), rim.Instantiate().Get<MeshRenderer>().WorldBounds.Size);
        }
    }

    static Node Read(string text) => SolidReader.Read("A.solid", text, _ => null).Root;
}
