/*
 * Steps that hold a cutscene until a countdown, the host's freeze or a conversation is over. Begin
 * starts the wait, Tick answers true once it has ended, and Settle clears away what may still be
 * running.
 */
using Vantor.Story.Dialogue;

namespace Vantor.Cutscenes;

sealed class WaitTask(float seconds) : StepTask
{
    /// <summary>
    /// The captured seconds is itself the countdown, so one task serves one wait.
    /// </summary>
    protected override bool Tick(CutsceneHost host, float dt) => (seconds -= dt) <= 0f;
}

sealed class FreezeTask(CutsceneStep step) : StepTask
{
    public override void Settle(CutsceneHost host) => host.ReleaseFreeze();

    protected override void Begin(CutsceneHost host) => host.BeginFreeze(step.Seconds);

    protected override bool Tick(CutsceneHost host, float dt) => !host.Frozen;
}

sealed class DialogueTask(CutsceneStep step) : StepTask
{
    bool done;

    public override void Settle(CutsceneHost host)
    {
        // After a finished conversation nothing is aborted, so one that other code has started
        // since is left alone.
        if (!done) DialoguePlayer.Abort();
    }

    protected override void Begin(CutsceneHost host)
    {
        host.TrackDialogue(step.dialogue);
        if (step.dialogue != null && DialoguePlayer.Play(step.dialogue, () => done = true, sceneLit: true)) return;
        Log.Warning($"[Cutscene] Dialogue step in '{host.Definition.Id}' could not play; skipping it.");
        done = true;
    }

    // A conversation that someone else aborts never calls back.
    protected override bool Tick(CutsceneHost host, float dt)
    {
        done |= !DialoguePlayer.IsPlaying;
        if (done) host.EndBeatDialogue();
        return done;
    }
}
