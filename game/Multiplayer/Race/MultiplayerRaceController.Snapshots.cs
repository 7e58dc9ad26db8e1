/*
 * Sends the state of this device's car to the other and takes in what comes back. In the late
 * frame SendSnapshotIfDue decides whether a snapshot is due, has Capture read the car, and sends
 * the result together with the one before. TakeSnapshots feeds both to the remote car's proxy; on
 * the host it first screens them and notes how near the guest is to the finish. The clock's ping
 * and pong are sent from here too, the pong with the times that Receive has stored.
 */
using Vantor.Replay;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Multiplayer;

// Each device describes its own car to the other, thirty times a second.
public sealed partial class MultiplayerRaceController
{
    /// <summary>
    /// One yaw velocity is packed twice: -6 gives Slip 6 / 12 = 0.5 without its sign, and SlipYaw
    /// -6 / 25 = -0.24 with it.
    /// </summary>
    const float FullSlip = 12f, FullSlipYaw = 25f, FullSteer = 60f, CountdownRevLoad = 0.35f;
    const double OldestSnapshot = 2, LeastLeap = 1;

    VehicleSnapshot lastSent, latestClientSnapshot;
    /// <summary>
    /// Runs on from race to race, as ResetLocalRace leaves it alone, and wraps from 65535 to 0
    /// after some 36 minutes of sending at 30 a second. Compare two numbers with IsNewer, not with
    /// a plain greater-than.
    /// </summary>
    ushort sequence;
    bool hasLastSent, teleportPending, hasClientSnapshot, clientNearFinishSeen;
    uint sentTeleport;
    float nextSendAt;

    bool pongPending;
    double pongSent, pongReceivedAt;

    bool IsExchanging => Phase is >= MultiplayerPhase.LoadingRace and <= MultiplayerPhase.Results;

    /// <summary>The car was put somewhere rather than driven there.</summary>
    public void NotifyTeleport() => (teleportPending, nextSendAt) = (true, 0f);

    void SendSnapshotIfDue()
    {
        if (!localCar.IsAlive() || localCar.Rigidbody == null || !IsExchanging) return;
        // A car set down somewhere else must not be seen to slide there.
        if (localCar.TeleportRevision != sentTeleport || HasLeapt(localCar)) NotifyTeleport();
        if (Time.UnscaledNow < nextSendAt) return;
        nextSendAt = Time.UnscaledNow + 1f / sendRate;
        VehicleSnapshot latest = Capture(teleportPending ? VehicleVisualFlags.Teleport : VehicleVisualFlags.None);
        // One lost message costs nothing, since each also holds the one before.
        VehicleSnapshot previous = hasLastSent && !teleportPending ? lastSent : latest;
        teleportPending = false;
        hasLastSent = true;
        lastSent = latest;
        // Noted with the send: were it left behind, the check above would call NotifyTeleport
        // again in the next frame, and every frame would send a teleport.
        sentTeleport = localCar.TeleportRevision;

        RaceMessage kind = IsHost ? RaceMessage.PublishHostSnapshotRpc : RaceMessage.SubmitSnapshotRpc;
        latest.Write(Start(kind));
        previous.Write(writer);
        Send(kind);
        snapshotsSent++;
    }

    // As the picture cuts to the results, the car is led to its mark from elsewhere.
    bool HasLeapt(CarController_V2 car) => hasLastSent && Vector3.Distance(car.Node.Position, lastSent.Position)
        > LeastLeap + ImplausibleSpeed * Math.Max(0, Clock.Now - lastSent.Timestamp);

    VehicleSnapshot Capture(VehicleVisualFlags flags)
    {
        var car = localCar!;
        if (car.ShouldShowBrakeLights) flags |= VehicleVisualFlags.Brake;
        if (car.IsShifting) flags |= VehicleVisualFlags.Shifting;
        if (car.IsScraping) flags |= VehicleVisualFlags.Scraping;
        if (car.IsDriftBraking) flags |= VehicleVisualFlags.Handbrake;
        if (car.Nitro.Active) flags |= VehicleVisualFlags.Nitro;
        if (SelectionState.SelectedTrack is not { } track || StoryRaceContext.ConditionsFor(track).LightsOn)
            flags |= VehicleVisualFlags.Headlights;

        bool revving = car.CountdownRevActive;
        float throttle = revving ? car.CountdownRevThrottle01 : car.HeardPedal01;
        // Of the last physics step, as the velocity is. The node gets there at the next one.
        GhostRecordingFrame pose = Puppet.PoseOf(car);
        // With a StepShare of 0.25 and a step of 0.02 s, the pose is reached 0.015 s after this
        // frame and is stamped so. A kinematic body gets the frame's own time.
        double untilShown = car.Rigidbody.IsKinematic ? 0 : (1f - Time.StepShare) * Time.Step;
        return new VehicleSnapshot
        {
            Sequence = ++sequence,
            Timestamp = Clock.Frame + untilShown,
            Position = pose.Position,
            Rotation = pose.Rotation,
            LinearVelocity = car.ScriptedPoseActive ? car.WorldVelocity.WithY(car.ScriptedClimb) : car.WorldVelocity,
            AngularVelocity = car.Rigidbody.AngularVelocity,
            Progress = Run?.RaceProgress ?? 0f,
            Flags = flags,
            Slip = VehicleSnapshot.Pack(MathF.Abs(car.SlipYawVelocity) / FullSlip),
            EngineRpm = (ushort)VehicleSnapshot.Round(car.HeardRpm, 0, ushort.MaxValue),
            EngineRedlineRpm = (ushort)VehicleSnapshot.Round(car.RedlineRpm, 0, ushort.MaxValue),
            Throttle = VehicleSnapshot.Pack(throttle),
            EngineLoad = VehicleSnapshot.Pack(revving ? CountdownRevLoad * throttle : car.EngineLoad * car.DriftRevThrottle01),
            Brake = VehicleSnapshot.Pack(car.Brake),
            Gear = (byte)Math.Clamp(car.Gear, 1, byte.MaxValue),
            Steer = VehicleSnapshot.PackSigned(car.VisualFrontWheelSteerAngle / FullSteer),
            DriftAngle = (sbyte)VehicleSnapshot.Round(car.DriftAngle, sbyte.MinValue, sbyte.MaxValue),
            SlipYaw = VehicleSnapshot.PackSigned(car.SlipYawVelocity / FullSlipYaw),
            Burnout = VehicleSnapshot.Pack(car.BurnoutIntensity01),
            LimiterPulse = VehicleSnapshot.Pack(car.RevLimiterPulse),
        };
    }

    void TakeSnapshots(in VehicleSnapshot latest, in VehicleSnapshot previous)
    {
        if (!IsExchanging) return;
        double now = Clock.Now;
        // With now at 100 and the last frame at 40, stamps from 38 to 102 pass. A guest makes no
        // such test of the host's snapshots.
        if (IsHost)
        {
            // What came while the window was minimised is no older than the host's last look at it.
            if (latest.Timestamp > now + OldestSnapshot || latest.Timestamp < lastFrameAt - OldestSnapshot || !latest.IsSound) return;
            NoteClientSnapshot(latest);
        }
        if (RemoteProxy is not { } proxy) return;
        // Equal numbers mean a first snapshot or a teleport, where one snapshot fills both places
        // and is handed on once. Otherwise the older goes first.
        if (previous.Sequence != latest.Sequence) proxy.Receive(previous, Clock.Frame);
        proxy.Receive(latest, Clock.Frame);
    }

    void NoteClientSnapshot(in VehicleSnapshot latest)
    {
        if (!hasClientSnapshot || VehicleSnapshot.IsNewer(latest.Sequence, latestClientSnapshot.Sequence))
            (latestClientSnapshot, hasClientSnapshot) = (latest, true);
        float target = Run?.TargetDistance ?? 0f;
        // Looks at the snapshot just come, even if a newer one is held. With a target of 5000 and
        // a FinishProximity of 50, it passes from 4950 on; the flag then keeps later snapshots
        // out.
        if (clientNearFinishSeen || Phase != MultiplayerPhase.Racing || target <= 0f || latest.Progress < target - FinishProximity) return;
        clientNearFinishSeen = true;
        AcceptPendingFinish();
    }

    void SendClockPing()
    {
        Start(RaceMessage.ClockPingRpc).Double(RaceClock.LocalNow);
        Send(RaceMessage.ClockPingRpc);
    }

    void SendClockPong()
    {
        pongPending = false;
        // Both host times go back, so that the 12 ms between a ping received at 10.000 and
        // answered at 10.012 can be told from time spent on the way.
        Start(RaceMessage.ClockPongRpc).Double(pongSent).Double(pongReceivedAt).Double(RaceClock.LocalNow);
        Send(RaceMessage.ClockPongRpc);
    }
}
