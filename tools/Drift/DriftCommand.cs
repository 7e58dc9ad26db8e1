/*
 * Runs the drift command: it prepares the content and the game once, then hands the remaining
 * words to one printing method by the first of them. PrintScores takes a TestBattle through one
 * attempt for each driving style, after a row for the rival's own run, and PrintRecords does the
 * like with a fresh record drive for each style. Both write zone grades through Grades, and battle
 * rows go through Report. PrintCorners only reads the track data of a road and lets nobody drive.
 */
using Vantor.AI;
using Vantor.App;
using Vantor.Race;
using Vantor.Vehicle;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

/// <summary>Scores every kind of run on the stretches of drift battles, or lists a road's corners for the author of a new one.</summary>
public sealed partial class DriftCommand : ICommand
{
    public string Name => "drift";
    public string Purpose => "Scores every kind of run on the stretches of drift battles; has beginners try them; lists a road's corners.";
    public string Usage => "scores [SECTION]... [--rival ID] [--parts STAGE] | people [SECTION]... [--device pointer|keys|gamepad] [--tries 5] [--late 220] [--each] | locals [SECTION]... [--tier 5] [--rounds 4] | ghosts [SECTION]... | records [STAGE]... | corners STAGE   [--car ID]";

    public int Run(Arguments arguments)
    {
        // The stale content is rebuilt before the startup stages run, unless --stale asks to go on
        // with what is there.
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = arguments.Has("log") ? LogLevel.Info : LogLevel.Warning;
        GameStartup.Stages.Run(() => { });
        // The words after the first become the names, and an empty list is allowed for all but
        // corners, which needs exactly one stage. Anything else, including no words, ends in the
        // usage text.
        switch (arguments.Words)
        {
            case ["scores", .. var names]: PrintScores(names, arguments); break;
            case ["people", .. var names]: PrintPeople(names, arguments); break;
            case ["locals", .. var names]: PrintLocals(names, arguments); break;
            case ["ghosts", .. var names]: PrintGhosts(names, arguments); break;
            case ["records", .. var stages]: PrintRecords(stages, arguments); break;
            case ["corners", var stage]: PrintCorners(DriveSetup.From(stage, arguments)); break;
            default: throw new UsageException($"./tool {Name} {Usage}");
        }
        return 0;
    }

    static void PrintCorners(DriveSetup setup)
    {
        TestDrive drive = TestDrive.Open(setup);
        RaceTrackData data = RaceTrackData.Build(drive.Road, setup.Track.Id);
        (float start, float end) = (drive.Road.RaceStartDistance, drive.Road.RaceStartDistance + drive.Road.RaceLength);
        Console.WriteLine($"The stage lies from {start:0} to {end:0} m.");
        // The index counts all corners of the road, so the printed numbers keep their gaps where
        // corners outside the stage are skipped.
        foreach (var (index, corner) in data.Corners.Index())
        {
            // A corner that only overlaps the stage is kept. With a stage from 100 to 900 m, one
            // from 80 to 120 m is listed and one from 40 to 90 m is not.
            if (corner.exitDistance < start || corner.entryDistance > end) continue;
            // Distances are those of the road, not counted from the start line. The allowed speed
            // is taken at the apex and turned from m/s into km/h, so 20 becomes 72.
            Console.WriteLine($"{index,3}  {corner.entryDistance,5:0} - {corner.apexDistance,5:0} - {corner.exitDistance,5:0} m  "
                + $"{(corner.direction > 0 ? "right" : "left "),-5}  severity {corner.severity:0.00}  {data.AllowedSpeedAt(corner.apexDistance) * 3.6f,4:0} km/h");
        }
    }

    static void PrintScores(string[] names, Arguments arguments)
    {
        var sections = Assets.LoadAll<DriftBattleSectionDefinition>(DriftBattleSectionDefinition.Folder)
            .Where(section => names.Length == 0 || names.Contains(section.Name)).ToArray();
        foreach (DriftBattleSectionDefinition section in sections)
        {
            BotDriverDefinition rival = Assets.Load<BotDriverDefinition>("BotDrivers/" + arguments.Get("rival", "Derodu"));
            DriveSetup setup = DriveSetup.From(section.stageId, arguments);
            TestBattle test = TestBattle.Open(setup, rival, 1, section);
            test.Drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(arguments.Get("parts", 0)));
            DriftBattlePrototypeController battle = test.Battle;
            // The rival's target is reported only once the first attempt has begun; whatever the
            // player must drive before that is driven in the grip style.
            test.Until(battle => battle.Phase == BattlePhase.Attempt, TestBattle.Style.Grips);
            Report(section.Name, rival.Name, battle.RivalTargetPoints, battle.RivalTargetJudge, battle.RivalTargetZones);
            foreach (TestBattle.Style style in TestBattle.Style.All)
            {
                // Each style starts with the battle in Attempt, which the call before the loop and
                // the last one in it provide. Without that last wait, the next style would find
                // the battle still in Verdict or Retrying and report the old run again.
                test.Until(battle => battle.Phase is BattlePhase.Verdict or BattlePhase.Retrying, style);
                Report(section.Name, style.Name, battle.PlayerPoints, battle.PlayerJudge, battle.PlayerZones);
                // Only a verdict waits for the button; from Retrying the battle is just driven on
                // until the next attempt.
                if (battle.Phase == BattlePhase.Verdict) battle.OnRetryPressed();
                test.Until(battle => battle.Phase == BattlePhase.Attempt, style);
            }
        }
    }

    /// <summary>Drives the stages for the record boards' drift score.</summary>
    static void PrintRecords(string[] names, Arguments arguments)
    {
        if (names.Length == 0) names = [.. from track in ContentRegistry.Tracks from stage in track.Stages select stage.Id];
        foreach (string name in names)
        {
            foreach (TestBattle.Style style in TestBattle.Style.All)
            {
                // A new drive is opened for each style, so that each row comes from a run of its
                // own.
                TestDrive drive = TestDrive.OpenRecords(DriveSetup.From(name, arguments), GameMode.Drift);
                drive.StartAutopilot(style.Slide);
                while (drive.Manager.CurrentState == GameState.Racing && drive.IsUnderWay)
                {
                    // Steered anew in each frame, since the style depends on the moment and the
                    // place: wobble, with its period of 1.6 s, turns its slide round every 0.8 s,
                    // and zones asks for the lane at the car's present distance.
                    style.Steer(drive.Car.Node.Get<SimpleDriver>());
                    GameLoop.Advance(TestBattle.FrameSeconds);
                }
                DriftCompetitionScorer scorer = DriftCompetitionDirector.Instance.Scorer;
                Console.WriteLine($"{name,-12} {style.Name,-7} {scorer.RunScore,6} points, {scorer.ZoneBonus,5} of them for zones "
                    + $"{Grades(DriftRecordZoneRun.Active?.Zones),-12} {drive.StageSeconds,5:0.0} s");
            }
        }
    }

    /// <summary>
    /// One character for each zone in the order of the layout, with a dash where the grade is
    /// negative: grades 2, -1 and 0 give "2-0". Without zones at all it is "none".
    /// </summary>
    static string Grades(DriftBattleZones zones) => zones == null
        ? "none"
        : string.Concat(Enumerable.Range(0, zones.Layout.Count).Select(zone => zones.GradeOf(zone) is >= 0 and var grade ? $"{grade}" : "-"));

    /// <summary>
    /// Serves the rival's target and the player's run alike, so that their rows line up and can be
    /// compared column by column.
    /// </summary>
    static void Report(string section, string run, DriftBattlePoints points, DriftBattleJudge judge, DriftBattleZones zones)
    {
        DriftBattleRating rating = judge.Rating;
        Console.WriteLine($"{section,-18} {run,-10} {points.Total,6} points  zones {Grades(zones),-4} rating {rating.Total,3:0} = commitment {rating.Commitment:0} "
            + $"+ angle {rating.Angle:0} + pace {rating.Pace:0} + flow {rating.Flow:0} - {rating.Penalties:0}  {judge.Clock,4:0.0} s  {judge.InvalidReason}");
    }
}
