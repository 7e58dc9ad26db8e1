/*
 * Keeps a new player's progress in the save and moves it forward as the game reports a car chosen,
 * a drive finished or a name entered. Steps are taken in TransitionTo, which writes the state,
 * requests a commit and raises StateChanged. Whether a name is still owed follows from the save
 * and the local profile, while a pending request for one is a static flag that is not saved.
 */
using Vantor.Story;

namespace Vantor.App;

/// <summary>Leads a new player from the choice of a car to their driver name.</summary>
public static class OnboardingStateMachine
{
    static bool nameEntryRequested;

    static OnboardingStateMachine() => GameLoop.Resetting += InvalidateCache;

    public static event Action<OnboardingState>? StateChanged;
    public static event Action? DriverNameEntryRequested;

    public static OnboardingSaveData Data => SaveCoordinator.Data.onboarding;
    public static OnboardingState State => Data.state;
    public static bool IsComplete => State == OnboardingState.Complete;
    public static bool RequiresExplicitDriverName => Data.requiresExplicitDriverName;
    public static bool IsDriverNameEntryRequested => nameEntryRequested && NameIsNeeded;

    static bool NameIsNeeded => RequiresExplicitDriverName || !LocalPlayerProfile.HasDisplayName;

    public static void NotifyStarterCarChosen() => TransitionTo(OnboardingState.CompleteFirstDrive);

    public static void NotifyFirstDriveCompleted()
    {
        // With a story profile the car counts as chosen, so a player still on the first step takes
        // both transitions here. Without one, a drive at that step changes nothing.
        if (StorySave.HasProfile) TransitionTo(OnboardingState.CompleteFirstDrive);
        if (State == OnboardingState.CompleteFirstDrive) TransitionTo(OnboardingState.ChooseDriverName);
    }

    public static void RequestDriverNameEntry()
    {
        if (!NameIsNeeded)
        {
            NotifyDriverNameSaved();
            return;
        }
        TransitionTo(OnboardingState.ChooseDriverName);
        nameEntryRequested = true;
        DriverNameEntryRequested.Raise();
    }

    public static void NotifyDriverNameSaved()
    {
        if (NameIsNeeded) return;
        nameEntryRequested = false;
        TransitionTo(OnboardingState.Complete);
    }

    /// <summary>The player typed the name themselves, which is the only thing that satisfies a reset profile.</summary>
    public static void NotifyDriverNameSubmitted()
    {
        if (!LocalPlayerProfile.HasDisplayName) return;
        // Cleared first, because NotifyDriverNameSaved returns early while this flag is set.
        Data.requiresExplicitDriverName = false;
        Save();
        NotifyDriverNameSaved();
    }

    public static void Save() => SaveCoordinator.RequestCommit(SaveReason.Onboarding);

    public static void ResetForFreshProgress()
    {
        SaveCoordinator.Data.onboarding = new() { requiresExplicitDriverName = true };
        Save();
    }

    public static void InvalidateCache() => nameEntryRequested = false;

    static void TransitionTo(OnboardingState target)
    {
        // The order of the enum is the order of the steps. An equal or earlier target is dropped,
        // so a repeated notification neither saves nor raises the event again.
        if (target <= State) return;
        Data.state = target;
        Save();
        StateChanged.Raise(target);
    }
}
