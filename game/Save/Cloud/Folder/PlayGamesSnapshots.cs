using Vantor.Online;

namespace Vantor.Save;

/// <summary>The snapshots service over the player's shared folder. Reading and writing it never holds a frame.</summary>
public sealed class PlayGamesSnapshots : IPlayGamesSnapshots
{
    readonly SaveFolder folder;
    bool activated;

    public PlayGamesSnapshots(SaveFolder folder, string playerId) => (this.folder, PlayerId) = (folder, playerId);

    /// <summary>Over the folder that the player chose, if any.</summary>
    public static PlayGamesSnapshots OfPlayer()
    {
        if (CloudFolder.Path.Length == 0) return new PlayGamesSnapshots(null!, "");
        string player = CloudFolder.PlayerId;
        // Two copies of one disk share the installation's id, but seldom the computer's name.
        string computer = Digest.Sha256Hex($"{SaveCoordinator.InstallationId} {System.Environment.MachineName}")[..16];
        string memory = Path.Combine(Folders.Persistent, "Cloud", player + ".save");
        return new PlayGamesSnapshots(new SaveFolder(CloudFolder.Path, computer, memory), player);
    }

    public bool IsConfigured => folder != null;
    public bool IsAuthenticated => activated && PlayerId.Length > 0;
    public string PlayerId { get; }

    /// <summary>Whether the folder is there is found by whoever opens it, on a thread that may wait for a drive to wake.</summary>
    public bool HasNetwork => IsConfigured;

    public void SignIn(Action<bool> done)
    {
        activated = IsConfigured;
        done(IsAuthenticated);
    }

    public async void RequestServerAuthCode(Action<string?> done)
    {
        string server = ServerScope.Identity;
        // A folder that is away tells nothing, but this computer has met its player.
        string? Proof() => CloudFolder.ProofFor(folder.Root, server) ?? CloudFolder.ProofOf(KnownPlayers.Find(PlayerId), server);
        done(IsAuthenticated ? await Background.Run(Proof) : null);
    }

    /// <summary>Proves a player who uses no folder.</summary>
    public static string? ProofOf(CloudFolder.Owner player) => CloudFolder.ProofOf(player, ServerScope.Identity);

    public Task<SnapshotOpenResult> OpenAsync(string fileName) => Background.Run(() => Open(fileName));

    public Task<SnapshotStatus> CommitAsync(object? handle, byte[] bytes, CloudWriteMetadata metadata) => Background.Run(() =>
    {
        if (handle is not OpenSession opened) return SnapshotStatus.Error;
        try
        {
            Write(opened, bytes, metadata);
            return SnapshotStatus.Ok;
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            Log.Warning("[CloudSync] The save folder could not be written: " + exception.Message);
            return SnapshotStatus.Error;
        }
    });

    // The folder holds just what the player chose, whichever side a service would have kept.
    public Task<SnapshotOpenResult> ResolveAsync(SnapshotConflict conflict, bool originalSide, byte[] bytes, CloudWriteMetadata metadata) =>
        Background.Run(() =>
        {
            if (conflict.Resolver is not OpenSession opened || !opened.TakeResolver()) return Failed(SnapshotStatus.Error, "no resolver");
            try
            {
                Write(opened, bytes, metadata);
                return Open(opened.FileName);
            }
            catch (Exception exception) when (SaveFiles.IsFileError(exception))
            {
                return Failed(SnapshotStatus.Error, exception.Message);
            }
        });

    static SnapshotOpenResult Failed(SnapshotStatus status, string error) => new() { Status = status, Error = error };

    SnapshotOpenResult Open(string fileName)
    {
        try
        {
            if (CloudFolder.PlayerIn(folder.Root, PlayerId) is { } player && player != PlayerId)
            {
                MainThread.Post(() => CloudSyncRuntime.FollowFolder(folder.Root));
                return Failed(SnapshotStatus.NotAuthenticated, "the save folder has become another player's");
            }
            FolderSave[] heads = folder.Open(fileName);
            var opened = new OpenSession(fileName, heads.Length > 1 ? heads[..2] : heads);
            if (heads.Length < 2) return new SnapshotOpenResult { Handle = opened, Bytes = heads.Length == 0 ? [] : heads[0].Bytes };
            return new SnapshotOpenResult
            {
                Status = SnapshotStatus.Conflict,
                Conflict = new SnapshotConflict
                {
                    Original = heads[0],
                    Unmerged = heads[1],
                    OriginalBytes = heads[0].Bytes,
                    UnmergedBytes = heads[1].Bytes,
                    Resolver = opened,
                },
            };
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            // Nothing is wrong with the save: the folder will be whole another time.
            return Failed(SnapshotStatus.Timeout, exception.Message);
        }
    }

    void Write(OpenSession opened, byte[] bytes, CloudWriteMetadata metadata) =>
        folder.Write(opened.FileName, opened.Saves, bytes, metadata?.Description ?? "", Math.Max(metadata?.PlaySeconds ?? 0, 0));

    /// <summary>What one look into the folder found. Its conflict can be settled once.</summary>
    sealed class OpenSession(string fileName, FolderSave[] saves)
    {
        int settled;

        public string FileName => fileName;
        public FolderSave[] Saves => saves;

        public bool TakeResolver() => Interlocked.Exchange(ref settled, 1) == 0;
    }
}
