/*
 * Copies a car's build field by field between the metadata of a ghost and the recording of a
 * versus run. Dressed is the way in, used when the first player's run is over, and BuildOf is the
 * way back. The two lists mirror each other except for the tyres. Nothing checks that they agree,
 * so a new part of the build has to be added to both, or it silently falls back to its default on
 * the way.
 */
namespace Vantor.Replay;

/// <summary>Carries a car's build into the recording of a two-player match and out again. The tyres stay behind.</summary>
static class VersusGhosts
{
    /// <summary>
    /// Fills in the build alone. The positions, rotations and frame interval are left at their
    /// defaults, and BuildVersusRecording sets them on the result before it hands the recording on.
    /// </summary>
    public static VersusGhostRecording Dressed(in GhostMetadata build) => new()
    {
        CarId = build.CarId,
        WheelId = build.WheelId,
        PaintPresetId = build.PaintPresetId,
        PaintColorId = build.PaintColorId,
        PaintShiftColorId = build.PaintShiftColorId,
        RimFinishId = build.RimFinishId,
        RimColorId = build.RimColorId,
        RimLipColorId = build.RimLipColorId,
        RimLipFinishId = build.RimLipFinishId,
        ExhaustId = build.ExhaustId,
        SpoilerId = build.SpoilerId,
        Stance = build.Stance,
        DecalsJson = build.DecalsJson,
        WearJson = build.WearJson,
        BodyState = build.BodyState,
        FrontHangerId = build.FrontHangerId,
        FrontHangerRingColorId = build.FrontHangerRingColorId,
        FrontHangerStrapColorId = build.FrontHangerStrapColorId,
        RearHangerId = build.RearHangerId,
        RearHangerRingColorId = build.RearHangerRingColorId,
        RearHangerStrapColorId = build.RearHangerStrapColorId,
        UnderglowPresetId = build.UnderglowPresetId,
        UnderglowColorId = build.UnderglowColorId,
        FrontLightWeaveAnimationId = build.FrontLightWeaveAnimationId,
        FrontLightWeaveColorId = build.FrontLightWeaveColorId,
        RearLightWeaveAnimationId = build.RearLightWeaveAnimationId,
        RearLightWeaveColorId = build.RearLightWeaveColorId,
    };

    /// <summary>
    /// The recording got no tyres from Dressed, so they are set to the default here. A build with
    /// other tyres that goes in and out again comes back with its stance, paint and decals, but on
    /// default tyres. The driven path is not part of the result.
    /// </summary>
    public static GhostMetadata BuildOf(VersusGhostRecording run) => new()
    {
        CarId = run.CarId,
        WheelId = run.WheelId,
        PaintPresetId = run.PaintPresetId,
        PaintColorId = run.PaintColorId,
        PaintShiftColorId = run.PaintShiftColorId,
        RimFinishId = run.RimFinishId,
        RimColorId = run.RimColorId,
        RimLipColorId = run.RimLipColorId,
        RimLipFinishId = run.RimLipFinishId,
        ExhaustId = run.ExhaustId,
        SpoilerId = run.SpoilerId,
        Stance = run.Stance,
        DecalsJson = run.DecalsJson,
        WearJson = run.WearJson,
        BodyState = run.BodyState,
        FrontHangerId = run.FrontHangerId,
        FrontHangerRingColorId = run.FrontHangerRingColorId,
        FrontHangerStrapColorId = run.FrontHangerStrapColorId,
        RearHangerId = run.RearHangerId,
        RearHangerRingColorId = run.RearHangerRingColorId,
        RearHangerStrapColorId = run.RearHangerStrapColorId,
        UnderglowPresetId = run.UnderglowPresetId,
        UnderglowColorId = run.UnderglowColorId,
        FrontLightWeaveAnimationId = run.FrontLightWeaveAnimationId,
        FrontLightWeaveColorId = run.FrontLightWeaveColorId,
        RearLightWeaveAnimationId = run.RearLightWeaveAnimationId,
        RearLightWeaveColorId = run.RearLightWeaveColorId,
        Tires = TireSettings.Default,
    };
}
