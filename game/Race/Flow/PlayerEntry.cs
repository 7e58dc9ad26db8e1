/*
 * Settles which car the player drives in a run and puts it on the road. For picks the car from the
 * race config or the menu selection, and the record it returns tells whose it is: with neither
 * Starter nor Loaner set, it counts as the player's own. Spawn then instantiates the car and gives
 * it parts from Build, sound from TuneEngineSound and a look from Dress, with those two fields
 * deciding between the sources. The car is handed back frozen at the road's start distance.
 */
using Vantor.Audio;
using Vantor.Car;
using Vantor.Car.Decals;
using Vantor.Car.Look;
using Vantor.Story;
using Vantor.Track;
using Vantor.UI.Online;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>The car that the player takes into a run: their own, a starter on trial or a loaner, with its build and look.</summary>
public sealed record PlayerEntry(CarDefinition Definition, RaceConfig? Config, StarterCarOffer? Starter, BotDriverDefinition? Loaner)
{
    /// <summary>The build that everyone gets under equal performance: the first that has nitro.</summary>
    public const int StreetTuneStage = 1;

    /// <summary>
    /// Multiplies both the drive power and the pace of a starter, so each gets a factor of 0.7.
    /// </summary>
    const float StarterPace = 0.7f;

    public bool RacesOnEqualPerformance
    {
        get
        {
            bool records = Config == null && RecordsRaceContext.Active;
            // Has to come before the free-run test: a records run on the player's build in Timed
            // mode would otherwise count as a free run and get the stage 1 parts.
            if (records && RecordKey.ActiveRule == RecordRule.YourBuild) return false;
            bool freeRun = Config == null && !VersusContext.IsActive && !RankedContext.IsActive
                && SelectionState.SelectedGameMode is GameMode.Timed or GameMode.Drift;
            return freeRun || records || RankedBotCapture.IsArmed || Config is { IsRanked: true } or { IsDailyRace: true };
        }
    }

    /// <summary>The parts that the car goes like in this run.</summary>
    public IReadOnlyList<VehicleUpgradeDefinition> Build =>
        RacesOnEqualPerformance ? CarUpgradePlan.For(Definition).InstalledAt(StreetTuneStage) : InstalledParts;

    /// <summary>
    /// A starter has no upgrades, nor has a loaner without a generated build. Spawn passes this
    /// list beside Build, and the two differ only under equal performance.
    /// </summary>
    IReadOnlyList<VehicleUpgradeDefinition> InstalledParts =>
        Starter != null ? [] : Loaner != null ? Loaner.GeneratedBuild ?? [] : CarPerformanceStore.GetInstalled(Definition);

    public static PlayerEntry For(RaceConfig? config)
    {
        // A valid tutorial offer wins over a loaner car in the same config.
        if (config?.TutorialCarOffer is { IsValid: true } offer) return new(offer.Car, config, offer, null);
        // Without a dressed loadout Loaner stays null, so even a config's loaner car gets the
        // parts and look stored for its definition.
        BotDriverDefinition? loadout = config is { HasDressedLoaner: true } ? config.LoanerLoadout : null;
        return new(config?.LoanerCar ?? SelectionState.SelectedCar, config, null, loadout);
    }

    /// <summary>Stands the car, frozen, on the road's start line.</summary>
    /// <exception cref="RaceStartException">The car has no model.</exception>
    public CarController_V2 Spawn(TrackDefinition track, RaceTrack road, Node? parent)
    {
        CarController_V2 car = Definition?.Model?.Instantiate<CarController_V2>(parent) ?? throw RaceStartException.NoCar();
        car.ApplyDefinition(Definition);
        car.ConfigurePerformanceContext(track, VehiclePerformanceModeResolver.ResolveCurrent());
        car.ApplyCompetitiveUpgrades(Build, InstalledParts);
        if (Starter != null) car.ExternalDrivePowerMultiplier = car.ExternalPaceMultiplier = StarterPace;
        TuneEngineSound(car);
        Dress(car);
        car.Node.Get<CarVisuals>()?.SetHeadlightsOn(StoryRaceContext.ConditionsFor(track).LightsOn);
        car.SetFrozen(true);
        // The start distance is measured along the road, so the car needs its road before it can
        // be placed.
        car.SetRoad(road);
        car.TeleportToDistance(road.RaceStartDistance);
        CarEffects.Ensure(car);
        car.Node.Add<PlayerDetail>();
        return car;
    }

    void TuneEngineSound(CarController_V2 car)
    {
        if (car.Node.FindInChildren<ProceduralEngineAudio>() is not { } engine) return;
        engine.ApplyPreset(Definition.engineAudio);
        if (Starter != null)
            engine.SetForcedInductionProfile(car.ForcedInductionAudio with { stuTuTuEnabled = car.ForcedInductionAudio.IsTurbo });
        // Falls back to the selected muffler when there is no authored look, or when the look
        // names none.
        engine.SetMuffler(((AuthoredCarLook?)Starter ?? Loaner)?.ResolveMuffler(Definition)
            ?? SelectionState.GetSelectedMuffler(Definition));
    }

    void Dress(CarController_V2 car)
    {
        if (((AuthoredCarLook?)Starter ?? Loaner) is not { } look)
        {
            PlayerCarLook.ApplySaved(car, Definition);
            return;
        }
        WheelVisualApplicator.ApplyToCar(car, look.ResolveWheel(Definition), refreshTires: true);
        // A starter passes null as the exhaust finish; only a loaner brings one.
        ExhaustVisualApplicator.ApplyToCar(car, look.ResolveExhaust(Definition), Loaner?.ResolveExhaustFinish(Definition));
        SpoilerVisualApplicator.ApplyToCar(car, look.ResolveSpoiler(Definition));
        CarVisualCustomizationApplicator.ApplyAll(
            car, Starter?.ResolveVisualCustomization() ?? Loaner!.ResolveVisualCustomization(Definition));
        BodySculptApplicator.Apply(car.Node, look.BodyState);
        // Loaner is set here: look was not null and there is no Starter.
        if (Starter != null) Starter.ApplyDetails(car.Node);
        else CarDecalApplicator.Apply(car.Node, Loaner!.Decals);
    }
}
