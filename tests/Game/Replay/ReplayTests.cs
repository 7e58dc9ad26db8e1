/*
 * Records short drives, plays them back and checks cameras, cars, sound, effects and time in the
 * replay. Most tests call Record, which opens a stage and drives it, then BeginPlayback, and then
 * move the replay with Seek or the game loop. Others build a ReplayRecording from ghost poses and
 * hand it over with SetLoadedReplay before playback begins. Seeking changes the replay's time, and
 * a step of the game loop afterwards lets cameras and effects follow. TrackOf needs no stage: it
 * derives driving data from poses along a straight line.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Vehicle;

namespace Vantor.Tests;

public sealed class ReplayTests : SceneTest
{
    static LastRaceReplayManager Replay => LastRaceReplayManager.Instance;

    /// <summary>
    /// Scaled by 100, 0.125 gives 12.5 and 0.375 gives 37.5; both halves go to the even neighbour,
    /// 12 and 38. 400 would be 40000, beyond a short, and stops at the largest value.
    /// </summary>
    [Theory]
    [InlineData(0.125f, 12)]
    [InlineData(0.375f, 38)]
    [InlineData(400f, short.MaxValue)]
    [InlineData(-400f, short.MinValue)]
    [InlineData(float.NaN, 0)]
    public void Angles_are_packed_to_the_nearest_even_and_never_wrap(float degrees, short packed) =>
        Assert.Equal(packed, ReplayTelemetry.PackSigned(degrees, 100f));

    [Fact]
    public void Poses_alone_give_gear_revs_and_pedals()
    {
        // 30 m/s held steady: no lights and no brake, and just enough throttle to keep the speed.
        ReplayFrame cruising = TrackOf(t => 30f * t).At(0.5f).Frame;
        Assert.Equal((3, 0, 0f), (cruising.Gear, cruising.Flags, cruising.Brake));
        // The revs are idle plus a share of the span up to the redline, here 1000 + 0.625 * 6000 =
        // 4750.
        Assert.Equal(1000f + 0.625f * 6000f, cruising.Rpm, 2f);
        Assert.Equal(1f / 6f, cruising.Throttle, 0.02f);

        // In top gear they stay up.
        Assert.Equal(1000f + 0.95f * 6000f, TrackOf(t => 62f * t).At(0.5f).Frame.Rpm, 2f);

        // The second derivative is -8.4 m/s², hard enough for full brake and brake lights.
        ReplayTrack braking = TrackOf(t => 30f * t - 4.2f * t * t);
        Assert.Equal((1f, ReplayFrame.BrakeLights), (braking.At(0.5f).Frame.Brake, braking.At(0.5f).Frame.Flags));
        // Long after the last pose the car stands still and does not run on at its last speed.
        Assert.Equal(Vector3.Zero, braking.At(99f).Velocity);
    }

    [Theory]
    [InlineData("vuzezad-s4", "--rivals 1")]
    [InlineData("akebi-s2", "--reverse")]
    [InlineData("dadoruri-s3", "")]
    public void The_camera_stays_over_the_road_with_the_car_in_its_picture(string stage, string options)
    {
        TestDrive drive = Record(stage, options, seconds: 35f);
        Assert.True(Replay.BeginPlayback());
        Assert.Equal(drive.StageSeconds, Replay.Recording.Duration);
        var stations = new ReplayStations(drive.Road, Replay.TargetActor.Driven);
        // The last camera may not stand from 45 m before to 10 m past the point where the driven
        // stretch ends.
        Assert.NotInRange(stations[stations.Count - 1].Distance - Replay.TargetActor.Driven.To, -45f, 10f);
        HashSet<ReplayCameraShot> shots = [];
        (ReplayCameraShot shot, float since, float away) = (ReplayCameraShot.TV, 0f, 0f);
        for (Camera camera = Camera.Main; Replay.Playing;)
        {
            GameLoop.Advance(0.05f);
            shots.Add(Replay.ActiveShot);
            if (Replay.ActiveShot != shot)
            {
                // A chase shot between roadside cameras must last more than a second. Only the
                // change from chase to TV is timed here.
                if ((shot, Replay.ActiveShot) == (ReplayCameraShot.Chase, ReplayCameraShot.TV))
                    Assert.True(Replay.PlaybackTime - since > 1f, $"The chase camera only flashes up at {since} s.");
                (shot, since, away) = (Replay.ActiveShot, Replay.PlaybackTime, Vector3.Distance(camera.Node.Position, Replay.TargetActor.Node.Position));
            }
            // The bonnet camera rides on the car, so the checks on picture and position below do
            // not apply to it.
            if (Replay.ActiveShot == ReplayCameraShot.Bonnet) continue;
            // Aims at a point 0.65 m above the car's origin. Viewport X and Y run from 0 to 1
            // across the picture, and Z is the depth in front of the camera.
            Vector3 seen = camera.WorldToViewport(Replay.TargetActor.Node.Position + Vector3.Up * 0.65f), eye = camera.Node.Position;
            Assert.True(seen is { X: > 0f and < 1f, Y: > 0f and < 1f, Z: > 0f }, $"The car is at {seen} at {Replay.PlaybackTime} s.");
            if (Replay.ActiveShot == ReplayCameraShot.TV)
            {
                // From the roadside both ends of the car, 2 m before and behind its middle, must
                // be in the picture, with 5 % to spare at the sides.
                foreach (float end in (float[])[-2f, 2f])
                    Assert.InRange(camera.WorldToViewport(Replay.TargetActor.Node.PointToWorld(new(0f, 0.65f, end))).X, -0.05f, 1.05f);
            }
            Assert.False(Physics.OverlapsAny(eye, 0.2f), $"The camera is in a wall at {Replay.PlaybackTime} s.");
            if (Replay.ActiveShot == ReplayCameraShot.Chase) Assert.InRange(seen.Z, 3f, 15f);
            // Just after a cut to the chase camera it may not rush towards the car or away from
            // it: for 0.4 s the distance stays within 1.5 m of what it was at the cut.
            if (Replay.ActiveShot == ReplayCameraShot.Chase && Replay.PlaybackTime - since < 0.4f)
                Assert.InRange(Vector3.Distance(eye, Replay.TargetActor.Node.Position), away - 1.5f, away + 1.5f);
            drive.Road.GetNearestSplinePoint(eye, out Vector3 centre, out _, out float distance);
            drive.Road.GetHalfWidthsAtDistance(distance, out float left, out float right);
            // Measured without height, the camera may stand at most 0.3 m beyond the wider side of
            // the road.
            Assert.InRange((eye - centre).Flat.Length(), 0f, MathF.Max(left, right) + 0.3f);
        }
        // All three kinds of shot must have come up, or some of the checks above would have tested
        // nothing.
        Assert.Equal(3, shots.Count);
    }

    [Fact]
    public void After_a_jump_in_time_the_picture_does_not_cut_again_at_once()
    {
        Record("akebi-s2", "", seconds: 25f);
        Assert.True(Replay.BeginPlayback());
        for (float start = 22f; start > 2f; start -= 0.7f)
        {
            Replay.Seek(start);
            // The jump itself may cut, so the camera's position is first taken after this step.
            GameLoop.Advance();
            for (Vector3 eye = Camera.Main.Node.Position; Replay.PlaybackTime < start + 0.6f; eye = Camera.Main.Node.Position)
            {
                GameLoop.Advance();
                // A cut shows as a leap of the camera: 4 m in one step would be far more than it
                // moves by following the car.
                Assert.True(Vector3.Distance(eye, Camera.Main.Node.Position) < 4f, $"It cuts at {Replay.PlaybackTime} s after a jump to {start} s.");
            }
        }
    }

    [Fact]
    public void By_the_road_every_car_is_whole_and_none_hides_the_watched_one_for_long()
    {
        Record("akebi-s4", "--rivals 1", seconds: 14f);
        Assert.True(Replay.BeginPlayback());
        (Node watched, Node rival) = (Replay.Actors[0].Node, Replay.Actors[1].Node);
        (float hidden, float before) = (0f, 0f);
        while (Replay.Playing)
        {
            GameLoop.Advance();
            Vector3 eye = Camera.Main.Node.Position;
            bool isHidden = Replay.ActiveShot == ReplayCameraShot.TV && Sightlines.HiddenShare(eye, watched, rival) > 0.5f;
            // Counts one unbroken stretch; a single step with a clear view starts it again from
            // zero.
            hidden = isHidden ? hidden + Time.Step : 0f;
            Assert.InRange(hidden, 0f, 1.2f);
            if (Replay.ActiveShot != ReplayCameraShot.TV) continue;
            Assert.Equal(0f, FadeOf(Replay.Actors[1]));
            // The level of detail matters when the rival is nearer to the camera than the watched
            // car, so the other moments are skipped.
            if (Vector3.Distance(eye, rival.Position) > Vector3.Distance(eye, watched.Position)) continue;
            Assert.NotEqual(CarDetailLevel.Far, rival.Get<CarDetail>().Level);
            before += Time.Step;
        }
        // The rival must have been in front for more than a second in all, or the check on his
        // detail would prove little.
        Assert.True(before > 1f);
    }

    [Fact]
    public void Cameras_stand_by_the_road_that_was_driven_wherever_the_stage_lies()
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.Open(DriveSetup.From("akebi-s1", new Arguments())));
        LastRaceReplayManager.PlayerReplaysEnabled = true;
        // The car is set down 1000 m past the finish before it drives, so cameras placed along the
        // race's own stretch would be far away from it.
        drive.Car.TeleportToDistance(drive.Road.RaceEndDistance + 1000f);
        drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(8f);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);

        Assert.True(Replay.BeginPlayback());
        Replay.Seek(4f);
        GameLoop.Advance();
        Assert.Equal(ReplayCameraShot.TV, Replay.ActiveShot);
        // A camera beside the driven road is at most 120 m away, while one left at the race's
        // stretch would be much farther off.
        Assert.InRange(Vector3.Distance(Camera.Main.Node.Position, Replay.TargetActor.Node.Position), 5f, 120f);
    }

    [Fact]
    public void The_world_of_a_race_that_is_over_is_heard_again_in_its_replay()
    {
        static bool Sounds() =>
            Scenes.FindAll<AudioSource>().Any(source => source.IsPlaying && source.Clip?.Name.StartsWith("Bed") == true);

        // Reads the present loudness of the wind and throws if no wind is playing, so it also
        // asserts that the wind has not stopped.
        static float Wind() => Scenes.FindAll<AudioSource>().First(source => source is { IsPlaying: true, Clip.Name: "BedWind" })
            .Node.Get<AmbienceVoiceGain>().Current;

        Record("vuzezad-s1", "", seconds: 12f);
        GameManager.Instance.FinishRace();
        GameLoop.AdvanceFor(3f);
        // After the race the beds fall silent. This has to hold first, or hearing them later would
        // not show that the replay started them.
        Assert.False(Sounds());
        Assert.True(Replay.BeginPlayback());
        GameLoop.AdvanceFor(8f);
        Assert.True(Sounds());
        float moving = Wind();
        Replay.TogglePlaying();
        GameLoop.AdvanceFor(3f);
        // While paused the wind sinks below half its loudness but does not go quite silent.
        Assert.InRange(Wind(), 0.0001f, 0.5f * moving);
    }

    [Fact]
    public void A_replay_from_ghost_files_brings_its_own_cars_and_takes_them_away_again()
    {
        TestDrive drive = Record("vuzezad-s1", "", seconds: 3f);
        GhostRun run = GhostCar.ReadGhost(GhostRecorder.Instance.BuildGhostBytes());
        GhostRecorder.Sample[] poses = Array.ConvertAll(run.Frames, frame => new GhostRecorder.Sample(frame.Position, frame.Rotation));
        var recording = new ReplayRecording { FromFile = true, TrackKey = drive.Setup.Track.Id + "__rev", Duration = 2f };
        // The middle car is one the game does not know. The first counts as the player, and its
        // blank name turns into PLAYER below.
        foreach (string carId in (string[])[drive.Setup.Car.Id, "no such car", drive.Setup.Car.Id])
        {
            byte[] bytes = GhostRecorder.BuildGhostBytes(run.Metadata with { CarId = carId }, [], poses);
            Assert.True(GhostCar.TryBuildReplayCar(bytes, " ", isPlayer: recording.Cars.Count == 0, out ReplayCarRecording car, out _));
            recording.Cars.Add(car);
        }
        recording.Cars[2].VisualSnapshotJson = null;
        // A car without a single pose. Four recordings go in, and a field of three comes out.
        recording.Cars.Add(new() { CarId = drive.Setup.Car.Id, FrameInterval = Time.Step });

        LastRaceReplayManager.SetLoadedReplay(recording);
        Assert.True(Replay.BeginPlayback());
        GameLoop.AdvanceFor(1f);
        Assert.Equal((3, "PLAYER", drive.Setup.Track.DisplayName), (Replay.FieldSize, Replay.TargetName, Replay.TrackName));
        // With its snapshot removed the third car is taken from the car in the scene, which itself
        // is switched off during the replay.
        Assert.Equal((drive.Car, false), (recording.Cars[2].Source, drive.Car.Node.Active));
        // After 1 s at 50 frames a second the car should be near pose 50.
        Assert.InRange(Vector3.Distance(Replay.TargetActor.Node.Position, run.Frames[50].Position), 0f, 0.5f);
        Assert.Contains(Warnings, warning => warning.StartsWith("[Replay] ") && warning.Contains("no such car"));

        // Ghosts drive through each other.
        Replay.SetCameraMode(ReplayCameraMode.Bonnet);
        GameLoop.Advance();
        // The cars share the same poses, so this one lies right on the watched car and must be
        // faded out completely.
        Assert.Equal(1f, FadeOf(Replay.Actors[1]));

        Replay.EndPlayback();
        GameLoop.Advance();
        // The replay's own cars are gone one step after the end; the search also covers inactive
        // ones, so none may be left hidden either.
        Assert.Equal([drive.Car], Scenes.FindAll<CarController_V2>(Search.All));
        Assert.True(drive.Car.Node.Active && GameManager.GameplayCamera.Enabled);
    }

    [Fact]
    public void A_train_comes_again_when_the_replay_goes_back()
    {
        TestDrive drive = Record("vuzezad-s1", "", seconds: 6f);
        var train = new Node("Train").Add<RailTrainMover>();
        // The track is 90 m long and the station is at its end. The trigger lies 30 m past the
        // start, so the car sets the train off soon after setting out.
        train.Setup([Vector3.Zero, new(0f, 0f, 90f)], [0, 0], station: 90f, trigger: drive.Road.RaceStartDistance + 30f, window: 200f, speed: 10f,
            accel: 2f, movingBody: new Node("Carriage"), drive.Road, culling: null, instanceIndex: 0);
        Assert.True(Replay.BeginPlayback());
        // The second showing begins with a train that has already run, so it passes only if the
        // jump back to 0 puts it in its station again.
        for (int showing = 0; showing < 2; showing++)
        {
            Replay.Seek(0f);
            GameLoop.Advance();
            Assert.Equal((false, 90f), (train.Running, train.Distance));
            GameLoop.AdvanceFor(5f);
            Assert.True(train.Running);
        }
    }

    [Fact]
    public void At_the_end_of_a_replay_from_files_whoever_came_first_is_first()
    {
        TestDrive drive = Record("vuzezad-s1", "", seconds: 3f);
        GhostRecordingFrame[] poses = GhostCar.ReadGhost(GhostRecorder.Instance.BuildGhostBytes()).Frames;
        ReplayCarRecording Car(IEnumerable<GhostRecordingFrame> frames)
        {
            var car = new ReplayCarRecording { CarId = drive.Setup.Car.Id, FrameInterval = Time.Step };
            car.GhostFrames.AddRange(frames);
            return car;
        }

        // One metre farther than the last pose. The second car ends up ahead on the road although
        // it came later.
        GhostRecordingFrame last = poses[^1], farther = last with { Position = last.Position + last.Rotation.Forward };
        // The second car waits 50 frames, which is 1 s, and then drives the same way. At 2 s the
        // first is ahead on the road; at 4 s it is behind by a metre but arrived earlier, and must
        // still be first.
        var recording = new ReplayRecording
        {
            FromFile = true, Duration = 4f, Cars = { Car(poses), Car([.. Enumerable.Repeat(poses[0], 50), .. poses, farther]) },
        };
        LastRaceReplayManager.SetLoadedReplay(recording);
        Assert.True(Replay.BeginPlayback());
        foreach (float time in (float[])[2f, 4f])
        {
            Replay.Seek(time);
            Assert.Equal(1, Replay.TargetPosition);
        }
        recording.Cars[0].LeavesAt = 3.5f;
        Replay.Seek(4f);
        // The first car left at 3.5 s, so the view passes to the second, which keeps its second
        // place and does not move up.
        Assert.Equal((1, 2), (Replay.TargetCarIndex, Replay.TargetPosition));
        Replay.TogglePlaying();
        // Pressing play at the very end starts again from the beginning, with the first car
        // watched once more.
        Assert.Equal((0f, 0), (Replay.PlaybackTime, Replay.TargetCarIndex));
    }

    [Theory]
    [InlineData(0f, 1f)]
    [InlineData(2.2f, 0f)]
    public void Whoever_follows_closely_leaves_the_picture_to_the_watched_car(float aside, float fade)
    {
        TestDrive drive = Record("vuzezad-s1", "", seconds: 5f);
        GhostRecordingFrame[] poses = GhostCar.ReadGhost(GhostRecorder.Instance.BuildGhostBytes()).Frames;
        var recording = new ReplayRecording { FromFile = true, Duration = 5f };
        // Both cars drive the same poses, the second 0.2 s later and moved sideways by the given
        // distance.
        foreach (float late in (float[])[0f, 0.2f])
        {
            var car = new ReplayCarRecording { CarId = drive.Setup.Car.Id, FrameInterval = Time.Step };
            car.GhostFrames.AddRange(Enumerable.Repeat(poses[0], (int)(late / Time.Step)).Concat(poses)
                .Select(pose => late == 0f ? pose : pose with { Position = pose.Position + pose.Rotation.Right * aside }));
            recording.Cars.Add(car);
        }
        LastRaceReplayManager.SetLoadedReplay(recording);
        Assert.True(Replay.BeginPlayback());
        Replay.SetCameraMode(ReplayCameraMode.Chase);
        Replay.Seek(4f);
        GameLoop.AdvanceFor(0.5f);
        // Makes sure that the second car really is close, so that the fade below depends on how
        // far aside it drives.
        Assert.InRange(Vector3.Distance(Replay.Actors[0].Node.Position, Replay.Actors[1].Node.Position), 3f, 8f);
        Assert.Equal(fade, FadeOf(Replay.Actors[1]));
    }

    [Fact]
    public void A_car_that_stopped_on_full_lock_drives_its_replay_on_straight_wheels()
    {
        Node wheel = Record("vuzezad-s1", "", seconds: 1f).Car.FrontLeftWheel.Anchor;
        // Turned after the recording is done, so the angle is in the car that the replay copies
        // and not in the recorded steps.
        wheel.LocalRotation = Turn.AboutUp(30f) * wheel.LocalRotation;
        Assert.True(Replay.BeginPlayback());
        Node copy = Replay.TargetActor.Node.Get<CarController_V2>().FrontLeftWheel.Anchor;
        Assert.True(copy.LocalRotation.Right.Approximately(Vector3.Right));
    }

    [Fact]
    public void A_rub_along_the_wall_strikes_once_though_the_car_touches_it_only_every_other_step()
    {
        Record("vuzezad-s1", "", seconds: 3f);
        List<ReplayTelemetry> steps = Replay.Recording.Cars[0].Telemetry;
        // Marks steps 20, 22 and so on up to 98, 40 in all, as scraping and keeps their other
        // flags. Counting each new touch would make 40 strikes where one is right.
        for (int i = 20; i < 100; i += 2) steps[i] = steps[i] with { Flags = (byte)(steps[i].Flags | ReplayFrame.Scraping) };
        Assert.True(Replay.BeginPlayback());
        int strikes = 0;
        Replay.TargetActor.WallHit += (_, _) => strikes++;
        GameLoop.AdvanceFor(1.5f);
        // At 1.5 s the rub is still going on, so sparks must be flying.
        Assert.True(Replay.TargetActor.Node.FindDescendant("WallSparks").Get<ParticleSystem>().Count > 0);
        GameLoop.AdvanceFor(1f);
        Replay.Seek(0f);
        GameLoop.AdvanceFor(2.5f);
        // One strike for each showing: the jump back to 0 must let the same rub be heard again,
        // once.
        Assert.Equal(2, strikes);
    }

    [Fact]
    public void Nitro_burns_in_the_replay_when_it_did_in_the_run()
    {
        FinishLineTrigger.RunStarted += static () =>
        {
            CarController_V2 car = GameManager.Instance.PlayerCar;
            // Charges enough for one shot, so that the nitro can fire at once and has burnt out
            // later in the run.
            car.Nitro.SetBankCharge(car.Nitro.ShotCost);
            Assert.True(car.TryActivateNitro());
        };
        Record("vuzezad-s1", "", seconds: 5f);
        Assert.True(Replay.BeginPlayback());
        ExhaustController exhaust = Replay.TargetActor.Node.FindInChildren<ExhaustController>();
        GameLoop.AdvanceFor(1f);
        Assert.NotNull(exhaust.BrightestFlame);
        // By 3 s the single shot is over, and after the jump no flame may be left from the earlier
        // moment.
        Replay.Seek(3f);
        GameLoop.Advance();
        Assert.Null(exhaust.BrightestFlame);
    }

    [Fact]
    public void In_slow_motion_the_body_leans_as_far_and_a_pause_holds_the_whole_picture()
    {
        Record("akebi-s2", "", seconds: 7f);
        Assert.True(Replay.BeginPlayback());
        Replay.SetCameraMode(ReplayCameraMode.Chase);
        // Plays from 4 s to the given time and returns the greatest lean. The height of the body's
        // right axis is the sine of the lean angle, so 0 is level.
        float LeanUntil(float end)
        {
            Node body = Replay.TargetActor.Node.Get<CarVisuals>().BodyTransform;
            float most = 0f;
            for (Replay.Seek(4f); Replay.PlaybackTime < end; GameLoop.Advance(1f / 60f))
                most = MathF.Max(most, MathF.Abs(body.LocalRotation.Right.Y));
            return most;
        }

        float lean = LeanUntil(6.5f);
        Replay.CycleSpeed();
        Replay.CycleSpeed();
        Assert.Equal(0.25f, Replay.PlaybackSpeed);
        // At a quarter of the speed the same stretch takes about four times as many frames, yet
        // the lean may differ by no more than a tenth.
        Assert.Equal(lean, LeanUntil(6.5f), 0.1f * lean);

        Replay.TogglePlaying();
        (Vector3 eye, float now) = (Camera.Main.Node.Position, Time.Now);
        GameLoop.AdvanceFor(1f);
        // A pause holds the game's clock as well as the camera, so nothing that runs on that clock
        // moves on.
        Assert.Equal((eye, now), (Camera.Main.Node.Position, Time.Now));
        Replay.EndPlayback();
        // The replay ends both paused and slowed, and must still leave time running at normal
        // speed.
        Assert.Equal(1f, Time.Scale);
    }

    [Fact]
    public void A_rival_who_comes_on_the_way_is_in_the_replay_until_he_is_caught()
    {
        TestDrive drive = null;
        GameStartup.Stages.Run(() => drive = TestDrive.Open(DriveSetup.From("vuzezad-s1", new Arguments(["--rivals", "1"]))));
        LastRaceReplayManager.PlayerReplaysEnabled = true;
        Entrant rival = RaceSession.Instance.Entrants[1];
        // The rival is taken out before the drive, so that he can join later: in at 2 s, gone at 4
        // s, with the run ending at 6 s.
        RaceSession.Instance.UnregisterDynamicEntrant(rival);
        drive.StartAutopilot(cornerBias: 0f);
        GameLoop.AdvanceFor(2f);
        RaceSession.Instance.RegisterDynamicEntrant(rival.Car, rival.Bot, "LATE");
        GameLoop.AdvanceFor(1f);
        Vector3 met = rival.Car.Node.Position;
        GameLoop.AdvanceFor(1f);
        rival.Car.Node.Active = false;
        GameLoop.AdvanceFor(2f);
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine);

        Assert.True(Replay.BeginPlayback());
        Assert.False(Replay.Actors[1].IsThere);
        Replay.CycleTarget(1);
        // At the start nobody else is there, so changing the target stays with the player, who is
        // alone and so first.
        Assert.Equal((1, 0), (Replay.TargetPosition, Replay.TargetCarIndex));
        Replay.Seek(3f);
        Replay.CycleTarget(1);
        Assert.Equal("LATE", Replay.TargetName);
        // He must be where he was met at 3 s; had his poses been counted from the start of the run
        // and not from his joining, he would be elsewhere.
        Assert.InRange(Vector3.Distance(met, Replay.TargetActor.Node.Position), 0f, 1.5f);
        Replay.Seek(5f);
        // Once he has gone, the view returns to the player by itself.
        Assert.Equal((false, 0), (Replay.Actors[1].IsThere, Replay.TargetCarIndex));
    }

    /// <summary>
    /// Opens the stage, drives it for the given seconds and returns the finished drive, whose
    /// recording the replay manager then holds. Empty entries are dropped because splitting an
    /// empty string would otherwise pass on one empty argument.
    /// </summary>
    static TestDrive Record(string stage, string options, float seconds)
    {
        TestDrive drive = null;
        var arguments = new Arguments(options.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        GameStartup.Stages.Run(() => drive = ReplaySubject.Record(DriveSetup.From(stage, arguments), seconds));
        return drive;
    }

    /// <summary>
    /// Reads the fade from the property block of the first renderer whose material has it: 0 is
    /// whole, 1 is gone. It throws if the car has no such part.
    /// </summary>
    static float FadeOf(ReplayActor actor) => actor.Node.FindAllInChildren<Renderer>()
        .First(part => part.Material?.Has(CarDitherFade.GhostFadeId) == true).Block.GetFloat(CarDitherFade.GhostFadeId);

    /// <summary>
    /// Builds a track from 50 poses at 0.02 s, that is from 0 to 0.98 s, straight ahead as far as
    /// the function says. It has no telemetry and no road, so gear, revs and pedals must come from
    /// the movement, the gear count and the two engine speeds.
    /// </summary>
    static ReplayTrack TrackOf(Func<float, float> metresAt)
    {
        var car = new ReplayCarRecording { FrameInterval = 0.02f, GearCount = 5, IdleRpm = 1000f, RedlineRpm = 7000f };
        for (int i = 0; i < 50; i++) car.GhostFrames.Add(new(Vector3.Forward * metresAt(i * 0.02f), Quaternion.Identity));
        return new ReplayTrack(car, road: null);
    }
}
