/*
 * Clears what races, lobbies and pickers leave behind, in nested steps: ClearRunContexts includes
 * ClearMenuContexts, which includes ClearRaceContexts, which includes ClearLobbyContexts. A change
 * to an inner step therefore reaches all the outer ones.
 */
using Vantor.Audio;
using Vantor.Online;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;
using Vantor.UI.Race;

namespace Vantor.UI.Framework;

/// <summary>What is forgotten of one mode on the way to another.</summary>
public sealed partial class MenuNavigator
{
    public static void ClearMenuContexts()
    {
        ClearRaceContexts();
        StoryMissionFlow.Cancel();
        RadioController.Instance?.EnterMenuMode();
    }

    public static void ClearRunContexts()
    {
        // The story hears that the race stage was left before ClearMenuContexts cancels its
        // mission flow.
        StoryMissionFlow.NotifyRaceStageExited();
        ClearPicks();
        ClearMenuContexts();
    }

    static void ClearLobbyContexts()
    {
        SupabaseBootstrap.Instance?.LeaveRankedMatch();
        RankedContext.Clear();
        DailyRaceContext.Clear();
        GhostCar.UseLocalBestGhost();
    }

    static void ClearRaceContexts()
    {
        StoryRaceContext.Clear();
        VersusContext.Clear();
        ClearLobbyContexts();
    }

    /// <summary>
    /// Resets the custom race pick but leaves the pick of the record race setup, unlike ClearPicks.
    /// </summary>
    static void ClearCustomRaceContexts()
    {
        ClearRaceContexts();
        // A friend's challenge that was turned down leaves it.
        RecordsRaceContext.Clear();
        CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.None;
    }

    static void ClearRecordsContexts()
    {
        ClearRaceContexts();
        ClearPicks();
        // Comes last, so the new track selection starts after the old contexts and picks are gone.
        RecordsRaceContext.BeginTrackSelection();
    }

    static void ClearPicks()
    {
        CustomRaceSetup.ActivePick = CustomRaceSetup.Pick.None;
        RecordRaceSetupScreenView.ActivePick = RecordRaceSetupScreenView.Pick.None;
    }
}
