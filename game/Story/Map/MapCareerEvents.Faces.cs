using Vantor.Data;

namespace Vantor.Story;

// Whose face an event's pin and card show: the rival's for a race, else that of whoever brings it up.
public static partial class MapCareerEvents
{
    public static bool IsRaceKind(MapEventKind kind) => kind
        is MapEventKind.Sprint or MapEventKind.Practice or MapEventKind.Drift
        or MapEventKind.Battle or MapEventKind.TimeTrial or MapEventKind.DriftScore;

    public static BotDriverDefinition FirstNamedOpponent(MapEventDefinition pin)
    {
        if (pin == null || !IsRaceKind(pin.Kind)) return null;
        for (int slot = 0; slot < pin.Opponents?.Count; slot++)
        {
            if (MapEventDefinition.NamesDriver(pin.Opponents[slot]) && DriverByAssetName(pin.Opponents[slot]) is { } driver) return driver;
        }
        return null;
    }

    public static bool RacesLocal(MapEventDefinition pin) =>
        pin?.Opponents is { Count: > 0 } && IsRaceKind(pin.Kind) && FirstNamedOpponent(pin) == null;

    public static CharacterDefinition FaceCharacter(MapEventDefinition pin)
    {
        if (FirstNamedOpponent(pin) is { } rival) return CastFor(rival);
        return RacesLocal(pin) ? null : ContentRegistry.GetCharacterById(pin?.SpeakerId);
    }

    public static BotDriverDefinition FaceDriver(MapEventDefinition pin) => FirstNamedOpponent(pin) ?? FaceCharacter(pin)?.Driver;

    /// <summary>A character's further sheets begin with the name of their own, such as "DeroduCup".</summary>
    public static CharacterDefinition CastFor(BotDriverDefinition sheet)
    {
        if (sheet == null) return null;
        CharacterDefinition byPrefix = null;
        foreach (var character in ContentRegistry.Characters)
        {
            if (character.Driver == sheet) return character;
            if (character.Driver != null && sheet.Name.StartsWith(character.Driver.Name, StringComparison.Ordinal)) byPrefix ??= character;
        }
        return byPrefix;
    }

    public static BotDriverDefinition DriverByAssetName(string name) =>
        Ids.FirstWith(ContentRegistry.BotDrivers, name, driver => driver.Name) ?? ContentRegistry.GetBotDriverById(name);
}
