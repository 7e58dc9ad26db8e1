/*
 * Reads, writes and merges the one save slot through a service that may hand back several unmerged
 * versions of a saved game. The provider asks the service afresh before each step: a read passes
 * on one head or the whole set of versions, a write goes ahead only if the head is still the one
 * last read, and settling merges versions until at most one is left. Service failures travel as
 * statuses, translated separately for reads and writes. Where the service does not exist, a
 * substitute answers at once with refusals, so the provider needs no special case for it.
 */
namespace Vantor.Save;

/// <summary>
/// Ok comes first and is thus the default: a result built without a status counts as a success.
/// </summary>
public enum GameKitStatus { Ok, NotAuthenticated, Unavailable, Timeout, Error }

/// <summary>One stored version of a saved game.</summary>
public sealed record GameKitSavedGameVersion(object Handle, byte[] Bytes);

public sealed class GameKitFetchResult
{
    public GameKitStatus Status { get; init; }
    /// <summary>
    /// Empty after a failure as well as when no save exists, so callers look at the status before
    /// they count.
    /// </summary>
    public List<GameKitSavedGameVersion> Versions { get; init; } = [];
    public string? Error { get; init; }
}

/// <summary>A service that keeps every version of a saved game until they are merged.</summary>
public interface IGameKitSavedGames
{
    bool IsConfigured { get; }
    bool IsAuthenticated { get; }
    string? PlayerId { get; }
    bool HasNetwork { get; }

    event Action SavedGamesChanged;

    void SignIn(Action<bool> done);

    void RequestIdentityVerification(Action<GameCenterIdentityProof?> done);

    Task<GameKitFetchResult> FetchAsync(string name);

    Task<GameKitStatus> SaveAsync(string name, byte[] bytes);

    /// <summary>Replaces all these versions by one.</summary>
    Task<GameKitStatus> ResolveAsync(IReadOnlyList<object> conflicting, byte[] bytes);
}

/// <summary>That service where it does not exist: it refuses everything.</summary>
public sealed class GameKitSavedGames : IGameKitSavedGames
{
    public bool IsConfigured => false;
    public bool IsAuthenticated => false;
    public string? PlayerId => null;
    public bool HasNetwork => App.DeviceNetwork.IsAvailable;

    public event Action SavedGamesChanged
    {
        // Nothing here raises the event, so handlers are not kept; the provider can still
        // subscribe in its constructor.
        add { }
        remove { }
    }

    public void SignIn(Action<bool> done) => done(false);

    public void RequestIdentityVerification(Action<GameCenterIdentityProof?> done) => done(null);

    public Task<GameKitFetchResult> FetchAsync(string name) =>
        Task.FromResult(new GameKitFetchResult { Status = GameKitStatus.Unavailable, Error = "GameKit not configured" });

    public Task<GameKitStatus> SaveAsync(string name, byte[] bytes) => Task.FromResult(GameKitStatus.Unavailable);

    public Task<GameKitStatus> ResolveAsync(IReadOnlyList<object> conflicting, byte[] bytes) =>
        Task.FromResult(GameKitStatus.Unavailable);
}

/// <summary>Keeps the save as a game whose versions the service leaves for us to merge.</summary>
public sealed class GameKitCloudSaveProvider : SavedGameProvider, ICloudSignIn, ICloudRemoteChanges, IPlatformIdentityProof
{
    readonly IGameKitSavedGames savedGames;

    public GameKitCloudSaveProvider(IGameKitSavedGames savedGames)
    {
        this.savedGames = savedGames ?? throw new ArgumentNullException(nameof(savedGames));
        // Passed on in whatever thread the service raises it, and dropped while nobody listens.
        savedGames.SavedGamesChanged += () => RemoteChanged?.Invoke();
    }

    public event Action? RemoteChanged;

    public override string ProviderId => "game_center";
    public string IdentityPlatform => ProviderId;

    public override bool IsSupported => savedGames.IsConfigured;
    /// <summary>
    /// An empty player id counts as not signed in, so an id that is given out has at least one
    /// character.
    /// </summary>
    public override bool IsAuthenticated =>
        savedGames.IsConfigured && savedGames.IsAuthenticated && !string.IsNullOrEmpty(savedGames.PlayerId);
    public override string? PlatformPlayerId => IsAuthenticated ? savedGames.PlayerId : null;

    protected override bool HasNetwork => savedGames.HasNetwork;

    public void SignIn(Action<bool> done)
    {
        // Without a configured service the callback is still answered, before this method returns.
        if (savedGames.IsConfigured) savedGames.SignIn(done);
        else done(false);
    }

    public void RequestIdentityProof(Action<string?> done)
    {
        // A proof that lacks its signature, salt or key address is answered with null, just like a
        // player who is not signed in.
        if (!IsAuthenticated) done(null);
        else savedGames.RequestIdentityVerification(proof =>
            done(proof is { Signature: not null, Salt: not null, PublicKeyUrl.Length: > 0 } ? IdentityProofJson.GameCenter(proof) : null));
    }

    protected override async Task<CloudReadResult> ReadSlotAsync(CancellationToken token)
    {
        GameKitFetchResult fetched = await savedGames.FetchAsync(SlotName);
        // The service is not given the token, so a cancellation is noticed only once the fetch has
        // ended; its result is then discarded as a timeout.
        if (token.IsCancellationRequested) return CloudReadResult.Of(CloudReadStatus.Timeout);
        if (fetched.Status != GameKitStatus.Ok) return CloudReadResult.Of(ReadStatus(fetched.Status), fetched.Error);
        // With no version the head is null, with one it is that version's bytes; from two on, all
        // of them go out as a conflict.
        return fetched.Versions.Count < 2 ? FoundHead(OnlyOne(fetched)) : FoundVersions(fetched.Versions.Select(version => version.Bytes));
    }

    /// <summary>
    /// Fetches before saving to see whether another device got in between. The metadata goes
    /// unused, as the service takes only bytes.
    /// </summary>
    protected override async Task<CloudWriteResult> WriteSlotAsync(byte[] bytes, CloudWriteMetadata metadata, CancellationToken token)
    {
        GameKitFetchResult fetched = await savedGames.FetchAsync(SlotName);
        if (token.IsCancellationRequested) return CloudWriteResult.Of(CloudWriteStatus.Timeout);
        if (fetched.Status != GameKitStatus.Ok) return CloudWriteResult.Of(WriteStatus(fetched.Status), fetched.Error);
        if (fetched.Versions.Count > 1) return CloudWriteResult.Of(CloudWriteStatus.Conflict);
        if (!IsLastRead(OnlyOne(fetched))) return CloudWriteResult.Of(CloudWriteStatus.Conflict, ChangedSinceRead);

        // From here on the token is not looked at again: once the save has been sent, its true
        // outcome is reported.
        GameKitStatus saved = await savedGames.SaveAsync(SlotName, bytes);
        return saved == GameKitStatus.Ok ? Wrote(bytes) : CloudWriteResult.Of(WriteStatus(saved), $"save {saved}");
    }

    /// <summary>
    /// Merges, then fetches again to see what came of it. With versions A and B, both known, and A
    /// chosen, round 0 replaces both by A's bytes; round 1 finds a single version and compares it
    /// with the choice.
    /// </summary>
    protected override async Task<CloudWriteResult> SettleAsync(
        CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token)
    {
        for (int rounds = 0; ; rounds++)
        {
            GameKitFetchResult fetched = await savedGames.FetchAsync(SlotName);
            if (token.IsCancellationRequested) return CloudWriteResult.Of(CloudWriteStatus.Timeout);
            if (fetched.Status != GameKitStatus.Ok) return CloudWriteResult.Of(WriteStatus(fetched.Status), fetched.Error);
            // Checked before the limit on rounds, so that the outcome of the last permitted merge
            // is still seen.
            if (fetched.Versions.Count < 2)
                return SettledAs(OnlyOne(fetched), chosen, "the conflict was settled differently");
            if (rounds == MaxConflictRounds) return Failed("conflict did not settle");
            // Merging replaces every version handed over, so one unknown version stops it;
            // otherwise a save that the choice did not take into account would be lost.
            if (!fetched.Versions.TrueForAll(version => IsKnown(version.Bytes, chosen))) return MovedOn("a new version reached the cloud");

            GameKitStatus resolved = await savedGames.ResolveAsync([.. fetched.Versions.Select(version => version.Handle)], chosen.Bytes);
            if (resolved != GameKitStatus.Ok) return CloudWriteResult.Of(WriteStatus(resolved), $"resolve {resolved}");
        }
    }

    /// <summary>
    /// Null stands for no save. Callers have ruled out a second version, which would be ignored
    /// here.
    /// </summary>
    static byte[]? OnlyOne(GameKitFetchResult fetched) => fetched.Versions.Count == 0 ? null : fetched.Versions[0].Bytes;

    static CloudReadStatus ReadStatus(GameKitStatus status) => status switch
    {
        GameKitStatus.NotAuthenticated => CloudReadStatus.NotAuthenticated,
        GameKitStatus.Unavailable => CloudReadStatus.Unavailable,
        GameKitStatus.Timeout => CloudReadStatus.Timeout,
        _ => CloudReadStatus.Error,
    };

    /// <summary>
    /// No service status stands for a conflict; that is told from the number of versions and from
    /// the comparison with the last read. Callers pass only failures, so Ok does not end up as
    /// Error.
    /// </summary>
    static CloudWriteStatus WriteStatus(GameKitStatus status) => status switch
    {
        GameKitStatus.NotAuthenticated => CloudWriteStatus.NotAuthenticated,
        GameKitStatus.Unavailable => CloudWriteStatus.Unavailable,
        GameKitStatus.Timeout => CloudWriteStatus.Timeout,
        _ => CloudWriteStatus.Error,
    };
}
