/*
 * Holds camber, offset, body drop and wheel size for the front and rear axle separately.
 * WheelScale, WheelWidth and BodyDrop treat the axles as one: they read the larger value and write
 * both. The setters store what they are given, without the limits of StanceTuning, and Normalized
 * fills in sizes left at 0. As this is a mutable struct, a setter called on a copy doesn't reach
 * the stance it came from.
 */
namespace Vantor.Data;

/// <summary>How a car's wheels sit, axle by axle. A scale or width of 0 has not been set.</summary>
public record struct StanceSettings
{
    public float FrontCamber, RearCamber;    // degrees, 0 or less
    public float FrontOffset, RearOffset;    // metres outwards
    public float FrontBodyDrop, RearBodyDrop;    // metres
    public float FrontWheelScale, RearWheelScale;
    public float FrontWheelWidth, RearWheelWidth;

    /// <summary>
    /// Not the same as default(StanceSettings), whose scales and widths are 0 and so count as not
    /// set.
    /// </summary>
    public static StanceSettings Default =>
        new() { WheelScale = StanceTuning.StockWheelScale, WheelWidth = StanceTuning.DefaultWheelWidth };

    public float WheelScale
    {
        // With one axle unset, the larger value is the one that was set: 0 and 1.1 give 1.1.
        readonly get => Math.Max(FrontWheelScale, RearWheelScale);
        set => FrontWheelScale = RearWheelScale = value;
    }

    public float WheelWidth
    {
        readonly get => Math.Max(FrontWheelWidth, RearWheelWidth);
        set => FrontWheelWidth = RearWheelWidth = value;
    }

    public float BodyDrop
    {
        readonly get => Math.Max(FrontBodyDrop, RearBodyDrop);
        set => FrontBodyDrop = RearBodyDrop = value;
    }

    /// <summary>
    /// Compares the raw fields, so a front scale of 0.95 and an unset rear count as uneven, though
    /// Normalized makes them equal.
    /// </summary>
    public readonly bool IsEven => Maths.Approximately(FrontCamber, RearCamber)
        && Maths.Approximately(FrontOffset, RearOffset)
        && Maths.Approximately(FrontBodyDrop, RearBodyDrop)
        && Maths.Approximately(FrontWheelScale, RearWheelScale)
        && Maths.Approximately(FrontWheelWidth, RearWheelWidth);

    /// <summary>An axle without a scale or width takes the other's, and failing that the stock one.</summary>
    public readonly StanceSettings Normalized()
    {
        // Stock only if both axles are unset: front 0 and rear 1.1 give 1.1 for both. Scales
        // aren't clamped here but widths are: 0 and 1.3 become 1.1 on both axles.
        float scale = WheelScale > 0 ? WheelScale : StanceTuning.StockWheelScale;
        return this with
        {
            FrontWheelScale = FrontWheelScale > 0 ? FrontWheelScale : scale,
            RearWheelScale = RearWheelScale > 0 ? RearWheelScale : scale,
            FrontWheelWidth = StanceTuning.ResolveWheelWidth(FrontWheelWidth > 0 ? FrontWheelWidth : RearWheelWidth),
            RearWheelWidth = StanceTuning.ResolveWheelWidth(RearWheelWidth > 0 ? RearWheelWidth : FrontWheelWidth),
        };
    }

    public readonly float CamberFor(bool front) => front ? FrontCamber : RearCamber;

    public readonly float OffsetFor(bool front) => front ? FrontOffset : RearOffset;

    public readonly float BodyDropFor(bool front) => front ? FrontBodyDrop : RearBodyDrop;

    public readonly float WheelScaleFor(bool front) => front ? FrontWheelScale : RearWheelScale;

    public readonly float WheelWidthFor(bool front) => front ? FrontWheelWidth : RearWheelWidth;

    /// <summary>
    /// The conditional picks a field by reference, so the assignment writes to the field itself.
    /// </summary>
    public void SetCamber(bool front, float value) => (front ? ref FrontCamber : ref RearCamber) = value;

    public void SetOffset(bool front, float value) => (front ? ref FrontOffset : ref RearOffset) = value;

    public void SetBodyDrop(bool front, float value) => (front ? ref FrontBodyDrop : ref RearBodyDrop) = value;

    public void SetWheelScale(bool front, float value) => (front ? ref FrontWheelScale : ref RearWheelScale) = value;

    public void SetWheelWidth(bool front, float value) => (front ? ref FrontWheelWidth : ref RearWheelWidth) = value;
}
