using Vantor.Car;
using Vantor.Story.Dialogue;

namespace Vantor.Cutscenes;

// The steps of a group run side by side, and the next group starts when the last of them is done.
public sealed partial class CutsceneHost
{
    readonly List<List<CutsceneStep>> groups = [];
    readonly List<StepTask> running = [];
    int groupIndex;
    DialogueDefinition? beatDialogue;
    int reportedLine = -1;

    /// <summary>The last line of the group's dialogue for which the waiting steps have begun.</summary>
    public int ShownLine { get; private set; } = -1;
    public bool BeatDialogueEnded { get; private set; }

    public void TrackDialogue(DialogueDefinition? dialogue)
    {
        beatDialogue = dialogue;
        ShownLine = -1;
        reportedLine = -1;
        BeatDialogueEnded = false;
    }

    public void EndBeatDialogue() => BeatDialogueEnded = true;

    void BuildGroups()
    {
        groups.Clear();
        foreach (var step in Definition.Steps.Where(step => step != null))
        {
            if (!step.withPrevious || groups.Count == 0) groups.Add([]);
            groups[^1].Add(step);
        }
    }

    void NextGroup()
    {
        while (Running && running.TrueForAll(static task => task.IsAside))
        {
            running.Clear();
            if (++groupIndex >= groups.Count)
            {
                End(skipping, allowWipe: true);
                return;
            }
            StartGroup(groups[groupIndex]);
            if (!skipping) ReadNextDialogue();
        }
    }

    // While the scene is at something else.
    void ReadNextDialogue()
    {
        for (int i = groupIndex + 1; i < groups.Count; i++)
        {
            if (DialogueOf(groups[i]) is not { } next) continue;
            DialoguePlayer.ReadAhead(next);
            return;
        }
    }

    static DialogueDefinition? DialogueOf(List<CutsceneStep> group) =>
        group.Find(step => step is { kind: CutsceneStepKind.Dialogue, dialogue: not null })?.dialogue;

    void StartGroup(List<CutsceneStep> group)
    {
        TrackDialogue(null);
        DialogueDefinition? dialogue = DialogueOf(group);
        foreach (var step in group)
        {
            var task = StepTask.Create(step, skipping);
            float lead = step.kind == CutsceneStepKind.Sound ? step.LeadSeconds : 0f;
            if (!skipping) (task.Delay, task.AtLine) = (Math.Max(step.Delay - lead, 0f), ResolveBeat(step, dialogue));
            running.Add(task);
        }
        BeatDialogueEnded = !group.Exists(step => step.kind == CutsceneStepKind.Dialogue);
        if (!skipping && group.Exists(CutsAtOnce)) ScriptedDriveKinematics.MarkCameraCut();
        AdvanceRunning(0f);
    }

    static bool CutsAtOnce(CutsceneStep step) =>
        step is { kind: CutsceneStepKind.Camera, shakeOnly: false, BlendSeconds: 0f, Delay: 0f, HasLineBeat: false };

    int ResolveBeat(CutsceneStep step, DialogueDefinition? dialogue)
    {
        if (step.ResolveLine(dialogue) is >= 0 and var line) return line;
        Log.Warning($"[Cutscene] '{Definition.Id}': a {step.kind} step waits for line id '{step.AtLineId}', which its "
            + "group's dialogue does not have; the beat is dropped.");
        return int.MaxValue;
    }

    void AdvanceRunning(float dt)
    {
        for (int i = running.Count - 1; i >= 0; i--)
        {
            // A step can end the scene from within, as when a menu that it opens cancels the mission.
            if (i >= running.Count) continue;
            var task = running[i];
            if (Finishes(task, dt) && running.Remove(task)) failed |= task.Failed;
        }
    }

    bool Finishes(StepTask task, float dt)
    {
        try
        {
            return task.Advance(this, dt);
        }
        catch (Exception exception)
        {
            Log.Error($"[Cutscene] '{Definition.Id}': a step threw and was dropped. {exception}");
            return true;
        }
    }

    void OnDialogueLine(DialogueDefinition dialogue, int line)
    {
        if (dialogue == beatDialogue) reportedLine = line;
    }

    // Steps that wait for a line which was left out still begin, in the order of the lines.
    void SyncShownLine()
    {
        while (ShownLine < reportedLine - 1)
        {
            ShownLine++;
            AdvanceRunning(0f);
        }
        ShownLine = reportedLine;
    }
}
