/*
 * Chooses the character or driver who stands for an event. FirstNamedOpponent looks for a rival
 * whose sheet can be found, and the other methods build on its answer: FaceCharacter falls back to
 * the speaker, and FaceDriver to that character's driver.
 */
namespace Vantor.Story;

// Whose face an event's pin and card show: the rival's for a race, else that of whoever brings it up.
public static partial class MapCareerEvents
{
    /// <summary>
    /// Chase is not among them, so a chase shows its speaker's face, and its opponents are not
    /// listed in BeatenDrivers.
    /// </summary>
    public static bool IsRaceKind(MapEventKind kind) => kind
        is MapEventKind.Sprint or MapEventKind.Practice or MapEventKind.Drift
        or MapEventKind.Battle or MapEventKind.TimeTrial or MapEventKind.DriftScore;

    public static BotDriverDefinition? FirstNamedOpponent(MapEventDefinition pin)
    {
        if (pin == null || !IsRaceKind(pin.Kind)) return null;
        // With no opponent list the count is null, the comparison is false and the loop does not
        // run.
        for (int slot = 0; slot < pin.Opponents?.Count; slot++)
        {
            if (MapEventDefinition.NamesDriver(pin.Opponents[slot]) && DriverByAssetName(pin.Opponents[slot]) is { } driver) return driver;
        }
        return null;
    }

    /// <summary>The named rivals of every race that has been won on the map.</summary>
    public static IEnumerable<BotDriverDefinition?> BeatenDrivers => Definitions
        .Where(pin => IsRaceKind(pin.Kind) && pin.Opponents != null && IsDone(pin.Id))
        .SelectMany(pin => pin.Opponents.Where(MapEventDefinition.NamesDriver))
        .Select(DriverByAssetName);

    /// <summary>
    /// True when a race lists opponents but none of them leads to a driver sheet.
    /// </summary>
    public static bool RacesLocal(MapEventDefinition pin) =>
        pin?.Opponents is { Count: > 0 } && IsRaceKind(pin.Kind) && FirstNamedOpponent(pin) == null;

    public static CharacterDefinition? FaceCharacter(MapEventDefinition pin)
    {
        if (FirstNamedOpponent(pin) is { } rival) return DriverArtwork.CharacterFor(rival);
        // Null for such a race, as the speaker is not the one being raced.
        return RacesLocal(pin) ? null : ContentRegistry.GetCharacterById(pin?.SpeakerId);
    }

    public static BotDriverDefinition? FaceDriver(MapEventDefinition pin) => FirstNamedOpponent(pin) ?? FaceCharacter(pin)?.Driver;

    /// <summary>
    /// The asset name is tried before the id, so event data may use either.
    /// </summary>
    public static BotDriverDefinition? DriverByAssetName(string? name) =>
        Ids.FirstWith(ContentRegistry.BotDrivers, name, driver => driver.Name) ?? ContentRegistry.GetBotDriverById(name);
}
