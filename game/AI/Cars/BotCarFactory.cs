/*
 * Turns a driver and a car model into an opponent's car on the track. Spawn instantiates the
 * model, has BuildAndDress fit parts and look, freezes the car and puts it on the road, and adds
 * the BotDriver last, when the car it is to drive is complete. The steps build on each other, so
 * their order matters.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.AI;

/// <summary>Makes an opponent: a built and dressed car that stands on the road, held, with its driver in it.</summary>
public static class BotCarFactory
{
    /// <param name="playerBuild">A car that is not the driver's own is the player's, with their parts and look.</param>
    public static BotDriver? Spawn(BotDriverDefinition? driver, CarDefinition? model, RaceTrackData? trackData, TrackDefinition track,
        Node? parent, float startDistance, RaceDifficultyProfile? difficulty, float lateralOffset = 0f, bool playerBuild = false)
    {
        // Without a driver, a model with a template or a road there is no opponent, and nothing
        // has been instantiated yet.
        if (driver == null || model is not { HasTemplate: true } || trackData?.Road.OrNull() is not { } road) return null;
        if (model.Model?.Instantiate<CarController_V2>(parent) is not { } car) return null;
        car.Node.Name = $"BotCar_{driver.DisplayName}";
        car.Enabled = true;
        car.Node.Get<CarJoystickDriver_V2>()?.Enabled = false;
        car.ApplyDefinition(model);
        car.ConfigurePerformanceContext(track, VehiclePerformanceModeResolver.ResolveCurrent());
        car.Node.FindInChildren<ProceduralEngineAudio>()?.ApplyPreset(model.engineAudio);
        BuildAndDress(car, driver, model, difficulty, playerBuild);

        // Only now, since the wheels that were fitted decide how high the car stands.
        car.SetFrozen(true);
        // The road comes first, since the start distance is measured along it.
        car.SetRoad(road);
        car.TeleportToDistance(startDistance, 0f, lateralOffset);

        CarVisuals? visuals = car.Node.Get<CarVisuals>();
        visuals?.SetHeadlightsOn(track == null || StoryRaceContext.ConditionsFor(track).LightsOn);
        visuals?.SetHeadlightGlowsVisible(false);
        CarEffects.Ensure(car);
        car.Node.Add<RivalDetail>();
        car.Node.Add<NitroWarning>();
        // Reaches only the sources that exist by now, so it follows the parts and the effects.
        SetSoundDistances(car.Node);

        BotDriver bot = car.Node.Add<BotDriver>();
        // The speed profile is read after BuildAndDress has applied the upgrades to this car.
        bot.Configure(driver, trackData.WithSpeedProfile(car.PersonalSpeedProfile), car, car, difficulty, seedSalt: 0);
        return bot;
    }

    /// <summary>
    /// Chooses one of three builds. The driver's own loadout wins even when playerBuild is set;
    /// then comes the player's build; any other car gets resolved parts and a stock look.
    /// </summary>
    static void BuildAndDress(
        CarController_V2 car, BotDriverDefinition driver, CarDefinition model, RaceDifficultyProfile? difficulty, bool playerBuild)
    {
        bool driversOwn = BotCarSetup.UsesAuthoredLoadout(driver, model), playersOwn = playerBuild && !driversOwn;
        // Stays in force until the method returns, so both the installed parts and the player's
        // look are read under this key.
        using var loadout = CarLoadoutKey.Use(playersOwn ? CarInventory.OfModel(model.Id) : null);
        var parts = playersOwn ? CarPerformanceStore.GetInstalled(model) : BotCarSetup.ResolveBuild(driver, model, difficulty);
        car.ApplyUpgrades(parts);
        if (driversOwn) BotCarDress.ApplyAuthoredLook(car, driver, model);
        else if (playersOwn) BotCarDress.ApplyPlayersLook(car, model);
        else DisplayCarDresser.Dress(car, CarPreviewRequest.ForStockCar(model, driver));
    }

    /// <summary>The engine and the tyres set their own.</summary>
    static void SetSoundDistances(Node car)
    {
        foreach (AudioSource source in car.FindAllInChildren<AudioSource>())
        {
            // A tyre source may sit anywhere below its tyre audio, but an engine source counts
            // only on the engine audio's own node.
            bool placed = source.Node.FindInParents<ProceduralTyreAudio>() != null || source.Node.Get<ProceduralEngineAudio>() != null;
            if (!placed) CarVoiceDistance.ApplyTo(source);
        }
        foreach (ProceduralTyreAudio tyres in car.FindAllInChildren<ProceduralTyreAudio>()) tyres.EnsurePlacementApplied();
    }
}
