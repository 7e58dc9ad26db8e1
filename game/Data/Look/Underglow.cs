/*
 * Defines what the light under a car can look like, as a style paired with a colour. Stored ids go
 * into UnderglowCustomization.FromIds, which looks each one up in its own catalog and passes that
 * catalog's default as the fallback. Both catalogs are fixed tables whose first entry is the
 * default, so the order of the rows matters as well as their contents.
 */
namespace Vantor.Data;

/// <summary>How the light under a car shines. It pulses by <c>PulseAmount</c>, 0 to 1, <c>PulseSpeed</c> times a second.</summary>
public readonly record struct UnderglowPreset(
    string Id, string DisplayName, bool Enabled, float Intensity, float Spread, float PulseAmount, float PulseSpeed) : IIdentified;

/// <summary>The light under one car.</summary>
public readonly record struct UnderglowCustomization(UnderglowPreset Preset, PaintColor Color)
{
    /// <summary>
    /// The default preset has Enabled false and zero intensity. The colour is still a real one, so
    /// switching to another preset alone gives a visible light.
    /// </summary>
    public static UnderglowCustomization Off => new(UnderglowPresetCatalog.Default, UnderglowColorCatalog.Default);

    public static UnderglowCustomization FromIds(string? presetId, string? colorId) =>
        new(UnderglowPresetCatalog.GetById(presetId), UnderglowColorCatalog.GetById(colorId));
}

/// <summary>The styles of underglow; the first is none at all.</summary>
public static class UnderglowPresetCatalog
{
    /// <summary>
    /// The off row must stay first, because Default takes index 0 and both Off and the id lookup
    /// lean on it. As a worked row, breathe pulses by 0.45 at 0.65 times a second, about one and a
    /// half seconds a cycle.
    /// </summary>
    static readonly UnderglowPreset[] Presets =
    [
        new("off", "Off", false, 0, 0, 0, 0),
        new("street", "Street Glow", true, 1.05f, 0.28f, 0, 0),
        new("show", "Show Glow", true, 1.55f, 0.42f, 0, 0),
        new("pulse", "Night Pulse", true, 1.35f, 0.36f, 0.32f, 1.8f),
        new("breathe", "Slow Breathe", true, 1.2f, 0.34f, 0.45f, 0.65f),
    ];

    public static IReadOnlyList<UnderglowPreset> All => Presets;
    public static UnderglowPreset Default => Presets[0];

    public static UnderglowPreset GetById(string? id) => Ids.Find(Presets, id, Default);
}

/// <summary>The colours of underglow.</summary>
public static class UnderglowColorCatalog
{
    static readonly PaintColor[] Colors =
    [
        new("neon-cyan", "Shuto Cyan", new(0.03f, 0.88f, 1)),
        new("neon-blue", "Midnight Blue", new(0.08f, 0.3f, 1)),
        new("neon-violet", "Electric Violet", new(0.55f, 0.08f, 1)),
        new("neon-magenta", "Hot Magenta", new(1, 0.03f, 0.72f)),
        new("neon-red", "Redline", new(1, 0.025f, 0.04f)),
        new("neon-orange", "Vantor Amber", new(1, 0.23f, 0.015f)),
        new("neon-yellow", "Ion Yellow", new(1, 0.82f, 0.02f)),
        new("neon-lime", "Acid Lime", new(0.42f, 1, 0.02f)),
        new("neon-green", "Signal Green", new(0.01f, 1, 0.25f)),
        new("neon-white", "Ice White", new(0.72f, 0.9f, 1)),
    ];

    public static IReadOnlyList<PaintColor> All => Colors;
    public static PaintColor Default => Colors[0];

    /// <summary>
    /// The finish id is ignored: each finish gets the same full list of colours.
    /// </summary>
    public static IReadOnlyList<PaintColor> PaletteFor(string finishId) => Colors;

    public static PaintColor GetById(string? id) => Ids.Find(Colors, id, Default);
}
