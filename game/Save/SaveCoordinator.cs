namespace Vantor.Save;

/// <summary>A generation that has just reached the disk.</summary>
public readonly record struct SaveCommitInfo(SaveReason Reason, PlayerSaveEnvelope Envelope, double Milliseconds);

/// <summary>
/// Owns the live save tree of one folder. Game code changes <see cref="Data"/> and calls <see cref="RequestCommit"/>,
/// or makes changes that belong together inside <see cref="Transact(SaveReason, Action)"/>. Main thread only.
/// </summary>
public sealed partial class SaveCoordinator(string directory, string installationId, string? folderOwner = null)
{
    const double LongestPlayTimeStep = 3600;    // seconds; anything longer is a sleeping device

    static SaveCoordinator? current;
    static int sandboxDepth;

    readonly string installationId = string.IsNullOrEmpty(installationId) ? "editor" : installationId;
    string folderOwner = folderOwner ?? "";
    double playSecondsCarry;

    static SaveCoordinator() => GameLoop.Resetting += () => (current, repeatRejectLogged, savingFailingRaised) = (null, false, false);

    public static event Action<SaveCommitInfo>? Committed;

    /// <summary>The tree is another object now: whoever kept a part of it must let go.</summary>
    public static event Action? DataReplaced;

    /// <summary>Raised once in a run, when several writes in a row have failed.</summary>
    public static event Action? SavingFailing;

    public static SaveCoordinator Current => current ?? OpenCurrent();
    public static PlayerSaveData Data => Current.Root;

    /// <summary>Rises with every change, so that a cache can tell that the save has moved.</summary>
    public static int ChangeSerial { get; internal set; }

    public static bool VerboseLogging { get; set; }
    public static bool IsSandboxed => sandboxDepth > 0;

    public string Directory { get; } = directory;
    public string MainPath => Path.Combine(Directory, SaveSchema.MainFileName);
    public string PreviousPath => Path.Combine(Directory, SaveSchema.PreviousFileName);
    public string CandidatePath => Path.Combine(Directory, SaveSchema.CandidateFileName);
    public string CorruptMainPath => Path.Combine(Directory, SaveSchema.CorruptMainFileName);
    public string ConflictBackupPath => Path.Combine(Directory, SaveSchema.ConflictBackupFileName);

    public PlayerSaveData Root { get; private set; } = new();

    /// <summary>The envelope of the last committed generation.</summary>
    public PlayerSaveEnvelope? Head { get; private set; }

    /// <summary>The save holds progress worth protecting.</summary>
    public bool IsEstablished => Root.IsEstablished;

    /// <summary>Makes another coordinator current until the result is disposed.</summary>
    public static IDisposable UseForTesting(SaveCoordinator coordinator)
    {
        var restore = new Restore(current);
        current = coordinator;
        sandboxDepth++;
        SaveFacades.OnDataReplaced();
        return restore;
    }

    /// <summary>Play time does not mark the save changed: the seconds travel with the next commit.</summary>
    public void AddPlayTime(double seconds)
    {
        if (seconds is not (> 0 and <= LongestPlayTimeStep)) return;
        playSecondsCarry += seconds;
        long whole = (long)playSecondsCarry;
        Root.profile.totalPlaySeconds += whole;
        playSecondsCarry -= whole;
    }

    static string NewId() => Guid.NewGuid().ToString("N");

    void RaiseReplaced()
    {
        if (this != current) return;
        Events.Raise(SaveFacades.OnDataReplaced);
        DataReplaced.Raise();
    }

    sealed class Restore(SaveCoordinator? previous) : IDisposable
    {
        bool done;

        public void Dispose()
        {
            if (done) return;
            done = true;
            current = previous;
            sandboxDepth--;
            SaveFacades.OnDataReplaced();
        }
    }
}
