/*
 * Checks where exhaust pipes cut openings into a car's body. The first test builds a flat panel
 * and a round pipe as meshes, has ExhaustExitFinder fill a list of holes, and compares their
 * number, size and place with values worked out from the pipe's radius and tilt. The second
 * applies saved looks to whole cars and compares the meshes of their openings, also after one car
 * is gone and another has lost its exhaust.
 */
using Vantor.Car.Decals;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tests.Car;

public sealed class ExhaustExitTests : SceneTest
{
    const float Radius = .04f;

    /// <summary>A pipe through a flat panel that faces backwards. The way is where the pipe runs from its middle.</summary>
    [Theory]
    [InlineData(0, 0, -1, 0, 1)]
    [InlineData(0, .5f, -1, 0, 1)]       // tilted, it leaves a longer opening
    [InlineData(0, 1, -.3f, 0, 0)]       // along the panel, it leaves none
    [InlineData(0, 0, -1, .35f, 0)]      // it ends behind the panel
    [InlineData(0, 0, -1, 0, 1, .02f)]   // half of it passes below the panel's edge
    public void Pipes_open_the_panel_that_they_pass_through(float x, float y, float z, float inwards, int openings, float edge = -1)
    {
        // Unit length makes the pipe's offsets true distances and -way.Z the cosine of its tilt.
        var way = Vector3.Normalize(new Vector3(x, y, z));
        var panel = Show("Panel", builder =>
        {
            int[] corners = [.. new Vector3[] { new(-1, edge, 0), new(-1, 1, 0), new(1, 1, 0), new(1, edge, 0) }
                .Select(corner => builder.AddVertex(corner, Vector3.Back))];
            builder.AddQuad(corners[0], corners[1], corners[2], corners[3]);
        });
        var pipe = Show("Muffler", builder =>
        {
            const int sides = 16;
            // The cross product keeps its full length only while the way is at right angles to
            // Right, so x must stay 0 in the rows or the pipe becomes flattened.
            Vector3 right = Vector3.Right * Radius, up = Vector3.Cross(way, Vector3.Right) * Radius;
            for (int i = 0; i < sides; i++)
            {
                var (sine, cosine) = MathF.SinCos(MathF.Tau * i / sides);
                // The pipe reaches .3 to both sides of its middle. Moved .35 inwards, it ends .05
                // short of the panel.
                Vector3 wall = right * cosine + up * sine - way * inwards;
                builder.AddVertex(wall - way * .3f);
                builder.AddVertex(wall + way * .3f);
                // Each side owns two vertices, 2i and 2i + 1. The remainder joins side 15 to
                // vertex 0 and so closes the tube.
                int next = 2 * ((i + 1) % sides);
                builder.AddQuad(2 * i, 2 * i + 1, next + 1, next);
            }
        });
        var surfaces = panel.Node.Add(new CarDecalSurfaces { Surfaces = [new CarDecalSurface { Holder = panel }] });
        List<ExhaustExitFinder.Hole> holes = [];
        ExhaustExitFinder.Find(surfaces, [pipe], null, holes);

        Assert.Equal(openings, holes.Count);
        foreach (var hole in holes)
        {
            // Straight through, both sizes are .08 x 1.3 + .024 = .128. At a tilt of .5 the cosine
            // is about .894, which stretches the length to about .140.
            float across = 2 * Radius * 1.3f + .024f, along = 2 * Radius / -way.Z * 1.3f + .024f;
            Assert.Equal(along, Math.Max(hole.Width, hole.Height), .004f);
            Assert.Equal(across, Math.Min(hole.Width, hole.Height), .004f);
            Assert.InRange(hole.LocalCenter.Length(), 0, .004f);
            Assert.Equal(edge > -1, hole.OpenEnds > 0);
        }
    }

    [Fact]
    public void Cars_with_the_same_exhaust_share_their_openings_and_another_exhaust_changes_them()
    {
        // The offset also turns the car, so equal openings show that neither its place nor its
        // rotation matters.
        CarController_V2 NewCar(float along = 0)
        {
            var car = Assets.Load<Template>("CarModels/Falcon").Instantiate<CarController_V2>(null);
            (car.Node.Position, car.Node.Rotation) = (new Vector3(along, 300, -along), Turn.AboutUp(along));
            PlayerCarLook.ApplySaved(car, Assets.Load<Vantor.Data.CarDefinition>("Cars/Falcon"));
            return car;
        }
        static Mesh[] Openings(CarController_V2 car) =>
            [.. car.Node.FindAllInChildren<MeshRenderer>().Where(art => art.Node.Name == "ExhaustExitHole" && art.Node.IsAlive()).Select(art => art.Mesh)];
        CarController_V2 first = NewCar(), second = NewCar(along: 2345.678f);
        GameLoop.Advance();
        Assert.Equal(Openings(first), Openings(second));
        Assert.NotEmpty(Openings(first));

        // With the first car destroyed and the second stripped, no car with openings is left, yet
        // a new one must still get them.
        first.Node.DestroyNow();
        ExhaustVisualApplicator.ApplyToCar(second, null);
        GameLoop.Advance();
        Assert.Empty(Openings(second));
        Assert.NotEmpty(Openings(NewCar()));
    }

    static MeshRenderer Show(string name, Action<MeshBuilder> build)
    {
        var builder = new MeshBuilder();
        build(builder);
        return new Node(name).Add(new MeshRenderer { Mesh = builder.ToMesh(), Materials = [null] });
    }
}
