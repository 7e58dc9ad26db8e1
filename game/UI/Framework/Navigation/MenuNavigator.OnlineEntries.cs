using Vantor.Online;
using Vantor.UI.Online;
using Vantor.UI.Popups;

namespace Vantor.UI.Framework;

/// <summary>The named ways to what needs the server.</summary>
public sealed partial class MenuNavigator
{
    /// <summary>When it refuses, the access check has told the player why.</summary>
    public static bool RequireAccountForRecords()
    {
        bool admitted = OnlineStatus.State == OnlineState.NoAccount
            || OnlineAccess.TryEnter("Records", requiresConnection: false, OnlineFeature.Records);
        if (!admitted) RecordsRaceContext.Clear();
        return admitted;
    }

    public void OpenOnline() => Open(Online);

    public void OpenDailyRace() => Open(DailyRace);

    public void OpenRanked() => Open(Ranked);

    public void OpenFriends() => Open(Friends);

    public void OpenRecordsModeSelect() => OpenForRecords(RecordsModeSelection, null);

    public void OpenRecordsTrackSelect() => OpenForRecords(TrackSelection, ClearRecordsContexts);

    /// <summary>From a pass's boards to the choice of the pass, which a friend's challenge has left out.</summary>
    public void ReturnToRecordsTrackSelect()
    {
        if (PendingBackDestination() == TrackSelection) Back();
        else Request(TrackSelection, SlideDirection.Left, NavHistory.None, NavSource.User);
    }

    public void OpenRecordCarPicker() =>
        OpenForRecords(Competition, () => RecordRaceSetupScreenView.ActivePick = RecordRaceSetupScreenView.Pick.Car);

    public void OpenRecordTrackPicker() =>
        OpenForRecords(TrackSelection, () => RecordRaceSetupScreenView.ActivePick = RecordRaceSetupScreenView.Pick.Track);

    public void OpenOnlineLobby()
    {
        if (!OnlineAccess.TryEnter("Online multiplayer", requiresConnection: true, OnlineFeature.Lobbies)) return;
        Request(OnlineLobby, SlideDirection.Up, NavHistory.Push, NavSource.User, ClearLobbyContexts);
    }

    public void ReturnToOnlineLobby() => Request(OnlineLobby, SlideDirection.Up, NavHistory.None, NavSource.System, immediate: true);

    public void ExitOnlineLobby() => BackToMainMenu();

    /// <summary>For when the session is gone: out of its lobby or its race, to the online hub.</summary>
    public void LeaveOnlinePlay()
    {
        if (!ActiveTicket.Issued)
        {
            ReturnToOnlineHub();
            return;
        }
        ActiveTicket = ActiveTicket.WithLanding(ReturnToOnlineHub);
        EndRun();
    }

    void ReturnToOnlineHub()
    {
        if (uiManager?.CanShow(Online) == true) ResetTo(MainMenu, Online, SlideDirection.Down, ClearMenuContexts);
        else BackToMainMenu();
    }

    void OpenForRecords(Type screen, Action? apply)
    {
        if (RequireAccountForRecords()) Open(screen, apply);
    }
}
