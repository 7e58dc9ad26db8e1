namespace Vantor.Cutscenes;

// What a Camera step says.
public sealed partial class CutsceneStep
{
    public CutsceneShotKind shot;
    public CutsceneFocus focus = CutsceneFocus.Pair;
    public CutsceneActor pairA, pairB = CutsceneActor.Rival1;
    public float aimAlong, aimOffset;    // the point of a Site focus
    public bool aimAtActor;
    public CutsceneActor aimActor = CutsceneActor.Rival1;

    public float angle = 35f, radius = 7f, orbitSpeed = 4f;    // at angle 0 the lens stands ahead of the subject
    public float padAlong = 6f, padOffset;
    public float padSide = 1f;    // a share of the road's usable half width
    public float height = 1.4f, lookHeight = 0.7f, lookShift, fov = 55f;
    public bool frameAboveDialogue, detailShot;

    public float blendSeconds;    // 0: a cut
    public CutsceneEase blendEase;
    public float shakeAmplitude, shakeFrequency = 14f, shakeSeconds = 0.4f;
    public bool shakeOnly;    // keeps the present shot

    public float Radius => Math.Max(radius, 0.5f);
    public float PadSide => Maths.ClampSigned(padSide);
    public float BlendSeconds => Math.Max(blendSeconds, 0f);
    public float ShakeAmplitude => Math.Max(shakeAmplitude, 0f);
    public float ShakeFrequency => Math.Max(shakeFrequency, 0f);
    public float ShakeSeconds => Math.Max(shakeSeconds, 0.01f);
}
