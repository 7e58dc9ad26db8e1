/*
 * Keeps tyre sizes within limits: a value above zero is pulled into its range, while zero or less
 * counts as unset and gets the default.
 */
namespace Vantor.Data;

/// <summary>The limits of a tyre's size.</summary>
public static class TireTuning
{
    public const float MinWidthScale = 0.72f, DefaultWidthScale = 1, MaxWidthScale = 1.25f;
    public const float MinAspect = 20, DefaultAspect = 32, MaxAspect = 55;    // per cent
    public const float DefaultStretch = 1;
    public const int MinTreadPitch = 6, DefaultTreadPitch = 12, MaxTreadPitch = 28;
    public const float RimBiteFraction = 0.006f;    // how far the bead sits into the rim

    public static float ClampWidthScale(float value) => value > 0 ? Maths.Clamp(value, MinWidthScale, MaxWidthScale) : DefaultWidthScale;

    /// <summary>
    /// An aspect of 10 becomes 20, but 0 becomes 32, so data that leaves the field out still gets a
    /// normal tyre.
    /// </summary>
    public static float ClampAspect(float value) => value > 0 ? Maths.Clamp(value, MinAspect, MaxAspect) : DefaultAspect;

    public static int ClampTreadPitch(int value) => value < 1 ? DefaultTreadPitch : Maths.Clamp(value, MinTreadPitch, MaxTreadPitch);
}
