/*
 * Keeps the ranges for camber, offset, wheel size and body drop, with the functions that bring a
 * value into them. Each of these first swaps a value that isn't finite for a usable one, since
 * comparisons can't bring a NaN into range. NeedsKitScale and NeedsKitWidth test a size against
 * the narrower range open to a car without a kit.
 */
namespace Vantor.Data;

/// <summary>The limits that every writer of a stance keeps to.</summary>
public static class StanceTuning
{
    public const float MinCamber = -12, MaxCamber = 0;    // degrees
    public const float MaxOffset = 0.2f;    // metres
    public const int OffsetSteps = 8;

    public const float MinWheelScale = 0.75f, StockWheelScale = 0.95f, MaxWheelScale = 1.25f;
    public const float MinWheelWidth = 0.8f, DefaultWheelWidth = 0.9f, MaxWheelWidth = 1.1f;

    // Beyond these a car needs its stance kit.
    public const float KitlessMinWheelScale = 0.85f, KitlessMaxWheelScale = 1.1f;
    public const float KitlessMinWheelWidth = 0.85f, KitlessMaxWheelWidth = 1;

    // Clearances, in metres.
    public const float AggressiveTuckExtra = 0.02f;
    public const float SafeGroundMargin = 0.015f;
    public const float MinSizingGroundClearance = 0.06f;
    public const float FallbackMaxBodyDrop = 0.06f;

    const float KitTolerance = 0.0001f;

    public static float ClampCamber(float camber) => Maths.Clamp(camber.OrIfNotFinite(0), MinCamber, MaxCamber);

    public static float ClampOffset(float offset) => Maths.Clamp(offset.OrIfNotFinite(0), 0, MaxOffset);

    /// <summary>
    /// Steps are 0.2 / 8 = 0.025 m: 0.06 gives 2.4, rounds to 2 and becomes 0.05.
    /// </summary>
    public static float SnapOffset(float offset) => MathF.Round(ClampOffset(offset) / MaxOffset * OffsetSteps) / OffsetSteps * MaxOffset;

    public static float ClampWheelScale(float scale) => Maths.Clamp(scale.OrIfNotFinite(StockWheelScale), MinWheelScale, MaxWheelScale);

    public static float ClampWheelWidth(float width) => Maths.Clamp(width.OrIfNotFinite(DefaultWheelWidth), MinWheelWidth, MaxWheelWidth);

    /// <summary>
    /// Zero means not set and gives 0.9, where the clamp alone would give 0.8.
    /// </summary>
    public static float ResolveWheelWidth(float width) => width <= 0 ? DefaultWheelWidth : ClampWheelWidth(width);

    /// <summary>
    /// The sign of the drop is ignored and a negative maximum allows none: -0.08 with a maximum of
    /// 0.06 gives 0.06.
    /// </summary>
    public static float ClampBodyDrop(float drop, float maximum) => Math.Min(Math.Abs(drop.OrIfNotFinite(0)), Math.Max(maximum, 0));

    /// <summary>
    /// The tolerance keeps a rounding error at 1.1 or 0.85 from asking for a kit. Pass a scale that
    /// has been set, as 0 counts as too small.
    /// </summary>
    public static bool NeedsKitScale(float scale) =>
        scale is > KitlessMaxWheelScale + KitTolerance or < KitlessMinWheelScale - KitTolerance;

    public static bool NeedsKitWidth(float width) =>
        width is > KitlessMaxWheelWidth + KitTolerance or < KitlessMinWheelWidth - KitTolerance;
}
