/*
 * Places a tailpipe at each point of the exhaust statements. Build makes one pipe per statement,
 * with its mouth at the origin, and adds a turned, widened and moved copy for each point.
 */
namespace Vantor.Bakery.Cars;

/// <summary>The exhaust that a car leaves the works with.</summary>
public static class Tailpipes
{
    public static CarMesh Build(CarText text, BodyShape body, CarVersion version)
    {
        var pipes = new CarMesh();
        foreach (var exhaust in text.All("exhaust"))
        {
            float radius = (float)exhaust.Number("radius", .036), widen = (float)exhaust.Number("wide", 1);
            var pipe = Pipe(radius, version);
            foreach (var point in exhaust.Points())
            {
                // Points carry their own side and are not mirrored, so a single pipe may stand off
                // centre; only the body is asked with a positive x. The face is measured at the
                // pipe's top edge.
                float z = (float)(body.Face(End.Rear, Math.Abs(point[0]), point[1] + radius).Z - exhaust.Number("out", .035));
                // The turn comes first, so that the scale widens the pipe across the car and not
                // along it.
                var backwards = Matrix4x4.CreateRotationY(MathF.PI / 2) * Matrix4x4.CreateScale(widen, 1, 1);
                pipes.Add(pipe, backwards * Matrix4x4.CreateTranslation((float)point[0], (float)point[1], z));
            }
        }
        return pipes;
    }

    static CarMesh Pipe(float radius, CarVersion version)
    {
        var pipe = new CarMesh();
        int sides = version.Steps(12, 6);
        pipe.Lathe([new(-.55f, radius * 1.5f), new(-.22f, radius * 1.5f), new(-.18f, radius * .8f)], sides / 2, Finish.Dark);
        // The chrome starts at -.2, inside the dark taper that ends at -.18, which leaves no gap
        // between them.
        pipe.Lathe([new(-.2f, radius * .9f), new(0, radius), new(0, radius * .8f)], sides, Finish.Chrome);
        // A shallow dark cone closes the mouth.
        pipe.Lathe([new(0, radius * .8f), new(-.02f, 0)], sides, Finish.Dark);
        return pipe;
    }
}
