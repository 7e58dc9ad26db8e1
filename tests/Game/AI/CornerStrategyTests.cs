using Vantor.AI;
using Vantor.Story;

namespace Vantor.Tests.AI;

public sealed class CornerStrategyTests : BotTest
{
    [Fact]
    public void ASlideCarriesOnOnlyIntoACornerThatIsNear()
    {
        var strategy = CornerStrategy.ForRace(RaceTrackData.Build(Pass(), "test"), new(), new(), seed: 1, skill: 0.5f);
        Assert.Equal([-1, 2, -1, -1], Enumerable.Range(0, 4).Select(corner => strategy[corner].Next));
        Assert.True(strategy.LinksToOpposite(1));
    }

    [Fact]
    public void MistakesFallIntoTheirThirdsAndElsewhereNextTime()
    {
        var road = new TestRoad().Straight(100f);
        for (int bend = 0; bend < 24; bend++) road.Straight(80f).Bend(25f, bend % 2 == 0 ? 90f : -90f);
        RaceTrackData data = RaceTrackData.Build(road.Spawn(), "test");
        int[][] attempts = [.. Enumerable.Range(0, 3).Select(attempt =>
        {
            StoryRaceContext.Begin(new RaceConfig { AttemptIndex = attempt });
            var difficulty = new RaceDifficultyProfile { mistakesEarly = 2, mistakesMiddle = 0, mistakesLate = 1 };
            var strategy = CornerStrategy.ForRace(data, new(), difficulty, seed: 1, skill: 0.5f);
            return Enumerable.Range(0, data.Corners.Count).Where(corner => strategy[corner].Errs).ToArray();
        })];
        Assert.All(attempts, corners =>
            Assert.Equal([0, 0, 2], corners.Select(corner => (int)(3f * data.ProgressAt(data.Corners[corner].entryDistance)))));
        Assert.Equal(3, attempts.DistinctBy(corners => string.Join(' ', corners)).Count());
    }
}
