/*
 * Holds pending friend handles, at most one lobby and a flag for a foreign link. Adding one raises
 * Changed, upon which listeners check HasWork; removing raises nothing. Handles are saved under a
 * key of the current server whenever the list changes, while the lobby and the flag live in
 * memory. A game loop reset clears the fields, and the handles are read again at the next use.
 */
namespace Vantor.Online;

/// <summary>Invites that wait for a quiet moment. Friend links survive a restart; a lobby would not.</summary>
public static class InviteInbox
{
    const string FriendsKey = "Vantor.Invites.FriendAdds";
    const int MaxFriendAdds = 5;
    const float LobbyLifeSeconds = 300;

    /// <summary>
    /// Null means not yet read from the preferences; an empty list means nothing is waiting.
    /// </summary>
    static List<string>? friendAdds;
    static string? lobbyCode, lobbyHost;
    static float lobbyReceivedAt;
    static bool hasForeign;

    static InviteInbox() => GameLoop.Resetting += () =>
    {
        friendAdds = null;
        lobbyCode = null;
        lobbyHost = null;
        hasForeign = false;
    };

    public static event Action? Changed;

    public static string? NextFriendAdd => FriendAdds.FirstOrDefault();
    public static bool HasWork => FriendAdds.Count > 0 || lobbyCode != null || hasForeign;

    /// <summary>
    /// A valid handle cannot contain '|', so it can separate them. Saved pieces that are not
    /// handles are dropped.
    /// </summary>
    static List<string> FriendAdds => friendAdds ??= [.. Preferences.GetString(ServerScope.Key(FriendsKey)).Split('|').Where(IsHandle)];

    public static void AddFriend(string handle)
    {
        if (!IsHandle(handle) || FriendAdds.Exists(pending => Ids.SameIgnoringCase(pending, handle))) return;
        // A sixth handle pushes out the oldest of the five.
        friendAdds = [.. FriendAdds.Append(handle).TakeLast(MaxFriendAdds)];
        Store();
        Changed.Raise();
    }

    public static void RemoveFriend(string handle)
    {
        if (FriendAdds.RemoveAll(pending => Ids.SameIgnoringCase(pending, handle)) > 0) Store();
    }

    /// <summary>
    /// A newer lobby replaces the waiting one and starts its 300 seconds afresh.
    /// </summary>
    public static void SetLobby(string code, string? hostHandle)
    {
        (lobbyCode, lobbyHost, lobbyReceivedAt) = (code, hostHandle, Time.UnscaledNow);
        Changed.Raise();
    }

    public static bool TryGetLobby([NotNullWhen(true)] out string? code, out string? hostHandle, out bool late)
    {
        (code, hostHandle) = (lobbyCode, lobbyHost);
        // At exactly 300 seconds the lobby is still in time. A late one is returned too, so the
        // caller can tell the player, and must call ClearLobby itself.
        late = code != null && Time.UnscaledNow - lobbyReceivedAt > LobbyLifeSeconds;
        return code != null;
    }

    /// <summary>A link to another server, of which the player only has to hear.</summary>
    public static void AddForeign()
    {
        hasForeign = true;
        Changed.Raise();
    }

    /// <summary>
    /// Reads and clears the flag in one step, so several foreign links lead to one message.
    /// </summary>
    public static bool TakeForeign() => Interlocked.Exchange(ref hasForeign, false);

    public static void ClearLobby() => lobbyCode = lobbyHost = null;

    static bool IsHandle(string text) => SupabaseBootstrap.NormalizeFriendHandle(text) != null;

    static void Store()
    {
        Preferences.SetString(ServerScope.Key(FriendsKey), string.Join('|', FriendAdds));
        Preferences.Save();
    }
}
