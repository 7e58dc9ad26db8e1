namespace Vantor.Bakery.Cars;

/// <summary>What hangs under the floor, for low cameras and cars in the air: sump, axles, floor rails, the exhaust's pipe and silencer.</summary>
public static class Undercarriage
{
    /// <summary>The most that it may have. They come on top of what the skin is fitted to.</summary>
    public const int Triangles = 300;

    static readonly Finish Steel = Finish.Trim(0x454C58, .15f), Iron = Finish.Trim(0x363C47, .1f), Pressed = Finish.Trim(0x23272F, 0);

    public static CarMesh Build(CarText text, BodyShape body, CarVersion version)
    {
        if (!version.IsNear || text.All("open").Any()) return new();    // a truck stands on a chassis of its own

        float front = (float)text['F'], rear = (float)text['R'], tail = (float)text['T'];
        float Floor(float z) => (float)body.Wall(body.SAt(z, 0), 0).Y;

        var half = new CarMesh();
        float middle = (front + rear) / 2, floor = Floor(middle);
        half.Loft(
            [Pan(front - .36f, .22f, 0), Pan(front - .28f, .3f, -.035f), Pan(front + .22f, .3f, -.035f), Pan(front + .32f, .2f, .02f)], Iron);
        half.Box(new(.44f, floor - .014f, rear + .5f), new(.5f, floor + .02f, front - .5f), Pressed);
        half.Box(new(0, floor - .012f, middle - .06f), new(.44f, floor + .02f, middle + .02f), Pressed);
        foreach (var arch in body.Arches)
        {
            float axle = (float)arch.Z, centre = (float)body.WheelRadius;
            half.Box(new(0, centre - .1f, axle - .13f), new(.36f, centre - .02f, axle + .13f), Pressed);
            float hub = (float)body.Flank(arch.Z, arch.Height).X - .18f;
            half.Box(new(.3f, centre - .035f, axle - .03f), new(hub, centre + .025f, axle + .03f), Iron);
        }

        var whole = half.BothSides();
        var silencer = new CarMesh();
        silencer.Lathe([new(-.3f, 0), new(-.3f, .075f), new(.3f, .075f), new(.3f, 0)], 8, Steel);
        float wheelsEnd = rear - (float)body.WheelRadius, behind = (tail + wheelsEnd) / 2;
        float high = Math.Max(Floor(behind), Floor(wheelsEnd - .02f)) + .065f;
        whole.Add(silencer, Matrix4x4.CreateTranslation(0, high, behind));
        Vector3[] pipe = [new(-.13f, floor + .005f, front - .3f), new(-.13f, floor, rear + .42f), new(-.1f, high, behind)];
        Framework.Tube(whole, pipe, .032f, Steel, version);
        return whole;

        Vector3[] Pan(float z, float width, float drop) =>
            [new(0, floor + .06f, z), new(width, floor + .06f, z), new(width - .05f, floor + drop, z), new(0, floor + drop, z)];
    }
}
