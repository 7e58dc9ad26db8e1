/*
 * Shows the current leg of a parts run, with its start worked back from the stop and progress
 * taken from the metres remaining.
 */
using Vantor.Story;
using Vantor.Track;

namespace Vantor.UI.Hud;

/// <summary>The leg of a workshop run that is being driven.</summary>
public sealed class RouteRibbonJobWindow(RaceTrack? road, PartsRunDirector director) : RouteRibbonWindow(road)
{
    /// <summary>
    /// The length test comes first to guard the division in the last arm.
    /// </summary>
    public override float PlayerLapProgress01 => director.Phase switch
    {
        _ when TotalLength <= 0f => 0f,
        PartsRunPhase.Inactive or PartsRunPhase.Departure => 0f,
        PartsRunPhase.Complete => 1f,
        _ => Maths.Clamp01(1f - director.RemainingMetres / TotalLength),
    };

    public override float RemainingDistance => director.Phase == PartsRunPhase.Departure ? TotalLength : director.RemainingMetres;
    public override bool RaceFinished => director.Phase == PartsRunPhase.Complete;

    /// <summary>
    /// On a 5000 m loop, a stop at 300 with an 800 m leg starts at 4500.
    /// </summary>
    public override void Read(out float start, out float length, out int windowKey)
    {
        (start, length) = (Ahead(director.LegStopStation, -director.LegLength), director.LegLength);
        windowKey = Road is { DriveReversed: true } ? 1 : 0;
    }
}
