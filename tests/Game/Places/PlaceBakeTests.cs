/*
 * Checks the baked places by casting rays at triangles: a light tracer on a small hand-made scene,
 * and then the stored places for views that something blocks. WallsOf turns the solid art of a
 * place into the triangle trees that both place tests cast against.
 */
using Vantor.Bakery.Places;
using Vantor.Environment;
using Vantor.Places;

namespace Vantor.Tests.Places;

public sealed class PlaceBakeTests : SceneTest
{
    [Fact]
    public void UnderATableThereIsLessFillAndNoLamp()
    {
        Vector3[] table = [new(-1f, 0.8f, -1f), new(-1f, 0.8f, 1f), new(1f, 0.8f, 1f), new(1f, 0.8f, -1f)];
        var lamp = new Lamp(LightChannel.Warm, Power: 1f, new Vector3(0f, 3f, 0f), Vector3.Down, Reach: 8f, Cone: -1f, Size: 0.1f);
        var tracer = new LightTracer(new TriangleTree(table, [0, 1, 2, 0, 2, 3]), [lamp]);

        // The lamp hangs 3 units above the first point and about 4.2 from the second, so without
        // the table the first would be the brighter one. X carries the fill and Y the warm lamp.
        Vector4 under = tracer.LightAt(Vector3.Zero, Vector3.Up, 4, 8), beside = tracer.LightAt(Vector3.Right * 3f, Vector3.Up, 4, 8);

        Assert.True(under.X < 0.75f * beside.X, $"fill {under.X} against {beside.X}");
        Assert.True(under.Y < 0.25f * beside.Y, $"lamp {under.Y} against {beside.Y}");
    }

    [Fact]
    public void NoViewOfAPlaceStartsInsideOrBehindAnything()
    {
        foreach (string path in Assets.PathsIn("Places", ".asset"))
        {
            Node place = Assets.Load<Template>(path).Root;
            List<TriangleTree> walls = WallsOf(place);
            List<CameraPoint> views = place.FindAllInChildren<CameraPoint>();

            Assert.Contains(views, view => view.Node.Name == "Default");
            foreach (Node eye in views.Select(view => view.Node))
                Assert.False(walls.Exists(wall => wall.Raycast(eye.Position, eye.Forward, 0.6f, out _)), $"{path}: {eye.Name}");
        }
    }

    [Fact]
    public void NothingOnALotHidesTheCarFromABuyerWhoStoops()
    {
        const float MiddleOfACar = 0.65f;
        var camera = new CarVisitOrbitCamera();
        foreach (string path in Assets.PathsIn("Places", ".asset").Where(path => path.Contains("/Lot")))
        {
            List<TriangleTree> walls = WallsOf(Assets.Load<Template>(path).Root);
            for (int yaw = 0; yaw < 360; yaw += 2)
            {
                // The eye is put at the camera's lowest pitch and greatest distance. The ray then
                // runs 4 units towards the place's origin, so nothing beyond that length counts.
                Vector3 eye = Vector3.Up * MiddleOfACar + new OrbitAngles(yaw, camera.minPitch).Direction * camera.maxDistance;
                Assert.False(walls.Exists(wall => wall.Raycast(eye, -eye.Normalized(), 4f, out _)), $"{path} at {yaw} degrees");
            }
        }
    }

    /// <summary>
    /// Art with a material that writes no depth is left out, since it doesn't hide what lies behind
    /// it. Positions are taken from the mesh without the node's transform, so they must already be
    /// in the coordinates of the place.
    /// </summary>
    static List<TriangleTree> WallsOf(Node place) =>
    [
        .. place.FindAllInChildren<MeshRenderer>().Where(art => art.Materials.All(material => material.State.DepthWrite))
            .Select(art => new TriangleTree(art.Mesh.ReadPositions(), art.Mesh.ReadTriangles())),
    ];
}
