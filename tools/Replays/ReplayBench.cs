/*
 * Measures the replay and ghost recorders on a race of 60 seconds. Run first records that race,
 * since packing, saving and playback all work on it, and ends the playback before it starts a
 * second drive. MeasureRecording then times the recorders with that race's cars on the road.
 */
using System.Reflection;
using Vantor.Race;
using Vantor.Replay;

namespace Vantor.Tools;

/// <summary>What recording eight cars costs, and how soon their replay opens and follows the timeline.</summary>
public sealed class ReplayBench : IBench
{
    const float RaceSeconds = 60f;
    const int Steps = 2000;

    public string Name => "replay";

    public void Run(Arguments arguments)
    {
        // Seven rivals and the player make the eight cars.
        TestDrive drive =
            ReplaySubject.Record(DriveSetup.From(arguments.Get<string>("stage", null), arguments) with { Rivals = 7 }, RaceSeconds);
        string file = Path.GetTempFileName();
        Bench.Report("replay, packing a minute's ghost", Bench.Milliseconds(() => GhostRecorder.Instance.BuildGhostBytes()), "ms");
        Bench.Report("replay, writing a minute's ghost", Bench.Milliseconds(() => GhostRecorder.Instance.SaveGhost(file)), "ms");
        File.Delete(file);

        LastRaceReplayManager replay = LastRaceReplayManager.Instance;
        // Draws once beforehand, so that what only a first drawing costs stays out of the opening
        // time.
        Pictures.DrawFrame();
        Bench.Report("replay, opening to the first picture", Bench.Milliseconds(() =>
        {
            replay.BeginPlayback();
            Pictures.DrawFrame();
        }), "ms");
        Timings frames = Bench.Measure(300, static () => GameLoop.Advance(), warmUpSeconds: 1);
        Bench.Report("replay, a frame without drawing", frames.Median, "ms");
        Bench.Report("replay, allocated", frames.BytesEach, "bytes a frame");
        // Jumps to random times within the race, forwards and backwards, and reports the median of
        // 200.
        Bench.Report("replay, a seek", Bench.Measure(200, () => replay.Seek(Chance.Value * RaceSeconds), warmUpSeconds: 0).Median, "ms");
        replay.EndPlayback();

        drive.Start(drive.Setup);
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        drive.StartAutopilot(cornerBias: 1f);
        MeasureRecording();
    }

    // The recorders' own steps, called by hand so that the cars' are not counted.
    static void MeasureRecording()
    {
        // The steps are not public and are found by name, so renaming OnPhysicsStep in a recorder
        // still compiles but breaks the bench when it runs.
        const BindingFlags Hook = BindingFlags.Instance | BindingFlags.NonPublic;
        Component[] recorders = [GhostRecorder.Instance, LastRaceReplayManager.Instance, Scenes.Find<RunAnalysisRecorder>()];
        // One call of the combined delegate runs all three recorders in turn, so the figures below
        // are their sum for a step.
        var step = (Action)Delegate.Combine(
            [.. recorders.Select(recorder => recorder.GetType().GetMethod("OnPhysicsStep", Hook).CreateDelegate<Action>(recorder))]);
        Timings steps = Bench.Measure(Steps, step, warmUpSeconds: 0);
        Bench.Report("replay, recording eight cars", steps.Median, "ms a step");
        Bench.Report("replay, recording allocated", steps.BytesEach, "bytes a step");
    }
}
