/*
 * Settles which player the current login plays as, and reacts when that player changes. One way is
 * a proof from the platform whose account owns the cloud folder, the other a random device secret
 * kept in the credential vault. Both get a player id from the server, store a marker and pass the
 * id to ApplyPlayerId, which drops what was read for an earlier player. The markers name the
 * login, so a new login is bound anew.
 */
using System.Text;
using static Vantor.Online.SupabaseLog;

namespace Vantor.Online;

// A login belongs to a player. Proof of a save folder, or this device's secret, can move it to a player that exists already.
public sealed partial class SupabaseBootstrap
{
    internal const string PlatformBindKey = "platform_identity_bind_v2", FormerPlatformBindKey = "platform_identity_bind_v1";
    const string DeviceBindKey = "device_identity_bind_v1", PlayerIdCacheKey = "account.player";
    const float ProofWaitSeconds = 20;

    /// <summary>
    /// The first flag stops platform binding for every fingerprint, whereas
    /// platformBindRefusedFingerprint below stops it for a single one.
    /// </summary>
    bool platformBindUnavailable, forceSnapshotAfterPlayerChange;
    string? platformBindRefusedFingerprint;

    sealed record PlayerIdDoc(string player_id);

    internal sealed record PlatformBindRecord(string login, string fingerprint, string player_id);

    /// <summary>Empty until the server has named one.</summary>
    public string PlayerId { get; private set; } = "";

    /// <summary>
    /// Until a player is known the login stands in, so a key built from this changes when the
    /// server names a player with another id.
    /// </summary>
    public string OnlineOwnerId => PlayerId.Length > 0 ? PlayerId : UserId;

    static string DeviceSecretVaultKey => CareerScope.VaultKey("device_secret");

    static PlatformBindRecord? Bound => WireJson.ReadOrDefault<PlatformBindRecord>(Preferences.GetString(CareerScope.Key(PlatformBindKey)));

    public void OnPlatformSignInChanged() => RequestSync("platform sign-in answered");

    /// <summary>Proves a platform identity, unless it has been bound or refused before.</summary>
    public IEnumerator BindPlatformIdentityRoutine(string platform, string fingerprint, Action<Action<string?>> requestProof)
    {
        if (platformBindUnavailable || string.IsNullOrEmpty(fingerprint) || fingerprint == platformBindRefusedFingerprint) yield break;
        // Login and fingerprint must both match. The stored id is then applied without asking the
        // platform or the server.
        if (Bound is { } earlier && earlier.login == UserId && earlier.fingerprint == fingerprint)
        {
            ApplyPlayerId(earlier.player_id, "platform identity bound earlier");
            yield break;
        }

        // Null means no answer yet and an empty text means that no proof was given, so a null
        // answer is made empty to end the wait. An answer that comes after the 20 seconds is not
        // looked at.
        string? proof = null;
        requestProof(answer => proof = answer ?? "");
        float giveUp = Time.UnscaledNow + ProofWaitSeconds;
        while (proof == null && Time.UnscaledNow < giveUp) yield return null;
        if (string.IsNullOrEmpty(proof))
        {
            Skip(Auth, "Platform identity", $"{platform} gave no proof (not configured, or refused); staying on this device's player.");
            yield break;
        }
        // A new login must first be the player whom an earlier version made known, or it would bind the new proof to somebody else.
        string? former = ServerScope.Current != ServerScope.Identity ? CloudFolder.FormerProof(ServerScope.Current) : null;
        // The loop below sends these in order and stops at the first failure, so response holds
        // either that failure or the answer to the current proof, which comes last.
        string[] proofs = former != null ? [IdentityProofJson.GooglePlayGames(former), proof] : [proof];
        NetResponse response = NetResponse.None;
        foreach (string each in proofs)
        {
            // The body is the proof itself, so the log gets the platform's name in its place.
            yield return Send(new NetRequest
            {
                Channel = Auth,
                Label = "bind platform identity",
                Path = "/functions/v1/bind-platform-identity?merge=true",
                Body = Encoding.UTF8.GetBytes(each),
                LogBody = WireJson.Write(new { platform }) + " proof omitted",
            }, answer => response = answer);
            if (!response.Ok) break;
        }
        TakePlatformBinding(platform, fingerprint, response);
    }

    IEnumerator BindPlatformIdentityRoutine()
    {
        IPlatformCloudSaveProvider? provider = CloudSyncRuntime.Coordinator?.Provider;
        // Not every provider can prove who the player is; without that ability, or before its
        // sign-in, there is nothing to send.
        if (provider is not { IsAuthenticated: true } or not IPlatformIdentityProof) yield break;
        var identity = (IPlatformIdentityProof)provider;
        string fingerprint = CloudSyncCoordinator.Fingerprint(identity.IdentityPlatform, provider.PlatformPlayerId);
        // A friend's folder proves nobody while the career is still another's.
        if (fingerprint == CloudFolder.Account)
            yield return BindPlatformIdentityRoutine(identity.IdentityPlatform, fingerprint, identity.RequestIdentityProof);
    }

    /// <summary>
    /// Sorts the answer into bound, refused, unavailable or to be retried. An OK answer without a
    /// player id is not taken as bound: it falls through to the last branch and is tried again.
    /// </summary>
    void TakePlatformBinding(string platform, string fingerprint, NetResponse response)
    {
        BindResponse reply = WireJson.ReadOrDefault<BindResponse>(response.Text) ?? new();
        if (response.Ok && !string.IsNullOrEmpty(reply.player_id))
        {
            Remember(PlatformBindKey, WireJson.Write(new PlatformBindRecord(UserId, fingerprint, reply.player_id)));
            ApplyPlayerId(reply.player_id, $"{platform} identity verified ({reply.outcome})");
            Ok(Auth, $"Platform identity verified: {reply.outcome}; this device plays online as player {reply.player_id}.");
        }
        else if (response.Code is 400 or 403)
        {
            // Another platform account has another fingerprint and can still be tried in this
            // session.
            platformBindRefusedFingerprint = fingerprint;
            Warn(Auth, $"The server refused the {platform} proof ({reply.error ?? "rejected"}); not retried this session.");
        }
        else if (response.Code is 404 or ServiceClosedCode)
        {
            platformBindUnavailable = true;
            Skip(Auth, "Platform identity", $"the server can't verify platform identities yet ({reply.error ?? $"{response.Code}"}); "
                + "this device keeps its own player for the session.");
        }
        else
        {
            Warn(Auth, $"Platform identity not bound yet ({reply.error ?? $"{response.Outcome}"}); retried on the next sync.");
            syncPass.NoteResponse(response);
        }
    }

    IEnumerator BindDeviceIdentityRoutine()
    {
        // Taken before the request, so the marker names the login that asked, even if UserId
        // changes during the wait.
        string login = UserId;
        if (login.Length == 0 || Preferences.GetString(CareerScope.Key(DeviceBindKey)) == login) yield break;
        if (DeviceIdentityHash() is not { } secret) yield break;

        NetResponse response = NetResponse.None;
        yield return Ask("bind_device_identity", new { p_device_hash = secret }, r => response = r);
        syncPass.NoteResponse(response);
        // Without a usable reply no marker is stored, and a later call asks again.
        if (ReplyOf<BindResponse>(response) is not { } reply) yield break;
        Remember(DeviceBindKey, login);
        ApplyPlayerId(reply.player_id, $"device identity ({reply.outcome})");
        Ok(Auth, $"Device identity: {reply.outcome}.");
    }

    /// <summary>Random and made for this server alone, since whoever knows it is the player.</summary>
    static string? DeviceIdentityHash()
    {
        // A vault that can't be read is not an empty one. Making a secret now could replace one
        // that exists, so the binding is left for a later call.
        if (!SupabaseCredentialVault.TryRead(DeviceSecretVaultKey, out string secret)) return null;
        if (secret.Length > 0) return secret;
        secret = Digest.NewSecret();
        // A secret that could not be stored is not used, because the next call would make a
        // different one and this device could not prove itself with the first.
        return SupabaseCredentialVault.TryWrite(DeviceSecretVaultKey, secret) ? secret : null;
    }

    /// <summary>
    /// A first id is merely recorded, while a change from one id to another also drops the account
    /// caches and asks for a new snapshot. Upper and lower case count as equal, so the same id in
    /// another spelling drops nothing.
    /// </summary>
    void ApplyPlayerId(string? playerId, string why)
    {
        if (string.IsNullOrEmpty(playerId) || playerId.Equals(PlayerId, StringComparison.OrdinalIgnoreCase)) return;
        if (PlayerId.Length > 0)
        {
            Decide(Auth, $"This device now plays online as player {playerId} (was {PlayerId}).",
                $"{why} - account caches are dropped and the account is read again.");
            OnlineCache.ClearAccount();
            AdoptRankedStatus(null);
            unansweredStart = null;
            Records.MarkDirty();
            forceSnapshotAfterPlayerChange = true;
        }
        PlayerId = playerId;
        // Comes after ClearAccount above, so the clearing can't take the new id with it.
        OnlineCache.Write(PlayerIdCacheKey, new PlayerIdDoc(playerId));
        // Whoever has asked since the new login was answered as somebody without friends or records.
        NoteFriendsChanged("player known");
        InvalidateLeaderboardCache("player known");
    }

    /// <summary>
    /// Reads and resets the flag in one step, so a change is reported to one caller, even when
    /// several threads ask.
    /// </summary>
    bool TakePlayerChange() => Interlocked.Exchange(ref forceSnapshotAfterPlayerChange, false);

    /// <summary>
    /// Without the markers the next login is bound again. The device secret in the vault is not
    /// touched here.
    /// </summary>
    void ForgetPlayerIdentity()
    {
        Preferences.Delete(CareerScope.Key(PlatformBindKey));
        Preferences.Delete(CareerScope.Key(DeviceBindKey));
        (PlayerId, platformBindRefusedFingerprint) = ("", null);
    }

    /// <summary>Stores a text about the career on this server, at once.</summary>
    static void Remember(string key, string value)
    {
        Preferences.SetString(CareerScope.Key(key), value);
        Preferences.Save();
    }
}
