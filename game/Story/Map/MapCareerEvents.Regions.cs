/*
 * Answers which stages of the map are open and which of them the player has been shown. A fixed
 * table ties region ids to tracks and stages, and RegionOpen is the test that TrackOpen, StageOpen
 * and the list of pending reveals build on. Apart from the home region and K2, openness is derived
 * from the events and kept in openRegions until that memo is invalidated.
 */
namespace Vantor.Story;

/// <summary>One stage of one pass, as the map opens it.</summary>
public sealed record MapRegion(string Id, string TrackId, string StageId);

// Which roads of the map are open, and which of them the player has been shown.
public static partial class MapCareerEvents
{
    public const string HomeRegion = "vuzezad.s1";
    public const string K2Region = "vuzezad.s2";
    public const string OpeningGrantPaintTour = "vuzezad.s3";

    const int StagesPerPass = 4;

    /// <summary>
    /// Runs track by track, so indices 0 to 3 are the first track and index 4 is dadoruri.s1 with
    /// stage dadoruri-s1. RegionAt and RegionIndex depend on this order.
    /// </summary>
    static readonly MapRegion[] regions =
    [
        .. from trackId in new[] { VuzezadId, "Dadoruri", "Akebi" }
           from stage in Enumerable.Range(1, StagesPerPass)
           let name = trackId.ToLowerInvariant()
           select new MapRegion($"{name}.s{stage}", trackId, $"{name}-s{stage}"),
    ];

    static readonly SaveMemo<HashSet<string>> openRegions = new(FindOpenRegions);

    public static IReadOnlyList<MapRegion> Regions => regions;
    public static int RegionCount => regions.Length;

    public static string RegionAt(int index) => regions[index].Id;

    /// <summary>
    /// An unknown id gives -1, since the table holds no null.
    /// </summary>
    public static int RegionIndex(string region) => Array.IndexOf(regions, Region(region));

    public static string? RegionTrack(string region) => Region(region)?.TrackId;

    public static string? RegionStage(string region) => Region(region)?.StageId;

    public static string? RegionFor(string trackId, string stageId) =>
        Ids.FirstWith(regions, stageId, region => region.StageId) is { } found && found.TrackId == trackId ? found.Id : null;

    /// <summary>
    /// K2 is read from its saved flag alone: being in openRegions does not open it.
    /// </summary>
    public static bool RegionOpen(string? region) => region switch
    {
        null or "" or HomeRegion => true,
        K2Region => StorySave.Data.vuzezadK2Unlocked,
        _ => openRegions.Value.Contains(region),
    };

    public static bool TrackOpen(string trackId)
    {
        foreach (var region in regions)
        {
            if (region.TrackId == trackId && RegionOpen(region.Id)) return true;
        }
        return false;
    }

    /// <summary>
    /// A stage that is no region of its own is open as soon as one region of its track is.
    /// </summary>
    public static bool StageOpen(string trackId, string stageId) =>
        RegionFor(trackId, stageId) is { } region ? RegionOpen(region) : TrackOpen(trackId);

    public static bool RegionSeen(string? region) =>
        region == HomeRegion || StorySave.Data.seenRegions.Contains(region!) || (region == K2Region && StorySave.Data.vuzezadK2RevealSeen);

    /// <summary>The regions whose reveal the map still has to play.</summary>
    public static void UnseenOpenRegions(List<string> unseen)
    {
        unseen.Clear();
        foreach (var region in regions)
        {
            if (RegionOpen(region.Id) && !RegionSeen(region.Id)) unseen.Add(region.Id);
        }
    }

    public static void MarkRegionsSeen(IReadOnlyList<string> shown)
    {
        if (shown is not { Count: > 0 }) return;
        Change(() =>
        {
            var data = StorySave.Data;
            // Except drops repeats as well as known ids: with A saved, showing A, B, B adds B
            // once.
            data.seenRegions.AddRange([.. shown.Except(data.seenRegions)]);
            data.vuzezadK2RevealSeen |= shown.Contains(K2Region);
        });
    }

    public static void InvalidateRegions() => openRegions.Invalidate();

    static MapRegion? Region(string id) => Ids.FirstWith(regions, id, region => region.Id);

    static HashSet<string> FindOpenRegions()
    {
        HashSet<string> open = IsDone(PaintTourId) ? [OpeningGrantPaintTour] : [];
        foreach (var pin in Definitions)
        {
            // A finished event opens its granted regions and its own two; an unfinished one opens
            // its own two only when OpensItsOwnRoad agrees. A null may enter the set, but
            // RegionOpen answers null before it looks there.
            if (IsDone(pin.Id)) open.UnionWith(pin.GrantsRegions ?? []);
            else if (!OpensItsOwnRoad(pin)) continue;
            open.Add(pin.RaceRegion!);
            open.Add(pin.PinRegion!);
        }
        return open;
    }

    // An event that waits for a region opens none; asking for its prerequisites here would also go round in circles.
    static bool OpensItsOwnRoad(MapEventDefinition pin) =>
        pin.RequiresRegions is not { Count: > 0 } && PrerequisitesMet(pin, PrologueProgress.Complete) && StarsMet(pin);
}
