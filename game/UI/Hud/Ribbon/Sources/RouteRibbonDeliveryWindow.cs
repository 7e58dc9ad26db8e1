/*
 * Shows the leg from the release station as a single window, whose key stays 0 because only its
 * start or length can make it stale.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The way of a customer's car, from one place to the other.</summary>
public sealed class RouteRibbonDeliveryWindow(RaceTrack? road, CarDeliveryEnds ends) : RouteRibbonWindow(road)
{
    public override float PlayerLapProgress01
    {
        get
        {
            if (TotalLength <= 0f) return 0f;
            // An ended delivery counts as full before the run is asked, since an idle or absent
            // run would give 0.
            if (ends.OwnsEnding || ends.EndedParked) return 1f;
            return FinishLineTrigger.Instance is { State: not FinishLineTrigger.RunState.Idle } run
                ? Maths.Clamp01(run.RaceProgress / TotalLength)
                : 0f;
        }
    }

    public override void Read(out float start, out float length, out int windowKey) =>
        (start, length, windowKey) = (ends.ReleaseStation, ends.LegMetres, 0);
}
