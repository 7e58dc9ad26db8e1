namespace Vantor.Rendering;

public enum ArcadeTextEffect { LayeredArcade, ChromeBevel, ChromeGold }

/// <summary>One line of arcade lettering for <see cref="ArcadeTextRenderer"/> to paint.</summary>
public sealed class ArcadeTextStyle
{
    public ArcadeTextEffect Effect;
    public string Text = "VANTOR";

    /// <summary>The font size in pixels of the finished picture.</summary>
    public float FontPixelSize = 200f;

    /// <summary>Negative leans the tops to the right.</summary>
    public float SlantDegrees = -12f;

    public float LetterSpacing = -1f;    // design pixels
    public bool DropShadow = true, Glow = true, OuterOutline = true, LightOutline = true, InnerOutline = true;
    public bool GradientFill = true, Shine = true, FineEdge = true;

    public ArcadeTextStyle Clone() => (ArcadeTextStyle)MemberwiseClone();
}
