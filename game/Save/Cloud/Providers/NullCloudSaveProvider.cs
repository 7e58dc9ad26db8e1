/*
 * Answers for a player who has no cloud saves. Reads, writes and conflict settlements complete at
 * once as Unavailable, whatever is passed in. The identity half depends only on the player given:
 * with one it reports a signed-in user and hands out a proof, even though IsSupported stays false.
 */
namespace Vantor.Save;

/// <summary>Stands in where the player has no cloud.</summary>
/// <param name="player">Who they are online.</param>
public sealed class NullCloudSaveProvider(CloudFolder.Owner? player = null) : IPlatformCloudSaveProvider, IPlatformIdentityProof
{
    const string NoProvider = "no cloud provider";

    public string ProviderId => "none";
    public bool IsSupported => false;
    public bool IsAuthenticated => player != null;
    public string? PlatformPlayerId => player?.id;
    public string IdentityPlatform => GooglePlayCloudSaveProvider.Id;

    /// <summary>
    /// The callback runs before this method returns, and gets null when there is no player.
    /// </summary>
    public void RequestIdentityProof(Action<string?> done) =>
        done(player == null ? null : IdentityProofJson.GooglePlayGames(PlayGamesSnapshots.ProofOf(player)));

    public Task<CloudReadResult> ReadHeadAsync(CancellationToken token) =>
        Task.FromResult(CloudReadResult.Of(CloudReadStatus.Unavailable, NoProvider));

    public Task<CloudWriteResult> WriteAsync(byte[] saveBytes, CloudWriteMetadata metadata, CancellationToken token) => Refused;

    public Task<CloudWriteResult> ResolveProviderConflictAsync(
        CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token) => Refused;

    static Task<CloudWriteResult> Refused => Task.FromResult(CloudWriteResult.Of(CloudWriteStatus.Unavailable, NoProvider));
}
