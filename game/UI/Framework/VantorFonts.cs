using Vantor.UI.Widgets;

namespace Vantor.UI.Framework;

/// <summary>The game's two faces, for labels that code builds. All text is distance fields, so each has two names.</summary>
public static class VantorFonts
{
    public static Font? ExtraBoldSdf => field = field.OrNull() ?? Assets.Load<Font>(ArcadeText.LegacyDefaultFontResourcePath);
    public static Font? TechnicalSdf => field = field.OrNull() ?? Assets.Load<Font>("Fonts/Kanit-Regular SDF");
    public static Font? ExtraBold => ExtraBoldSdf;
    public static Font? Technical => TechnicalSdf;
}
