/*
 * Builds the text by which car pictures are told apart and shared. The request's constructor calls
 * Of as its last step; Of appends the car's own segments first, then those of the request, into
 * one StringBuilder that lives only for that call. The leading segments have fixed places and
 * fallback words, while later ones carry a tag and are mostly left out at their usual value, so
 * the order of the appends is part of the key.
 */
using System.Globalization;
using System.Text;
using Vantor.Car.Decals;

namespace Vantor.Car.Preview;

/// <summary>Spells out everything in a request that changes its picture.</summary>
sealed class CarPreviewKey
{
    readonly StringBuilder text = new(112);

    public static string Of(in CarPreviewRequest request)
    {
        var key = new CarPreviewKey();
        if (request.Car != null) key.AddCar(request);
        key.AddIf(request.BodyState != null, $"|b{request.BodyState}");
        key.AddIf(request.FabricationState != null, $"|fb{request.FabricationState}");
        key.AddIf(request.Detail > 0, $"|d{request.Detail}");
        key.AddIf(request.Stage.IsSet, $"|stg{request.Stage.Key}");
        key.AddIf(request.ExhaustFinish != null, $"|xf{(int?)request.ExhaustFinish}");
        // Raising the version changes the key of showroom and staged requests only; a plain
        // request keeps its own.
        key.AddIf(request.Showroom || request.Stage.IsSet, $"|rv{CarPreviewRequest.StageReflectionVersion}");
        return key.text.ToString();
    }

    /// <summary>
    /// Fixes three decimals and the invariant culture, so 0.1231 and 0.1234 both give 0.123 and
    /// share a picture, whatever decimal sign the player's system uses.
    /// </summary>
    static string Numbers(string between, params float[] values) =>
        string.Join(between, values.Select(value => value.ToString("F3", CultureInfo.InvariantCulture)));

    static string Colour(Color c) => FormattableString.Invariant($"{c.R}:{c.G}:{c.B}:{c.A}|");

    /// <summary>
    /// The segment is built before the test, so its arguments must cope with a missing part even
    /// when it is not wanted, as request.Exhaust?.Id does.
    /// </summary>
    void AddIf(bool wanted, string segment)
    {
        if (wanted) text.Append(segment);
    }

    void AddCar(in CarPreviewRequest request)
    {
        var (look, angle) = (request.Customization, request.Angle);
        text.Append($"{request.Car.Id}|{request.Wheel?.Id ?? "stock"}|");
        AddPaint(look);
        AddStance(look.Stance, look.Tires.Resolved());
        // A default angle reads as hero|0.000|0.000|1.000, the same as CarPreviewAngle.Default,
        // because its zero distance scale is read as 1.
        text.Append($"{angle.Id ?? "hero"}|{Numbers("|", angle.YawOffset, angle.PitchOffset, angle.DistanceScale)}");
        AddIf(angle.Mirrored, "|m");
        if (request.Decals != null) text.Append($"|d{CarDecalApplicator.Fingerprint(request.Decals)}");
        if (look.Wear.HasAnyWear) AddWear(look.Wear);
        AddIf(request.Exhaust != null, $"|e{request.Exhaust?.Id}");
        // With an override, having no spoiler is written as |snone; without one nothing is
        // written, since the car's stock spoiler is fitted.
        AddIf(request.OverrideSpoiler, $"|s{request.Spoiler?.Id ?? "none"}");
        var (glow, glowColor) = look.Underglow;
        // The colour of a glow that is off stays out, so changing it keeps the picture.
        AddIf(glow.Enabled, $"|u{glow.Id}:{glowColor.Id}{Colour(glowColor.Color)}");
        AddHanger("f", look.Hangers.Front);
        AddHanger("r", look.Hangers.Rear);
        AddWeave("F", look.LightWeave.Front);
        AddWeave("R", look.LightWeave.Rear);
        AddPanels(look.PaintElements);
        AddIf(look.RimLip.Mode != RimLipMode.Factory, $"|rl{look.RimLip.FinishId}:{look.RimLip.ColorId}");
        var plate = look.LicensePlate;
        AddIf(!plate.IsFactory, $"|pl{plate.Text}:{plate.HideKana}:{plate.FrontPose.Format()}:{plate.RearPose.Format()}");
        AddIf(request.Showroom, "|set");
    }

    void AddPaint(in CarVisualCustomization look)
    {
        text.Append($"{look.PaintPreset.Id ?? "paint"}|{look.PaintColor.Id ?? "color"}|");
        AddIf(!string.IsNullOrEmpty(look.PaintPreset.ShiftColorId), $"shift:{look.PaintPreset.ShiftColorId}|");
        text.Append($"{look.RimFinish.Id ?? "rim-finish"}|{look.RimColor.Id ?? "rim-color"}|");
        text.Append(Colour(look.PaintColor.Color)).Append(Colour(look.RimColor.Color));
    }

    void AddStance(StanceSettings stance, TireSettings tires)
    {
        // Widths are resolved first, so two settings that come to the same width give the same
        // key.
        string wheels = Numbers(
            "|", stance.FrontCamber, stance.RearCamber, stance.FrontOffset, stance.RearOffset, stance.FrontBodyDrop, stance.RearBodyDrop,
            stance.FrontWheelScale, stance.RearWheelScale,
            StanceTuning.ResolveWheelWidth(stance.FrontWheelWidth), StanceTuning.ResolveWheelWidth(stance.RearWheelWidth));
        string sizes = Numbers(
            ":", tires.FrontWidthScale, tires.RearWidthScale, tires.FrontAspectRatioPercent, tires.RearAspectRatioPercent, tires.Stretch);
        text.Append($"{wheels}|{tires.CompoundId}:{sizes}:{tires.TreadPitch}|");
    }

    void AddWear(VehicleWearSettings wear)
    {
        text.Append("|w");
        // Needs no separator: the fixed decimals mark where each amount ends, as 0.5, 0.25 and 0
        // give 0.5000.2500.000.
        foreach (var amounts in VehicleWearSettings.RegionOrder.Select(wear.Get))
            text.Append(Numbers("", amounts.Dirt, amounts.Scratches, amounts.Rust));
        text.Append(Numbers("", wear.PatternSeed));
    }

    void AddHanger(string end, HangerSlotCustomization slot)
    {
        if (slot.Definition == null) return;
        text.Append($"|h{end}{slot.Definition.Id}:{slot.RingColor.Id}:{slot.StrapColor.Id}");
        AddIf(slot.LocalOffset != Vector3.Zero, $":{HangerPlacement.Format(slot.LocalOffset)}");
    }

    void AddWeave(string end, LightWeaveSelection weave) => AddIf(!weave.IsStock, $"|l{end}{weave.AnimationId}:{weave.ColorId}");

    /// <summary>
    /// A panel's own paint wins over following the body; a panel with neither writes nothing.
    /// </summary>
    void AddPanels(PaintElementSet panels)
    {
        foreach (var panel in PaintElementSet.Elements)
        {
            PaintColor paint = panels.Get(panel);
            if (panels.Has(panel)) text.Append($"|pe{(int)panel}:{panels.GetFinish(panel).Id}:{paint.Id}{Colour(paint.Color)}");
            else AddIf(panels.FollowsBody(panel), $"|pb{(int)panel}");
        }
    }
}
