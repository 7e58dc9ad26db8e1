/*
 * Holds the player's gauge layout, brightness and custom colour in Preferences, and works out
 * which theme to show. The stored settings are checked when read, then every setter of theirs
 * saves and raises Changed. The theme itself is not stored here: it comes from the preview or from
 * ActiveThemeResolver.
 */
namespace Vantor.Data;

public enum GaugeClusterLayout { SingleGauge }

public enum GaugeClusterTheme { IceBlue, TokyoAmber, JdmRed, NeonMint, VfdGreen, Custom, Stock }

/// <summary>How the player wants the gauges lit.</summary>
public static class GaugeClusterSettings
{
    public const string LayoutKey = "hud_gauge_layout_v1", BrightnessKey = "hud_gauge_brightness_v1";
    public const string CustomColorKey = "hud_gauge_custom_color_v1";

    const float DefaultBrightness = 0.92f, LeastBrightness = 0.55f;

    /// <summary>The order in which the garage steps through the themes.</summary>
    public static readonly GaugeClusterTheme[] CycleOrder =
    [
        GaugeClusterTheme.Stock, GaugeClusterTheme.IceBlue, GaugeClusterTheme.TokyoAmber, GaugeClusterTheme.JdmRed,
        GaugeClusterTheme.NeonMint, GaugeClusterTheme.VfdGreen,
    ];

    public static event Action Changed;

    /// <summary>Answers the theme that is fitted to the active car.</summary>
    public static Func<GaugeClusterTheme> ActiveThemeResolver { get; set; }

    /// <summary>
    /// The preview wins over the fitted theme, and Stock is used only while no resolver is set.
    /// </summary>
    public static GaugeClusterTheme Theme => PreviewTheme ?? ActiveThemeResolver?.Invoke() ?? GaugeClusterTheme.Stock;

    /// <summary>Shown in place of the fitted theme while the player browses; never stored.</summary>
    public static GaugeClusterTheme? PreviewTheme
    {
        get;
        set
        {
            // Setting the same theme again raises nothing; going back to null does, so the gauges
            // return to the fitted theme.
            if (field == value) return;
            field = value;
            NotifyChanged();
        }
    }

    public static GaugeClusterLayout Layout
    {
        // The upper bound is the last layout. With a single one the range is 0 to 0, so a stored 3
        // reads as SingleGauge; a new layout must move the bound.
        get => (GaugeClusterLayout)Math.Clamp(Preferences.GetInt(LayoutKey), 0, (int)GaugeClusterLayout.SingleGauge);
        set
        {
            Preferences.SetInt(LayoutKey, (int)value);
            SaveAndNotify();
        }
    }

    public static float Brightness
    {
        // Limited on reading as well as on writing, since the stored number may lie outside the
        // range: 0.3 reads as 0.55.
        get => LimitBrightness(Preferences.GetFloat(BrightnessKey, DefaultBrightness));
        set
        {
            Preferences.SetFloat(BrightnessKey, LimitBrightness(value));
            SaveAndNotify();
        }
    }

    public static Color CustomColor
    {
        // The text is stored without its # and without alpha, so both are put back here. The
        // fallback must not be the Custom theme, whose colour is read from this property and would
        // recurse without end.
        get => Color.TryParse("#" + Preferences.GetString(CustomColorKey), out Color stored)
            ? stored.WithAlpha(1f)
            : ThemeColor(GaugeClusterTheme.IceBlue);
        set
        {
            Preferences.SetString(CustomColorKey, value.ToHexRgb());
            SaveAndNotify();
        }
    }

    /// <summary>
    /// A change in the resolver's answer passes through no setter here, so listeners learn of it
    /// only when this is called.
    /// </summary>
    public static void NotifyChanged() => Changed.Raise();

    public static string ThemeName(GaugeClusterTheme theme) => theme switch
    {
        GaugeClusterTheme.IceBlue => "ICE BLUE",
        GaugeClusterTheme.TokyoAmber => "TOKYO AMBER",
        GaugeClusterTheme.JdmRed => "JDM RED",
        GaugeClusterTheme.NeonMint => "NEON MINT",
        GaugeClusterTheme.VfdGreen => "VFD GREEN",
        GaugeClusterTheme.Custom => "CUSTOM",
        GaugeClusterTheme.Stock => "STOCK",
        _ => "ILLUMINATION",
    };

    public static Color ThemeColor(GaugeClusterTheme theme) => theme switch
    {
        GaugeClusterTheme.IceBlue or GaugeClusterTheme.Stock => new Color(0.22f, 0.83f, 1f),
        GaugeClusterTheme.TokyoAmber => new Color(1f, 0.61f, 0.13f),
        GaugeClusterTheme.JdmRed => new Color(1f, 0.2f, 0.16f),
        GaugeClusterTheme.NeonMint => new Color(0.18f, 1f, 0.72f),
        GaugeClusterTheme.VfdGreen => new Color(0.39f, 1f, 0.31f),
        GaugeClusterTheme.Custom => CustomColor,
        _ => Color.Cyan,
    };

    public static string LayoutName(GaugeClusterLayout layout) => "SINGLE GAUGE";

    public static string LayoutDescription(GaugeClusterLayout layout) => "ONE RPM NEEDLE";

    internal static float LimitBrightness(float brightness) => Maths.Clamp(brightness, LeastBrightness, 1f);

    /// <summary>
    /// Call it after the new value is set, so that a listener reading the property sees that value.
    /// </summary>
    static void SaveAndNotify()
    {
        Preferences.Save();
        NotifyChanged();
    }
}
