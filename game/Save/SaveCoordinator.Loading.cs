/*
 * Opens what the save folder holds and brings it to a state that can be played and written.
 * SaveRecovery.Inspect picks a generation; LoadChosen adopts it and puts the files right, then
 * RecommitIfMended writes it again if loading had to change it. Without a chosen generation the
 * tree is empty, and it is committed as a new save only if LoadStatus does not block writing.
 */
using static Vantor.Save.SaveTelemetry;

namespace Vantor.Save;

public sealed partial class SaveCoordinator
{
    /// <summary>
    /// The first row that matches wins, and case matters: a detail with both "gzip" and "truncated"
    /// gives "gzip". Without a match Find returns an empty row, whose null Category becomes
    /// "other".
    /// </summary>
    static readonly (string Clue, string Category)[] DetailCategories =
    [
        ("SHA", "hash"), ("gzip", "gzip"), ("truncated", "truncated"),
        ("invalid:", "structure"), ("newer", "newer_schema"), ("missing", "missing"),
    ];

    public SaveLoadStatus LoadStatus { get; private set; }
    public string? LoadDetail { get; private set; }

    /// <summary>The folder holds something that we could not read, and must not write over.</summary>
    public bool WritesBlocked => LoadStatus is SaveLoadStatus.Unrecoverable or SaveLoadStatus.UnsupportedNewer;

    /// <summary>Boils the detail of a load down to one word for telemetry.</summary>
    public static string Category(string? detail) =>
        string.IsNullOrEmpty(detail) ? "unknown" : Array.Find(DetailCategories, row => detail.Contains(row.Clue)).Category ?? "other";

    public void Load()
    {
        CreateFolder();
        var plan = SaveRecovery.Inspect(Directory);
        LoadStatus = plan.Status;
        LoadDetail = plan.Detail;
        if (plan.Chosen is { } chosen)
        {
            LoadChosen(plan, chosen);
            return;
        }

        // Done for a blocked folder too: the game gets an empty tree in memory, while the return
        // below leaves the files alone.
        Forget();
        if (WritesBlocked)
        {
            Log.Error($"[Save] {LoadStatus}: {LoadDetail}. Saving is disabled until this is resolved.");
            Emit(LoadFailed, F("status", LoadStatus), F("detail", Category(LoadDetail)));
            return;
        }
        // Only after the blocked check, as the candidate may be part of what could not be read.
        SaveFiles.DeleteLeftover(CandidatePath);
        Commit(SaveReason.FreshLineage);
    }

    /// <summary>A folder that cannot be made does not stop the game: its commits fail, and the player is told of that.</summary>
    void CreateFolder()
    {
        try
        {
            System.IO.Directory.CreateDirectory(Directory);
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            Log.Error($"[Save] Could not create the save folder: {exception.Message}");
        }
    }

    /// <summary>An empty tree without a history.</summary>
    void Forget()
    {
        Root = new PlayerSaveData();
        SetHead(null, null);
        mainVerified = false;
    }

    void Adopt(SaveDecodeResult generation, byte[]? bytes)
    {
        // Normalising does not count as a change: SetHead leaves IsDirty false.
        Root = generation.Data!;
        Root.Normalize();
        SetHead(generation.Envelope, bytes);
    }

    void LoadChosen(SaveLoadPlan plan, SaveDecodeResult chosen)
    {
        Adopt(chosen, plan.ChosenBytes);
        // A recovered generation does not come from the main file, so this stays false until
        // PromoteCandidate or a commit has put it there.
        mainVerified = plan.Status == SaveLoadStatus.LoadedMain;
        switch (plan.Status)
        {
            case SaveLoadStatus.LoadedMain:
                SaveFiles.DeleteLeftover(CandidatePath);
                break;
            case SaveLoadStatus.RecoveredCandidate:
                // A main file that is the candidate's parent is a good older generation and
                // becomes the previous one; otherwise it is kept as the corrupt main.
                PromoteCandidate(plan.MainIsParent ? PreviousPath : CorruptMainPath);
                Log.Warning($"[Save] Recovered the interrupted commit r{Head?.revision} ({LoadDetail}).");
                Emit(RecoveredCandidate, F("detail", Category(LoadDetail)));
                break;
            case SaveLoadStatus.RecoveredPrevious:
                Log.Warning($"[Save] Main save unreadable ({LoadDetail}); recovered previous r{Head?.revision}.");
                Emit(RecoveredPrevious, F("detail", Category(LoadDetail)));
                // Gives the folder a main file again: a recovered r5 is written as r6.
                Commit(SaveReason.Recovery);
                break;
        }
        RecommitIfMended(chosen);
    }

    void RecommitIfMended(SaveDecodeResult loaded)
    {
        if (loaded.Repaired)
        {
            Log.Warning($"[Save] Loaded r{Head?.revision} after repairing values this build does not accept: {loaded.RepairedFrom}");
            Emit(LoadRepaired, F("status", LoadStatus));
            Commit(SaveReason.Recovery);
        }
        // The commit mends the header because NextEnvelope writes Owner, which falls back to
        // folderOwner while the name in Head is garbled.
        if (HeaderDamage.IsGarbled(Head?.ownerAccount ?? "", folderOwner))
        {
            Log.Warning($"[Save] Loaded r{Head?.revision} after repairing the damaged owner in its header.");
            Emit(LoadRepaired, F("status", LoadStatus));
            Commit(SaveReason.Recovery);
        }
        // Asks the loaded envelope and not Head, which the commits above may have replaced. A null
        // envelope compares as false.
        if (loaded.Envelope?.schemaVersion < SaveSchema.CurrentSchemaVersion)
        {
            Emit(SchemaMigrated, F("from_schema", loaded.Envelope.schemaVersion), F("to_schema", SaveSchema.CurrentSchemaVersion));
            Commit(SaveReason.Recovery);
        }
    }

    void PromoteCandidate(string placeForMain)
    {
        try
        {
            // Main has to go first, as File.Move throws when its target exists.
            if (File.Exists(MainPath)) AtomicFile.Promote(MainPath, placeForMain);
            File.Move(CandidatePath, MainPath);
            mainVerified = true;
        }
        catch (Exception exception) when (SaveFiles.IsFileError(exception))
        {
            // The recovered tree is in memory already, so marking it dirty lets the next flush
            // write it.
            IsDirty = true;
            Log.Warning("[Save] Could not promote the recovered candidate: " + exception.Message);
        }
    }
}
