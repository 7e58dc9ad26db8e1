/*
 * Records one sample per physics step of a car in a ring and logs the ring when a step looks
 * unusual. Begin compares the body with the end of the step before, RecordWallInput notes the
 * velocity before the wall report is handled, and End closes the sample, sets the flags and
 * decides on a log. RecordOutput comes after End and overwrites the velocities in previous, so
 * that the next Begin does not take the contact world's correction for an outside force.
 */
using System.Text;

namespace Vantor.Vehicle;

/// <summary>
/// Each value is a bit of its own. WallContact has to stay the lowest, because End takes a larger
/// number as a sign of something besides plain contact.
/// </summary>
[Flags]
public enum WallDiagnosticFlags
{
    None = 0,
    WallContact = 1,
    ExternalSpeedGain = 128,
    ExternalDirectionChange = 256,
    PositionDiscontinuity = 512,
    WallOutputSpeedGain = 2048,
    WallOutputDirectionChange = 4096,
    WallNormalFlip = 8192,
    ExternalAngularVelocityChange = 16384,
}

/// <summary>One physics step of a car, as the wall diagnostics keep it.</summary>
struct WallDiagnosticSample
{
    public int step, groundedWheels;
    public float time, lateralPosition, leftLimit, rightLimit, maximumSuspensionForce, totalTyreForce;
    public Vector3 position, positionError, wallNormal;
    public Vector3 previousOutputVelocity, inputVelocity, wallInputVelocity, outputVelocity;
    public Vector3 angularVelocity, angularVelocityDelta;
    public WallDiagnosticFlags flags;

    public readonly bool TouchedWall => (flags & WallDiagnosticFlags.WallContact) != 0;
}

/// <summary>In development builds: keeps a car's last steps, and logs them when it meets a wall or moves as no force explains.</summary>
sealed class WallDiagnostics
{
    const int WallDiagnosticHistorySize = 24;
    const float SpeedGainThreshold = 2f, SpinGainThreshold = 2f, PositionErrorThreshold = 0.3f, DirectionMinimumSpeed = 5f;
    const float DumpCooldown = 0.75f;

    readonly WallDiagnosticSample[] history = new WallDiagnosticSample[WallDiagnosticHistorySize];
    WallDiagnosticSample previous;
    /// <summary>
    /// Counts the recorded steps and, modulo the history's length, gives the slot to write next.
    /// </summary>
    int count;
    float nextDumpTime;

    public WallDiagnosticSample Current;

    public void Begin(Body body)
    {
        Current = new() { step = count, time = Time.StepNow, position = body.Position, inputVelocity = body.Velocity };
        if (count == 0) return;

        Current.previousOutputVelocity = previous.outputVelocity;
        // The movement left over after one step at the last output velocity: 0.6 m covered at 10
        // m/s in 0.02 s leaves 0.4, which is above the threshold.
        Current.positionError = body.Position - previous.position - previous.outputVelocity * Time.Step;
        Current.angularVelocityDelta = body.AngularVelocity - previous.angularVelocity;
        Mark(WallDiagnosticFlags.ExternalSpeedGain, SpeedGain(previous.outputVelocity, body.Velocity) > SpeedGainThreshold);
        Mark(WallDiagnosticFlags.PositionDiscontinuity, Current.positionError.Length() > PositionErrorThreshold);
        // Begin looks for sudden turns and spins only right after a step with wall contact.
        if (!previous.TouchedWall) return;
        // 0.25 is the cosine of about 75 degrees.
        Mark(WallDiagnosticFlags.ExternalDirectionChange, Alignment(previous.outputVelocity, body.Velocity) < 0.25f);
        Mark(WallDiagnosticFlags.ExternalAngularVelocityChange, Current.angularVelocityDelta.Length() > SpinGainThreshold);
    }

    public void RecordWallInput(Body body) => Current.wallInputVelocity = body.Velocity;

    /// <summary>The contact world corrects the velocity after the car's step has ended.</summary>
    public void RecordOutput(Body body) => (previous.outputVelocity, previous.angularVelocity) = (body.Velocity, body.AngularVelocity);

    public void End(Body body, bool touchedWall)
    {
        (Current.outputVelocity, Current.angularVelocity) = (body.Velocity, body.AngularVelocity);
        Mark(WallDiagnosticFlags.WallContact, touchedWall);
        // RecordWallInput must have run since Begin, or the gain is measured from zero.
        Mark(WallDiagnosticFlags.WallOutputSpeedGain, SpeedGain(Current.wallInputVelocity, body.Velocity) > 0.1f);
        Mark(WallDiagnosticFlags.WallOutputDirectionChange, Alignment(Current.wallInputVelocity, body.Velocity) < 0f);
        // True when the normals are more than about 104 degrees apart; a zero normal gives 0 and
        // so no flip.
        bool flipped = Vector3.Dot(Current.wallNormal, previous.wallNormal) < -0.25f;
        Mark(WallDiagnosticFlags.WallNormalFlip, touchedWall && previous.TouchedWall && flipped);
        // Stored before the log, so that the current step is its last entry. This is a copy:
        // RecordOutput changes previous and not the history, so a correction shows as the
        // difference between "out" here and "prev" in the next sample.
        history[count++ % history.Length] = Current;

        bool remarkable = Current.flags > WallDiagnosticFlags.WallContact || (touchedWall && !previous.TouchedWall);
        // An event inside the cooldown is not logged later, but its sample stays in the ring until
        // it is overwritten.
        if (remarkable && Time.UnscaledNow >= nextDumpTime) DumpWallDiagnostics();
        previous = Current;
    }

    void Mark(WallDiagnosticFlags flag, bool applies) => Current.flags |= applies ? flag : WallDiagnosticFlags.None;

    static float SpeedGain(Vector3 before, Vector3 after) => after.Flat.Length() - before.Flat.Length();

    /// <summary>
    /// When either speed is 5 m/s or less the result is 1, as for an unchanged direction, so slow
    /// cars raise no direction flag.
    /// </summary>
    static float Alignment(Vector3 before, Vector3 after) => MathF.Min(before.Flat.Length(), after.Flat.Length()) > DirectionMinimumSpeed
        ? Vector3.Dot(before.Flat.Normalized(), after.Flat.Normalized())
        : 1f;

    void DumpWallDiagnostics()
    {
        nextDumpTime = Time.UnscaledNow + DumpCooldown;
        var text = new StringBuilder($"[WallDiagnostics] wall contact/anomaly at physics step {Current.step} flags={Current.flags}\n");
        text.Append("simDelta is the velocity gained between two steps, posError the way that this velocity does not explain.");
        // Oldest first: with 30 steps recorded this runs from 6 to 29, and step 24 sits in slot 0.
        for (int i = Math.Max(0, count - history.Length); i < count; i++) AppendWallDiagnosticSample(text, history[i % history.Length]);
        Log.Warning(text.ToString());
    }

    static void AppendWallDiagnosticSample(StringBuilder text, in WallDiagnosticSample s)
    {
        text.Append($"\n#{s.step} t={s.time:0.000} flags={s.flags} pos={Show(s.position)} vel prev/in/wall/out=");
        text.Append($"{Show(s.previousOutputVelocity)}/{Show(s.inputVelocity)}/{Show(s.wallInputVelocity)}/{Show(s.outputVelocity)}");
        text.Append($" simDelta={Show(s.inputVelocity - s.previousOutputVelocity)} posError={Show(s.positionError)}");
        text.Append($" ang={Show(s.angularVelocity)} angDelta={Show(s.angularVelocityDelta)}");
        text.Append($"\n  wall n={Show(s.wallNormal)} road lat/limits={s.lateralPosition:0.00} [{s.leftLimit:0.00},{s.rightLimit:0.00}]");
        text.Append($" wheels={s.groundedWheels} springMax={s.maximumSuspensionForce:0} tyreTotal={s.totalTyreForce:0}");

        static string Show(Vector3 v) => $"({v.X:0.00},{v.Y:0.00},{v.Z:0.00})";
    }
}
