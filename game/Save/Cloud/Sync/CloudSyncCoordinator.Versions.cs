/*
 * Reduces what a cloud read returned to the saves worth offering. DecodeCloud keeps the readable
 * ones of the account, and the filters after it remove repeats, direct ancestors, twins and what
 * the local save already covers. Apart from LocalCandidate the methods are static and work only on
 * what they are given.
 */
namespace Vantor.Save;

// Which saves there are to choose from.
public sealed partial class CloudSyncCoordinator
{
    /// <summary>
    /// Missing bytes or a missing list give no versions, never null.
    /// </summary>
    static IReadOnlyList<byte[]> Versions(CloudReadResult read) => read.Status == CloudReadStatus.ProviderConflict
        ? read.ConflictVersions ?? []
        : read.Bytes == null ? [] : [read.Bytes];

    static List<CloudCandidate> DecodeCloud(CloudReadResult read, string account, out bool newer, out int foreign)
    {
        (newer, foreign) = (false, 0);
        List<CloudCandidate> options = [];
        foreach (byte[] version in Versions(read))
        {
            CloudCandidate? option = CloudCandidate.TryCreate(version, CloudCandidateSource.Cloud, out SaveDecodeResult decoded);
            // Once set it stays set, whatever the later versions decode to.
            newer |= decoded.Status == SaveDecodeStatus.UnsupportedNewer;
            if (option == null) continue;
            if (option.OwnerAccount == account) options.Add(option);
            else foreign++;
        }
        return options;
    }

    static List<CloudCandidate> DistinctByCommit(List<CloudCandidate> options) => [.. options.DistinctBy(option => option.CommitId)];

    /// <summary>Leaves out what another of them directly follows.</summary>
    static List<CloudCandidate> DropSuperseded(List<CloudCandidate> options) => options.Count < 2
        ? options
        : options.FindAll(option => !options.Exists(other => Follows(other, option)));

    /// <summary>Of those that differ in nothing but time this device's own stays, or else the first.</summary>
    static List<CloudCandidate> DropTwins(List<CloudCandidate> options, CloudCandidate? local)
    {
        if (options.Count < 2) return options;
        // False sorts before true, so the local commit leads its group and is the one kept. Given
        // X and then local Y with equal lineage and progress, Y stays. Without a local save the
        // order is unchanged and X stays.
        List<CloudCandidate> distinct =
            [.. options.OrderBy(option => option.CommitId != local?.CommitId).DistinctBy(option => (option.LineageId, option.Progress))];
        // Filtering the input again restores its order, which the sort had changed.
        return options.FindAll(distinct.Contains);
    }

    /// <summary>Leaves out what this device holds already.</summary>
    static List<CloudCandidate> ConflictChoices(List<CloudCandidate> options, CloudCandidate? local)
    {
        if (local == null) return options;
        List<CloudCandidate> others = options.FindAll(option => option.CommitId != local.CommitId && !Follows(local, option));
        // If the local save covers them all, the full list is returned, so there is still
        // something to choose.
        return others.Count > 0 ? others : options;
    }

    /// <summary>
    /// Only the direct parent counts. In a chain A, B, C, C follows B but not A, so A and C both
    /// stay when B is absent.
    /// </summary>
    static bool Follows(CloudCandidate later, CloudCandidate earlier) =>
        later != earlier && later.LineageId == earlier.LineageId && later.Envelope.parentCommitId == earlier.CommitId;

    /// <summary>
    /// Order and repeats make no difference.
    /// </summary>
    static bool SameCommits(IEnumerable<CloudCandidate> some, IEnumerable<CloudCandidate> others) =>
        some.Select(option => option.CommitId).ToHashSet().SetEquals(others.Select(option => option.CommitId));

    /// <summary>
    /// Null when nothing is committed or the committed bytes do not decode.
    /// </summary>
    CloudCandidate? LocalCandidate() => save.ExportCommitted() is { } bytes
        ? CloudCandidate.TryCreate(bytes, CloudCandidateSource.ThisDevice, out _)
        : null;
}
