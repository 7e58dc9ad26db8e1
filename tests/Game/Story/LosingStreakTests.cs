/*
 * Plays the season as somebody who keeps losing and checks that the game gives way. Resistance
 * turns a race into one number, higher for harder, which is read before and after a streak of
 * losses. RaceOf finds the race behind a season step, and Lose settles it as lost in the way its
 * kind requires. The career is static state shared by all of these, so steps have to be played in
 * order to open the later ones.
 */
using Vantor.CityMap;
using Vantor.Story;

namespace Vantor.Tests.Story;

/// <summary>The season of somebody who only loses.</summary>
public sealed class LosingStreakTests : CareerTest
{
    const int Losses = 12;

    [Fact]
    public void NobodyIsEverStuck()
    {
        List<string> raced = [];
        foreach (var step in SeasonWalk.Steps())
        {
            SeasonPlayer.OpenMap();
            if (RaceOf(step.Name) is { } first)
            {
                float before = Resistance(first);
                // The race is built anew for each loss, so that it carries the help earned by the
                // losses before it.
                for (int loss = 0; loss < Losses; loss++) Lose(RaceOf(step.Name));
                float after = Resistance(RaceOf(step.Name));
                // A race that starts at 1.0 has to end below 0.6.
                Assert.True(after < 0.6f * before, $"{step.Name}: {before} is still {after}");
                raced.Add(step.Name);
            }
            // The step is then won, because the next one may depend on it.
            step.Play();
        }
        Assert.True(MapCareerEvents.StoryComplete);
        Assert.Equal(18, raced.Count);
    }

    [Fact]
    public void AnotherTryAtVurovIsEasierAtOnce()
    {
        PlayUpTo(PrologueProgress.VurovMissionId);
        var race = RaceOf(PrologueProgress.VurovMissionId);
        float first = Resistance(race);
        for (int loss = 0; loss < 3; loss++) Lose(race);
        StoryRaceContext.BeginAgain();
        // Three losses give a support level of 1.5, and the new attempt has index 3.
        Assert.Equal((1.5f, 3), (StoryRaceContext.Active.SupportLevel, StoryRaceContext.Active.AttemptIndex));
        Lose(race);
        Lose(race);
        Assert.True(Resistance(race) < first);
    }

    [Fact]
    public void AfterALostChaseTheOwlsStillHaveAStarAndNothingIsCelebrated()
    {
        PlayUpTo(MapCareerEvents.LowerTurnoutId);
        // Taken before the chase, as Take reports what has changed since.
        MapPinClearBeat.Snapshot();
        var chase = Start(MapCareerEvents.TurnoutChaseId);
        MapCareerEvents.NoteRunStarted(chase);
        StoryRaceSettlement.Settle(chase, new() { Seconds = 90 });
        Assert.Equal(4, CareerStars.Total);
        Assert.True(MapPins.OffersStar(MapCareerEvents.Find(MapCareerEvents.LowerTurnoutId)));
        Assert.False(MapPinClearBeat.Take(out _, out _, out _, out _));
    }

    /// <summary>
    /// Gives null for a step without a race, which the season loop passes over. The lower turnout
    /// stands for its chase, and jobs need their course loaded.
    /// </summary>
    static RaceConfig RaceOf(string step)
    {
        if (step == PrologueProgress.VurovMissionId)
            return RaceConfigFactory.FromMissionStage(PrologueProgress.PendingMission, PrologueProgress.PendingMission.Stages[0], 0);
        var pin = MapCareerEvents.Find(step == MapCareerEvents.LowerTurnoutId ? MapCareerEvents.TurnoutChaseId : step);
        return pin?.Kind switch
        {
            null => null,
            MapEventKind.Collect => MapCareerEvents.JobOn(pin, PartsRunCourse.Load(PartsRunCourse.CollectPath)),
            MapEventKind.PartsRun => MapCareerEvents.JobOn(pin, PartsRunCourse.Load(PartsRunCourse.PartsRunPath)),
            _ => MapCareerEvents.BuildConfig(pin),
        };
    }

    /// <summary>
    /// Jobs, endless lessons and races are each settled by a different class, so the kind decides
    /// how the loss is entered; a plain race is lost by a time of 5000 seconds.
    /// </summary>
    static void Lose(RaceConfig race)
    {
        Start(race);
        MapCareerEvents.NoteRunStarted(race);
        if (race.IsCareerJob) WorkshopJobSettlement.SettleCareerAttempt(race, new() { Total = 1 });
        else if (race.IsEndless) MapCareerEvents.CompleteLesson(race, won: false, MapCareerEvents.LostOnPoints);
        else StoryRaceSettlement.Settle(race, new() { Seconds = 5000 });
    }

    /// <summary>
    /// A longer target time is easier, so it is inverted: 100 s gives 0.01 and 200 s gives 0.005.
    /// The three scales differ, so only values of the same race can be compared.
    /// </summary>
    static float Resistance(RaceConfig race) => race switch
    {
        { HasOpponents: true } => RaceDifficultyResolver.ForRacing(race, race.Opponents[0]).BasePace,
        { IsTimedTarget: true, TargetTime: > 0 } => 1 / race.TargetTime,
        _ => PlayerSupport.ResistanceOf(race),
    };
}
