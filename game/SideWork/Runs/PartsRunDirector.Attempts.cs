/*
 * Resets and stages a try, and guards the routine that carries it on. PrepareAttempt clears the
 * last try and then chooses a one-way departure, a round trip from the garage, or a start at the
 * supplier with the load on. Each sets a leg, whose release and stop points the truck is placed
 * and measured by. AttemptVersion ties the tries together: it rises with each reset or failure, so
 * work that still waits under a wipe can tell that its try is over.
 */
using Vantor.App;
using Vantor.UI.Hud;

namespace Vantor.Story;

// Staging a try, and the one routine at a time that carries it on.
public sealed partial class PartsRunDirector
{
    Routine? flow;
    PartsRunSite targetSite;
    string? stagingFault;
    float releaseStation, releaseLateral, stopLateral;
    int wipesInFlight;
    bool pickupReached, debugTouched, tiedDown;

    public PartsRunStart AttemptStart { get; private set; }
    public int AttemptVersion { get; private set; }

    /// <summary>
    /// A garage without a pose of its own for leaving uses the one where the truck is parked.
    /// </summary>
    Node DeparturePose => Course.Garage.DeparturePose ?? Course.Garage.ParkedPose;

    void PrepareAttempt(PartsRunStart start)
    {
        if (stagingFault != null)
        {
            Fail(stagingFault);
            return;
        }
        ResetAttempt(start);
        if (IsOneWay) StageOneWay();
        else if (start == PartsRunStart.FullJob) StageRoundTrip();
        else StageLoaded();
    }

    void ResetAttempt(PartsRunStart start)
    {
        StopFlow();
        // Raised even when StopFlow had to leave a routine running, since that routine's covered
        // work is then skipped.
        AttemptVersion++;
        (AttemptStart, OutboundSeconds, ReturnSeconds) = (start, 0f, 0f);
        HasResult = debugTouched = clockOut = pickupReached = false;
        Cargo.ResetForAttempt();
        // Whoever keeps losing the load gets straps that hold, and boxes that are tied down.
        tiedDown = PlayerSupport.ResistanceOf(config) < 1f;
        Flatbed?.WearEnabled = !tiedDown;
        feed.SetMode(CargoFeedMode.Off);
        feed.ResetDiagnostics();
        car.SetFrozen(true);
        hud.HideAll();
        RacingHudScreenView.ScriptedPresentationActive = true;
    }

    void StageOneWay()
    {
        if (!Cargo.LoadOnce())
        {
            Fail("the one-way load did not take");
            return;
        }
        pickupReached = true;
        SetLeg(Course.Garage, Course.Supplier, oneWay.Release, oneWay.Stop, oneWay.Metres);
        // This must follow SetLeg, which writes a stop position of its own that the one-way job
        // replaces.
        stopLateral = oneWay.StopLateral(road, Course.LaneInset);
        StageDeparture();
    }

    void StageRoundTrip()
    {
        TrySetLeg(Course.Garage, Course.Supplier, Course.OutboundReversed);
        Flatbed?.ShowAtRoadside(Course.Supplier.CargoPose);
        StageDeparture();
    }

    void StageDeparture()
    {
        shot.SetShot(Course.Garage.CameraPose.Position);
        car.ResetControlTargets();
        // Whatever follows the truck along the road begins here too.
        car.TeleportToDistance(releaseStation);
        // The scripted pose comes after the teleport, which would otherwise pull the truck from
        // the garage to the road.
        car.DriveScripted(DeparturePose.Position, DeparturePose.Forward, 0f, 0f);
        Phase = PartsRunPhase.Departure;
    }

    void StageLoaded()
    {
        PrepareReturn();
        Phase = PartsRunPhase.ReturnReveal;
        ShowReturnHud();
    }

    /// <summary>Turns the road round, and stands the truck on it with its load.</summary>
    bool PrepareReturn()
    {
        // Without a leg nothing is moved or loaded. Otherwise the result, and pickupReached with
        // it, is whether the load took.
        if (!TrySetLeg(Course.Supplier, Course.Garage, !Course.OutboundReversed)) return false;
        car.ResetControlTargets();
        Release();
        return pickupReached = Cargo.LoadOnce();
    }

    bool TrySetLeg(PartsRunSite from, PartsRunSite to, bool reversed)
    {
        // The direction is set before the leg is measured, and stays set if no leg is found; the
        // old leg's values are then kept.
        SetDirection(reversed);
        if (!Course.TryLeg(road, from, to, reversed, out float release, out float stop, out float length)) return false;
        SetLeg(from, to, release, stop, length);
        return true;
    }

    void SetLeg(PartsRunSite from, PartsRunSite to, float release, float stop, float length)
    {
        targetSite = to;
        releaseStation = release;
        LegStopStation = stop;
        LegLength = length;
        RemainingMetres = length;
        // The start is offset by the side of the site it leaves, the stop by the side of the site
        // it reaches.
        releaseLateral = JobArrivalDrive.ReleaseLateral(road, release, from.SideOn(road), Course.ReleaseLane);
        stopLateral = JobArrivalDrive.HoldLateral(road, stop, to.SideOn(road), Course.LaneInset);
    }

    /// <summary>Stands the truck at the start of its leg.</summary>
    void Release()
    {
        car.TeleportToDistance(releaseStation, lateral: releaseLateral);
        BeginLeg();
    }

    void BeginLeg()
    {
        // The revision is read after the teleport in Release, so the leg starts with the number
        // that this teleport left.
        leg.Begin(releaseStation, car.TeleportRevision);
        shot.ReleaseShot();
    }

    void Fail(string why)
    {
        Log.Error($"[PartsRun] {why}. The run stays an ordinary loaner drive; no cargo, no result.");
        // Outside a session the error is only logged. Within one, the running flow is ended and
        // the card is shown with a single row and no restart button, and last of all the truck is
        // unfrozen so that it can be driven on.
        if (!SessionActive) return;
        StopFlow();
        AttemptVersion++;
        (Phase, RacingHudScreenView.ScriptedPresentationActive) = (PartsRunPhase.Aborted, true);
        feed?.SetMode(CargoFeedMode.Off);
        shot.ReleaseShot();
        hud.ShowResult(new()
        {
            Title = Course.ResultTitle ?? "WORKSHOP JOB",
            Verdict = "NOT AVAILABLE",
            Row1Label = why.ToUpperInvariant(),
            Primary = "RETRY",
            Secondary = "CONTINUE",
        });
        car.SetFrozen(false);
    }

    void StartFlow(IEnumerator routine)
    {
        // Stopping first keeps it to one flow. A fault inside the routine is caught by the guard
        // and ends the try through Fail.
        StopFlow();
        flow = StartRoutine(GuardedRoutine.Run(routine, fault =>
        {
            Log.Exception(fault);
            Fail("the job could not go on");
        }));
    }

    // A flow that holds a wipe is left to end by its version, so that the screen is uncovered gently.
    void StopFlow()
    {
        hud.OrNull()?.SetSkipHint(false);
        if (wipesInFlight > 0) return;
        StopRoutine(flow);
        flow = null;
    }

    /// <summary>Does the work while the screen is black; not at all without a wipe, or once the attempt is over.</summary>
    IEnumerator UnderWipe(int version, float durationScale, float holdSeconds, Action work)
    {
        if (Chauffeur.Wipe is not { } wipe) yield break;
        void OnCovered()
        {
            // The version is the one the caller began with. If a reset or a failure came while the
            // screen was closing, the work would change the next try, so it is dropped.
            if (version == AttemptVersion && wipe.Covered) work();
        }
        wipesInFlight++;
        try
        {
            yield return wipe.Play(OnCovered, durationScale: durationScale, minimumHoldSeconds: holdSeconds, blockInput: false);
        }
        finally
        {
            // The count must fall even if the wipe ends in a fault: above zero, StopFlow would no
            // longer stop any later routine.
            wipesInFlight--;
        }
    }
}
