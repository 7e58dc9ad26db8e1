/*
 * Turns the current shot into a camera pose for each frame. Attach either hooks TryGetPose into
 * the chase camera or takes a set's own camera, which TickMenuCamera then moves. SetShot starts a
 * shot with a cut or a blend, and TryGetPose advances the clocks, frames the shot, blends it and
 * adds the shake last. Detach gives the chase camera back its earlier provider.
 */
using Vantor.Car;
using Vantor.Race;
using Vantor.Story.Dialogue;
using Vantor.UI.Hud;

namespace Vantor.Cutscenes;

/// <summary>Films a scene's shots, through the race's camera or a set's own, with blends and shakes.</summary>
public sealed partial class CutsceneCamera(ICutsceneWorld world)
{
    const float CalmShakeShare = 0.35f, TalkEndsSeconds = 0.9f;

    /// <summary>How much lower the picture lies while nobody speaks. What a lens looks at would have bare road below it otherwise.</summary>
    const float OpenDrop = 0.12f;

    ChaseCameraController? rig;
    ExternalShotProvider? previous;
    Camera? menuCamera;
    CutsceneStep? shot;
    /// <summary>
    /// The subject's heading when the shot began, so an orbit does not swing round with a turning
    /// car.
    /// </summary>
    Vector3? orbitBasis;
    /// <summary>
    /// The latest view after blending but before shake, so the next blend does not start from a
    /// jolt.
    /// </summary>
    View? last;
    View blendFrom;
    float shotAge, blendSeconds, talk = 1f;
    /// <summary>
    /// A negative age means that the shake is still waiting to start.
    /// </summary>
    float shakeAge, shakeAmplitude, shakeFrequency, shakeSeconds;

    public bool IsHeld { get; private set; }

    /// <summary>
    /// 0 while somebody speaks, 0.06 halfway through the change and 0.12 in silence.
    /// </summary>
    float Drop => OpenDrop * (1f - Maths.SmoothStep(talk));

    static bool ReducedMotion => CornerNoteSettings.ReducedMotion;

    public void Attach()
    {
        if (world is ArrivalCutsceneWorld set)
        {
            menuCamera = set.SceneCamera;
            return;
        }
        if (world == null) return;
        rig = Camera.Main?.Node.Get<ChaseCameraController>() ?? Scenes.Find<ChaseCameraController>();
        previous = rig?.ExternalShot;
        rig?.ExternalShot = TryGetPose;
    }

    public void Detach()
    {
        ScriptedDriveKinematics.MarkCameraCut();
        // Restores the earlier provider only if this camera's own is still in place, so one
        // installed since then is kept.
        if (rig?.ExternalShot == TryGetPose) rig.ExternalShot = previous;
        rig = null;
        shot = null;
        menuCamera = null;
        last = null;
        IsHeld = false;
    }

    /// <summary>Stops the shot and its blend. A shake goes on.</summary>
    public void Hold(bool held) => IsHeld = held;

    public void SetShot(CutsceneStep step)
    {
        // Must run before the fields below change, because FrameNow still has to frame the old
        // shot. With no earlier shot, or no blend time, the step is a cut.
        View? from = step is { BlendSeconds: > 0f } && shot != null ? last ?? FrameNow() : null;
        (blendFrom, blendSeconds) = (from ?? default, from == null ? 0f : step.BlendSeconds);
        (shot, shotAge, orbitBasis) = (step, 0f, step == null ? null : FindFocus(step, world)?.Heading);
        if (from == null)
        {
            ScriptedDriveKinematics.MarkCameraCut();
            // A cut hides the jump, so the framing can go straight to its end value; in a blend it
            // keeps easing.
            talk = DialoguePlayer.IsPlaying ? 1f : 0f;
        }
        Kick(step);
        // Delays the shake by the length of the blend: after a blend of 1.5 s, a shake of 0.4 s
        // runs from 1.5 to 1.9 s.
        if (step is { ShakeAmplitude: > 0f }) shakeAge = -blendSeconds;
    }

    /// <summary>
    /// A step without shake leaves a running one alone.
    /// </summary>
    public void Kick(CutsceneStep? step)
    {
        if (step is { ShakeAmplitude: > 0f })
        {
            shakeAmplitude = step.ShakeAmplitude;
            shakeFrequency = step.ShakeFrequency;
            shakeSeconds = step.ShakeSeconds;
            shakeAge = 0f;
        }
    }

    public void TickMenuCamera()
    {
        if (!menuCamera.IsAlive() || !TryGetPose(out Vector3 position, out Quaternion rotation, out float fov)) return;
        menuCamera.Node.SetPose(position, rotation);
        (menuCamera.fieldOfView, menuCamera.drop) = (fov, Drop);
    }

    /// <summary>
    /// Each call moves the shot's time on, so a second call in one frame would run it at double
    /// speed.
    /// </summary>
    public bool TryGetPose(out Vector3 position, out Quaternion rotation, out float fov)
    {
        if (shot != null) Advance();
        rig?.ExternalDrop = Drop;
        return TryLivePose(out position, out rotation, out fov);
    }

    View? FrameNow() => Frame(shot, world, shotAge, orbitBasis, Maths.SmoothStep(talk));

    void Advance()
    {
        talk = Maths.MoveTowards(talk, DialoguePlayer.IsPlaying ? 1f : 0f, CutsceneRunner.DeltaTime / TalkEndsSeconds);
        // Holding freezes the orbit and the blend, which both read shotAge, while talk and shake
        // go on.
        if (!IsHeld) shotAge += CutsceneRunner.DeltaTime;
        shakeAge += CutsceneRunner.DeltaTime;
    }

    bool TryLivePose(out Vector3 position, out Quaternion rotation, out float fov)
    {
        View? view = FrameNow();
        if (view != null) view = last = ApplyBlend(view.Value);
        if (!Unpack(view, out position, out rotation, out fov)) return false;
        ApplyShake(ref rotation, ref fov);
        return true;
    }

    View ApplyBlend(View to)
    {
        // Also covers a cut, whose blend time of 0 would otherwise be a divisor below.
        if (shotAge >= blendSeconds) return to;
        float share = EaseBlend(shot!.blendEase, shotAge / blendSeconds);
        Vector3 position = Vector3.Lerp(blendFrom.Position, to.Position, share), look = Vector3.Lerp(blendFrom.Look, to.Look, share);
        float pitch = Maths.LerpUnclamped(blendFrom.Pitch, to.Pitch, share);
        // Aiming afresh from the blended points keeps the lens on what it looks at. Where the two
        // points nearly meet there is no direction, so the rotations are blended instead.
        Quaternion rotation = Vector3.DistanceSquared(position, look) > ShortestViewSquared
            ? Aim(look - position, pitch)
            : Turn.SlerpUnclamped(blendFrom.Rotation, to.Rotation, share);
        return new View(position, look, rotation, Math.Clamp(Maths.LerpUnclamped(blendFrom.Fov, to.Fov, share), 5f, 120f), pitch);
    }

    /// <summary>
    /// With reduced motion OutBack loses its overshoot and falls through to the plain Out curve.
    /// </summary>
    static float EaseBlend(CutsceneEase ease, float u) => ease switch
    {
        CutsceneEase.Linear => u,
        CutsceneEase.In => Easing.InCubic(u),
        CutsceneEase.OutBack when !ReducedMotion => Easing.OutBack(u),
        CutsceneEase.Out or CutsceneEase.OutBack => Easing.OutCubic(u),
        _ => Maths.SmootherStep(u),
    };

    void ApplyShake(ref Quaternion rotation, ref float fov)
    {
        if (shakeAmplitude <= 0f || shakeAge < 0f || shakeAge >= shakeSeconds) return;
        // The squared envelope fades quickly: halfway through, a quarter of the strength is left.
        float w = Maths.Tau * shakeFrequency * shakeAge, envelope = Maths.Square(1f - shakeAge / shakeSeconds);
        // The weights add up to 1 on the first two axes, so the amplitude is their limit; the
        // third reaches 0.35 of it. The uneven frequencies keep the axes out of step.
        var sway = new Vector3(
            0.65f * MathF.Sin(w) + 0.35f * MathF.Sin(1.73f * w + 1.3f),
            0.6f * MathF.Sin(0.91f * w + 2.1f) + 0.4f * MathF.Sin(2.37f * w + 0.4f),
            0.35f * MathF.Sin(1.31f * w + 4.2f));
        rotation *= Turn.Euler(sway * (shakeAmplitude * envelope * (ReducedMotion ? CalmShakeShare : 1f)));
        // A punch-in of at most 5%: a view of 55 degrees starts at 52.25 and widens back as the
        // shake fades.
        if (!ReducedMotion) fov *= 1f - 0.05f * envelope;
    }
}
