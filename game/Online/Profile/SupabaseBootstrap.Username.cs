/*
 * Claims, fetches and remembers the handle of the signed-in account. SetUsername and
 * FetchUsernameRoutine both end in ApplyUsername, which writes the cache and then hands the handle
 * to AdoptUsername. That method sets Username and raises UsernameChanged when the value differs.
 * Failures leave the known handle untouched.
 */
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// The handle under which others see the player.
public sealed partial class SupabaseBootstrap
{
    public const string RenameLimitMessage = "You changed your name a lot today. Try again tomorrow.";
    const string UsernameCacheKey = "profile.username";

    sealed record CachedUsername(string username);

    public event Action<string>? UsernameChanged;

    /// <summary>"Name#0042"; empty while unknown.</summary>
    public string Username { get; private set; } = "";

    public bool HasUsername => !string.IsNullOrWhiteSpace(Username);

    /// <summary>
    /// Turns the server's error codes into sentences for the player. A message without an entry
    /// passes through as it is, and an empty one is replaced by the HTTP code.
    /// PlayerIdentitySyncService compares the rename sentence and searches for "full", so these
    /// texts are also part of its logic.
    /// </summary>
    public static string FriendlyError(NetResponse response) => response.ErrorMessage switch
    {
        "not_authenticated" => "You're not signed in yet. Try again in a moment.",
        "username_invalid_length" => "Username must be 3–16 characters.",
        "username_invalid_chars" => "Use only letters, numbers, and underscores.",
        "username_full" => "This name is full. Pick a different driver name.",
        "rate_limited" => RenameLimitMessage,
        "" => $"Couldn't set username (HTTP {response.Code}).",
        var message => message,
    };

    /// <summary>Answers whether it worked, the handle or a sentence for the player, and whether it could not be sent.</summary>
    public void SetUsername(string username, Action<bool, string, bool> onComplete) =>
        Call("set_username", new SetUsernameRequest { new_username = username }, response =>
        {
            if (response.Ok)
            {
                // Applied before onComplete, so the callback receives the handle as the server
                // granted it, tag included, and not the bare name that was asked for.
                ApplyUsername(TrimJsonString(response.Text));
                Ok(Profile, $"Username claimed: {Quote(Username)}.");
                onComplete?.Invoke(true, Username, false);
            }
            else if (response.Outcome is NetOutcome.Offline or NetOutcome.NotSignedIn)
                onComplete?.Invoke(false, "You're offline. Your name is saved on this device and will sync later.", true);
            else onComplete?.Invoke(false, FriendlyError(response), false);
        }, Profile);

    IEnumerator FetchUsernameRoutine(Action<NetResponse> onComplete) => Send(new NetRequest
    {
        Channel = Profile,
        Label = "fetch own profile row",
        Method = "GET",
        Path = $"/rest/v1/profiles?id=eq.{UserId}&select=username,tag",
    }, response =>
    {
        // An unusable reply yields null and keeps the current handle. A valid reply with no row,
        // or a row without a name, clears it.
        if (ReplyOf<ProfileRow[]>(response, Profile, "profile") is { } rows)
            ApplyUsername(rows is [{ username.Length: > 0 } row, ..] ? DriverHandle.Format(row.username, row.tag) : "");
        // Called after the handle is applied, and for failed responses too, so the caller can
        // judge the outcome itself.
        onComplete(response);
    });

    void ApplyUsername(string? username)
    {
        OnlineCache.Write(UsernameCacheKey, new CachedUsername(username ?? ""));
        AdoptUsername(username ?? "");
    }

    void AdoptUsername(string username)
    {
        // Fetching the same handle again raises no event. Username is set before the event, so
        // listeners that read it see the new value.
        if (Username == username) return;
        Username = username;
        UsernameChanged.Raise(username);
    }
}
