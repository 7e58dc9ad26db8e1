/*
 * Stages the cars on the grid before the countdown. PlayIntro takes its list from IntroEntries,
 * sets each car at the start of its roll, then goes through the list: Focus publishes the entry
 * for whoever reads the IntroFocus properties, Roll moves it frame by frame, and Snap puts it
 * exactly on its slot. A skip during the rolls snaps the whole list and ends the routine.
 * IntroCinematicActive and IntroRevsActive stay set afterwards, until ClearStartFlags at the
 * countdown or GO.
 */
using Vantor.Replay;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

// The roll-in: one car after the other blips its engine and rolls up to its slot, the player's last.
public sealed partial class GameManager
{
    /// <summary>The share of the roll that is spent gathering speed, and again losing it.</summary>
    const float IntroRollRamp = 0.4f;
    /// <summary>
    /// Limits the length of the roll through IntroEntry, since the time is fixed: a longer way
    /// would need a harder push.
    /// </summary>
    const float IntroRollMaxAcceleration = 4.9f;
    const float BlipRiseSeconds = 0.12f, BlipSeconds = 0.3f;
    const float CentralLateral = 0.1f, GhostGridLateral = 2.6f;

    [Authored] public bool introCinematicEnabled = true;
    [Authored] public float introRollInMeters = 18f, introRollSeconds = 1.7f, introRevHoldSeconds = 1.8f;

    /// <summary>
    /// Holds either a car or a ghost. Lateral stays the same for the whole roll, so only the
    /// distance along the road changes.
    /// </summary>
    readonly record struct IntroRollEntry(CarController_V2? Car, float GridDistance, float Lateral, float RollFrom, float RollTravel)
    {
        /// <summary>Rolls in where there is no car.</summary>
        public GhostCar Ghost { get; init; }

        public Node? FocusTransform => Ghost?.IntroTransform ?? Car.OrNull()?.Node;

        public void Place(float distance, float speed, float throttle)
        {
            Ghost?.CinematicPlaceOnRoad(Instance.Track, distance, Lateral, speed);
            Car.OrNull()?.CinematicPlaceOnRoad(distance, Lateral, speed, throttle);
        }

        public void Snap()
        {
            Ghost?.CinematicPlaceOnRoad(Instance.Track, GridDistance, Lateral, speedMs: 0f);
            Car.OrNull()?.TeleportToDistance(GridDistance, 0f, Lateral);
        }
    }

    public bool IntroCinematicActive { get; private set; }
    public CarController_V2? IntroFocusCar { get; private set; }
    public Node? IntroFocusTransform { get; private set; }
    /// <summary>
    /// The distance of the slot, not of the moving car; it changes only when the next entry takes
    /// the focus.
    /// </summary>
    public float IntroFocusDistance { get; private set; }
    public float IntroFocusLateral { get; private set; }

    bool ShouldPlayIntroCinematic => introCinematicEnabled && PlayerCar != null && Track != null;
    /// <summary>
    /// The floor keeps the divisions by this time finite when the authored value is 0 or less.
    /// </summary>
    float RollSeconds => MathF.Max(introRollSeconds, 0.01f);

    /// <summary>The press that brings the player back to his window skips nothing.</summary>
    static bool SkipRequested => Input.WasTapped && !Time.Held;

    /// <summary>The share of the way that is behind a car at a share of the time.</summary>
    internal static float RollProfile(float u)
    {
        // Bend makes the three pieces meet: 1 / (2 * 0.4 * 0.6) is about 2.083, so at u = 0.4 the
        // curve and the straight piece both give 1/3, and at 0.6 both give 2/3.
        const float Cruise = 1f - IntroRollRamp, Bend = 1f / (2f * IntroRollRamp * Cruise);
        if (u < IntroRollRamp) return Bend * u * u;
        return u <= Cruise ? (u - IntroRollRamp / 2f) / Cruise : 1f - Bend * Maths.Square(1f - u);
    }

    IEnumerator PlayIntro()
    {
        List<IntroRollEntry> entries = IntroEntries();
        foreach (IntroRollEntry entry in entries) entry.Place(entry.RollFrom, 0f, 0f);
        IntroCinematicActive = true;
        // The list has at least the player's entry, which IntroEntries appends last.
        Focus(entries[0]);
        yield return HoldForReveal();

        foreach (IntroRollEntry entry in entries)
        {
            Focus(entry);
            // An entry with no way to go still gets its blip; with the authored 1.7 s the others
            // take 2 s each.
            float seconds = BlipSeconds + (entry.RollTravel > 0.001f ? RollSeconds : 0f);
            (float Travelled, float Speed) roll = default;
            for (float elapsed = 0f; elapsed < seconds; elapsed += Time.Frame)
            {
                // A frame of no length leaves roll untouched, since it would otherwise read as a
                // sudden stop.
                if (elapsed < BlipSeconds) entry.Place(entry.RollFrom, 0f, Maths.SmoothRamp(0f, BlipRiseSeconds, elapsed));
                else if (Time.Frame > 0f) roll = Roll(entry, elapsed - BlipSeconds, roll.Travelled, roll.Speed);
                yield return null;
                if (!SkipRequested) continue;
                SnapToGrid(entries);
                yield break;
            }
            // The last frame of the loop falls short of the full time, so the remainder is closed
            // here.
            entry.Snap();
        }

        IntroRevsActive = true;
        for (float held = 0f; held < introRevHoldSeconds && !SkipRequested; held += Time.Frame) yield return null;
    }

    (float Travelled, float Speed) Roll(IntroRollEntry entry, float seconds, float lastTravelled, float lastSpeed)
    {
        // The place comes from the elapsed time and not from summed speeds, so the frame rate
        // cannot shift the end of the roll.
        float travelled = entry.RollTravel * RollProfile(Maths.Clamp01(seconds / RollSeconds));
        float dt = MathF.Max(Time.Frame, 0.0001f);
        float speed = MathF.Max(0f, (travelled - lastTravelled) / dt), acceleration = (speed - lastSpeed) / dt;
        float throttle = acceleration > 0f ? Maths.Clamp01(0.35f + 0.2f * acceleration) : 0f;
        entry.Place(Track.AdvanceRaceDistance(entry.RollFrom, travelled), speed, throttle);
        return (travelled, speed);
    }

    List<IntroRollEntry> IntroEntries()
    {
        // Stands in when no living entrant is marked as the player.
        IntroRollEntry player = IntroEntry(PlayerCar, Track.RaceStartDistance, 0f);
        List<IntroRollEntry> entries = [];
        foreach (Entrant entrant in RaceSession.Instance.Entrants)
        {
            if (!entrant.Car.IsAlive()) continue;
            IntroRollEntry entry = IntroEntry(entrant.Car, entrant.GridDistance, entrant.GridLateral);
            if (entrant.IsPlayer) player = entry;
            else entries.Add(entry);
        }
        if (GhostCar.Instance is { CanStageRankedIntro: true } ghost)
        {
            // The ghost shares the player's distance and so needs its own side: a player at 1.5
            // puts it at -1.5, one at 0.05 puts it at 2.6.
            float lateral = MathF.Abs(player.Lateral) > CentralLateral ? -player.Lateral : GhostGridLateral;
            entries.Add(IntroEntry(null, player.GridDistance, lateral) with { Ghost = ghost });
        }
        // The front row first: from behind, a car would roll through the one that still waits before its slot.
        return [.. entries.OrderByDescending(entry => Track.SignedDistanceDelta(player.GridDistance, entry.GridDistance)), player];
    }

    IntroRollEntry IntroEntry(CarController_V2? car, float gridDistance, float lateral)
    {
        RaceTrack road = Track;
        // RollProfile's peak acceleration, solved for the way: 4.9 * 0.4 * 0.6 * 1.7² is about 3.4
        // m, so the authored 18 m are cut to that.
        float reachable = IntroRollMaxAcceleration * IntroRollRamp * (1f - IntroRollRamp) * RollSeconds * RollSeconds;
        float metres = Maths.Clamp(introRollInMeters, 0f, road.ClosedLoop ? MathF.Min(reachable, road.SplineLength / 4f) : reachable);
        float from = road.AdvanceRaceDistance(gridDistance, -metres);
        // Measured back from the actual start, so that the roll ends on the slot even if the road
        // gave less than was asked.
        return new IntroRollEntry(car, gridDistance, lateral, from, MathF.Max(0f, road.SignedDistanceDelta(from, gridDistance)));
    }

    static void SnapToGrid(List<IntroRollEntry> entries) => entries.ForEach(static entry => entry.Snap());

    void Focus(IntroRollEntry entry)
    {
        IntroFocusCar = entry.Car;
        IntroFocusTransform = entry.FocusTransform;
        IntroFocusDistance = entry.GridDistance;
        IntroFocusLateral = entry.Lateral;
    }
}
