/*
 * Decides when jobs and races open and which tier the board is pitched at. BuildState gathers
 * these answers into the SideState that the draws work from, while NoteStepWin counts the side
 * wins that PlayStep turns into an extra tier.
 */
namespace Vantor.Story;

// When side work opens, and how hard it is pitched.
public static partial class SideWork
{
    public const string TwoInvitationsId = "s1.story.two_invitations";

    const int PlayStepWins = 8;
    const int LowestSeasonTier = 2, HighestStarTier = 7, StarsBeforeTheFirstTier = 2;
    const int PostSeasonTier = 8, WinsPerPostSeasonTier = 20;

    static readonly SaveMemo<bool> postSeason = new(() => SeasonStoryDone);

    public static bool JobsOpen => MapCareerEvents.IsDone(MapCareerEvents.PartsRunId);

    /// <summary>
    /// A map without the invitations event falls back to the nitro practice, so races can still
    /// open.
    /// </summary>
    public static bool RacesOpen =>
        MapCareerEvents.IsDone(MapCareerEvents.Find(TwoInvitationsId) != null ? TwoInvitationsId : MapCareerEvents.NitroPracticeId);

    /// <summary>
    /// The count is tested because All is true for an empty list.
    /// </summary>
    public static bool SeasonStoryDone =>
        MapCareerEvents.All.Where(pin => pin.GivesStar).ToList() is { Count: > 0 } pins && pins.All(pin => MapCareerEvents.IsDone(pin.Id));

    public static bool PostSeason => postSeason.Value;

    /// <summary>
    /// In season, 5 stars give tier 3, or 4 with the play step. After it, 25 wins give tier 9 if
    /// the career has that many.
    /// </summary>
    public static int LiveTier => PostSeason
        ? Math.Min(PostSeasonTier + Data.postSeasonWins / WinsPerPostSeasonTier, RaceConfigFactory.CareerTierCount)
        : Math.Clamp(MapCareerEvents.StoryStarTotal - StarsBeforeTheFirstTier, LowestSeasonTier, HighestStarTier) + PlayStep;

    /// <summary>It never falls.</summary>
    public static int TopTier => Math.Max(LiveTier, Data.sideTierFloor);

    // A player who does much side work between two story stars is given one tier more.
    static int PlayStep => Data.stepStars == MapCareerEvents.StoryStarTotal && Data.stepWins >= PlayStepWins ? 1 : 0;

    public static SideState BuildState()
    {
        List<MapRegion> open = [.. MapCareerEvents.Regions.Where(region => MapCareerEvents.RegionOpen(region.Id))];
        var revealed = StorySave.Data.seenRegions.Select(id => open.Find(region => region.Id == id));
        // The region revealed last wins if it is still open; otherwise the last open one in map
        // order is taken.
        var newest = revealed.LastOrDefault(region => region != null) ?? open.LastOrDefault();
        return new() { OpenRegions = open, NewestRegion = newest, Jobs = JobsOpen, Races = RacesOpen, TopTier = TopTier };
    }

    static void NoteStepWin()
    {
        int stars = MapCareerEvents.StoryStarTotal;
        // A new star starts the count again at 1, this win included.
        Data.stepWins = Data.stepStars == stars ? Data.stepWins + 1 : 1;
        Data.stepStars = stars;
    }
}
