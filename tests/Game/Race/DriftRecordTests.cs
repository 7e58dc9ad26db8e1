/*
 * Drives whole record runs on autopilot and checks what they leave behind: the stored best score,
 * its ghost file and the target of the following run. Race opens the course, drives until the
 * state is no longer Racing and returns the scorer's points. A second, poorer run then reads the
 * first one's pace while it is under way.
 */
using Vantor.App;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Vehicle;

namespace Vantor.Tests;

/// <summary>Real drift races against the board.</summary>
public sealed class DriftRecordTests : SceneTest
{
    const string Course = "Dadoruri.s1", Car = "Citizen";

    [Fact]
    public void ABestIsKeptWithItsGhostAndIsTheNextRunsTarget()
    {
        int best = Race(TestBattle.Style.Slides);
        Assert.Equal((best, true), (DriftRecords.BestScore(Course, Car), File.Exists(GhostRecorder.DriftGhostFilePath(Course, Car))));
        Assert.True(best > DriftBattleZones.Bonus[2]);

        int poor = Race(TestBattle.Style.Grips, run =>
        {
            Assert.Equal("YOUR BEST", run.TargetName);
            // Close to the finish the target must have climbed to at least nine tenths of the
            // best.
            if (run.Progress01 > 0.99f) Assert.InRange(run.TargetAtProgress, 0.9f * best, best);

            // Nothing can be slid before the first bend, so an evenly spread pace would be far off.
            if (run.Progress01 is > 0.1f and < 0.2f) Assert.InRange(run.TargetAtProgress, 0f, 0.05f * best);
        });
        Assert.InRange(poor, 0, best);
        Assert.Equal(best, DriftRecords.BestScore(Course, Car));
    }

    [Fact]
    public void ACarBehindTheStartOfALapKeepsItsZones()
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.OpenRecords(DriveSetup.From("akebi-s1", new Arguments()), GameMode.Drift));
        drive.StartAutopilot(1f);
        // One metre behind the start of a lap could be read as almost a full lap driven, which
        // would use up the zones. Progress has to stay at 0.
        drive.Car.TeleportToDistance(drive.Road.AdvanceRaceDistance(drive.Road.RaceStartDistance, -1f));
        GameLoop.Advance();
        Assert.Equal((0, 0f), (DriftRecordZoneRun.Active.Zones.Completed, DriftRecordZoneRun.Active.Progress01));
    }

    static int Race(TestBattle.Style style, Action<DriftRecordZoneRun> watch = null)
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.OpenRecords(DriveSetup.From("dadoruri-s1", new Arguments()), GameMode.Drift));
        drive.StartAutopilot(style.Slide);
        for (int frames = 0; drive.Manager.CurrentState == GameState.Racing; frames++)
        {
            // A car that gets stuck fails here after 3000 frames instead of looping for ever.
            Assert.InRange(frames, 0, 3000);
            style.Steer(drive.Car.Node.Get<SimpleDriver>());
            if (drive.IsUnderWay && DriftRecordZoneRun.Active is { } run) watch?.Invoke(run);
            // The game may be closed in the moment after the line.
            if (!drive.IsUnderWay) Assert.True(DriftRecords.BestScore(Course, Car) >= DriftCompetitionDirector.Instance.Scorer.RunScore);
            GameLoop.Advance(TestBattle.FrameSeconds);
        }
        return DriftCompetitionDirector.Instance.Scorer.RunScore;
    }
}
