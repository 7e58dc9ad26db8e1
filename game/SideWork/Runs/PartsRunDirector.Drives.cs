/*
 * Stages the scenes around the driven legs as coroutines: the pull-out, the pull-in at a stop, the
 * covered pickup and the loss. Departure ends by handing the truck over through BeginLeg and
 * BeginOutbound. Near the stop OnPhysicsStep starts Arrival, which ends in Pickup, Loss or
 * Deliver. Pickup loads under a wipe, and RollOn begins the return drive once the wipe opens. The
 * staging routines carry the attempt version they were started for and give up when AttemptVersion
 * has moved on.
 */
using Vantor.Audio;
using Vantor.Car;
using Vantor.UI.Hud;

namespace Vantor.Story;

// What the player watches between the legs: the departure, the arrival, the pickup and a loss.
public sealed partial class PartsRunDirector
{
    const float LossShowSeconds = 0.6f, SettleSeconds = 1.5f, SettledSpeed = 0.08f;
    const float PickupWipeScale = 0.9f, PickupWipeHold = 0.25f, RoadsideFocusHeight = 0.5f;

    readonly JobArrivalDrive oneWayDrive = new();

    /// <summary>Ends when the player has the truck; the race begins after it.</summary>
    public IEnumerator RunDeparture()
    {
        if (!SessionActive || Phase == PartsRunPhase.Aborted) yield break;
        // Any start but a full job skips the scripted pull-out and goes straight to the loaded
        // leg.
        if (AttemptStart != PartsRunStart.FullJob)
        {
            Release();
            BeginReturnDrive();
            yield break;
        }
        yield return Departure(AttemptVersion);

        // A retry may have staged the departure anew.
        while (Phase == PartsRunPhase.Departure) yield return null;
    }

    IEnumerator Departure(int version)
    {
        if (BuildDeparture() is not { } path)
        {
            Fail("the one-way departure route could not be built");
            yield break;
        }
        var how = new Chauffeur.Leaving(
            Course.DepartureAcceleration, Course.AutomaticDeceleration, Course.ReleaseSpeed,
            Course.DepartureDriftDegrees, Course.CornerGrip);
        yield return chauffeur.PullOut(path, JobArrivalDrive.Flat(DeparturePose.Forward), how, () => version == AttemptVersion);
        // A retry during the pull-out has raised AttemptVersion. Going on would move the truck and
        // begin a leg inside the newer attempt.
        if (version != AttemptVersion) yield break;
        // The path was built for this same station, lateral offset and release speed, so the truck
        // goes on where the scripted drive left it.
        car.GoOnAt(releaseStation, Course.ReleaseSpeed, releaseLateral);
        BeginLeg();
        BeginOutbound();
    }

    /// <summary>
    /// Null makes Departure fail the job. A one-way job starts from place A on its own drive and
    /// reports failure through a bool; a round trip starts from DeparturePose and hands on the path
    /// that SiteRoutes holds after building.
    /// </summary>
    ScriptedDrivePath? BuildDeparture()
    {
        if (!IsOneWay)
        {
            routes.BuildDeparture(DeparturePose, car.BodyHalfLength, releaseStation, releaseLateral);
            return routes.Path;
        }
        bool built = oneWayDrive.BuildDeparture(
            road, oneWay.PlaceA, releaseStation, releaseLateral, Course.CornerGrip, Course.AutomaticDeceleration, Course.ReleaseSpeed);
        return built ? oneWayDrive.Path : null;
    }

    IEnumerator Arrival(int version, bool atStore)
    {
        (Phase, RacingHudScreenView.ScriptedPresentationActive) =
            (atStore ? PartsRunPhase.StoreApproach : PartsRunPhase.GarageApproach, true);
        // At the garage the load is still aboard and has to come to rest, which the wait further
        // down checks. A one-way job comes here with atStore false, because its only leg is driven
        // in the ReturnDrive phase.
        feed.SetMode(atStore ? CargoFeedMode.Off : CargoFeedMode.Settling);
        hud.SetBarsShown(false);
        hud.SetRisk(null);
        if (BuildArrival(atStore) is not { } path)
        {
            Fail("the one-way arrival route could not be built");
            yield break;
        }

        // Cuts the scene short for a newer attempt or a lost load. After the waits only the
        // version ends the routine, so a load lost during the pull-in still reaches Loss.
        bool GoesOn() => version == AttemptVersion && !Cargo.Lost;
        yield return PullIn(path, GoesOn);
        for (float held = 0f; GoesOn() && held < Chauffeur.RevealHoldSeconds; held += Time.Frame) yield return null;
        // The wait is capped at 1.5 s, so a load that never quite comes to rest cannot hold up the
        // result.
        for (float waited = 0f; GoesOn() && !Cargo.IsSettled(SettledSpeed) && waited < SettleSeconds; waited += Time.Frame)
            yield return null;
        if (version != AttemptVersion) yield break;

        if (atStore) yield return Pickup(version);
        else if (Cargo.Lost || !Cargo.Loaded) yield return Loss(version);
        else Deliver();
    }

    ScriptedDrivePath? BuildArrival(bool atStore)
    {
        (float station, float lateral) = (car.RoadDistance, car.LateralOffset);
        if (!IsOneWay)
        {
            Node? strandedCar = atStore && Flatbed != null ? targetSite.CargoPose : null;
            routes.BuildArrivalPath(station, lateral, RemainingMetres, stopLateral, targetSite.ParkedPose, strandedCar);
            return routes.Path;
        }
        bool built = oneWayDrive.BuildArrival(
            road, station, lateral, RemainingMetres, stopLateral, oneWay, Course.CornerGrip, Course.ArrivalDeceleration);
        return built ? oneWayDrive.Path : null;
    }

    IEnumerator PullIn(ScriptedDrivePath path, Func<bool> goesOn)
    {
        Node parked = targetSite.ParkedPose;
        var place = new Chauffeur.Parking(parked.Position, parked.Forward, targetSite.CameraPose.Position);
        // A round trip's cameras were placed for those who arrive, with the stranded car or the store in the picture.
        if (IsOneWay) place = place.SeenFromTheFront();
        // The way into the place is longer than the road beside it, and the count must not go up again.
        float shownShare = RemainingMetres / path.Length;
        // The drive is stepped by hand so that the count can follow it. What it yields is dropped,
        // and each step takes one frame.
        for (IEnumerator drive = chauffeur.PullIn(path, Course.ArrivalDeceleration, place, goesOn); drive.MoveNext();)
        {
            // Turns path metres into road metres. With 60 m of road left and a path of 75 m the
            // share is 0.8, so the count starts at 60 and shows 30 when 37.5 m of path remain.
            hud.SetDistance(RemainingMetres = shownShare * chauffeur.Remaining);
            yield return null;
        }
        // Skipped when the scene was cut short, as the count may by then belong to a newer
        // attempt.
        if (goesOn()) hud.SetDistance(RemainingMetres = 0f);
    }

    IEnumerator Pickup(int version)
    {
        Phase = PartsRunPhase.PickupCovered;
        bool prepared = false;
        yield return UnderWipe(version, PickupWipeScale, PickupWipeHold, () => prepared = PrepareReturnWhileCovered());
        // The flag stays false if the wipe never ran the callback and also if PrepareReturn
        // refused, so both end in the same failure.
        if (version == AttemptVersion && !prepared) Fail("pickup wipe did not cover the screen; nothing was loaded");
    }

    bool PrepareReturnWhileCovered()
    {
        if (!PrepareReturn()) return false;
        ShowReturnHud();
        // Needs a routine of its own: RollOn waits for the wipe to open, and this callback has to
        // return before that can happen.
        StartRoutine(RollOn(AttemptVersion));
        return true;
    }

    /// <summary>The picture opens on a loaded truck that rolls: one that stood there would leap to its speed.</summary>
    IEnumerator RollOn(int version)
    {
        while (Chauffeur.Wipe is { Covered: true }) yield return null;
        if (version != AttemptVersion) yield break;
        // Arms the kick before the truck is let go. KickOnceFree waits while the body is frozen,
        // then brings it up to the release speed.
        BeginReturnDrive();
        car.SetFrozen(false);
    }

    IEnumerator Loss(int version)
    {
        // In these phases the attempt already has its outcome, and a second Capture would replace
        // the result and raise the event again.
        if (version != AttemptVersion || Phase is PartsRunPhase.Complete or PartsRunPhase.Failed) yield break;
        Phase = PartsRunPhase.Failed;
        hud.SetSkipHint(false);
        hud.SetBarsShown(false);
        hud.ShowObjective(clockOut ? "OUT OF TIME" : Course.LossGrade, showCargo: false);
        UIAudio.Play(UICue.RaceAlert);
        Log.Info($"[PartsRun] Loss: {Cargo.LossReason} (body {Cargo.LostIndex}), {AttemptStart}, return {ReturnSeconds:F1}s.");
        // The feed and the truck are stopped only after this pause, so the loss plays out in view.
        // A retry can come in meanwhile, hence the second version check.
        yield return Wait.Seconds(LossShowSeconds);
        if (version != AttemptVersion) yield break;
        feed.SetMode(CargoFeedMode.Off);
        car.SetFrozen(true);
        Capture(delivered: false);
        // Still falling, it would hang in the air behind the results.
        if (Cargo.Lost) Flatbed?.HideAfterDelivery();
        ShowResults();
    }

    // At a breakdown the picture holds both the truck and the car that it has come for.
    Vector3? ShotTarget()
    {
        if (!car.IsAlive()) return null;
        Vector3 truck = car.Node.Position + Vector3.Up * SiteShot.CarHeight;
        if (!AtBreakdown || Flatbed == null || !Flatbed.TryRoadsideFocus(out Vector3 stranded)) return truck;
        // The extra height is halved along with the sum, so the target lies 0.25 m above the
        // midpoint of the two.
        return (truck + stranded + Vector3.Up * RoadsideFocusHeight) / 2f;
    }

    bool AtBreakdown => Phase is PartsRunPhase.StoreApproach or PartsRunPhase.PickupCovered;

    float ShotWidth() => AtBreakdown && Flatbed != null ? float.PositiveInfinity : SiteShot.WidthFor(car);
}
