/*
 * Holds the fonts, spacing and shaping settings of one locale, picks the font for a role and tells
 * whether the chosen backend can be used.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Localization;

public enum TextRole { Display, Body, Dialogue, UI, Numeric, Telemetry, CompactChip, UserGenerated }

/// <summary>The fonts of one font pack, and how its script differs in size and spacing from the authored English.</summary>
public sealed class LocaleTypographyProfile : Asset
{
    const string StandardBackend = "standard", ShapingBackend = "harfbuzz";

    public string localeId = LocaleRegistry.English;
    public Font display, body, dialogue, userGenerated;
    public float scale = 1f, lineSpacing, characterSpacing;
    public bool allowCasing = true, rightToLeft;
    public string shapingBackend = StandardBackend;
    public ShapingFont shapingFont, shapingFallback;

    public bool UsesShaping => shapingBackend == ShapingBackend && shapingFont != null;
    /// <summary>
    /// A backend with any other name is not ready. NativeAvailable is asked last, so a profile that
    /// needs no shaping does not load the shaper.
    /// </summary>
    public bool RendererReady => shapingBackend == StandardBackend || UsesShaping && TextEngine.NativeAvailable;

    /// <summary>
    /// Only user text has a substitute; an unset display or dialogue font comes back as null, not
    /// as the body font.
    /// </summary>
    public Font? Font(TextRole role) => role switch
    {
        TextRole.Display => display,
        TextRole.Dialogue => dialogue,
        TextRole.UserGenerated => userGenerated ?? UserTextFont.Font,
        _ => body,
    };
}
