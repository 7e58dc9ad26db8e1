/*
 * Steps that do all their work in Begin and hand it to the camera, the world, the dialogue, the
 * audio or the host. StepTask.Advance calls Begin once the line and delay are over, and then
 * reports the step done in the same call. Missing content or a missing service skips the step
 * without setting Failed, so the scene goes on.
 */
using Vantor.Audio;
using Vantor.Story.Dialogue;

namespace Vantor.Cutscenes;

/// <summary>A step that is done as soon as it has begun.</summary>
abstract class InstantTask : StepTask
{
    protected override bool IsInstant => true;

    protected override bool Tick(CutsceneHost host, float dt) => true;
}

sealed class CameraTask(CutsceneStep step) : InstantTask
{
    protected override void Begin(CutsceneHost host)
    {
        // Shots need the 3D world, so without one neither a shake nor a shot reaches the camera.
        if (host.World == null) Log.Warning($"[Cutscene] '{host.Definition.Id}' has a Camera step but no 3D world; ignored.");
        else if (step.shakeOnly) host.Camera.Kick(step);
        else host.Camera.SetShot(step);
    }
}

sealed class LightsTask(CutsceneStep step) : InstantTask
{
    protected override void Begin(CutsceneHost host) => host.World?.SetActorLights(step.actor, step.lightsOn);
}

sealed class DimTask(CutsceneStep step, bool fast) : InstantTask
{
    /// <summary>
    /// A skipped scene passes 0 seconds, so that the dimming does not take its usual time.
    /// </summary>
    protected override void Begin(CutsceneHost host) =>
        DialoguePlayer.Dim(step.DimAlpha, step.dimColor, fast ? 0f : step.Seconds, step.dimEase);
}

sealed class SoundTask(CutsceneStep step) : InstantTask
{
    protected override void Begin(CutsceneHost host)
    {
        if (step.clip == null) Log.Warning($"[Cutscene] Sound step in '{host.Definition.Id}' has no clip; skipping it.");
        else UIAudio.PlaySfxClip(step.clip, step.Volume);
    }
}

sealed class MusicTask(CutsceneStep step) : InstantTask
{
    const float DropOutSeconds = 0.3f;

    protected override void Begin(CutsceneHost host)
    {
        if (RadioController.Instance.OrNull() is not { } radio) return;
        // A drop-out wins over a song if the step has both, and the warning is only for a step
        // with neither.
        if (step.dropOut) radio.DropOutCutsceneMusic(DropOutSeconds, step.holdAcrossSteps);
        else if (step.song != null) radio.PlayCutsceneSong(step.song, step.FadeSeconds, step.holdAcrossSteps);
        else Log.Warning($"[Cutscene] Music step in '{host.Definition.Id}' has no song and no drop-out; skipping it.");
    }
}

sealed class OverlayTask(CutsceneStep step) : InstantTask
{
    protected override void Begin(CutsceneHost host) => host.ShowOverlay(step);
}
