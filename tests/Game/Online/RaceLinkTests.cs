/*
 * Checks what arrives from the other device, from the bytes of a snapshot to the verdict on a
 * race. Snapshots made by At go through the wire format, into a RemoteCarPredictor, or into a
 * RemoteVehicleProxy that shows and sounds the car. The remaining tests feed a RaceClock with
 * timed samples, the static OnlineRaceRecord with results, and the car's look with hostile JSON.
 * Time is moved by hand and the random numbers have fixed seeds, so a failure can be repeated.
 */
using Vantor.Audio;
using Vantor.Car.Effects;
using Vantor.Multiplayer;
using Vantor.Online;

namespace Vantor.Tests.Online;

/// <summary>What one device makes of the other's messages: its car, its clock, its look and its result.</summary>
public sealed class RaceLinkTests : SceneTest
{
    /// <summary>
    /// At these values the car covers 1 m per interval, which the distances below build on.
    /// </summary>
    const float Interval = 1 / 30f, Speed = 30f;

    [Fact]
    public void ASnapshotKeepsItsShapeOnTheWire()
    {
        var chance = new Random(7);
        // Gives a value between -most and most, so both signs are tried.
        float Any(float most) => most * (2f * chance.NextSingle() - 1f);
        for (int i = 0; i < 200; i++)
        {
            var sent = new VehicleSnapshot
            {
                Sequence = (ushort)chance.Next(65_536), Timestamp = chance.NextDouble() * 3_000_000, Position = new(Any(9000), Any(900), Any(9000)),
                Rotation = Quaternion.Normalize(new(Any(1), Any(1), Any(1), Any(1))), LinearVelocity = new(Any(90), Any(9), Any(90)),
                Progress = Any(9000), Flags = VehicleVisualFlags.Brake, EngineRpm = 7200, Gear = 4, Steer = -90, LimiterPulse = 200,
            };
            var writer = new MessageWriter();
            sent.Write(writer.Start(0));
            var reader = new MessageReader(writer.Written);
            // Start has put a leading byte before the snapshot, and it must be read off first.
            reader.Byte();
            VehicleSnapshot got = VehicleSnapshot.Read(ref reader);
            // A quaternion and its negative are the same turn, so the sign of the dot product does
            // not matter.
            Assert.True(reader.IsWhole && MathF.Abs(Quaternion.Dot(sent.Rotation, got.Rotation)) > 0.99999f);
            // The time must travel finer than a float could carry it: near 3,000,000 seconds,
            // floats lie a quarter of a second apart.
            Assert.InRange(Math.Abs(sent.Timestamp - got.Timestamp), 0, 0.0006);
            Assert.InRange(Vector3.Distance(sent.LinearVelocity, got.LinearVelocity), 0f, 0.1f);
            Assert.Equal((sent.Sequence, sent.Position, sent.Progress, sent.Flags, sent.Steer, sent.LimiterPulse),
                (got.Sequence, got.Position, got.Progress, got.Flags, got.Steer, got.LimiterPulse));
        }
    }

    [Fact]
    public void TheOtherPlayersNitroIsSeenWhileItBurns()
    {
        RemoteVehicleProxy rival = RemoteVehicleProxy.Spawn("TR86", parent: null, road: null, customization: null);
        bool BurnsWith(VehicleVisualFlags flags)
        {
            for (int frame = 0; frame < 60; frame++)
            {
                float now = Time.Now;
                // The frame count serves as the sequence, because it goes on rising from one call
                // of BurnsWith to the next. Numbers that started again would look like old
                // snapshots.
                rival.Receive(At((ushort)Time.FrameCount, now) with { Flags = flags }, now);
                rival.Render(now, Interval);
                GameLoop.Advance(Interval);
            }
            return rival.Node.FindInChildren<ExhaustController>().BrightestFlame != null;
        }

        // The tuple is evaluated from left to right on the same car, so the second half shows that
        // a burning flame goes out.
        Assert.Equal((true, false), (BurnsWith(VehicleVisualFlags.Nitro), BurnsWith(VehicleVisualFlags.None)));
    }

    [Fact]
    public void TheCarOfAPlayerWhoHasFallenSilentIdles()
    {
        RemoteVehicleProxy rival = RemoteVehicleProxy.Spawn("TR86", parent: null, road: null, customization: null);
        ProceduralEngineAudio engine = rival.Node.FindInChildren<ProceduralEngineAudio>();
        const VehicleVisualFlags Busy = VehicleVisualFlags.Nitro | VehicleVisualFlags.Scraping | VehicleVisualFlags.Headlights;
        // This is the one snapshot the car gets; from here on there is silence.
        rival.Receive(At(1, Time.Now) with { Flags = Busy, EngineRpm = 7000, Throttle = 255, Burnout = 255 }, Time.Now);
        void Pass(float seconds)
        {
            for (float end = Time.Now + seconds; Time.Now < end; GameLoop.Advance(Interval)) rival.Render(Time.Now, Interval);
        }
        Pass(1f);
        // After one second the car still runs as last heard, with a throttle of 255 read as 1.
        Assert.Equal((7000f, 1f, true), (rival.Rpm, engine.State.throttle, rival.IsScraping));
        Pass(4f);
        // Five seconds after the snapshot the engine has fallen to within 50 rpm of idling, and
        // the effects have ended.
        Assert.Equal(rival.IdleRpm, rival.Rpm, 50f);
        Assert.Equal((0f, 0f, false, false), (engine.State.throttle, rival.BurnoutIntensity01, rival.IsScraping, rival.Nitro.Active));
    }

    [Fact]
    public void ACarIsContinuedNeverJumpsAndRollsToAHaltWhenItFallsSilent()
    {
        var predictor = new RemoteCarPredictor();
        // With no snapshot accepted yet there is nothing to draw.
        Assert.False(predictor.Render(0, 0.01f));
        Assert.True(predictor.Accept(At(10, 0f), 0.05));
        // A repeated sequence is refused even though its time is newer. The next checks refuse an
        // impossible speed and positions that are not a number or far off any road; 3e38 is still
        // a finite float.
        Assert.False(predictor.Accept(At(10, 0.1f), 0.1));
        Assert.False(predictor.Accept(At(11, 0.1f) with { LinearVelocity = Vector3.Forward * 121f }, 0.1));
        foreach (float nowhere in new[] { float.NaN, 3e38f })
            Assert.False(predictor.Accept(At(11, 0.1f) with { Position = new(nowhere, 0f, 0f) }, 0.1));

        Vector3 last = Vector3.Zero;
        for (int step = 1; step < 90; step++)
        {
            float now = step * Interval;
            // Every fourth is lost, and all come 80 ms late.
            if (step % 4 != 0) predictor.Accept(At((ushort)(10 + step), now - 0.08f), now);
            Assert.True(predictor.Render(now, Interval));
            // The newest snapshot is at least 80 ms old, which is 2.4 m at this speed. The car
            // must nevertheless be within 0.2 m of where it really is.
            if (step > 10) Assert.InRange(Vector3.Distance(predictor.Position, Vector3.Forward * Speed * now), 0f, 0.2f);
            // The car never goes backwards and never moves more than 2 m in a frame, twice its
            // even step.
            if (step > 1) Assert.InRange(predictor.Position.Z - last.Z, 0f, 2f * Speed * Interval);
            last = predictor.Position;
        }
        // Steps 4, 8 and so on up to 88 were left out, which makes 22. Step 89 arrives, so the
        // last gap is noticed too.
        Assert.Equal(22, predictor.Lost);

        float heard = predictor.Latest.Progress;
        predictor.Render(predictor.Latest.Timestamp + 1.5, Interval);
        // For 1.5 s of silence the car keeps its full speed: 1.5 * 30 = 45 m.
        Assert.Equal(45f, predictor.Progress - heard, 0.5f);
        Assert.True(predictor.IsStale);
        predictor.Render(predictor.Latest.Timestamp + 60, Interval);
        // After a minute it has come just 15 m further, so it has rolled to a halt and does not
        // drive on for ever.
        Assert.Equal(60f, predictor.Progress - heard, 0.5f);
    }

    // Its body leans by how evenly the car is seen to turn.
    [Fact]
    public void ASlidingCarGoesOnAlongItsWayHoweverItsNoseTurns()
    {
        // The way bends by 0.5 rad/s while the nose turns three times as fast. The radius is 30 /
        // 0.5 = 60 m.
        const float Course = 0.5f, Nose = 1.5f, Frame = 1 / 60f, Delay = 0.08f, Radius = Speed / Course;
        Vector3 Place(float time) => new(-Radius * MathF.Cos(Course * time), 0f, Radius * MathF.Sin(Course * time));
        var predictor = new RemoteCarPredictor();
        Vector3 last = default, before = default;
        for (int frame = 0; frame < 240; frame++)
        {
            float sent = frame * Frame, now = sent + Delay;
            if (frame % 2 == 0)
            {
                VehicleSnapshot snapshot = At((ushort)(frame / 2 + 1), sent) with
                {
                    Position = Place(sent),
                    AngularVelocity = Vector3.Up * Nose,
                    LinearVelocity = Speed * new Vector3(MathF.Sin(Course * sent), 0f, MathF.Cos(Course * sent)),
                };
                predictor.Accept(snapshot, now);
            }
            predictor.Render(now, Frame);
            if (frame > 60)
            {
                Assert.InRange(Vector3.Distance(predictor.Position, Place(now)), 0f, 0.05f);
                // The second difference of three positions over the squared frame time is the
                // acceleration. On this circle it is 30 * 0.5 = 15, and 10.5 to 19.5 passes. A
                // path that bent with the nose would give 45.
                float pull = (predictor.Position - 2f * last + before).Length() / (Frame * Frame);
                Assert.InRange(pull, 0.7f * Speed * Course, 1.3f * Speed * Course);
            }
            (before, last) = (last, predictor.Position);
        }
    }

    [Fact]
    public void AGuestsClockFindsTheHostsThroughAJitteryLink()
    {
        const double ahead = 1234.5;
        var chance = new Random(3);
        double local = 100;
        RaceClock.LocalClock = () => local;
        var clock = new RaceClock();
        clock.Reset(isHost: false);
        for (int i = 0; i < 60; i++)
        {
            // Each way takes 60 to 100 ms on its own, so a single sample can misplace the offset
            // by up to 20 ms, half the difference. The 12 ms asked for below are stricter than
            // that.
            double sent = local, there = 0.06 + 0.04 * chance.NextDouble(), back = 0.06 + 0.04 * chance.NextDouble();
            double received = sent + there + ahead;
            local = sent + there + 0.01 + back;
            clock.AddSample(sent, received, received + 0.01);
            // Taken after the sample and before Tick, while local stands still, so the difference
            // is Tick's correction alone.
            double before = clock.Now - local;
            clock.Tick();
            // At most 0.41 s pass between two ticks, and the limit is two percent of 0.45 s, or 9
            // ms. The first six rounds are left out, as the clock is still finding its offset.
            if (i > 5) Assert.InRange(Math.Abs(clock.Now - local - before), 0, 0.02 * 0.45);
            local += 0.2;
        }
        Assert.True(clock.IsSynced);
        Assert.Equal(ahead, clock.Offset, 0.012);
        // A sample that is not a number must leave the offset as it was.
        clock.AddSample(local, double.NaN, 0);
        Assert.Equal(ahead, clock.Offset, 0.012);

        // The guest's computer slept, and its clock stood still.
        const double slept = 20, roundTrip = 0.3;
        // The host answers halfway through the round trip, so this sample points to exactly 20 s
        // more. One such sample must move the offset at once, although its round trip is longer
        // than all before.
        double answered = local + roundTrip / 2 + ahead + slept;
        local += roundTrip;
        clock.AddSample(local - roundTrip, answered, answered);
        Assert.Equal(ahead + slept, clock.Offset, 0.001);
    }

    [Theory]
    [InlineData(MultiplayerRaceResult.Finished, 60.0, MultiplayerRaceResult.Finished, 60.004, false, OnlineRaceVerdict.DeadHeat)]
    [InlineData(MultiplayerRaceResult.Finished, 60.0, MultiplayerRaceResult.Finished, 60.01, false, OnlineRaceVerdict.Victory)]
    [InlineData(MultiplayerRaceResult.DidNotFinish, 0.0, MultiplayerRaceResult.Finished, 60.0, false, OnlineRaceVerdict.Defeat)]
    [InlineData(MultiplayerRaceResult.DidNotFinish, 0.0, MultiplayerRaceResult.Left, 0.0, false, OnlineRaceVerdict.NoContest)]
    [InlineData(MultiplayerRaceResult.Racing, 0.0, MultiplayerRaceResult.Finished, 60.0, false, OnlineRaceVerdict.Pending)]
    [InlineData(MultiplayerRaceResult.Racing, 0.0, MultiplayerRaceResult.Finished, 60.0, true, OnlineRaceVerdict.Defeat)]
    [InlineData(MultiplayerRaceResult.Finished, 60.0, MultiplayerRaceResult.Racing, 0.0, true, OnlineRaceVerdict.Victory)]
    public void TheVerdictFollowsWhatIsKnown(
        MultiplayerRaceResult own, double ownTime, MultiplayerRaceResult rival, double rivalTime, bool lost, OnlineRaceVerdict verdict)
    {
        // The record is static, so Begin has to clear it before results are set. Times 4 ms apart
        // are a dead heat, 10 ms apart a victory. An unfinished race stays pending until the
        // connection is lost, and then whoever has finished wins.
        OnlineRaceRecord.Begin("Bob#0001");
        OnlineRaceRecord.SetResults(own, ownTime, rival, rivalTime);
        if (lost) OnlineRaceRecord.MarkConnectionLost();
        Assert.Equal(verdict, OnlineRaceRecord.Verdict);
    }

    [Fact]
    public void ALookIsBoundedBeforeItIsWornAndShedsItsBodyWorkUntilItFits()
    {
        string sticker = ContentRegistry.Stickers[0].Id;
        string Decal(string size) => $$"""{"StickerId":"{{sticker}}","Width":{{size}},"Height":1,"RotationDegrees":-90}""";
        string hostile = $$"""{"CarId":"Citizen","WheelId":"{{new string('x', 500)}}","Stance":{"FrontCamber":1e30,"RearBodyDrop":-1e30},"""
            + $$""" "Decals":[{{Decal("1e20")}},{{Decal("-1")}},null,{"StickerId":"none"}],"UpgradeIds":[null,"a","A"]}""";
        Assert.True(MultiplayerCarCustomization.TryDeserialize(hostile, out var look));
        // Of four decals one is left, with its width cut to 5 and its turn of -90 brought to 270.
        // The negative width, the null and the unknown sticker are dropped, and the overlong wheel
        // id becomes empty.
        Assert.Equal(("", 1, 5f, 270f), (look.WheelId, look.Decals.Count, look.Decals[0].Width, look.Decals[0].RotationDegrees));
        // The null is dropped, and "A" counts as a repeat of "a".
        Assert.Equal(["a"], look.UpgradeIds);
        Assert.True(MathF.Abs(look.Stance.FrontCamber) < 90f && look.Stance.RearBodyDrop is >= 0f and < 1f);
        // The last entry is a valid look behind 60,000 spaces, so it is its length that is
        // refused.
        foreach (string junk in new[] { null, "", "[]", "{}", "{\"CarId\":7}", new string(' ', 60_000) + "{\"CarId\":\"Citizen\"}" })
            Assert.False(MultiplayerCarCustomization.TryDeserialize(junk, out _));

        look.Decals = [.. Enumerable.Range(0, 64)
            .Select(_ => new DecalPlacement { StickerId = sticker, Width = 1f, Height = 1f, Text = new string('é', 64) })];
        look.BodyState = new string('x', 32_000);
        Assert.True(MultiplayerCarCustomization.TryDeserialize(look.Serialize(), out var sent));
        // With 64 long decals and the body state the look is too large to send. The decals are
        // given up, while the car and the whole body state arrive.
        Assert.Equal(("Citizen", 0, 32_000), (sent.CarId, sent.Decals.Count, sent.BodyState.Length));
    }

    /// <summary>
    /// A car that drives straight on from the origin: at 2 s it is 60 m along, with a Progress of
    /// 60. Tests change single values by "with", and the rest stays consistent with the timestamp.
    /// </summary>
    static VehicleSnapshot At(ushort sequence, float time) => new()
    {
        Sequence = sequence, Timestamp = time, Position = Vector3.Forward * Speed * time, Rotation = Quaternion.Identity,
        LinearVelocity = Vector3.Forward * Speed, Progress = Speed * time,
    };
}
