using Vantor.Engine.UI;

namespace Vantor.Localization;

public enum TextRole { Display, Body, Dialogue, UI, Numeric, Telemetry, CompactChip, UserGenerated }

/// <summary>The fonts of one font pack, and how its script differs in size and spacing from the authored English.</summary>
public sealed class LocaleTypographyProfile : Asset
{
    const string StandardBackend = "standard";

    public string localeId = LocaleRegistry.English;
    public Font display, body, dialogue, userGenerated;
    public float scale = 1f, lineSpacing, characterSpacing;
    public bool allowCasing = true, rightToLeft;
    public string shapingBackend = StandardBackend;

    /// <summary>Scripts that need complex shaping are never ready: the program has no backend for it.</summary>
    public bool RendererReady => shapingBackend == StandardBackend;

    public Font Font(TextRole role) => role switch
    {
        TextRole.Display => display,
        TextRole.Dialogue => dialogue,
        TextRole.UserGenerated => userGenerated ?? UserTextFont.Font,
        _ => body,
    };
}
