using Vantor.Cutscenes;
using Vantor.Multiplayer;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Tutorial;

namespace Vantor.Online;

/// <summary>Judges whether an invite or a notice would interrupt the player now.</summary>
public static class SafeMoment
{
    // By name, so that the online side does not depend on the screens.
    internal static readonly HashSet<string> NewsList =
        ["MainMenuScreenView", "PlayScreenView", "VuviriCityMapScreenView", "OnlineScreenView", "FriendsScreenView"];
    internal static readonly HashSet<string> LeaveList =
        [.. NewsList, "RankedScreenView", "DailyRaceScreenView", "RecordsModeSelectionScreenView"];
    internal static readonly HashSet<string> ShowList = [.. LeaveList, "PostRaceScreenView"];
    static readonly HashSet<string> OwnLobby = ["OnlineLobbyScreenView"];

    static SafeMoment()
    {
        MenuUIManager.ScreenShown += _ => Changed.Raise();
        CutsceneRunner.Finished += _ => Changed.Raise();
        DialoguePlayer.DialogueFinished += _ => Changed.Raise();
        ContextualTutorialService.TutorialCompleted += _ => Changed.Raise();
    }

    /// <summary>The answer may be another now.</summary>
    public static event Action? Changed;

    public static bool MayShow => IsSettledOn(ShowList);
    public static bool MayShowNews => IsSettledOn(NewsList);

    /// <summary>The player may be taken into a lobby.</summary>
    public static bool MayLeave => IsSettledOn(LeaveList) && !InLiveMatch;

    /// <summary>The player waits in a lobby of their own, to which nobody has come. A link that leads to a friend's is what they wait for.</summary>
    public static bool AwaitsRival => IsSettledOn(OwnLobby) && MultiplayerSessionService.Instance?.Session is { IsHost: true, PlayerCount: <= 1 };

    public static bool InLiveMatch => MultiplayerSessionService.Instance?.Session is { PlayerCount: > 1 };

    public static Type? CurrentScreen => MenuNavigator.Instance?.CurrentScreen;

    public static void WatchPopups(PopupService popups)
    {
        if (popups == null) return;
        popups.Closed -= OnPopupClosed;
        popups.Closed += OnPopupClosed;
    }

    static bool StarFlies => MenuNavigator.Instance is { CelebratesStar: true };

    /// <summary>For a routine to yield: over when the moment has come, or the time is up. A star may fly for longer than that.</summary>
    public static IEnumerator WaitFor(Func<bool> moment, float longestSeconds)
    {
        float giveUp = Time.UnscaledNow + longestSeconds;
        while (!moment() && (StarFlies || Time.UnscaledNow < giveUp)) yield return null;
    }

    static void OnPopupClosed(PopupHandle handle, PopupRequest request, PopupCloseReason reason) => Changed.Raise();

    static bool IsSettledOn(HashSet<string> screens) =>
        CurrentScreen is { } screen && screens.Contains(screen.Name) && !MenuNavigator.Instance.IsBusy && !StarFlies
        && PopupService.Instance is not { IsOpen: true } && !CutsceneRunner.IsActive && !DialoguePlayer.IsPlaying
        && !TutorialHighlighter.IsActive && !ContextualTutorialService.IsRunning && !LevelUpPopup.IsBusy && !RewardOverlays.AnyVisible;
}
