using Vantor.Data;
using Vantor.Story;

namespace Vantor.AI;

// Where the driver will err, chosen before the start and differently for each attempt.
public sealed partial class BotDriver
{
    const float MistakeSeverityFloor = 0.25f, EarliestMistake = 0.05f;

    int scriptedScrapeCorner = -1;
    float plannedMistakeFloor = float.NegativeInfinity;

    IEnumerable<int> SharpCorners => Enumerable.Range(0, Corners.Count).Where(corner => Corners[corner].severity >= MistakeSeverityFloor);

    /// <summary>A drift lead makes none of its mistakes before this road distance.</summary>
    public void SuppressPlannedMistakesBefore(float distance) => plannedMistakeFloor = distance;

    float CornerProgress(int corner) => trackData.ProgressAt(Corners[corner].entryDistance);

    void PlacePlannedMistakes()
    {
        int attempt = StoryRaceContext.Active?.AttemptIndex ?? 0;
        if (Difficulty.MistakeSetFor(attempt) is { } set)
        {
            foreach (float progress in set) Mark(SharpCornersFrom(progress).Where(corner => !mistakeCorner[corner]).Take(1));
            return;
        }

        int salt = attempt * 7919 + 211;
        foreach (var (third, count) in new[] { Difficulty.mistakesEarly, Difficulty.mistakesMiddle, Difficulty.mistakesLate }.Index())
        {
            Mark(SharpCornersFrom(EarliestMistake)
                .Where(corner => (int)(3f * CornerProgress(corner)) == third)
                .OrderBy(corner => BotNoise.Hash01(seed + salt, corner))
                .Take(count));
        }

        void Mark(IEnumerable<int> corners)
        {
            foreach (int corner in corners) mistakeCorner[corner] = true;
        }
    }

    void PlanScriptedScrape()
    {
        bool scrapes = !IsDriftLead && Difficulty.wallScrapeProgress > 0f;
        scriptedScrapeCorner = scrapes ? SharpCornersFrom(Difficulty.wallScrapeProgress).FirstOrDefault(-1) : -1;
    }

    /// <summary>In the order in which they are raced. The road goes on beyond a stage's finish, where a mistake would be lost.</summary>
    IEnumerable<int> SharpCornersFrom(float progress) =>
        SharpCorners.Where(corner => CornerProgress(corner) >= progress && CornerProgress(corner) < 1f).OrderBy(CornerProgress);
}
