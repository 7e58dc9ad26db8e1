/*
 * Packs the committed save and the ghost files into one record as Base64 text, and puts such a
 * record back in place of the current progress. Applying and resetting follow the same order: the
 * save is replaced first, then the ghost files, and last the caches that still hold values from
 * the old save. If replacing the save fails, the method returns false before a ghost file or cache
 * is touched. Ghost files are handled one by one through Attempt, so a bad one costs a warning and
 * not the whole operation. Restarting the scene is a separate step, ReloadGame.
 */
using Vantor.CityMap;
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;

namespace Vantor.App;

/// <summary>Takes and restores snapshots of all local progress, and brings the running game in line with a replaced save.</summary>
public static class SaveStateManager
{
    const string GhostPrefix = "ghost_", GhostEnding = ".bin";

    public static SaveStateData Capture()
    {
        var slot = new SaveStateData { version = SaveStateData.CurrentVersion };
        if (SaveCoordinator.Current.ExportCommitted() is { } generation) slot.generationBase64 = Convert.ToBase64String(generation);
        foreach (string path in EnumerateGhostFiles())
        {
            Attempt($"Could not read ghost file '{path}'", () => slot.ghostFiles.Add(
                new GhostFileEntry { fileName = Path.GetFileName(path), base64 = Convert.ToBase64String(File.ReadAllBytes(path)) }));
        }
        return slot;
    }

    public static string[] EnumerateGhostFiles()
    {
        // Stays empty if the folder is missing or can't be listed, so callers can loop over the
        // result without a check.
        string[] paths = [];
        string folder = ExplorerTestSession.LocalDirectory;
        if (Directory.Exists(folder))
            Attempt($"Could not list '{folder}'", () => paths = Directory.GetFiles(folder, GhostPrefix + "*" + GhostEnding));
        return paths;
    }

    /// <summary>The slot's save, without applying it.</summary>
    public static PlayerSaveData? Peek(SaveStateData slot, out string? error)
    {
        error = "old-format or empty slot (pre-canonical save; not importable)";
        // The pattern also turns away a null slot, and the error set above is what the caller then
        // sees.
        if (slot is not { version: >= SaveStateData.CurrentVersion, generationBase64.Length: > 0 }) return null;
        try
        {
            SaveDecodeResult decoded = SaveSerializer.Decode(Convert.FromBase64String(slot.generationBase64));
            error = decoded.Ok ? null : $"{decoded.Status}: {decoded.Error}";
            return decoded.Ok ? decoded.Data : null;
        }
        catch (FormatException exception)
        {
            error = exception.Message;
            return null;
        }
    }

    public static bool TryApply(SaveStateData slot, out string? error)
    {
        if (Peek(slot, out error) == null) return false;
        // Peek has just decoded the same text, so it is known here to be present and valid Base64.
        if (!SaveCoordinator.Current.TryImport(Convert.FromBase64String(slot.generationBase64!), out error)) return false;
        DeleteGhostFiles();
        // Names come from the slot, so they are checked before they become part of a path. A null
        // list or a null entry is passed over.
        foreach (GhostFileEntry ghost in slot.ghostFiles?.Where(entry => IsGhostFileName(entry?.fileName)) ?? [])
        {
            string path = Path.Combine(ExplorerTestSession.LocalDirectory, ghost.fileName!);
            Attempt($"Could not restore ghost file '{ghost.fileName}'",
                () => SafeFile.Write(path, Convert.FromBase64String(ghost.base64 ?? "")));
        }
        FlushRuntimeCaches();
        return true;
    }

    public static bool ResetProgress(out string? error)
    {
        if (!SaveCoordinator.Current.ResetToFresh(out error)) return false;
        DeleteGhostFiles();
        // Runs after the reset, since it writes into the save that is current by then, and before
        // the flush, which drops the pending name request.
        OnboardingStateMachine.ResetForFreshProgress();
        FlushRuntimeCaches();
        return true;
    }

    public static void DeleteGhostFiles()
    {
        foreach (string path in EnumerateGhostFiles()) Attempt($"Could not delete ghost file '{path}'", () => File.Delete(path));
    }

    public static void FlushRuntimeCaches()
    {
        // A mission that waits for its next step would wait on in the new save, and keep the car shop for a beginner.
        MenuNavigator.ClearMenuContexts();
        GarageCustomizationStore.InvalidateCache();
        SelectionState.InvalidateCache();
        OnboardingStateMachine.InvalidateCache();
        ContextualTutorialService.InvalidateCache();
        StorySave.NotifyReplacedFromTools();
        LevelUpPopup.HideAll();
        RaceConfigFactory.ForgetRivals();
        MapPinClearBeat.Forget();
        DailyMissionSession.Clear();
    }

    public static void ReloadGame()
    {
        // What the old game was telling would go on over the new one, and end in it.
        StoryMissionFlow.Cancel();
        DialoguePlayer.Abort();
        if (GameManager.Instance is { } game) game.RestartRace();
        else if (Scenes.ActiveName.Length > 0) Scenes.Load(Scenes.ActiveName);
    }

    /// <summary>
    /// Accepts a bare file name only: "ghost_1.bin" passes, while "../ghost_1.bin" differs from its
    /// own GetFileName and is refused. Upper and lower case count.
    /// </summary>
    static bool IsGhostFileName([NotNullWhen(true)] string? name) => name != null && name == Path.GetFileName(name)
        && name.StartsWith(GhostPrefix, StringComparison.Ordinal) && name.EndsWith(GhostEnding, StringComparison.Ordinal);

    /// <summary>
    /// Turns the expected file, access and Base64 errors into a warning. Other exceptions still
    /// reach the caller.
    /// </summary>
    static void Attempt(string complaint, Action work)
    {
        try
        {
            work();
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or FormatException or ArgumentException)
        {
            Log.Warning($"[SaveState] {complaint}: {exception.Message}");
        }
    }
}
