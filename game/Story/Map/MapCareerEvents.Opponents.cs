/*
 * Puts opponents on an event's grid with car, name, face and difficulty. AddOpponents goes through
 * the pin's slots and asks NamedDriver for each, which returns the listed driver or a generated
 * local. AddLocal and AddStranger add nameless drivers one at a time. The side-by-side grid is
 * applied after opponents are added, since it arranges those already in the config.
 */
using Vantor.AI;

namespace Vantor.Story;

// Fills an event's grid. Where a driver's sheet is missing, a local steps in.
public static partial class MapCareerEvents
{
    public static void AddLocal(RaceConfig config, string key, float difficulty01)
    {
        var driver = RaceConfigFactory.GeneratedLocal(key, 0, difficulty01, RaceConfigFactory.LocalRivalName);
        // Without a car there is nobody to add, and the grid stays as it was.
        if (driver?.PreferredCar is not { } car) return;
        AddStranger(config, driver, car, key).Difficulty = RaceDifficultyProfile.ForTier(difficulty01, RaceScriptShape.FrontRunner);
    }

    /// <summary>Puts a driver without a name on the grid. The key decides their face.</summary>
    internal static RaceOpponent AddStranger(RaceConfig config, BotDriverDefinition driver, CarDefinition car, string faceKey)
    {
        var opponent = RaceConfigFactory.AddMapOpponent(config, driver, car);
        (opponent.DisplayName, opponent.UnknownFace) = (RaceConfigFactory.LocalRivalName, DriverArtwork.UnknownFace(faceKey, 0));
        RaceConfigFactory.ApplySideBySideGrid(config);
        return opponent;
    }

    /// <summary>The key of one of a chase's locals.</summary>
    internal static string PackKey(string id, int slot) => slot == 0 ? id : $"{id}/{slot + 1}";

    static void AddOpponents(RaceConfig config, MapEventDefinition pin)
    {
        // An event's own profile applies to all its opponents. Without one, each gets a profile
        // from the pin's difficulty and the shape of that driver's race arc.
        var profile = RaceDifficultyResolver.ForEvent(pin.Id);
        if (profile == null) Log.Warning($"[MapEvent] {pin.Id}: no race profile in RaceDifficulty, racing its tier.");
        // There is at least one slot: an event without opponents gives max(0, 1) = 1 and so races
        // one local.
        for (int slot = 0; slot < Math.Max(pin.Opponents?.Count ?? 0, 1); slot++)
        {
            // A local may also come without a car; that slot is then left out.
            if (NamedDriver(pin, slot) is not { PreferredCar: not null } driver) continue;
            var opponent = RaceConfigFactory.AddMapOpponent(config, driver, driver.PreferredCar);
            bool named = MapEventDefinition.NamesDriver(pin.Opponents?.ElementAtOrDefault(slot));
            opponent.DisplayName = named ? driver.DisplayName : RaceConfigFactory.LocalRivalName;
            // The slot is part of the key, so the locals of one event are told apart.
            opponent.UnknownFace = named ? null : DriverArtwork.UnknownFace(pin.Id, slot);
            opponent.Difficulty =
                profile ?? RaceDifficultyProfile.ForTier(pin.Difficulty01, RaceDifficultyProfile.ShapeForArc(driver.RaceArc));
        }
        RaceConfigFactory.ApplySideBySideGrid(config);
    }

    static BotDriverDefinition? NamedDriver(MapEventDefinition pin, int slot)
    {
        string? entry = pin.Opponents?.ElementAtOrDefault(slot);
        if (MapEventDefinition.NamesDriver(entry))
        {
            var driver = DriverByAssetName(entry);
            // A sheet without a car cannot race, so it falls through to a local just like a
            // missing one, but is logged as an error.
            if (driver?.PreferredCar != null) return driver;
            if (driver != null) Log.Error($"[MapEvent] {pin.Id}: driver sheet '{entry}' has no car, racing a local instead.");
            else Log.Warning($"[MapEvent] {pin.Id}: no driver sheet '{entry}', racing a local instead.");
        }
        // The key is built from event and slot, such as "x/0" and "x/1", so it is the same each
        // time the event is built. Clamping keeps the difficulty from 0 to 1.
        return RaceConfigFactory.GeneratedLocal($"{pin.Id}/{slot}", 0, Maths.Clamp01(pin.Difficulty01), RaceConfigFactory.LocalRivalName);
    }
}
