/*
 * Gives each colour word of a lamp's text its unlit look and its light. Being a record, it
 * compares by value, so shapes that name the same word share one zone in LampBaker.
 */
using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>What a shape on a lens can be made of: how it looks unlit and, if it has a bulb, what lights it.</summary>
public sealed record LensColour(
    uint Unlit, CarLightSignal Signal = CarLightSignal.Custom, uint Lit = 0, float Emission = 0, float Standby = 0)
{
    /// <summary>
    /// Entries with only an unlit colour keep an emission of 0 and so count as having no bulb.
    /// </summary>
    static readonly Dictionary<string, LensColour> ByName = new()
    {
        ["clear"] = new(0xE4EEF6, CarLightSignal.LowBeam, 0xFFF5D9, 8),
        ["strip"] = new(0xF0F6FF, CarLightSignal.DaytimeRunning, 0xE6F2FF, 4),
        ["fog"] = new(0xF5CF3A, CarLightSignal.DaytimeRunning, 0xFFD23C, 4),
        ["red"] = new(0xD9121E, CarLightSignal.Brake, 0xFF1410, 6.5f, Standby: 1.5f),
        ["stop"] = new(0x8E0D18, CarLightSignal.Brake, 0xFF1410, 6),
        ["amber"] = new(0xFA8A18, CarLightSignal.Turn, 0xFF7A0A, 6),
        ["reverse"] = new(0xE0E4E6, CarLightSignal.Reverse, 0xFFFFFF, 5),
        ["ruby"] = new(0x6E0A16),
        ["black"] = new(0x10131A),
        ["smoke"] = new(0x2C3542),
        ["silver"] = new(0xA4B0BE),
    };

    public bool HasBulb => Emission > 0;

    /// <summary>
    /// Looks up the statement's first word; an unknown one raises an error on that statement
    /// instead of falling back to a default.
    /// </summary>
    public static LensColour Of(CarStatement statement) =>
        ByName.GetValueOrDefault(statement.Word(0)) ?? throw statement.Error($"'{statement.Word(0)}' is no lens colour");
}
