/*
 * Picks the two pursuers nearest behind the player and hands them to the mirror graphic. Each Tick
 * sets view, sky and bend, gathers the ghost and the running opponents through Consider, and then
 * fills the mirror's two places. Places outlive a frame: a car keeps its own until it has faded,
 * even when the order by distance changes. Reset drops the remembered cars and looks together with
 * the graphic's state.
 */
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Race;
using Vantor.Replay;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Tells the mirror which two cars are nearest behind the player.</summary>
public sealed class MirrorFeed(RearviewMirrorGraphic mirror)
{
    const float MirrorNearMeters = 4f, MirrorFarMeters = 70f, MirrorYawFullScaleDeg = 40f, NearestGap = 1f, FullLateral = 3.5f;
    const float SeenBehind = 50f, FullBend = 0.6f;

    static readonly Color DefaultHeadlightTint = new(1f, 0.9f, 0.68f), DefaultPaint = new(0.3f, 0.36f, 0.44f);

    /// <summary>
    /// Filled by LookOf on first sight and kept until Reset, so a car repainted in between still
    /// shows its earlier paint.
    /// </summary>
    readonly Dictionary<CarController_V2, (Color Lamps, Color Paint)> looks = [];
    readonly Component?[] shown = new Component?[RearviewMirrorGraphic.MaxPursuers];
    GhostTracker ghost;
    Color? ghostTint;

    /// <param name="Who">The car, or the ghost.</param>
    /// <param name="Lateral">Metres to the right of the player.</param>
    public readonly record struct Pursuer(Component Who, float Gap, float Lateral, Color Tint, Color Paint);

    public Pursuer? Nearest { get; private set; }
    public Pursuer? Second { get; private set; }

    /// <summary>Who is seen in each of the mirror's places.</summary>
    public IReadOnlyList<Component?> Shown => shown;

    public void Reset()
    {
        looks.Clear();
        (ghost, ghostTint) = (default, null);
        Array.Clear(shown);
        mirror.ResetState();
    }

    public void Tick(CarController_V2 player, RaceTrack road)
    {
        Nearest = Second = null;
        bool onRoad = player != null && road != null;
        // Heading and drift together as a share of 40 degrees: 20 degrees give 0.5.
        mirror.SetViewYaw(onRoad ? (player!.SteerHeadingAngle + player.DriftAngle) / MirrorYawFullScaleDeg : 0f);
        // Takes the first and the third of exactly four sky colours; without such a sky the mirror
        // is not told of a new one.
        if (EnvironmentAtmosphereSettings.Active is { skyColors: [var high, _, var low, _] }) mirror.SetSky(high, low);
        mirror.SetBend(onRoad ? BendBehind(player!, road!) : 0f);
        if (onRoad) Gather(player!, road!);
        // Two who drive side by side are now one and now the other the nearest. Each keeps his place, or they would swap their paints.
        bool crossed = (shown[1] != null && Nearest?.Who == shown[1]) || (shown[0] != null && Second?.Who == shown[0]);
        // If A holds place 0 and B place 1 when B becomes the nearest, the two are handed over
        // crosswise and both stay where they were.
        Show(0, crossed ? Second : Nearest);
        Show(1, crossed ? Nearest : Second);
        mirror.Animate(Time.Frame);
    }

    static float BendBehind(CarController_V2 player, RaceTrack road)
    {
        if (!road.GetPointAtDistance(player.RoadDistance, out Vector3 here, out _, out Vector3 right)
            || !road.GetPointAtDistance(player.RoadDistance - SeenBehind, out Vector3 there, out _, out _)) return 0f;
        // How far the road 50 metres back lies to the side, as a share of 30 metres: 15 metres to
        // the right give 0.5.
        return Vector3.Dot(there - here, right) / (SeenBehind * FullBend);
    }

    void Gather(CarController_V2 player, RaceTrack road)
    {
        if (ghost.TryLocate(road, out float distance, out float lateral))
        {
            // Asked once per Reset; a ghost without a colour of its own keeps the default from
            // then on.
            ghostTint ??= GhostCar.Instance!.TryGetHeadlightColor(out Color own) ? own : DefaultHeadlightTint;
            // Positive while the player is ahead, which Consider relies on.
            float gap = road.SignedDistanceDelta(distance, player.RoadDistance);
            Consider(new Pursuer(GhostCar.Instance!, gap, lateral - player.LateralOffset, ghostTint.Value, DefaultPaint));
        }

        IReadOnlyList<Entrant> entrants = RaceSession.Instance?.Entrants ?? [];
        for (int i = 0; i < entrants.Count; i++)
        {
            if (entrants[i] is not { IsPlayer: false, Car: { IsRunning: true } car }) continue;
            float gap = road.SignedDistanceDelta(car.RoadDistance, player.RoadDistance);
            (Color lamps, Color paint) = LookOf(car);
            Consider(new Pursuer(car, gap, car.LateralOffset - player.LateralOffset, lamps, paint));
        }
    }

    /// <summary>
    /// Builds the two nearest in one pass, so both must be empty before the first call. A new
    /// nearest pushes the former one to second, and of two equal gaps the one considered first
    /// stays ahead.
    /// </summary>
    void Consider(Pursuer pursuer)
    {
        // Leaves out whoever is ahead, closer than a metre behind, or beyond the mirror's reach.
        if (pursuer.Gap is < NearestGap or > MirrorFarMeters) return;
        if (Nearest == null || pursuer.Gap < Nearest.Value.Gap) (Nearest, Second) = (pursuer, Nearest);
        else if (Second == null || pursuer.Gap < Second.Value.Gap) Second = pursuer;
    }

    (Color Lamps, Color Paint) LookOf(CarController_V2 car)
    {
        if (looks.TryGetValue(car, out var known)) return known;
        Color lamps = car.Node.Get<CarVisuals>() is { } look && look.TryGetHeadlightColor(out Color tint) ? tint : DefaultHeadlightTint;
        return looks[car] = (lamps, CarVisualCustomizationApplicator.FindPaint(car.Node) ?? DefaultPaint);
    }

    /// <summary>
    /// Assigns a place only once the mirror has stopped showing it. Until then a newcomer fails the
    /// check against shown and the place is cleared, so the old car fades out before the new one
    /// takes over its colours.
    /// </summary>
    void Show(int slot, Pursuer? pursuer)
    {
        // Whoever was there before fades first.
        if (!mirror.IsShowing(slot)) shown[slot] = pursuer?.Who;
        if (pursuer is not var (who, gap, lateral, tint, paint) || who != shown[slot])
        {
            mirror.ClearPursuer(slot);
            return;
        }
        // 70 metres give 0, 37 give 0.5 and 4 give 1; 3.5 metres to the side count as a full
        // lateral of 1.
        mirror.SetPursuer(slot, Maths.InverseLerp(MirrorFarMeters, MirrorNearMeters, gap), lateral / FullLateral, tint);
        mirror.SetPaint(slot, paint);
    }
}
