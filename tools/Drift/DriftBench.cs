/*
 * Times a drift battle's physics steps and reports milliseconds and allocated bytes. Run opens one
 * battle and measures it in two stages: during the rival's run, with and without his driver, and
 * in the player's attempt, where the judging of one car is repeated by itself. The battle must
 * pass through these moments in that order.
 */
using Vantor.AI;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>What judging a car and driving the rival cost in a physics step, beside the whole step.</summary>
public sealed class DriftBench : IBench
{
    const int Steps = 300, Repeats = 100;

    public string Name => "drift";

    public void Run(Arguments arguments)
    {
        DriftBattleSectionDefinition section = TestBattle.Section(arguments.Get("section", "AkebiVine"));
        TestBattle test = TestBattle.Open(DriveSetup.From(section.stageId, arguments), Assets.Load<BotDriverDefinition>("BotDrivers/Derodu"), 1, section);
        // Waits for the rival to be judged, so the steps measured include that work.
        test.Until(battle => battle.RivalTargetJudge.Active, TestBattle.Style.Slides);
        Timings driven = Bench.Measure(Steps, static () => GameLoop.Advance(Time.Step), warmUpSeconds: 0);
        Report("drift, a whole step of the rival's run, undrawn", driven, 1);
        BotDriver rival = test.Battle.WatchedRivalCar.Node.Get<BotDriver>();
        rival.Enabled = false;
        Timings steered = Bench.Measure(Steps, static () => GameLoop.Advance(Time.Step), warmUpSeconds: 0);
        // The driver's cost is the difference of two medians: 1.5 ms with him and 1.2 ms without
        // would report 0.3 ms. The two measurements cover successive stretches of the run, not the
        // same steps.
        Bench.Report("drift, the rival's driver in it", driven.Median - steered.Median, "ms");
        rival.Enabled = true;

        test.Until(battle => battle.Phase == DriftBattlePrototypeController.BattlePhase.Attempt && battle.PlayerJudge.Active, TestBattle.Style.Slides);
        CarController_V2 car = test.Drive.Car;
        DriftBattleRun run = new(test.Battle.CurrentZoneLayout);
        RaceTrackData data = RaceTrackData.Build(test.Drive.Road, section.trackId);
        run.Judge.Configure(section, data.Corners, data, test.Drive.Road.RoadWidth / 2f);
        // The judge has to be configured first, as the points take their length from it.
        run.Points.Configure(run.Judge.Length);
        run.Reset(car);
        var scorer = new Node("Bench").Add<DriftCompetitionScorer>();
        scorer.Configure(car, externalTick: true);
        // One round of judging is short, so each sample holds a hundred, and Report divides by
        // that number: a median of 2 ms means 0.02 ms a round.
        Report("drift, judge, zones and points of one car", Bench.Measure(Steps, () =>
        {
            for (int i = 0; i < Repeats; i++)
            {
                run.StepJudge(car);
                run.StepScore(car, scorer, paint: null);
            }
        }), Repeats);
    }

    static void Report(string name, Timings timings, int repeats)
    {
        Bench.Report(name, timings.Median / repeats, "ms");
        Bench.Report(name + ": allocated", timings.BytesEach / repeats, "bytes");
    }
}
