/*
 * Places the finish flag, the player and the opponents along the ribbon's line. PlaceFixedMarkers
 * runs when the layout changes, and UpdatePlayer and UpdateRacers on each tick, once data and
 * adapter are set. Opponents take markers from a growing pool in the order the adapter lists them,
 * and each slot keeps its own smoothing state. Progress is smoothed as a fraction and then turned
 * into a position, so markers slide along the curve and do not cut across it.
 */
using Vantor.Race;

namespace Vantor.UI.Hud;

public sealed partial class RouteRibbonController
{
    /// <summary>
    /// Lies outside the range of 0 to 1 and tells SmoothProgress that there is no earlier place to
    /// slide from.
    /// </summary>
    const float Unplaced = -1f;

    /// <summary>A marker that would have to slide further than this jumps, as at the start of a lap.</summary>
    const float LongestSlide = 0.75f;
    const float PlayerEdge = 5f, RivalEdge = 3.5f, OpponentEdge = 0.8f;

    [Authored] RouteRibbonMarker finishFlag, playerMarker;
    [Authored] UiRect opponentMarkerContainer;

    readonly List<OpponentSlot> opponentMarkers = [];
    RacerRibbonProgress[] racers = [];
    float displayedProgress = Unplaced, displayedProgressVelocity;

    sealed class OpponentSlot(RouteRibbonMarker marker)
    {
        public readonly RouteRibbonMarker Marker = marker;
        public int StableId = RacerRibbonProgress.NobodyId;
        public float Progress, Velocity;
    }

    // The player needs none, and a ghost may need one.
    static int RequiredMarkerCapacity => RaceSession.Instance?.Entrants.Count ?? 1;

    void PlaceFixedMarkers()
    {
        float size = config.PlayerMarkerSize;
        finishFlag.Configure(RacerRibbonProgress.FinishId, RouteRibbonMarkerShape.FinishFlag, Color.White, size, PlayerEdge);
        finishFlag.Rect.Position = data.EvaluatePosition(1f) + new Vector2(0f, 0.75f * size);
        playerMarker.Configure(RacerRibbonProgress.PlayerId, RouteRibbonMarkerShape.Diamond, config.PlayerColor, size, PlayerEdge);
    }

    void UpdatePlayer()
    {
        playerMarker.Node.Active = window?.ShowPlayer ?? true;
        // The driven line and the marker use the same smoothed value, so that the line ends at the
        // marker.
        displayedProgress = SmoothProgress(displayedProgress, adapter.PlayerLapProgress01, ref displayedProgressVelocity);
        progressGraphic.SetProgress(displayedProgress);
        playerMarker.Rect.Position = data.EvaluatePosition(displayedProgress);
    }

    void UpdateRacers()
    {
        EnsurePool(Math.Max(RequiredMarkerCapacity, config.PrewarmedOpponentMarkers));
        int filled = 0, lap = adapter.PlayerLapIndex;
        foreach (RacerRibbonProgress racer in racers.AsSpan(0, adapter.CopyRacers(racers)))
        {
            if (racer.IsPlayer) continue;
            // A racer on a later lap than the player is pinned to the top and one on an earlier
            // lap to the bottom, since their own fraction would place them misleadingly near.
            Place(opponentMarkers[filled++], racer, racer.LapIndex > lap ? 1f : racer.LapIndex < lap ? 0f : racer.LapProgress01);
        }
        SetOpponentCount(filled);
    }

    void Place(OpponentSlot slot, in RacerRibbonProgress racer, float fraction)
    {
        // Slots go by list order, so another racer may take this one over. Forgetting the old
        // place makes the marker jump there instead of sliding across from the previous racer.
        if (slot.StableId != racer.StableId) (slot.StableId, slot.Progress) = (racer.StableId, Unplaced);
        slot.Progress = SmoothProgress(slot.Progress, fraction, ref slot.Velocity);
        slot.Marker.Node.Active = true;
        slot.Marker.Rect.Position = data.EvaluatePosition(slot.Progress);
        var (fill, size, edge) = racer.IsPrimaryRival
            ? (config.RivalColor, config.RivalMarkerSize, RivalEdge)
            : (config.OpponentColor, config.OpponentMarkerSize, OpponentEdge);
        slot.Marker.Configure(racer.StableId, RouteRibbonMarkerShape.Circle, fill, size, edge);
    }

    float SmoothProgress(float current, float target, ref float velocity)
    {
        // A higher speed shortens the smoothing time: 6 gives a sixth of a second, and anything
        // below 1 counts as 1. From 0.9 to 0.1 is a step of 0.8, so that marker jumps.
        if (current >= 0f && MathF.Abs(current - target) <= LongestSlide)
            return Smooth.Damp(current, target, ref velocity, 1f / MathF.Max(config.MarkerSmoothingSpeed, 1f), Time.UnscaledFrame);
        velocity = 0f;
        return target;
    }

    void EnsurePool(int size)
    {
        while (opponentMarkers.Count < size)
        {
            var node = new Node($"OpponentMarker{opponentMarkers.Count + 1}", opponentMarkerContainer.Node) { Active = false };
            opponentMarkers.Add(new OpponentSlot(node.Add<RouteRibbonMarker>()));
        }
        // One entry more than there are markers leaves room for the player, who is listed but
        // takes no slot.
        if (racers.Length <= opponentMarkers.Count) racers = new RacerRibbonProgress[opponentMarkers.Count + 1];
    }

    void SetOpponentCount(int count)
    {
        // Clearing the id as well makes a slot start afresh when it is next used, even by the same
        // racer.
        for (int i = count; i < opponentMarkers.Count; i++)
            (opponentMarkers[i].Marker.Node.Active, opponentMarkers[i].StableId) = (false, RacerRibbonProgress.NobodyId);
    }
}
