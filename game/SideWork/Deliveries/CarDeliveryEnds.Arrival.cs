using Vantor.App;
using Vantor.Race;
using Vantor.UI.Hud;

namespace Vantor.Story;

// Near the far end the race is over, and the car parks itself.
public sealed partial class CarDeliveryEnds
{
    const float ArrivalDeceleration = 10f, MinimumApproach = 20f, PassedWindowMetres = 60f;

    bool arriving;

    /// <summary>The results wait while this is set.</summary>
    public bool OwnsEnding { get; private set; }
    public bool EndedParked { get; private set; }
    public bool Skipped { get; private set; }

    protected override void OnPhysicsStep()
    {
        if (!Active || arriving || !car.IsAlive() || !road.IsAlive() || !FinishLineTrigger.IsRunUnderWay) return;
        if (FinishLineTrigger.Instance.RaceProgress < leg.Metres / 2f) return;
        float remaining = PartsRunRouteMath.Remaining(car.RoadDistance, leg.Stop, road.SplineLength, road.ClosedLoop, PassedWindowMetres);
        if (remaining <= PartsRunRouteMath.ArrivalLead(car.ActualSpeed, ArrivalDeceleration, MinimumApproach)) BeginArrival(remaining);
    }

    void BeginArrival(float remaining)
    {
        arriving = true;
        OwnsEnding = drive.BuildArrival(
            road, car.RoadDistance, car.LateralOffset, remaining, leg.StopLateral(road, LaneInset), leg,
            Leaving.CornerGrip, ArrivalDeceleration);
        if (!OwnsEnding) Log.Warning("[CarDelivery] the arrival route could not be built; the car coasts to the shoulder.");
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.FinishLine, "arrived");
        if (OwnsEnding) StartRoutine(Arrival(version));
    }

    IEnumerator Arrival(int mine)
    {
        RacingHudScreenView.ScriptedPresentationActive = true;
        Vector3 camera = road.Node.PointToWorld(leg.Drop?.cameraPosition ?? leg.PlaceB!.cameraPosition);
        var place = new Chauffeur.Parking(drive.ParkedPosition, drive.ParkedForward, camera).SeenFromTheFront();
        // The results wait for the end of this, so it has to come.
        yield return GuardedRoutine.Run(chauffeur.PullIn(drive.Path, ArrivalDeceleration, place, () => version == mine));
        if (version != mine) yield break;
        Skipped = chauffeur.Skipped;
        if (!Skipped) yield return Wait.Seconds(Chauffeur.RevealHoldSeconds);
        if (version != mine) yield break;
        (RacingHudScreenView.ScriptedPresentationActive, OwnsEnding, EndedParked) = (false, false, true);
    }
}
