/*
 * Feeds the car's WallDiagnostics recorder: BeginWallDiagnostics opens the sample of a step, and
 * EndWallDiagnostics adds road, wheel and wall data before it closes it.
 */
namespace Vantor.Vehicle;

public sealed partial class CarController_V2
{
    WallDiagnostics? wallDiagnostics;

    public static bool WallDiagnosticsEnabled => Application.IsDevelopmentBuild;

    void BeginWallDiagnostics()
    {
        // An existing recorder is kept, history included; null switches off the calls made through
        // it.
        wallDiagnostics = WallDiagnosticsEnabled ? wallDiagnostics ?? new() : null;
        wallDiagnostics?.Begin(carRigidbody);
    }

    void EndWallDiagnostics()
    {
        if (wallDiagnostics == null) return;
        // By reference, because Current is a struct and a copy would lose these values.
        ref var sample = ref wallDiagnostics.Current;
        sample.wallNormal = IsWallScraping ? WallContactNormal : Vector3.Zero;
        sample.lateralPosition = LateralOffset;
        sample.leftLimit = roadLeftLimit;
        sample.rightLimit = roadRightLimit;
        sample.groundedWheels = GroundedWheelCount;
        foreach (ref var strut in struts.AsSpan())
        {
            sample.maximumSuspensionForce = MathF.Max(sample.maximumSuspensionForce, strut.Force);
            sample.totalTyreForce += strut.TyreForce.Length();
        }
        wallDiagnostics.End(carRigidbody, WallTouchedThisStep);
    }
}
