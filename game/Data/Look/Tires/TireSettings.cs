/*
 * Holds a car's tyre choice: the compound's id and a width and aspect for each axle. For fills it
 * from a compound's defaults, and Resolved gives a version with an unset rear copied from the
 * front, sizes clamped and an unknown compound replaced by the first. The per-axle getters read
 * the raw fields, so an unset rear reads 0 unless Resolved ran first.
 */
namespace Vantor.Data;

/// <summary>The tyres on a car. A width or aspect of 0 has not been set.</summary>
public record struct TireSettings
{
    public string CompoundId;
    public float FrontWidthScale, RearWidthScale;    // of the rim's width
    public float FrontAspectRatioPercent, RearAspectRatioPercent;
    /// <summary>
    /// Resolved doesn't read this: it puts in TireTuning.DefaultStretch whatever is stored.
    /// </summary>
    public float Stretch;
    /// <summary>
    /// Resolved takes this from the compound again, so a stored value doesn't survive it.
    /// </summary>
    public int TreadPitch;

    public static TireSettings Default => For(TireCompoundCatalog.Default);

    public readonly TireCompound Compound => TireCompoundCatalog.GetById(CompoundId);

    public float WidthScale
    {
        // The front speaks for both axles, as an unset rear follows it in Resolved.
        readonly get => FrontWidthScale;
        set => FrontWidthScale = RearWidthScale = value;
    }

    public float AspectRatioPercent
    {
        readonly get => FrontAspectRatioPercent;
        set => FrontAspectRatioPercent = RearAspectRatioPercent = value;
    }

    /// <summary>
    /// A rear left at 0 beside a set front counts as uneven, even though Resolved would give it the
    /// front's value.
    /// </summary>
    public readonly bool IsEven =>
        Maths.Approximately(FrontWidthScale, RearWidthScale) && Maths.Approximately(FrontAspectRatioPercent, RearAspectRatioPercent);

    public static TireSettings For(TireCompound compound) => new()
    {
        CompoundId = compound.Id,
        WidthScale = compound.DefaultWidthScale,
        AspectRatioPercent = compound.DefaultAspect,
        Stretch = TireTuning.DefaultStretch,
        TreadPitch = compound.TreadPitch,
    };

    /// <summary>Everything set and within its limits. The rear follows the front where it has no value of its own.</summary>
    public readonly TireSettings Resolved() => new()
    {
        CompoundId = Compound.Id,
        FrontWidthScale = TireTuning.ClampWidthScale(FrontWidthScale),
        RearWidthScale = TireTuning.ClampWidthScale(RearWidthScale > 0 ? RearWidthScale : FrontWidthScale),
        FrontAspectRatioPercent = TireTuning.ClampAspect(FrontAspectRatioPercent),
        RearAspectRatioPercent = TireTuning.ClampAspect(RearAspectRatioPercent > 0 ? RearAspectRatioPercent : FrontAspectRatioPercent),
        Stretch = TireTuning.DefaultStretch,
        TreadPitch = TireTuning.ClampTreadPitch(Compound.TreadPitch),
    };

    public readonly float WidthScaleFor(bool front) => front ? FrontWidthScale : RearWidthScale;

    public readonly float AspectFor(bool front) => front ? FrontAspectRatioPercent : RearAspectRatioPercent;

    /// <summary>
    /// Setting the rear to 0 makes it follow the front again in Resolved.
    /// </summary>
    public void SetWidthScale(bool front, float value) => (front ? ref FrontWidthScale : ref RearWidthScale) = value;

    public void SetAspect(bool front, float value) => (front ? ref FrontAspectRatioPercent : ref RearAspectRatioPercent) = value;
}
