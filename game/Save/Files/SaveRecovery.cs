namespace Vantor.Save;

/// <summary>How a save folder was found. The last two disable saving until the player has decided what to do.</summary>
public enum SaveLoadStatus { NotLoaded, FreshInstall, LoadedMain, RecoveredCandidate, RecoveredPrevious, Unrecoverable, UnsupportedNewer }

/// <summary>Which generation of a folder to load, and why.</summary>
public sealed record SaveLoadPlan(SaveLoadStatus Status, string? Detail = null)
{
    public SaveDecodeResult? Chosen { get; init; }
    public byte[]? ChosenBytes { get; init; }

    /// <summary>The main file is sound and one commit behind the chosen candidate.</summary>
    public bool MainIsParent { get; init; }
}

/// <summary>Looks at the main, previous and candidate files of a folder and picks the newest that can be trusted.</summary>
public static class SaveRecovery
{
    public static SaveLoadPlan Inspect(string directory)
    {
        try
        {
            return Choose(directory);
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            // Another program holds a file that is probably sound. An older one in its place would undo the last purchase.
            return new(SaveLoadStatus.Unrecoverable, exception.Message);
        }
    }

    static SaveLoadPlan Choose(string directory)
    {
        var main = new Generation(directory, SaveSchema.MainFileName);
        var candidate = new Generation(directory, SaveSchema.CandidateFileName);
        if (main.Result.Ok)
        {
            bool interrupted = candidate.Result.Ok && candidate.Result.Envelope.parentCommitId == main.Result.Envelope.commitId;
            if (!interrupted) return main.Choose(SaveLoadStatus.LoadedMain, null);
            var completed = candidate.Choose(SaveLoadStatus.RecoveredCandidate, "main: one commit behind the candidate");
            return completed with { MainIsParent = true };
        }

        var previous = new Generation(directory, SaveSchema.PreviousFileName);
        main.DoubtVersion(previous);
        previous.DoubtVersion(main);
        if (main.IsNewer || previous.IsNewer) return new(SaveLoadStatus.UnsupportedNewer, (main.IsNewer ? main : previous).Problem);

        string detail = "main: " + main.Problem;
        if (candidate.Result.Ok && (!previous.Result.Ok || Descends(candidate.Result.Envelope, previous.Result.Envelope)))
            return candidate.Choose(SaveLoadStatus.RecoveredCandidate, detail);
        if (previous.Result.Ok) return previous.Choose(SaveLoadStatus.RecoveredPrevious, detail);
        if (main.Exists || previous.Exists) return new(SaveLoadStatus.Unrecoverable, $"{detail}; previous: {previous.Problem}");
        return new(SaveLoadStatus.FreshInstall);
    }

    public static byte[]? TryReadAll(string path, out bool exists)
    {
        exists = File.Exists(path);
        if (!exists) return null;
        try
        {
            return SafeFile.Read(path);
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            Log.Warning($"[Save] Could not read {Path.GetFileName(path)}: {exception.Message}");
            return null;
        }
    }

    public static bool Descends(PlayerSaveEnvelope candidate, PlayerSaveEnvelope previous) =>
        candidate.parentCommitId == previous.commitId
        || (candidate.lineageId == previous.lineageId && candidate.revision > previous.revision);

    sealed class Generation
    {
        public readonly bool Exists;
        readonly byte[]? bytes;

        public Generation(string directory, string fileName)
        {
            string path = Path.Combine(directory, fileName);
            Exists = File.Exists(path);
            bytes = Exists ? SafeFile.Read(path) : null;
            Result = SaveSerializer.Decode(bytes);
        }

        public SaveDecodeResult Result { get; private set; }
        public bool IsNewer => Result.Status == SaveDecodeStatus.UnsupportedNewer;
        public string? Problem => Exists ? Result.Error : "missing";

        /// <summary>A file that only seems newer would stop all saving for good, with no update to come.</summary>
        public void DoubtVersion(Generation neighbour)
        {
            if (!IsNewer) return;
            var envelope = Result.Envelope!;
            var thisBuild = new PlayerSaveEnvelope { buildId = SaveCoordinator.BuildId };
            bool flipped = HeaderDamage.HasFlippedVersion(envelope, thisBuild)
                || (neighbour.Result.Ok && HeaderDamage.HasFlippedVersion(envelope, neighbour.Result.Envelope));
            if (flipped) Result = SaveDecodeResult.Fail(SaveDecodeStatus.Corrupt, "header: a version that its build never wrote", envelope);
        }

        public SaveLoadPlan Choose(SaveLoadStatus status, string? detail) => new(status, detail) { Chosen = Result, ChosenBytes = bytes };
    }
}
