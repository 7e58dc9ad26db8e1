namespace Vantor.Data;

/// <summary>The first player's run of a versus match and how their car looked. It lives only in memory.</summary>
public sealed class VersusGhostRecording
{
    public Vector3[] Positions;
    public Quaternion[] Rotations;
    public float FrameInterval;    // seconds

    public string CarId, WheelId;
    public string PaintPresetId, PaintColorId, PaintShiftColorId;
    public string RimFinishId, RimColorId, RimLipColorId, RimLipFinishId;
    public string ExhaustId, SpoilerId;
    public StanceSettings Stance;
    public string DecalsJson, WearJson, BodyState;
    public string FrontHangerId, FrontHangerRingColorId, FrontHangerStrapColorId;
    public string RearHangerId, RearHangerRingColorId, RearHangerStrapColorId;
    public string UnderglowPresetId, UnderglowColorId;
    public string FrontLightWeaveAnimationId, FrontLightWeaveColorId;
    public string RearLightWeaveAnimationId, RearLightWeaveColorId;

    public bool HasFrames => Positions is { Length: > 0 };
}
