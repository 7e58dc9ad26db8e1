/*
 * Decides which roads and stages are open, from the starter list, the ids granted in the save and
 * what the map career has opened. IsUnlocked accepts a road from any of the three, while Unlock
 * and Relock change only the granted ids.
 */
namespace Vantor.Story;

/// <summary>Which roads and stages are open for free play.</summary>
public static class TrackUnlocks
{
    public const string DefaultTrackId = MapCareerEvents.VuzezadId;

    public static readonly IReadOnlyList<string> StarterTrackIds = [DefaultTrackId];

    public static event Action<TrackDefinition> Unlocked;

    public static List<TrackDefinition> UnlockedTracks => [.. ContentRegistry.Tracks.Where(IsUnlocked)];

    static List<string> Granted => StorySave.Data.unlockedTrackIds;

    public static bool IsStarter(string trackId) => StarterTrackIds.Contains(trackId);

    public static bool IsUnlocked(string? trackId) =>
        !string.IsNullOrEmpty(trackId) && (IsStarter(trackId) || Granted.Contains(trackId) || MapCareerEvents.TrackOpen(trackId));

    public static bool IsUnlocked(TrackDefinition track) => IsUnlocked(track?.Id);

    /// <summary>A road that was granted is open whole; one that the map opened, stage by stage.</summary>
    public static bool IsStageUnlocked(TrackDefinition track, string stageId) =>
        IsUnlocked(track) && (string.IsNullOrEmpty(stageId) || Granted.Contains(track.Id) || MapCareerEvents.StageOpen(track.Id, stageId));

    public static void Unlock(TrackDefinition track)
    {
        // A road that is already open as a starter or through the map is not granted, so there is
        // no save and no event, and its stages still depend on the map.
        if (track == null || IsUnlocked(track)) return;
        Granted.Add(track.Id);
        StorySave.Save();
        Unlocked.Raise(track);
    }

    public static int UnlockAll()
    {
        // Collected before the loop, because Unlock changes what IsUnlocked answers.
        var locked = Array.FindAll(ContentRegistry.Tracks, track => !IsUnlocked(track));
        foreach (var track in locked) Unlock(track);
        return locked.Length;
    }

    public static bool Relock(TrackDefinition track) => Relock(id => id == track?.Id) > 0;

    public static int RelockAll() => Relock(_ => true);

    static int Relock(Predicate<string> chosen)
    {
        // Starters are kept, and a road that the map has opened stays open after its grant is
        // gone.
        int removed = Granted.RemoveAll(id => !IsStarter(id) && chosen(id));
        if (removed > 0) StorySave.Save();
        return removed;
    }
}
