/*
 * Holds one fixed set of tuning factors per drivetrain layout, and For picks the set. The sets are
 * shared by all callers and their properties are init-only, so a variant needs a copy made by a
 * with expression.
 */
namespace Vantor.Vehicle;

/// <summary>What sets rear-, front- and all-wheel drive apart: in the handling, and in the spin, smoke and marks of the wheels.</summary>
public sealed record DrivetrainCharacter(
    float FlickImpulseScale, float StraightenWashScale, float CounterSwingInertiaScale, float YawTrackingScale,
    float PowerBreakawayScale, float PowerIntentScale,
    float FrontDriveSpin, float RearDriveSpin, float SustainedPowerOverSpinScale, float RearHandbrakeLock,
    float OverspinScale, float LaunchOverspinScale,
    float FrontSmokeScale, float RearSmokeScale, float FrontMarkThreshold, float FrontMarkScale, float RearMarkScale)
{
    /// <summary>
    /// Keep the arguments named: all seventeen are floats, so two swapped by position would still
    /// compile.
    /// </summary>
    public static readonly DrivetrainCharacter Rwd = new(
        FlickImpulseScale: 1.08f, StraightenWashScale: 0.94f, CounterSwingInertiaScale: 0.88f, YawTrackingScale: 1f,
        PowerBreakawayScale: 1.1f, PowerIntentScale: 1.15f,
        FrontDriveSpin: 0f, RearDriveSpin: 1f, SustainedPowerOverSpinScale: 1f, RearHandbrakeLock: 0f,
        OverspinScale: 1f, LaunchOverspinScale: 1f,
        FrontSmokeScale: 0.4f, RearSmokeScale: 1f, FrontMarkThreshold: 0.38f, FrontMarkScale: 1f, RearMarkScale: 1f);

    /// <summary>
    /// The rear smoke and mark scales stay at 1 although RearDriveSpin is 0; here RearHandbrakeLock
    /// is 1 instead.
    /// </summary>
    public static readonly DrivetrainCharacter Fwd = new(
        FlickImpulseScale: 0.88f, StraightenWashScale: 1.18f, CounterSwingInertiaScale: 1.12f, YawTrackingScale: 1f,
        PowerBreakawayScale: 0.75f, PowerIntentScale: 0.85f,
        FrontDriveSpin: 1f, RearDriveSpin: 0f, SustainedPowerOverSpinScale: 0f, RearHandbrakeLock: 1f,
        OverspinScale: 0.9f, LaunchOverspinScale: 0f,
        FrontSmokeScale: 0.45f, RearSmokeScale: 1f, FrontMarkThreshold: 0.38f, FrontMarkScale: 0.7f, RearMarkScale: 1f);

    /// <summary>
    /// Several handling scales sit at 1, between the other two sets: FlickImpulseScale runs 0.88,
    /// 1, 1.08 from Fwd over Awd to Rwd.
    /// </summary>
    public static readonly DrivetrainCharacter Awd = new(
        FlickImpulseScale: 1f, StraightenWashScale: 1f, CounterSwingInertiaScale: 1f, YawTrackingScale: 1.12f,
        PowerBreakawayScale: 0.9f, PowerIntentScale: 1f,
        FrontDriveSpin: 0.75f, RearDriveSpin: 0.9f, SustainedPowerOverSpinScale: 1f, RearHandbrakeLock: 0f,
        OverspinScale: 0.75f, LaunchOverspinScale: 0.85f,
        FrontSmokeScale: 0.7f, RearSmokeScale: 0.85f, FrontMarkThreshold: 0.34f, FrontMarkScale: 0.9f, RearMarkScale: 0.9f);

    /// <summary>
    /// A layout without a case of its own gets Rwd.
    /// </summary>
    public static DrivetrainCharacter For(DrivetrainLayout layout) => layout switch
    {
        DrivetrainLayout.AWD => Awd,
        DrivetrainLayout.FWD => Fwd,
        _ => Rwd,
    };
}
