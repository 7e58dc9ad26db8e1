/*
 * Checks what a race is given before its start: grid places, rivals and how far they are eased,
 * stretch of track, targets, loaner cars and the ghost of the player's first run. Most tests bring
 * a career to a named step with the inherited PlayUpTo, or write challenge files, then have
 * MapCareerEvents or RaceConfigFactory build a RaceConfig and compare it with exact values. Save,
 * race context and content registry are static state that these calls share, so the order of steps
 * within a test matters. Content written by WriteChallenge is read only after
 * ContentRegistry.Reload.
 */
using Vantor.AI;
using Vantor.App;
using Vantor.CityMap;
using Vantor.Replay;
using Vantor.Story;

namespace Vantor.Tests.Story;

public sealed class RaceSetupTests : CareerTest
{
    [Fact]
    public void ThreeRivalsStandBesideAndAheadOfThePlayer()
    {
        var race = MapCareerEvents.BuildConfig(MapCareerEvents.Find("s1.sprint.race3"));
        Assert.Equal(-2.6f, race.PlayerLateralOffset);
        // Each pair is the sideways offset and the distance ahead. The first rival mirrors the
        // player's -2.6 in the same row, and the other two fill both sides of a row 7 further on.
        Assert.Equal([(2.6f, 0f), (-2.6f, 7f), (2.6f, 7f)], race.Opponents.Select(rival => (rival.LateralOffset, rival.StartAhead)));
    }

    [Fact]
    public void AnotherSaveHasItsOwnRivalsAndCelebratesNoPinOfThisOne()
    {
        PlayUpTo("s1.sprint.race2");
        // The snapshot must be taken before the reset, as the last assertion is that a reset
        // leaves nothing of it for Take to hand out.
        MapPinClearBeat.Snapshot();
        var rival = RaceConfigFactory.GeneratedLocal("side.1", 0, 0.8f, "");
        // Equal arguments give back the same instance, so a generated rival is kept between calls.
        // Only the reset below makes the factory build a new one.
        Assert.Same(rival, RaceConfigFactory.GeneratedLocal("side.1", 0, 0.8f, ""));

        Assert.True(SaveStateManager.ResetProgress(out _));
        Assert.NotSame(rival, RaceConfigFactory.GeneratedLocal("side.1", 0, 0.8f, ""));
        Assert.False(MapPinClearBeat.Take(out _, out _, out _, out _));
    }

    [Fact]
    public void LossesSoftenTheRivalsAndSomeOfItIsCarriedOn()
    {
        const string Sprint = "s1.sprint.race1";
        PlayUpTo(Sprint);
        float carried = PlayerSupport.Carried;
        var first = Start(Sprint);
        for (int loss = 0; loss < 4; loss++) Lose(Sprint);

        // Rebuild makes a fresh config from the current record, so what the player has already
        // seen must be carried over from the old one.
        first.PreRaceCutsceneSeen = true;
        var next = MapCareerEvents.Rebuild(first);
        Assert.True(next.PreRaceCutsceneSeen);
        var record = MapCareerEvents.FindRecord(Sprint);
        // Start opens one attempt and each of the four Lose calls opens its own, which makes five.
        // The one from Start is never settled, so it is counted as an abort and not as a loss.
        Assert.Equal((5, 1, "loss:rival"), (record.attempts, record.aborts, record.lastOutcome));
        Assert.Equal((3, 4), (next.AssistTier, next.AttemptIndex));
        // Support is measured from the amount carried before the first start, so the test does not
        // depend on what the earlier steps of the career left behind.
        Assert.Equal(carried + 0.6f + 2, next.SupportLevel, 4);
        // The opponent keeps its unsoftened profile. Support only takes effect when ForRacing
        // resolves it, so code that reads Opponents[0].Difficulty directly misses the easing.
        Assert.True(RaceDifficultyResolver.ForRacing(next, next.Opponents[0]).DeciderPace < next.Opponents[0].Difficulty.DeciderPace - 4);
    }

    [Fact]
    public void SupportChangesACopyAndNeverTheProfile()
    {
        var eased = new RaceDifficultyProfile().WithSupport(3);
        Assert.Equal((92, 0.35f, RivalNitroPolicy.None), (eased.DeciderPace, eased.Difficulty, eased.Nitro));
        Assert.Equal((2, 1, 5, 1.5f), (eased.MistakesMiddle, eased.MistakesLate, eased.DuelGiveSeconds, eased.OpeningEverySeconds));

        var kazeru = RaceDifficultyResolver.ForEvent("s1.final.kaito_battle");
        // The profile itself is asked again on the next line, after the eased copy was made, so a
        // change to the original would show there.
        Assert.Equal([0.6f, 0.9f], kazeru.WithSupport(1).MistakeSetFor(-1));
        Assert.Equal([0.9f], kazeru.MistakeSetFor(0));
        // Support as small as 0.1 returns the very same object, not a copy. Callers must therefore
        // not write to the result of WithSupport.
        Assert.Same(kazeru, kazeru.WithSupport(0.1f));
        var tier = RaceDifficultyProfile.ForTier(0.51f, RaceScriptShape.Hunter);
        // A tier of 0.51 is named 0.50, so the name shows a stepped value and not the number
        // passed in.
        Assert.Equal(("Tier 0.50 Hunter", 2), (tier.Name, tier.RivalStage));
    }

    /// <summary>
    /// A start of -1 means none is set, which gives the stage's own 100. The garage moves the start
    /// to 110, but not in reverse. "early" ends at 160: from 150 that is ahead and becomes the
    /// finish, from 170 it is already passed and the stage's end at 200 stands. A start at 200 lies
    /// on the stage's end, so it is dropped in favour of 100.
    /// </summary>
    [Theory]
    [InlineData(-1, false, null, false, 100, 200)]
    [InlineData(-1, true, "next", false, 110, 300)]
    [InlineData(-1, true, "next", true, 100, 300)]
    [InlineData(150, false, "early", false, 150, 160)]
    [InlineData(170, false, "early", false, 170, 200)]
    [InlineData(200, false, null, false, 100, 200)]
    public void ARaceStartsAndEndsWhereItsConfigSays(int startAt, bool garage, string finish, bool reversed, int start, int end)
    {
        var track = new TrackDefinition { garageControlPointIndex = 110 };
        track.stages = [Stage("raced", 100, 200), Stage("next", 200, 300), Stage("early", 0, 160)];
        var race = new RaceConfig { StartControlPoint = startAt, StartsAtGarage = garage, FinishAtEndOf = finish };
        // The third value is true only where the section really begins at the garage's point 110,
        // so the reversed row expects false although its config asks for the garage.
        Assert.Equal((start, end, start == 110), RaceCourse.SectionOf(track, track.DefaultStage, race, reversed));
    }

    [Fact]
    public void EventsOfOtherKindsGetTheirTargetsAndCars()
    {
        PreparedSaves.Apply(PreparedSaves.PrologueDone);
        RaceConfig Race(MapEventKind kind) =>
            MapCareerEvents.BuildConfig(new() { Id = "test", Kind = kind, TrackId = "Akebi", RaceStageId = "akebi-s1" });
        float metres = MapCareerEvents.StageMetres(ContentRegistry.GetTrackById("Akebi"), "akebi-s1");

        // The time allows 19 metres a second, rounded up to a whole second: 1900 m gives 100 s and
        // 1901 m gives 101 s.
        Assert.Equal(MathF.Ceiling(metres / 19), Race(MapEventKind.TimeTrial).TargetTime);
        // Three points a metre, rounded to the nearest 250: 1900 m gives 5700, which becomes 5750.
        Assert.Equal(250 * MathF.Round(metres * 3 / 250), Race(MapEventKind.DriftScore).TargetScore);
        Assert.Equal("LOCAL RIVAL", Assert.Single(Race(MapEventKind.Sprint).Opponents).DisplayName);
        // Practice has no race config, so callers of BuildConfig must be ready for null.
        Assert.Null(Race(MapEventKind.Practice));
        var delivery = Race(MapEventKind.Delivery);
        Assert.True(delivery is { HasDressedLoaner: true, DamageLimit: 3, TargetTime: 0, StartsAtGarage: true });
        Assert.NotSame(CarInventory.ActiveCarDefinition, delivery.LoanerCar);
        // The loaner is shown with its own loadout, so scratches on the player's car must not
        // appear on it.
        Assert.Equal(0, delivery.LoanerLoadout.ResolveVisualCustomization(delivery.LoanerCar).Wear.Max(VehicleWearKind.Scratches));
    }

    [Fact]
    public void TheFirstRunIsRacedAsAGhostUntilItsFileIsSpoilt()
    {
        const string Event = MapCareerEvents.RaceYourselfId;
        PlayUpTo(Event);
        Assert.True(MapCareerEvents.CaptureFirstRunGhost(Ghost(Quaternion.Identity), 12.5f));
        // The second capture is refused although 11 s is faster: the ghost is the first run, not
        // the best one.
        Assert.False(MapCareerEvents.CaptureFirstRunGhost(Ghost(Quaternion.Identity), 11));
        for (int loss = 0; loss < 3; loss++) Lose(Event);
        Assert.Equal("loss:ghost", MapCareerEvents.FindRecord(Event).lastOutcome);
        var race = Start(Event);
        // The ghost sets off 1.25 s late, and the time to beat includes that delay: 12.5 + 1.25 =
        // 13.75.
        Assert.Equal((true, 1.25f, 13.75f), (race.UsesGhost, race.GhostStartDelay, race.TargetTime));

        // Another player of this computer has a first run too.
        (string ann, string bob) = (new('a', 32), new('b', 32));
        Assert.True(SaveCoordinator.Current.TryClaim(ann, out _) && SaveCoordinator.SwitchAccount(bob, out _));
        Assert.True(MapCareerEvents.CaptureFirstRunGhost(Ghost(Quaternion.Identity), 20f));
        Assert.True(SaveCoordinator.SwitchAccount(ann, out _));
        // Back on the first account the time is 12.5 again and not the other player's 20, so
        // ghosts are kept per account.
        Assert.Equal((true, 12.5f), (MapCareerEvents.TryReadFirstRunGhost(out _), MapCareerEvents.FirstRunGhostSeconds));

        // A default quaternion is all zeros and so is no rotation. ArmGhost has to notice this,
        // drop the ghost and fall back on a target taken from the saved best time plus 1.5 s.
        File.WriteAllBytes(MapCareerEvents.GhostPath, Ghost(default));
        MapCareerEvents.ArmGhost(race);
        Assert.Equal((false, Data.story.firstRunBestSeconds + 1.5f), (race.UsesGhost, race.TargetTime));

        StorySave.ResetProfile();
        Assert.False(MapCareerEvents.HasFirstRunGhost);
    }

    [Fact]
    public void ALadderOfChallengesEndsInOvertime()
    {
        for (int tier = 1; tier <= 5; tier++) WriteChallenge($"job{tier}", "Delivery", tier);
        WriteChallenge("chase", "Chase", 3, rivals: 5);
        ContentRegistry.Reload();

        var chase = RaceConfigFactory.FromCareerChallenge(CareerChallenges.GetById("chase"));
        // Each further rival of the chase starts another 10 ahead, so five of them stand from 10
        // to 50.
        Assert.Equal([10f, 20, 30, 40, 50], chase.Opponents.Select(rival => rival.StartAhead));
        Assert.Equal((3, "LOCAL 05"), (chase.ChaseTargetCount, chase.Opponents[4].DisplayName));

        List<CarDefinition> cars = [];
        // CompleteRun returns true as long as a win moves the ladder on. That changes what GetNext
        // returns, and the loop ends once the five tiers are won and overtime opens.
        while (!Overtime.IsOpen(StoryRaceMode.Delivery))
        {
            var race = RaceConfigFactory.FromCareerChallenge(CareerChallenges.GetNext(StoryRaceMode.Delivery));
            cars.Add(race.LoanerCar);
            Assert.True(CareerChallenges.CompleteRun(race));
        }
        Assert.Equal([0, 0, 0, 0, 0, 0, 5], Data.story.careerWinsByMode);
        // Zip with Skip(1) pairs each car with the one after it. Neighbouring jobs must differ,
        // but a car may return later.
        Assert.All(cars.Zip(cars.Skip(1)), pair => Assert.NotSame(pair.First, pair.Second));

        var overtime = RaceConfigFactory.FromCareerChallenge(CareerChallenges.GetNext(StoryRaceMode.Delivery));
        Assert.Equal(("AKEBI S1 · DELIVERY · OVERTIME", true), (overtime.Subtitle, overtime.CareerTier >= 3));
        Assert.False(CareerChallenges.CompleteRun(overtime));
    }

    [Fact]
    public void TimesAndLimitsReadWell()
    {
        // Halves go to the even second: 125.5 becomes 126, or 2:06, while 124.5 becomes 124, or
        // 2:04.
        Assert.Equal(["2:06", "2:04"], new[] { 125.5f, 124.5f }.Select(CareerChallenges.FormatTime));
        Assert.Equal(["1.5s OVER", "1:15.0 OVER"], new[] { 1.5f, 75 }.Select(StoryRaceDirector.FormatOverrun));
        // Zero means no limit. A limit of 0.9995 already reads as one hit survived, so a value a
        // hair below a whole number is not shown as the harsher case.
        Assert.Equal(
            ["NO DAMAGE LIMIT", "ONE HARD HIT WRECKS IT", "SURVIVES 1 HARD HIT", "SURVIVES 3 HARD HITS"],
            new[] { 0, 0.5f, 0.9995f, 3 }.Select(CareerChallenges.FormatDamageAllowance));
        // Durations round up to whole minutes and never show less than one: -5 s reads 1 MIN, and
        // 3541 s, just over 59 minutes, reads 1 H.
        Assert.Equal(
            ["1 MIN", "1 H", "1 H 1 MIN"], new[] { -5, 3541, 3660 }.Select(s => StoryClock.FormatDuration(TimeSpan.FromSeconds(s))));
    }

    static TrackStageDefinition Stage(string id, int first, int last) =>
        new() { id = id, startControlPointIndex = first, endControlPointIndex = last };

    /// <summary>
    /// Both frames share the rotation passed in, so a good file and a spoilt one differ in nothing
    /// else.
    /// </summary>
    static byte[] Ghost(Quaternion turn) => GhostRecorder.BuildGhostBytes(
        GhostRecorder.CaptureMetadataFor(CarInventory.ActiveCarDefinition), [], [new(Vector3.Zero, turn), new(Vector3.One, turn)]);

    /// <summary>
    /// With $$ before the raw string, single braces stay literal JSON and only double ones insert
    /// values. The same driver is repeated for each rival.
    /// </summary>
    void WriteChallenge(string id, string mode, int tier, int rivals = 0) => WriteContent($"CareerChallenges/{id}.json", $$"""
        {
          "track": "Tracks/Akebi", "mode": "{{mode}}", "tier": {{tier}},
          "rivals": [{{string.Join(',', Enumerable.Repeat("""{ "driver": "BotDrivers/Vurov" }""", rivals))}}]
        }
        """);
}
