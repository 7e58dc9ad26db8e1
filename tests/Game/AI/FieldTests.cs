using Vantor.AI;
using Vantor.App;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tests.AI;

/// <summary>Whole races against real opponents.</summary>
public sealed class FieldTests : SceneTest
{
    [Theory]
    [InlineData("vuzezad"), InlineData("dadoruri"), InlineData("akebi")]
    public void AFieldRacesEveryStageCleanlyToAnOrderedResult(string track)
    {
        TestDrive drive = Open($"{track}-s1");
        string[] races = ["--tier 2", "--tier 9 --reverse --weather rain", "--tier 5 --reverse", "--tier 7 --weather rain"];
        foreach (var (stage, options) in races.Index())
        {
            TrialRace race = TrialRace.Start(drive, Setup($"{track}-s{stage + 1}", $"--rivals 2 {options}"), PlayerSkill.Regular).Finish();
            RaceSession session = RaceSession.Instance;
            Assert.True(session.Results[0].Finished);
            Assert.Equal(session.Results.OrderByDescending(result => result.Finished), session.Results);
            Assert.Equal(race.Cars.Select(car => car.Entrant).OrderByDescending(entrant => entrant.Progress), session.Standings);
            Assert.All(race.Rivals, rival => Assert.True(
                rival is
                {
                    WasReset: false, WallSeconds: < 1f, SlowestSpeed: > 10f, WorstHeading: < 40f, HardestShunt: < 5f, HardestCutIn: < 6f,
                    HardestHitFromBehind: < 10f
                }
                && rival.Entrant.Progress > 0.8f * drive.Road.RaceLength, $"Stage {stage + 1}: {rival}"));
        }
    }

    [Fact]
    public void AtGoTheRivalBesideThePlayerKeepsHisNoseStraight()
    {
        TestDrive drive = Open("vuzezad-s2", "--rivals 3 --tier 5");
        TrialRace.SetOff(drive, drive.Setup, PlayerSkill.Novice, () => Person.AtTheWheel(InputDevice.Keys));
        Vector3 ahead = drive.Car.Node.Forward;
        for (int step = 0; step < 60; step++)
        {
            GameLoop.Advance();
            Assert.All(RaceSession.Instance.Bots, bot => Assert.InRange(bot.Node.Forward.Angle(ahead), 0f, 10f));
        }
    }

    [Fact]
    public void OfThreeRivalsNobodyChangesHisVersionBeforeTheLensAsOnePassesAnother()
    {
        TestDrive drive = Open("vuzezad-s2", "--rivals 3");
        drive.Manager.StartAtOnce();
        Pictures.DrawFrame();    // Only now is it known whether there is a graphics card.
        IReadOnlyList<BotDriver> field = RaceSession.Instance.Bots;
        for (int order = 0; order < field.Count; order++)
        {
            foreach (var (place, rival) in field.Index())
                rival.Car.TeleportToDistance(drive.Road.AdvanceRaceDistance(drive.Car.RoadDistance, 6f + 6f * ((place + order) % field.Count)));
            GameLoop.Advance();
            Assert.Single(field.Select(rival => rival.Node.Get<CarDetail>().Level).Distinct());
        }
    }

    [Fact]
    public void HoweverManyRivalsAreAskedForTheWallsHoldEveryCar()
    {
        Open("akebi-s1", "--rivals 40").StartAutopilot(cornerBias: 0f);
        GameLoop.Advance();
        Assert.InRange(RaceSession.Instance.Bots.Count, 10, 40);
        Assert.Equal(RaceSession.Instance.Entrants.Count, CarCollisionWorld.LastStats.Bodies);
    }

    [Fact]
    public void AChaseSendsOutItsRosterAndTheRivalWaitsForThePlayer()
    {
        TestDrive drive = Open("dadoruri-s1", "--chase --rivals 2 --tier 1");
        drive.StartAutopilot(cornerBias: 0.5f);
        ChaseSessionDirector chase = ChaseSessionDirector.Instance;
        GameLoop.AdvanceFor(5f, 0.2f);
        Assert.Equal((ChaseState.SessionStarting, 0f), (chase.State, chase.ChaseDistanceUsed));
        Assert.Equal(drive.Car.RoadDistance, chase.RoadWindowStart, 30f);
        GameLoop.AdvanceFor(3f, 0.2f);
        Assert.Equal(ChaseState.RivalApproach, chase.State);
        for (int second = 0; second < 60 && chase.State != ChaseState.ChaseActive; second++) GameLoop.AdvanceFor(1f, 0.2f);
        Assert.Equal(ChaseState.ChaseActive, chase.State);
        Assert.Equal(drive.Car.RoadDistance, chase.RoadWindowStart + chase.ChaseDistanceUsed, 5f);
        Assert.All(RaceSession.Instance.Bots,
            bot => Assert.True(bot is { IsActive: true, PaceScriptEnabled: false, Car.ActualSpeed: > 10f }));
    }

    [Fact]
    public void ARivalWaitsOnTheGridAndStartsALapWithItsScriptAtTheBeginning()
    {
        TestDrive drive = Open("akebi-s1", "--rivals 1 --laps 1");
        BotDriver bot = Assert.Single(RaceSession.Instance.Bots);
        Assert.True(bot is { IsFrozen: true, Car.ControlsFrozen: true });
        drive.StartAutopilot(cornerBias: 0f);
        bot.Car.TeleportToDistance(drive.Road.AdvanceRaceDistance(drive.Road.RaceStartDistance, -0.5f), 0f, 1.5f);
        GameLoop.AdvanceFor(3f, 0.2f);
        Assert.True(bot is { PaceScript.InDecider: false, Car.ActualSpeed: > 8f });
    }

    [Fact]
    public void WhatARivalIsAboutToDoIsSeenAndHeard()
    {
        TestDrive drive = Open("akebi-s2", "--rivals 1");
        drive.StartAutopilot(cornerBias: 0f);
        BotDriver bot = Assert.Single(RaceSession.Instance.Bots);
        GameLoop.AdvanceFor(5f, 0.2f);
        RivalTells.RaiseCounterattackStarted(bot);
        Assert.Equal(FeedbackTone.Caution, Scenes.Find<DangerVignette>().ActiveTone);

        List<AudioClip> heard = [];
        void Note(AudioSource source, AudioClip clip) => heard.Add(clip);
        AudioSystem.Started += Note;
        bot.NitroPilot.RequestAnswer();
        for (int step = 0; step < 2000 && bot.NitroWindUp01 < 0.5f; step++) GameLoop.Advance();
        AudioSystem.Started -= Note;
        Assert.Contains(heard, clip => clip.Name == "NitroWindUp");
        Assert.True(bot.Car.Node.FindInChildren<ExhaustController>().NitroWindUp01 > 0f && !bot.Car.Nitro.Active);
    }

    [Fact]
    public void WhoeverStartsWithoutNitroIsNotLeftBehindAtOnce()
    {
        TestDrive drive = Open("akebi-s1");
        RaceConfig config = SideTrials.Build(SideWorkKind.Sprint, drive.Setup.Track.Id, drive.Setup.Stage.Id, tier: 9, rival: 0);
        TrialRace race = TrialRace.SetOff(
            drive, StoryMargins.Begin(drive, drive.Setup, config), PlayerSkill.Novice, () => Person.AtTheWheel(InputDevice.Keys));
        race.DriveTo(3f);
        Assert.False(drive.Car.Nitro.Active);
        Assert.InRange(race.Cars[1].Samples[^1].Lead, 0f, 20f);
    }

    [Fact]
    public void RainTakesNoneOfTheHelpThatBringsARivalBack()
    {
        float SpeedOfAHelpedRival(string weather)
        {
            TestDrive drive = Open("akebi-s1", $"--rivals 1 --tier 9 --weather {weather}");
            drive.StartAutopilot(cornerBias: 0f);
            drive.Car.TeleportToDistance(drive.Road.AdvanceRaceDistance(drive.Road.RaceStartDistance, 400f), 30f);
            GameLoop.AdvanceFor(3f, 0.2f);
            return RaceSession.Instance.Bots[0].Car.ActualSpeed;
        }

        float dry = SpeedOfAHelpedRival("Clear");
        Assert.InRange(SpeedOfAHelpedRival("Rain"), 0.965f * dry, dry);
    }

    static DriveSetup Setup(string stage, string options) =>
        DriveSetup.From(stage, new Arguments(options.Split(' ', StringSplitOptions.RemoveEmptyEntries)));

    static TestDrive Open(string stage, string options = "")
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.Open(Setup(stage, options)));
        return drive;
    }
}
