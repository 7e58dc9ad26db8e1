namespace Vantor.Save;

/// <summary>Stands in where the player has no cloud.</summary>
public sealed class NullCloudSaveProvider : IPlatformCloudSaveProvider
{
    const string NoProvider = "no cloud provider";

    public string ProviderId => "none";
    public bool IsSupported => false;
    public bool IsAuthenticated => false;
    public string PlatformPlayerId => null;

    public Task<CloudReadResult> ReadHeadAsync(CancellationToken token) =>
        Task.FromResult(CloudReadResult.Of(CloudReadStatus.Unavailable, NoProvider));

    public Task<CloudWriteResult> WriteAsync(byte[] saveBytes, CloudWriteMetadata metadata, CancellationToken token) => Refused;

    public Task<CloudWriteResult> ResolveProviderConflictAsync(
        CloudCandidate chosen, CloudWriteMetadata metadata, CancellationToken token) => Refused;

    static Task<CloudWriteResult> Refused => Task.FromResult(CloudWriteResult.Of(CloudWriteStatus.Unavailable, NoProvider));
}
