/*
 * Drives races against a recorded ghost and checks what is stored, how the ghost moves and looks,
 * and what happens when it cannot be written or read. StartRecordRun sets up a timed record run
 * and starts it at once; FinishRecordRun also lets it run for a while and ends it, which leaves a
 * best time and a ghost for the next run. Other tests build a ghost from computed poses and arm it
 * before the race starts, because it is taken up at the start. The game loop is advanced by hand,
 * so times in the tests are game seconds.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Online;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Story;
using Vantor.UI.Online;

namespace Vantor.Tests;

public sealed class GhostRaceTests : RaceTest
{
    static GhostCar Ghost => GhostCar.Instance;

    static string Key => RecordKey.Current();

    [Fact]
    public void A_best_run_fits_the_servers_check_and_its_ghost_drives_the_same_path()
    {
        StartRecordRun();
        Drive.StartAutopilot(cornerBias: 1f);
        // The path as driven, frame by frame, against which the ghost's positions are measured in
        // the second run.
        List<Vector3> path = [Player.Node.Position];
        while (Run.RunElapsed < 8f)
        {
            GameLoop.Advance(1f / 60f);
            path.Add(Player.Node.Position);
        }
        Run.FinishEarly(RaceEndCause.FinishLine);

        GhostMeasure measure = GhostFormat.Measure(FinishedRun.Last.Ghost, out _).Value;
        Assert.Equal((SelectionState.SelectedCar.Id, Run.RunElapsed), (measure.CarId, LocalRecords.BestTime(Key, measure.CarId)));
        // The ghost's length comes from its count of frames, so it can differ a little from the
        // clock's time.
        Assert.Equal(Run.RunElapsed, measure.Seconds, 0.05);
        Assert.Equal(FinishedRun.Last.Ghost, File.ReadAllBytes(GhostRecorder.CarGhostFilePath(Key, measure.CarId)));

        Assert.True(RunAnalysisRecorder.LastRun is { IsNewBest: true, HasPreviousBest: false });

        StartRecordRun();
        GhostLook look = Ghost.StageTransform.Get<GhostLook>();
        // At the start the ghost stands where the player stands, so it is faded out completely; a
        // fade of 0 is the fully visible car.
        Assert.Equal(1f, look.Fade);
        Assert.Equal(Player.Node.Get<CarTireVisuals>().Fitment, look.Node.Get<CarTireVisuals>().Fitment);
        // The player stays at the start, so the ghost drives away from him and has to become
        // visible.
        Player.SetFrozen(true);
        while (Run.RunElapsed < 7.9f)
        {
            // A frame rate other than that of the first run makes the ghost show poses between the
            // recorded ones.
            GameLoop.Advance(1f / 47f);
            Assert.True(Ghost.TryGetPosition(out Vector3 at));
            Assert.InRange(path.Zip(path.Skip(1), (from, to) => MetresFromStretch(at, from, to)).Min(), 0f, 0.05f);
        }
        Assert.Equal(0f, look.Fade);

        float best = LocalRecords.BestTime(Key);
        GameLoop.AdvanceFor(0.5f);
        // The ghost's run lasted about 8 s and the clock now stands near 8.4 s: it has no position
        // to race against any more, but its car is still on the road until the finish.
        Assert.Equal((false, true), (Ghost.TryGetPosition(out _), Ghost.StageTransform.Active));
        Run.FinishEarly(RaceEndCause.FinishLine);
        GameLoop.AdvanceFor(0.5f);
        // The run took longer than the ghost's, so the best time must be unchanged.
        Assert.Equal((false, best), (Ghost.StageTransform.Active, LocalRecords.BestTime(Key)));
        Assert.True(RunAnalysisRecorder.LastRun is { IsNewBest: false, HasPreviousBest: true, HasBestProfile: true });

        // Behind the results it stands as a whole car at once, with its wheels straight.
        Ghost.StageOnRoad(GameManager.Instance.Track, 60f, 0f, asShell: false);
        Assert.Equal((true, 0f), (Ghost.StageTransform.Active, look.Fade));
        Vector3 AxleOf(string wheel) => Ghost.StageTransform.FindAllInChildren<WheelController>().Find(w => w.Node.Name == wheel).Anchor.Right;
        // Parallel axles have a dot product of 1 or -1; a front wheel still turned by 10 degrees
        // would give about 0.985.
        Assert.Equal(1f, MathF.Abs(Vector3.Dot(AxleOf("FrontLeft"), AxleOf("RearLeft"))), 0.0001f);
    }

    [Fact]
    public void The_gap_to_a_ghost_on_the_same_way_neither_grows_nor_trembles()
    {
        StartRecordRun();
        Drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(5f);
        Run.FinishEarly(RaceEndCause.FinishLine);
        StartRecordRun();
        // The same driver with the same bias drives the same way again, so the true gap is zero.
        Drive.StartAutopilot(cornerBias: 0f);
        List<float> gaps = [];
        while (Run.RunElapsed < 4f)
        {
            GameLoop.Advance(1f / 60f);
            if (Ghost.TryGetGap(out float seconds)) gaps.Add(seconds);
        }
        Assert.All(gaps, gap => Assert.InRange(gap, -0.01f, 0.01f));
        // The first 60 readings are left out, as the gap may still settle just after the start;
        // from then on it may change by 4 ms at most from one reading to the next.
        Assert.InRange(gaps[60..].Zip(gaps[61..], (before, after) => MathF.Abs(after - before)).Max(), 0f, 0.004f);
    }

    [Fact]
    public void A_ghost_that_cannot_be_written_leaves_the_old_best_whole()
    {
        FinishRecordRun(seconds: 1f);
        string carId = SelectionState.SelectedCar.Id, path = GhostRecorder.CarGhostFilePath(Key, carId);
        (byte[] old, float best) = (File.ReadAllBytes(path), LocalRecords.BestTime(Key, carId));
        // A directory now occupies the name of the temporary file, so writing the next ghost
        // fails.
        Directory.CreateDirectory($"{path}.{(global::System.Environment.ProcessId)}.tmp");

        FinishRecordRun(seconds: 0.5f);
        Assert.Equal(old, File.ReadAllBytes(path));
        // The car's own record keeps the time that fits the ghost on disk, while the best time
        // asked for without a car is the new, faster one.
        Assert.Equal((best, Run.RunElapsed), (LocalRecords.BestTime(Key, carId), LocalRecords.BestTime(Key)));
        Assert.Contains(Warnings, warning => warning.Contains("the record is NOT saved"));
    }

    [Fact]
    public void A_bad_ghost_is_refused_and_the_race_goes_on_without_any()
    {
        FinishRecordRun(seconds: 0.2f);
        byte[] good = FinishedRun.Last.Ghost[..^GhostFormat.ChecksumSize];
        // Where the first frame begins: frames fill the end of the file once the checksum is cut
        // off, so their size is taken from the whole length.
        int frames = good.Length - GhostCar.ReadGhost(good).Frames.Length * GhostFormat.FrameSize;
        // Overwrites bytes in a copy and keeps the length, so each case has just one fault.
        byte[] With(int at, params byte[] patch) => [.. good[..at], .. patch, .. good[(at + patch.Length)..]];
        (byte[] Bytes, string Reason)[] cases =
        [
            (With(0, 1), "no VGTG header"),
            (good[..^5], "header rejected"),
            (With(8, 0xFF, 0xFF, 0xFF, 0xFF, 0x07), "end of the stream"),
            (With(frames - 8, BitConverter.GetBytes(int.MaxValue)), "header rejected"),
            (With(frames, BitConverter.GetBytes(float.NaN)), "not finite"),
            (With(frames, BitConverter.GetBytes(3e38f)), "no pose of a car"),
            (With(frames + 12, new byte[16]), "no pose of a car"),
            ([.. good, .. new byte[17 << 20]], "too large"),
            (null, null),
        ];
        foreach ((byte[] bytes, string reason) in cases)
        {
            // Without this a warning from the case before could satisfy the check.
            Warnings.Clear();
            GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), bytes, "STRANGER");
            StartRecordRun();
            Assert.Equal((false, true), (Ghost.CanStageFinish, FinishLineTrigger.IsRunUnderWay));
            if (reason != null) Assert.Contains(reason, Warnings.Last(warning => warning.StartsWith("[GhostCar] Load failed: ")));
        }

        // The refusal is meant for another track, so this one falls back on the best ghost saved
        // at the top of the test.
        GhostCar.ArmNoGhost("another track");
        StartRecordRun();
        Assert.True(Ghost.CanStageFinish);
    }

    [Fact]
    public void A_story_ghost_in_an_unknown_car_waits_out_its_delay()
    {
        Vector3 start = Player.Node.Position;
        // 0.2 m per frame at 50 frames a second is 10 m/s.
        GhostRecorder.Sample[] frames = [.. Enumerable.Range(0, 200).Select(i => new GhostRecorder.Sample(
            start + Vector3.Forward * (0.2f * i), Quaternion.Identity))];
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(), GhostRecorder.BuildGhostBytes(new() { CarId = "?" }, [], frames), "");
        // A race that does not ask for a ghost must not stage the one that is armed.
        Race();
        Assert.False(Ghost.CanStageFinish);

        Race(race => (race.UsesGhost, race.GhostStartDelay) = (true, 1f));
        GameLoop.AdvanceFor(0.9f);
        Assert.Equal(start, Ghost.StageTransform.Position);
        GameLoop.AdvanceFor(1.1f);
        // 2 s have passed, 1 s of them waiting, so the ghost has driven 50 frames of 0.2 m, which
        // is 10 m.
        Assert.Equal(10f, Ghost.StageTransform.Position.Z - start.Z, 0.5f);
    }

    [Fact]
    public void A_ghost_lights_its_brake_lamps_where_its_driver_braked()
    {
        const float cruise = 20f, braking = 8f, brakesAt = 2f;
        Vector3 start = Player.Node.Position;
        GhostRecorder.Sample[] frames = [.. Enumerable.Range(0, 200).Select(i =>
        {
            float time = i * Time.Step, braked = MathF.Max(time - brakesAt, 0f);
            // Distance under constant braking: at 3 s it is 20 * 3 - 8 * 1 / 2 = 56 m. The sample
            // carries no brake input, so the lamps can only be lit from the way the poses slow
            // down.
            return new GhostRecorder.Sample(start + Vector3.Forward * (cruise * time - braking * braked * braked / 2f), Quaternion.Identity);
        })];
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(),
            GhostRecorder.BuildGhostBytes(new() { CarId = Drive.Setup.Car.Id }, [], frames), "");
        Race(race => race.UsesGhost = true);
        CarLightController lamps = Ghost.StageTransform.Get<CarLightController>();
        GameLoop.AdvanceFor(brakesAt - 0.2f);
        Assert.Equal(0f, lamps.GetSignal(CarLightSignal.Brake));
        // This takes the ghost from 1.8 s to 2.3 s, 0.3 s into the braking.
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(1f, lamps.GetSignal(CarLightSignal.Brake));
    }

    [Theory]
    [InlineData(1.5f, true)]
    [InlineData(5f, false)]
    public void A_ghost_that_stays_right_behind_the_player_does_not_lie_over_the_picture(float metresBehind, bool isSeen)
    {
        Node player = Player.Node;
        // One pose repeated 200 times gives a ghost that stands still for 4 s, longer than the 2 s
        // the test waits; with the player frozen the distance stays the same.
        GhostRecorder.Sample[] frames = [.. Enumerable.Repeat(
            new GhostRecorder.Sample(player.Position - player.Forward * metresBehind, player.Rotation), 200)];
        GhostCar.ArmLeaderboardGhost(GhostRecorder.CurrentTrackKey(),
            GhostRecorder.BuildGhostBytes(new() { CarId = Drive.Setup.Car.Id }, [], frames), "");
        Race(race => race.UsesGhost = true);
        Player.SetFrozen(true);
        GameLoop.AdvanceFor(2f);
        Assert.Equal(isSeen, Ghost.StageTransform.FindAllInChildren<MeshRenderer>().Exists(part => part.Node.Name == "GhostShell" && part.Enabled));
    }

    [Fact]
    public void The_first_run_is_kept_for_the_story_and_sets_no_record()
    {
        Race(race => race.MissionId = "intro_02_first_run");
        GameLoop.AdvanceFor(1f);
        Run.FinishEarly(RaceEndCause.FinishLine);
        Assert.Equal((true, false), (MapCareerEvents.TryReadFirstRunGhost(out _), LocalRecords.HasBestTime(Key)));
    }

    /// <summary>
    /// Distance from a point to the stretch between two others, not to the endless line through
    /// them. From z = 0 to z = 2, a point at x = 1, z = 3 gives a share of 6 / 4, limited to 1, and
    /// so the distance to the end, about 1.41. The tiny divisor keeps a stretch of no length, as
    /// when the car stands, from dividing by zero.
    /// </summary>
    static float MetresFromStretch(Vector3 point, Vector3 from, Vector3 to)
    {
        float share = Maths.Clamp01(Vector3.Dot(point - from, to - from) / MathF.Max(Vector3.DistanceSquared(from, to), 1e-9f));
        return Vector3.Distance(point, Vector3.Lerp(from, to, share));
    }

    /// <summary>
    /// Starts a timed run with the car of the current drive. The mode and car must be set before
    /// the spawn, and a story race left over from before is cleared first; the start comes only
    /// after the car has spawned.
    /// </summary>
    void StartRecordRun()
    {
        StoryRaceContext.Clear();
        (RecordsRaceContext.Active, SelectionState.SelectedGameMode, SelectionState.SelectedCar) = (true, GameMode.Timed, Drive.Setup.Car);
        Game.SpawnAndBeginRace();
        AwaitSpawn();
        Game.StartAtOnce();
    }

    void FinishRecordRun(float seconds)
    {
        StartRecordRun();
        GameLoop.AdvanceFor(seconds);
        Run.FinishEarly(RaceEndCause.FinishLine);
    }
}
