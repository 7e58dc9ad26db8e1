/*
 * Shows the popups for hosting, joining, switching and leaving a two-player lobby, and carries out
 * the choice through MultiplayerSessionService. The host and join buttons end in Enter, which
 * keeps their popup open and busy while the service works; codes from invites go to JoinDirect,
 * behind a notice that code has to close. Both lead to OpenLobby on success, which turns on the
 * watch for a lost session. Hosting and joining turn that watch off first, so a failed attempt is
 * reported once, by its own caller. The static field active is shared by all these paths.
 */
using Vantor.Multiplayer;
using Vantor.Online;
using Vantor.UI.Framework;
using Vantor.UI.Popups;

namespace Vantor.UI.Online;

/// <summary>The ways into a two-player lobby: hosting one, or joining one by its code; and the word when its connection is lost.</summary>
public static class OnlineMultiplayerPopup
{
    const string Unavailable = "Multiplayer is not available.", JoinTitle = "JOIN LOBBY", LobbySign = "UI/Signs/versus";
    /// <summary>
    /// The lower limit is measured on the normalized code, the upper one on the characters typed.
    /// </summary>
    const int ShortestCode = 4, LongestCode = 12;

    /// <summary>The popup that the flow keeps open.</summary>
    static PopupHandle? active;

    /// <summary>
    /// Static state can outlast a run of the game, so the handle is dropped on a reset. The static
    /// constructor runs once, which keeps this to one subscription.
    /// </summary>
    static OnlineMultiplayerPopup() => GameLoop.Resetting += static () => active = null;

    static MultiplayerSessionService? Service => MultiplayerSessionService.Instance;

    public static void ShowHost()
    {
        if (!TryEnter(out PopupService popups)) return;
        // Neither button closes the popup by itself, because Enter still needs it to show progress
        // or an error and closes it on success.
        active = popups.Show(new PopupRequest("HOST LOBBY", "Who may see it?",
        [
            new("FRIENDS", context => Host(context, codeOnly: false), closesPopup: false, style: PopupButtonStyle.Act),
            new("CODE ONLY", context => Host(context, codeOnly: true), closesPopup: false),
        ])
        { Sign = LobbySign });
    }

    public static void ShowJoin()
    {
        if (!TryEnter(out PopupService popups)) return;
        var input = new PopupInputDefinition("LOBBY CODE", characterLimit: LongestCode, validator: CodeError,
            characterMap: char.ToUpperInvariant, readPasted: InviteLinks.LobbyCodeIn);
        // CANCEL skips the validation, so the player can back out with an empty or unfinished
        // code. JOIN keeps the popup open for Enter.
        PopupButtonDefinition[] buttons =
        [
            new("JOIN", Join, closesPopup: false, style: PopupButtonStyle.Act),
            new("CANCEL", validatesInput: false, style: PopupButtonStyle.Cancel),
        ];
        active = popups.Show(new PopupRequest(JoinTitle, "Enter the code that the host sees.", buttons, input) { Sign = LobbySign });
    }

    public static void ShowLeave(Action<PopupActionContext> leave, bool isRacing = false)
    {
        string message = Service is { IsHost: true } ? "Close this lobby and disconnect both drivers?" : "Leave this lobby and return to the menu?";
        // The default button is an index into this list: in a race it is 0, CANCEL, and in the
        // lobby 1, LEAVE. Changing the order of the buttons changes what the default does.
        active = PopupService.Instance.Show(new PopupRequest("LEAVE LOBBY", message,
        [
            new("CANCEL", style: PopupButtonStyle.Cancel),
            new("LEAVE", leave, closesPopup: false, style: PopupButtonStyle.Danger),
        ], defaultButtonIndex: isRacing ? 0 : 1));
    }

    /// <summary>The way out of a race that waits for nobody. As in a pause, Enter drives on.</summary>
    public static void ShowLeaveRace() => ShowLeave(LeaveRace, isRacing: true);

    /// <summary>For a code that came by an invite.</summary>
    public static void JoinWithCode(string? code)
    {
        if (!TryEnter(out PopupService popups)) return;
        active = popups.ShowNotice(Text(LocKey.UiFriendsJoiningTitle, JoinTitle), "JOINING LOBBY...", PopupDismissal.None);
        JoinDirect(code);
    }

    /// <summary>Out of the lobby in which the player waits alone, and into another.</summary>
    public static async void ChangeLobby(string? code)
    {
        // Also fails when there is no service or no session. A lobby that already holds two
        // drivers is not left this way.
        if (Service is not { Session.PlayerCount: <= 1 }) return;
        active = PopupService.Instance.ShowNotice(Text(LocKey.UiFriendsJoiningTitle, JoinTitle), "JOINING LOBBY...", PopupDismissal.None);
        // Unhooked before leaving, so that giving up the old lobby is not shown as a lost
        // connection.
        Watch(false);
        await Service.LeaveAsync();
        // The old lobby has been left by now, so a failed join has to take the player back to the
        // hub.
        JoinDirect(code, otherwise: ReturnToHub);
    }

    internal static void OnSessionFailed(MultiplayerFailure failure, string message)
    {
        // Whatever popup the flow had open is closed first, and the watch ends so that a further
        // failure does not stack a second popup on this one.
        CloseActive();
        Watch(false);
        active = PopupService.Instance.Show(new PopupRequest(
            "CONNECTION LOST", Explain(failure, message), [new("RETURN TO MENU", _ => ReturnToHub())], dismissal: PopupDismissal.None));
    }

    static bool TryEnter(out PopupService popups)
    {
        popups = PopupService.Instance;
        if (popups == null) return false;
        // A held feature is answered with the coming-soon notice before any access check.
        // Otherwise TryEnter decides, here with a connection required.
        if (!ComingSoonNotice.FriendLobbies) return OnlineAccess.TryEnter("Online multiplayer", requiresConnection: true, OnlineFeature.Lobbies);
        ComingSoonNotice.Show();
        return false;
    }

    /// <summary>For a lobby that was there: its code has not been typed wrongly.</summary>
    static string Explain(MultiplayerFailure failure, string message) =>
        failure is MultiplayerFailure.InvalidCode or MultiplayerFailure.SessionNotFound
            ? Text(LocKey.UiFriendsLobbyClosed, "That lobby has closed.")
            : message;

    /// <summary>
    /// Null means that the code is accepted. Three characters left after normalizing give the
    /// error, four pass.
    /// </summary>
    static string? CodeError(string code) =>
        MultiplayerSessionService.NormalizeJoinCode(code).Length < ShortestCode ? "Enter a valid lobby code." : null;

    static void Host(PopupActionContext context, bool codeOnly)
    {
        // Set before hosting begins, so the choice already stands when the lobby comes into being.
        FriendLobbyTracker.CodeOnly = codeOnly;
        Enter(context, "CREATING LOBBY...", service => service.HostAsync());
    }

    static void Join(PopupActionContext context) => Enter(context, "JOINING LOBBY...", service => service.JoinAsync(context.InputValue));

    static async void Enter(
        PopupActionContext context, string busy, Func<MultiplayerSessionService, Task<MultiplayerOperationResult>> enter)
    {
        context.SetBusy(busy);
        if (Service == null)
        {
            context.SetError(Unavailable);
            return;
        }
        // A failure of this attempt comes back in the result and is shown in the popup, so the
        // event must not report it too.
        Watch(false);
        MultiplayerOperationResult result = await enter(Service);
        if (!result.Success)
        {
            // The popup stays open with the message, and active still points to it, so the player
            // can try again from the same place.
            context.SetError(result.Message);
            return;
        }
        context.Close();
        active = null;
        OpenLobby();
    }

    static async void LeaveRace(PopupActionContext context)
    {
        context.SetBusy(Text(LocKey.UiLobbyLeaving, "LEAVING LOBBY..."));
        // Leaving is the player's own wish here, so the end of the session must not bring up the
        // connection-lost popup.
        Watch(false);
        if (Service != null) await Service.LeaveAsync();
        context.Close();
        ReturnToHub();
    }

    static async void JoinDirect(string? code, Action? otherwise = null)
    {
        if (Service == null)
        {
            CloseActive();
            return;
        }
        Watch(false);
        MultiplayerOperationResult result = await Service.JoinAsync(code);
        // The notice is closed on success and failure alike, as it was shown with no dismissal of
        // its own.
        CloseActive();
        if (result.Success) OpenLobby();
        else
        {
            // Runs before the message is shown, so the way back to the hub is already under way
            // when the popup opens.
            otherwise?.Invoke();
            PopupService.Instance.ShowMessage(Text(LocKey.UiFriendsJoiningTitle, JoinTitle), Explain(result.Failure, result.Message));
        }
    }

    static void OpenLobby()
    {
        Watch(true);
        // After a move between lobbies the page is already in front and is not opened again; its
        // Tick attaches to the new race object.
        if (MenuNavigator.Instance is { } navigator && navigator.CurrentScreen != MenuNavigator.OnlineLobby) navigator.OpenOnlineLobby();
    }

    /// <summary>Only a session that once stood can be lost; a failed try answers for itself.</summary>
    static void Watch(bool watched)
    {
        // Removing first keeps the handler single however often the watch is turned on. Removing
        // one that is not there does nothing.
        Service?.Failed -= OnSessionFailed;
        if (watched) Service?.Failed += OnSessionFailed;
    }

    static void ReturnToHub()
    {
        // Only forgets the handle and closes nothing, so a popup that should go has to be closed
        // before this is called.
        active = null;
        MenuNavigator.Instance.LeaveOnlinePlay();
    }

    static void CloseActive()
    {
        active?.Close();
        active = null;
    }

    static string Text(string key, string english) => LocalizationService.Get(key, english);
}
