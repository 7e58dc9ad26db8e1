using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Data;
using Vantor.Rendering;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Puts a car on a road, dressed, lit and ready to drive.</summary>
public static class CarSpawner
{
    /// <summary>Free runs are driven on the street tune, the first build that has nitro.</summary>
    const int StreetTune = 1;
    const string SmokeTune = "Effects/TyreSmoke";

    public static CarController_V2 Spawn(CarDefinition definition, TrackDefinition track, RaceTrack road)
    {
        CarController_V2 car = definition.Model.Instantiate<CarController_V2>();
        car.ApplyDefinition(definition);
        car.ConfigurePerformanceContext(track, VehiclePerformanceMode.TimeAttack);
        car.ApplyCompetitiveUpgrades(CarUpgradePlan.For(definition).InstalledAt(StreetTune), []);
        PlayerCarLook.ApplySaved(car, definition);
        car.SetRoad(road);
        AddEffects(car.Node);
        return car;
    }

    public static void ApplyConditions(CarController_V2 car, TrackConditions conditions)
    {
        car.SetWetness(conditions.IsRaining ? 1f : 0f);
        car.Node.Get<CarVisuals>()?.SetHeadlightsOn(conditions.LightsOn);
    }

    /// <summary>Holds it at a distance along its road, with a fresh tank of nitro, until it is unfrozen.</summary>
    public static void PlaceAtStart(CarController_V2 car, float distance, float lateral)
    {
        car.SetFrozen(true);
        car.TeleportToDistance(distance, speedMs: 0f, lateral);
        car.BeginNitroRace();
    }

    static void AddEffects(Node car)
    {
        car.Add<CarGroundShadowController>();
        car.Add<RearLightGroundGlowController>();
        car.Add(Definitions.Fill(new SimpleTyreSmoke(), Assets.Load<DataAsset>(SmokeTune).Text, SmokeTune));
        car.Add<TyreMarkController>();
        car.FindInChildren<VantorHeadlightEmitter>()?.Node.Add<CorneringBeam>();
    }
}
