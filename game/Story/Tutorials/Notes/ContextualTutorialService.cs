/*
 * Queues tutorials as signals arrive and runs one at a time. OnSignal passes each signal to
 * Dispatch, which advances the running step, queues the tutorials it triggers and calls
 * TryStartNext. One that is interrupted, by Hold or because its target is missing, goes back into
 * pending with its step kept in resumeStep. Completed ids live in the save data and decide what
 * may be queued again.
 */
using Vantor.App;

namespace Vantor.Story;

/// <summary>Runs the menus' tutorials, one at a time, as their signals come.</summary>
public static partial class ContextualTutorialService
{
    const string Folder = "Tutorials";

    /// <summary>
    /// Highest priority first, and in order of arrival among equals; Enqueue keeps it so.
    /// </summary>
    static readonly List<TutorialDefinition> pending = [];
    /// <summary>
    /// Holds an entry only for a tutorial that was interrupted; the others start at step 0.
    /// </summary>
    static readonly Dictionary<TutorialDefinition, int> resumeStep = [];
    static readonly Queue<TutorialSignal> signalQueue = [];
    static TutorialDefinition[] definitions = [];
    static TutorialDefinition active;
    static int stepIndex;
    static bool initialized, waitingForTarget, dispatching, held;

    static ContextualTutorialService() => GameLoop.Resetting += Forget;

    public static event Action<TutorialDefinition> TutorialStarted, TutorialCompleted;
    public static event Action<TutorialDefinition, int> TutorialStepShown;

    /// <summary>Also while it waits for a target, and shows nothing.</summary>
    public static bool IsRunning => active != null;

    /// <summary>
    /// A missing list is created in the save data itself, so that ids added to it are saved with
    /// the rest.
    /// </summary>
    public static List<string> CompletedIds => SaveCoordinator.Data.onboarding.completedTutorialIds ??= [];
    public static IEnumerable<string> AllIds => Assets.LoadAll<TutorialDefinition>(Folder).Select(tutorial => tutorial.Id);

    static TutorialStepDefinition? Step => active?.Steps.ElementAtOrDefault(stepIndex);

    public static bool IsCompleted(string id) => !string.IsNullOrWhiteSpace(id) && CompletedIds.Contains(id);

    public static void ResetStatics()
    {
        Forget();
        Initialize();
    }

    public static void Initialize()
    {
        if (!initialized) Listen(Assets.LoadAll<TutorialDefinition>(Folder));
    }

    public static void NotifyTargetAvailabilityChanged()
    {
        Initialize();
        // A highlight that is no longer active has lost its place on the screen; dropping it makes
        // the next line show the step anew.
        if (highlight is { Active: false }) highlight = null;
        if (active != null && highlight == null) ShowCurrentStep();
        TryStartNext();
    }

    /// <summary>Puts off what would lie over a moment of the player's, until <see cref="Release"/>.</summary>
    public static void Hold()
    {
        held = true;
        if (active is not { } interrupted) return;
        // The step is noted first, because CancelPresentation sets stepIndex back to zero.
        resumeStep[interrupted] = stepIndex;
        CancelPresentation();
        Enqueue(interrupted);
    }

    public static void Release()
    {
        held = false;
        TryStartNext();
    }

    /// <summary>Drops the running tutorial without completing it.</summary>
    public static void CancelPresentation()
    {
        if (active != null) ClearStepPresentation();
        (active, stepIndex, waitingForTarget) = (null!, 0, false);
    }

    public static void InvalidateCache()
    {
        CancelPresentation();
        pending.Clear();
        resumeStep.Clear();
    }

    public static void ResetProgress()
    {
        CancelPresentation();
        if (CompletedIds.Count == 0) return;
        CompletedIds.Clear();
        SaveCoordinator.RequestCommit(SaveReason.Onboarding);
    }

    public static void MarkCompleted(params IEnumerable<string> ids)
    {
        // Except also drops repeats within ids, so each is added once, and nothing is saved when
        // all were known.
        string[] fresh = [.. ids.Except(CompletedIds)];
        if (fresh.Length == 0) return;
        CompletedIds.AddRange(fresh);
        SaveCoordinator.RequestCommit(SaveReason.Onboarding);
    }

    internal static void Listen(IEnumerable<TutorialDefinition> tutorials)
    {
        // Takes the handler off the bus before it is added below, so that listening again does not
        // deliver each signal twice.
        Forget();
        (definitions, initialized) = ([.. tutorials.OfType<TutorialDefinition>().OrderByDescending(tutorial => tutorial.Priority)], true);
        TutorialEventBus.Raised += OnSignal;
    }

    static void Forget()
    {
        TutorialEventBus.Raised -= OnSignal;
        definitions = [];
        active = null!;
        highlight = null;
        initialized = false;
        dispatching = false;
        held = false;
        InvalidateCache();
        signalQueue.Clear();
    }

    // A signal that is published while another is being handled waits its turn.
    static void OnSignal(TutorialSignal signal)
    {
        // Handlers called from Dispatch can raise further signals. Those only join the queue, and
        // the outermost call works through them in order once the current one is done.
        signalQueue.Enqueue(signal);
        if (dispatching) return;
        dispatching = true;
        try
        {
            while (signalQueue.TryDequeue(out TutorialSignal next)) Dispatch(next);
        }
        finally
        {
            // Cleared even when a handler throws, or every later signal would be queued and never
            // handled.
            dispatching = false;
        }
    }

    static void Dispatch(TutorialSignal signal)
    {
        // The running step goes first, so a show-once tutorial that this signal completes already
        // counts as a prerequisite for those checked below.
        if (Step is { AdvanceMode: TutorialStepAdvanceMode.SignalReceived } step && step.CompletionSignal == signal.Id) AdvanceStep();
        foreach (TutorialDefinition tutorial in definitions)
            if (tutorial.TriggerSignal == signal.Id && MayQueue(tutorial)) Enqueue(tutorial);
        TryStartNext();
    }

    static bool MayQueue(TutorialDefinition tutorial) => tutorial != active && !pending.Contains(tutorial)
        && !(tutorial.ShowOnlyOnce && IsCompleted(tutorial.Id)) && tutorial.PrerequisiteTutorialIds.All(IsCompleted);

    /// <summary>
    /// Goes in behind the last one of equal or higher priority: a 5 added to 9, 5, 5, 1 lands
    /// before the 1. If there is none, the index is -1 + 1 and it goes to the front.
    /// </summary>
    static void Enqueue(TutorialDefinition tutorial) =>
        pending.Insert(pending.FindLastIndex(queued => queued.Priority >= tutorial.Priority) + 1, tutorial);

    /// <summary>
    /// Looks at the step the tutorial would resume at. A card, or no step at all, can be shown at
    /// once; a spotlight needs its target to be there.
    /// </summary>
    static bool IsPresentable(TutorialDefinition tutorial) =>
        tutorial.Steps.ElementAtOrDefault(resumeStep.GetValueOrDefault(tutorial)) is not { IsCard: false } step
        || TutorialTarget.TryResolve(step.TargetId, out _);

    static void TryStartNext()
    {
        // A running tutorial gives way only while it waits for its target.
        if (held || pending.Count == 0 || (active != null && !waitingForTarget)) return;
        TutorialDefinition? next = pending.Find(IsPresentable);
        if (active != null)
        {
            // Nothing in the queue can be shown either, so the waiting one keeps its place.
            if (next == null) return;
            resumeStep[active] = stepIndex;
            Enqueue(active);
        }
        // With nothing running and nothing presentable, the first in the queue starts anyway and
        // waits for its target.
        active = next ?? pending[0];
        pending.Remove(active);
        // Without an entry, Remove sets stepIndex to 0, so a tutorial that was not interrupted
        // starts at the beginning.
        resumeStep.Remove(active, out stepIndex);
        waitingForTarget = false;
        TutorialStarted?.Invoke(active);
        ShowCurrentStep();
    }

    static void CompleteActive()
    {
        TutorialDefinition? completed = active;
        // Recorded and cleared before the event, so its handlers see the tutorial as completed and
        // no longer running.
        if (completed.ShowOnlyOnce) MarkCompleted(completed.Id);
        active = null!;
        TutorialCompleted?.Invoke(completed);
        TryStartNext();
    }
}
