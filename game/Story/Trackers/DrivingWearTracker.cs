/*
 * Wears the player's own car as it is driven: distance brings dirt and rust, walls bring
 * scratches. Rebind answers each ContentSpawned, asks Eligible whether the car on the road is the
 * garage's, loads its stored wear and binds it. During the run the wear field changes in memory
 * and is drawn in steps, paced by unappliedChange. Persist writes it to the garage store, guarded
 * by unsaved, on a pause, on any state other than Racing and on release.
 */
using Vantor.Car.Look;
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Lets the player's own car grow dirty, scratched and rusty as it is raced, and keeps it so.</summary>
public sealed class DrivingWearTracker : CarTracker
{
    const float DirtPerKm = 0.007f;
    const float RustPerKmAtFullScratches = 0.028f;
    const float MinScratchSeverity = 0.12f;
    const float ScratchPerGraze = 0.012f, ScratchPerSlam = 0.08f;
    const float ScratchPerScrapeSecond = 0.018f;
    const float ApplyInterval = 0.25f;
    const float ApplyThreshold = 0.004f;

    // Left, right, front, rear, top.
    static readonly float[] DirtRegionWeight = [1, 1, 0.9f, 1.25f, 0.45f];

    GameManager game;
    CarDefinition definition;
    OwnedCarData owned;
    VehicleWearSettings wear;
    float unappliedChange;
    float nextApply;
    bool unsaved;

    public float RunKm { get; private set; }

    /// <summary>Whether the car on the road is the one from the player's garage.</summary>
    public static bool Eligible(CarController_V2? car, [NotNullWhen(true)] out OwnedCarData? owned, [NotNullWhen(true)] out CarDefinition? definition)
    {
        (owned, definition) = (CarInventory.ActiveCar, CarInventory.ActiveCarDefinition);
        // The out values are already set here, so they can be filled even when the answer is
        // false.
        if (StoryRaceContext.Active is { IsDrivingTutorial: true } or { LoanerCar: not null }) return false;
        if (VersusContext.IsActive || RankedBotCapture.IsArmed || !StorySave.HasProfile) return false;
        return definition != null && car?.AppliedDefinition?.Id == definition.Id;
    }

    /// <summary>Adds the dirt of a distance, and the rust that creeps into scratches. Returns how much came on.</summary>
    public static float Weather(ref VehicleWearSettings wear, float km)
    {
        float change = 0;
        // The index is cast to VehicleWearRegion, so the weights must keep that enum's order.
        for (int index = 0; index < DirtRegionWeight.Length; index++)
        {
            var before = wear.Get((VehicleWearRegion)index);
            float dirt = km * DirtRegionWeight[index] * DirtPerKm;
            // Rust creeps up to the scratches but not past them. With scratches 0.5 and rust 0.2,
            // 10 km bring 10 × 0.5 × 0.028 = 0.14, under the 0.3 still open. Where rust already
            // exceeds the scratches, nothing is added.
            float rust = Math.Max(Math.Min(km * before.Scratches * RustPerKmAtFullScratches, before.Scratches - before.Rust), 0);
            wear.Set((VehicleWearRegion)index, new VehicleWearAmounts(before.Dirt + dirt, before.Scratches, before.Rust + rust));
            change += dirt + rust;
        }
        return change;
    }

    protected override void OnCreate()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Rebind;
        game?.StateChanged += OnStateChanged;
    }

    protected override void OnDestroy()
    {
        // Takes the place of the base method, which only unbinds: the wear has to be stored as
        // well.
        Release();
        game?.ContentSpawned -= Rebind;
        game?.StateChanged -= OnStateChanged;
    }

    protected override void OnPause(bool paused)
    {
        if (paused) Persist();
    }

    protected override void OnFrame()
    {
        // Running is not asked, so SetRunning has no effect on this tracker.
        if (Car == null || !FinishLineTrigger.IsRunUnderWay) return;
        // A car that stands still covers 0 km and leaves unsaved as it was, so nothing is written
        // for it.
        if (Time.Frame * Car.ActualSpeed / 1000 is > 0 and var km)
        {
            RunKm += km;
            unappliedChange += Weather(ref wear, km);
            unsaved = true;
        }
        if (WallDamage.IsGrinding(Car)) Scratch(Car.WallContactPoint, Time.Frame * ScratchPerScrapeSecond);

        // The five weights add up to 4.6, so a car without scratches gains about 0.032 per km and
        // is redrawn roughly every 125 metres.
        if (unappliedChange < ApplyThreshold || Time.UnscaledNow < nextApply) return;
        (unappliedChange, nextApply) = (0, Time.UnscaledNow + ApplyInterval);
        CarVisualCustomizationApplicator.ApplyWear(Car, wear);
    }

    protected override void OnWallHit(float side, float severity)
    {
        if (severity < MinScratchSeverity || !FinishLineTrigger.IsRunUnderWay) return;
        // A severity of 0.5 has a force of 0.25 and scratches 0.012 + 0.068 × 0.25 = 0.029.
        Scratch(WallDamage.HitPoint(Car, side), Maths.Lerp(ScratchPerGraze, ScratchPerSlam, WallDamage.Force01(severity)));
    }

    // A run that is left before its end goes back to loading: the garage must find the wear there, or it would come back after a wash.
    void OnStateChanged(GameState state)
    {
        if (state != GameState.Racing) Persist();
    }

    void Scratch(Vector3 worldPoint, float amount)
    {
        if (amount <= 0) return;
        WallDamage.Scratch(ref wear, Car.Node.PointToLocal(worldPoint), amount);
        unsaved = true;
        // Adds the whole threshold, so even a faint scratch shows at the next redraw that the
        // interval allows.
        unappliedChange += ApplyThreshold;
    }

    void Rebind()
    {
        // Must come before Eligible, which overwrites owned and definition: the old wear would
        // otherwise be stored under the new car.
        Release();
        if (!Eligible(game.PlayerCar, out owned!, out definition!)) return;
        using (CarLoadoutKey.Use(owned)) wear = GarageCustomizationStore.GetVehicleWear(definition);
        RunKm = unappliedChange = 0;
        Bind(game.PlayerCar);
    }

    void Release()
    {
        Persist();
        Bind(null);
    }

    /// <summary>
    /// Clearing the flag lets the pause, the state change and the release all call this, while one
    /// change is written once.
    /// </summary>
    void Persist()
    {
        if (!unsaved) return;
        unsaved = false;
        using (CarLoadoutKey.Use(owned)) GarageCustomizationStore.SetVehicleWear(definition, wear);
    }
}
