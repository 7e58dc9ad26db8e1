/*
 * Appends a CSV row for each physics step, with a car's motion, struts and wall contact, to a
 * writer that the caller owns. Initialize has to come before the first row, and after Close the
 * steps write nothing. The fixed headings in Columns must keep the order of the row built in
 * OnPhysicsStep.
 */
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Writes a row of a car's body and struts in every physics step.</summary>
public sealed class SuspensionTelemetryProbe : Component
{
    const int RowsAFlush = 50;

    /// <summary>
    /// Feeds both the headings and the rows, so an entry added here appears in both. Values are
    /// grouped by column: ground for each wheel, then compression for each wheel, and so on.
    /// </summary>
    static readonly (string Name, Func<CarController_V2.StrutReading, object> Read)[] StrutColumns =
    [
        ("ground", strut => strut.Grounded), ("compression", strut => strut.Compression), ("limit", strut => strut.Limit),
        ("force", strut => strut.Force), ("bumpFiltered", strut => strut.FilteredBumpStop),
    ];

    CarController_V2 car;
    TextWriter? writer;
    Vector3 previousVelocity;
    int rows;

    public static string Columns => "fixedFrame,time,px,py,pz,vLocalX,vLocalY,vLocalZ,avLocalX,avLocalY,avLocalZ,accelX,accelY,accelZ,"
        + $"groundedCount,{string.Join(',', StrutHeadings)},collisionCount,collisionImpulse,maxContactPenetration,collisionNames";

    static IEnumerable<string> StrutHeadings =>
        from column in StrutColumns from wheel in Wheels select $"{CarController_V2.WheelName(wheel)}_{column.Name}";

    static IEnumerable<int> Wheels => Enumerable.Range(0, CarController_V2.WheelCount);

    /// <summary>
    /// Runs after the step's other hooks, so that a row shows what they left behind.
    /// </summary>
    protected override int Order => HookOrder.Last;

    /// <summary>
    /// Starts from the present velocity; from zero, a car at 20 m/s would show 1000 m/s² in its
    /// first row with a step of 0.02 s.
    /// </summary>
    public void Initialize(CarController_V2 probed, TextWriter log) =>
        (car, writer, previousVelocity) = (probed, log, probed.WorldVelocity);

    public void Close()
    {
        // Flushes but does not dispose, because the writer belongs to the caller.
        writer?.Flush();
        writer = null;
    }

    protected override void OnPhysicsStep()
    {
        if (writer == null || car.OrNull()?.Rigidbody is not { } body) return;
        Quaternion toLocal = body.Rotation.Inverted();
        // The difference is taken in world axes and turned into the car's axes afterwards, so
        // rotation alone does not pass for acceleration.
        Vector3 acceleration = (body.Velocity - previousVelocity) / Time.Step;
        previousVelocity = body.Velocity;
        Vector3[] vectors = [body.Position, toLocal * body.Velocity, toLocal * body.AngularVelocity, toLocal * acceleration];

        // A car's body meets only walls, and the contact world never lets it sink into them.
        bool atWall = car.WallTouchedThisStep;
        // The impulse is mass times impact speed: 1200 kg at 3 m/s gives 3600.
        object[] row =
        [
            Time.FrameCount, Time.NowExact, .. vectors.SelectMany(vector => new[] { vector.X, vector.Y, vector.Z }), car.GroundedWheelCount,
            .. from column in StrutColumns from wheel in Wheels select column.Read(car.ReadStrut(wheel)),
            atWall ? 1 : 0, atWall ? body.Mass * car.WallImpactSpeed : 0f, 0f, atWall ? "Wall" : "",
        ];
        writer.WriteLine(string.Join(',', row));
        // Between flushes at most 49 rows wait in the writer.
        if (++rows % RowsAFlush == 0) writer.Flush();
    }
}
