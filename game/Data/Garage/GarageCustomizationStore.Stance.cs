/*
 * Stores how a car stands and what tyres it has. Stance values pass through WithinLimits on the
 * way in and out, so callers get limited values even from a save that holds others. Tyres are
 * spread over several number slots, with the compound's slot as the sign that tyres were chosen at
 * all; without it the others are not read. Both tyre setters resolve the settings and write them
 * through WriteTires, which reports whether a save is needed.
 */
using Slots = Vantor.Data.GarageSlots;

namespace Vantor.Data;

public static partial class GarageCustomizationStore
{
    /// <summary>Saves from before the axles could differ have no rear slots; the rear then follows the front.</summary>
    public static StanceSettings GetStanceSettings(CarDefinition? car)
    {
        float drop = GetFloatSlotValue(car, Slots.BodyDrop);
        float width = GetFloatSlotValue(car, Slots.WheelWidth);
        // A scale of zero or less counts as not set, since a wheel cannot have that size.
        float scale = Number(car, Slots.WheelScale) is > 0 and var front ? front : StanceTuning.StockWheelScale;
        // For the rear, drop and width fall back only when their slot is missing, so a stored 0
        // stays 0 beside a front drop of 0.05. Scale also falls back at 0: a front of 1.05 and a
        // rear of 0 give 1.05 for both, before the limits.
        return WithinLimits(new()
        {
            FrontCamber = GetFloatSlotValue(car, Slots.FrontCamber),
            RearCamber = GetFloatSlotValue(car, Slots.RearCamber),
            FrontOffset = GetFloatSlotValue(car, Slots.FrontOffset),
            RearOffset = GetFloatSlotValue(car, Slots.RearOffset),
            FrontBodyDrop = drop,
            RearBodyDrop = Number(car, Slots.RearBodyDrop) ?? drop,
            FrontWheelScale = scale,
            RearWheelScale = Number(car, Slots.RearWheelScale) is > 0 and var rear ? rear : scale,
            FrontWheelWidth = width,
            RearWheelWidth = Number(car, Slots.RearWheelWidth) ?? width,
        });
    }

    /// <summary>
    /// Writes the rear slots too, even when they equal the front. After the first call the rear no
    /// longer follows a front slot that is changed alone.
    /// </summary>
    public static void SetStanceSettings(CarDefinition? car, StanceSettings stance)
    {
        stance = WithinLimits(stance);
        SetFloatSlotValue(car, Slots.FrontCamber, stance.FrontCamber);
        SetFloatSlotValue(car, Slots.RearCamber, stance.RearCamber);
        SetFloatSlotValue(car, Slots.FrontOffset, stance.FrontOffset);
        SetFloatSlotValue(car, Slots.RearOffset, stance.RearOffset);
        SetFloatSlotValue(car, Slots.BodyDrop, stance.FrontBodyDrop);
        SetFloatSlotValue(car, Slots.RearBodyDrop, stance.RearBodyDrop);
        SetFloatSlotValue(car, Slots.WheelScale, stance.FrontWheelScale);
        SetFloatSlotValue(car, Slots.RearWheelScale, stance.RearWheelScale);
        SetFloatSlotValue(car, Slots.WheelWidth, stance.FrontWheelWidth);
        Store(car, Slots.RearWheelWidth, stance.RearWheelWidth);
    }

    public static TireSettings GetTireSettings(CarDefinition? car) => GetTireSettingsForKey(CarLoadoutKey.For(car)) ?? TireSettings.Default;

    public static void SetTireSettings(CarDefinition? car, TireSettings tires)
    {
        if (car == null) return;
        WriteTires(CarLoadoutKey.For(car), tires.Resolved());
        // Saves whether or not anything changed, unlike SetTireSettingsForKey.
        Save();
    }

    /// <summary>Stretch and tread pitch always come from the compound.</summary>
    public static TireSettings? GetTireSettingsForKey(string key)
    {
        // A missing slot gives 0, and Resolved then has the last word on the value.
        float NumberOf(string slotType) => GetSlotForKey(key, slotType, create: false)?.floatValue ?? 0;

        if (TextForKey(key, Slots.TireCompound) is not { Length: > 0 } compoundId) return null;
        return new TireSettings
        {
            CompoundId = compoundId,
            FrontWidthScale = NumberOf(Slots.TireWidth),
            RearWidthScale = NumberOf(Slots.RearTireWidth),
            FrontAspectRatioPercent = NumberOf(Slots.TireAspect),
            RearAspectRatioPercent = NumberOf(Slots.RearTireAspect),
        }.Resolved();
    }

    public static void SetTireSettingsForKey(string key, TireSettings tires)
    {
        tires = tires.Resolved();
        // Stock tyres are not written to a loadout that has no compound slot, so one that never
        // chose tyres stays that way. Once the slot exists they must be written, or the earlier
        // choice would remain.
        if (string.IsNullOrEmpty(key) || (IsStock(tires) && GetSlotForKey(key, Slots.TireCompound, create: false) == null)) return;
        if (WriteTires(key, tires)) Save();
    }

    /// <summary>
    /// Drop has only a lower bound here: -0.02 becomes 0, and a large drop passes unchanged.
    /// </summary>
    internal static StanceSettings WithinLimits(StanceSettings stance) => new()
    {
        FrontCamber = StanceTuning.ClampCamber(stance.FrontCamber),
        RearCamber = StanceTuning.ClampCamber(stance.RearCamber),
        FrontOffset = StanceTuning.ClampOffset(stance.FrontOffset),
        RearOffset = StanceTuning.ClampOffset(stance.RearOffset),
        FrontBodyDrop = Math.Max(stance.FrontBodyDrop, 0),
        RearBodyDrop = Math.Max(stance.RearBodyDrop, 0),
        FrontWheelScale = StanceTuning.ClampWheelScale(stance.FrontWheelScale),
        RearWheelScale = StanceTuning.ClampWheelScale(stance.RearWheelScale),
        FrontWheelWidth = StanceTuning.ResolveWheelWidth(stance.FrontWheelWidth),
        RearWheelWidth = StanceTuning.ResolveWheelWidth(stance.RearWheelWidth),
    };

    /// <summary>
    /// IsEven comes first because the single width and aspect values can stand for both axles only
    /// when front and rear are alike.
    /// </summary>
    static bool IsStock(TireSettings tires) => tires.IsEven
        && tires.CompoundId == TireSettings.Default.CompoundId
        && Maths.Approximately(tires.WidthScale, TireSettings.Default.WidthScale)
        && Maths.Approximately(tires.AspectRatioPercent, TireSettings.Default.AspectRatioPercent);

    /// <summary>Tells whether anything changed.</summary>
    static bool WriteTires(string key, TireSettings tires)
    {
        // The key must be one for which a slot can be created, as the result is used without a
        // null check. The callers turn away a null car or an empty key first.
        var compound = GetSlotForKey(key, Slots.TireCompound, create: true)!;
        bool changed = compound.optionId != tires.CompoundId;
        compound.optionId = tires.CompoundId;
        // The |= operator runs its right side whatever changed already is. With || the first
        // change would skip the remaining writes.
        changed |= SetFloatSlotValueForKey(key, Slots.TireWidth, tires.FrontWidthScale);
        changed |= SetFloatSlotValueForKey(key, Slots.RearTireWidth, tires.RearWidthScale);
        changed |= SetFloatSlotValueForKey(key, Slots.TireAspect, tires.FrontAspectRatioPercent);
        changed |= SetFloatSlotValueForKey(key, Slots.RearTireAspect, tires.RearAspectRatioPercent);
        // Stretch and tread pitch are stored as well, but GetTireSettingsForKey does not read them
        // back.
        changed |= SetFloatSlotValueForKey(key, Slots.TireStretch, tires.Stretch);
        changed |= SetFloatSlotValueForKey(key, Slots.TireTreadPitch, tires.TreadPitch);
        return changed;
    }
}
