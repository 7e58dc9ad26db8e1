/*
 * Keeps the saved set of missions right for the day and offers it to other code. Most access goes
 * through State, which calls EnsureToday: that either accepts the stored set and pays overdue
 * rewards, or has Deal build a new one. Deal and race results save through Commit, which then
 * raises Changed. Completion notices wait in a list in memory until ConsumePendingNotices takes
 * them.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The day's three missions. A new player's first three stay until they are all done; after that each day has its own.</summary>
public static partial class DailyMissions
{
    const int MissionsPerDay = 3;

    static readonly DailyMissionMode[] FreeModes = [DailyMissionMode.Timed, DailyMissionMode.Drift];
    static readonly DailyMissionMode[] AllModes = [.. FreeModes, DailyMissionMode.Career];
    static readonly List<CompletionNotice> pendingNotices = [];

    /// <summary>Spins that were earned and that the player has yet to be told about.</summary>
    public readonly record struct CompletionNotice(string Description, int WheelSpins, WheelSpinType BonusType);

    static DailyMissions() => GameLoop.Resetting += pendingNotices.Clear;

    public static event Action Changed;

    /// <summary>
    /// Code that runs inside EnsureToday must use Stored instead, or it would call itself without
    /// end.
    /// </summary>
    public static DailyMissionSaveData State
    {
        get
        {
            EnsureToday();
            return Stored;
        }
    }

    public static bool PanelLive => WheelSpinWallet.FirstSpinTaken;

    /// <summary>A new player's first missions, which no midnight takes away.</summary>
    public static bool StayUntilDone => State is { openingSet: true, openingDoneDay: < 0 };

    /// <summary>
    /// Also true before the first deal, because TrueForAll holds for an empty list.
    /// </summary>
    public static bool AllDone => State.missions.TrueForAll(static entry => entry.completed);

    public static DateTime NextResetLocal => LocalNow.Date.AddDays(1);
    public static TimeSpan TimeUntilReset => NextResetLocal - LocalNow;

    static DailyMissionSaveData Stored => StorySave.Data.dailyMissions ??= new();
    static DateTime LocalNow => BoosterClock.Device.GetLocalNow().DateTime;

    /// <summary>
    /// A missing list, a wrong count, a null entry or an id that has left the catalog makes this
    /// false, and EnsureToday then deals again.
    /// </summary>
    static bool HasCurrentCatalogMissions =>
        Stored.missions is { Count: MissionsPerDay } entries
        && entries.TrueForAll(static entry => DailyMissionGenerator.Find(entry?.definitionId) != null);

    /// <summary>
    /// Career missions are dealt only once there is a profile.
    /// </summary>
    public static IReadOnlyCollection<DailyMissionMode> AvailableModes() => StorySave.HasProfile ? AllModes : FreeModes;

    public static DailyMissionDefinition? DefinitionAt(int index) => DefinitionOf(State.missions.ElementAtOrDefault(index));

    public static int WheelSpinRewardFor(DailyMissionTier tier) => tier switch
    {
        DailyMissionTier.Quick => EconomyBalanceSettings.Instance.DailyMissionQuickWheelSpins,
        DailyMissionTier.Standard => EconomyBalanceSettings.Instance.DailyMissionStandardWheelSpins,
        DailyMissionTier.Long => EconomyBalanceSettings.Instance.DailyMissionLongWheelSpins,
        _ => 0,
    };

    public static List<CompletionNotice> ConsumePendingNotices()
    {
        // Copied before the clear, because the static list is used again. Each notice is handed
        // out once.
        List<CompletionNotice> notices = [.. pendingNotices];
        pendingNotices.Clear();
        return notices;
    }

    /// <summary>What the race that has just run counts as.</summary>
    public static DailyMissionMode CurrentRaceMode() => (StoryRaceContext.Active, SelectionState.SelectedGameMode) switch
    {
        ({ Mode: StoryRaceMode.DriftTrial }, _) => DailyMissionMode.Drift,
        ({ IsCareerRun: true } or { IsMapEvent: true }, _) or (_, GameMode.Career) => DailyMissionMode.Career,
        (_, GameMode.Drift) => DailyMissionMode.Drift,
        _ => DailyMissionMode.Timed,
    };

    public static void EnsureToday()
    {
        var state = Stored;
        // The first deal waits for a profile and for OpeningGuided to end. Once a day has been
        // dealt, this test no longer applies.
        if (state.dayIndex < 0 && (!StorySave.HasProfile || MapCareerEvents.OpeningGuided)) return;
        long today = StoryClock.DayIndex;
        // The set is kept if its day is right, or it is a held opening set, and its missions are
        // all known.
        if ((today == state.dayIndex || OpeningSetHeld(state, today)) && HasCurrentCatalogMissions) ReconcileRewards();
        else Deal(state, today);
    }

    /// <summary>
    /// Gives null for a missing entry or an unknown id although the return type does not say so;
    /// check before reading from it.
    /// </summary>
    internal static DailyMissionDefinition DefinitionOf(DailyMissionProgressData? entry) =>
        DailyMissionGenerator.Find(entry?.definitionId)!;

    /// <summary>
    /// Finished on day 10, the opening set stays through day 10 and gives way on day 11.
    /// Unfinished, it stays whatever the day.
    /// </summary>
    static bool OpeningSetHeld(DailyMissionSaveData state, long today) =>
        state.openingSet && (state.openingDoneDay < 0 || state.openingDoneDay >= today);

    // Dealing the same day again mends a damaged set, and keeps what was done on the missions that remain.
    static void Deal(DailyMissionSaveData state, long today)
    {
        // This and the next line need the old dayIndex, so they must come before it is
        // overwritten. Entries are kept only when the same day is dealt again.
        var kept = today == state.dayIndex ? state.missions : null;
        // Only a save that has not yet been dealt a day, with an index below zero, gets the
        // opening set.
        state.openingSet = state.dayIndex < 0;
        state.openingDoneDay = -1;
        state.dayIndex = today;
        var missions = state.openingSet ? DailyMissionGenerator.OpeningSet : DailyMissionGenerator.Generate(today, AvailableModes());
        state.missions =
            [.. missions.Select(mission => kept?.Find(entry => entry?.definitionId == mission.Id) ?? new() { definitionId = mission.Id })];
        Commit();
    }

    static void Commit()
    {
        StorySave.Save();
        Changed.Raise();
    }
}
