/*
 * Draws the panel from its settings. Sync is the one entry: it clamps the current stance, sets
 * sliders and readouts, then the kit offer, the tabs and the plate's target size, towards which
 * OnLateFrame eases the plate. Sliders are set without notice, since a notice would come back as
 * an edit and call Sync again. The drop readings depend on limits, which must be solved before
 * Sync runs.
 */
using Vantor.Car.Look;
using Vantor.UI.Framework;
using static System.FormattableString;

namespace Vantor.UI.Garage;

public sealed partial class GarageStancePanel
{
    const float TryOnShade = 0.4f, LockedTabAlpha = 0.4f, PlateBottomPadding = 24f, TryOnTagGap = 14f;
    const float LeastDrop = 0.0005f, LastMarkedShare = 0.995f, SlammedPercent = 101f;

    static readonly Color SlammedFill = new(1f, 0.55f, 0.18f);

    [Authored] Text wheelSizeValue, wheelWidthValue, bodyDropValue, offsetValue, camberValue, tireWidthValue, tireProfileValue;
    [Authored] Text tireSizeValue;
    [Authored] UiRect plate, safeMark;
    [Authored] Graphic dropFill;
    [Authored] Color dropFillColor = new(0.35f, 0.85f, 1f);
    [Authored] Graphic[] tryOnDarkened = [];

    float? plateHome;
    float plateTop, plateHeight;

    /// <summary>
    /// The stricter axle in scope decides: safe drops of 0.06 and 0.05 under ceilings of 0.10 give
    /// 0.6 and 0.5, so the result is 0.5. An axle that can hardly drop counts as 1 and does not
    /// hold the other back.
    /// </summary>
    float SafeShare => Axles.Min(front => DropCeiling(front) > LeastDrop ? Maths.Clamp01(SafeCeiling(front) / DropCeiling(front)) : 1f);

    float DropCeiling(bool front) => Math.Max(0f, front ? limits.FrontMaxBodyDrop : limits.RearMaxBodyDrop);

    float SafeCeiling(bool front) => Math.Max(0f, front ? limits.FrontSafeBodyDrop : limits.RearSafeBodyDrop);

    float SafePercent(StanceSettings stance, bool front)
    {
        float drop = stance.BodyDropFor(front), safe = SafeCeiling(front);
        // A drop of 0.09 with 0.06 safe gives 150. Where no drop is safe, the division is avoided
        // and a real drop gives 101, just enough to read as slammed.
        return safe > LeastDrop ? MathF.Round(drop / safe * 100f) : drop > LeastDrop ? SlammedPercent : 0f;
    }

    protected override void OnLateFrame()
    {
        plate.Position = plate.Position.WithY(MenuMotion.Grow(plate.Position.Y, plateTop));
        plate.Height = MenuMotion.Grow(plate.Height, plateHeight);
    }

    /// <summary>
    /// Axles whose texts agree share one value, so 1.001 and 1.004 read "1.00x", while different
    /// ones read "1.00x / 1.05x".
    /// </summary>
    string Readout(Func<bool, string> ofAxle) => string.Join(" / ", Axles.Select(ofAxle).Distinct());

    void Sync()
    {
        StanceSettings stance = Clamped(Current);
        ShowStance(stance);
        ShowDrop(stance);
        ShowTires(CurrentTires);
        ShowKit();
        Color shade = tryOn != null ? new Color(TryOnShade, TryOnShade, TryOnShade) : Color.White;
        foreach (Graphic graphic in tryOnDarkened) graphic.Tint = shade;
        ShowTabs();
        FitPlate();
    }

    void ShowStance(StanceSettings stance)
    {
        // A slider has one position, so with both axles in scope it shows the front; the readouts
        // still tell both.
        bool read = scope != Scope.Rear;
        wheelSizeSlider.SetWithoutNotice(stance.WheelScaleFor(read));
        wheelWidthSlider.SetWithoutNotice(StanceTuning.ResolveWheelWidth(stance.WheelWidthFor(read)));
        offsetSlider.SetWithoutNotice(stance.OffsetFor(read));
        // Camber is stored as zero or negative and the slider runs upwards from 0, so -3 degrees
        // stands at 3.
        camberSlider.SetWithoutNotice(MathF.Abs(stance.CamberFor(read)));
        wheelSizeValue.Value = Readout(front => Invariant($"{stance.WheelScaleFor(front):0.00}x"));
        wheelWidthValue.Value = Readout(front => Invariant($"{StanceTuning.ResolveWheelWidth(stance.WheelWidthFor(front)):0.00}x"));
        offsetValue.Value = Readout(front => Invariant($"{MathF.Round(stance.OffsetFor(front) * 1000f)} MM"));
        // The third section also catches values that round to zero, so -0.04 reads "0.0" and not
        // "-0.0".
        camberValue.Value = Readout(front => Invariant($"{stance.CamberFor(front):0.0;-0.0;0.0} DEG"));
    }

    void ShowDrop(StanceSettings stance)
    {
        // The slider shows the axle nearest its own ceiling: 0.04 of 0.10 and 0.06 of 0.08 give
        // 0.4 and 0.75, so it stands at 0.75. A ceiling of zero counts as no drop.
        bodyDropSlider.SetWithoutNotice(Axles.Max(front => DropCeiling(front) > 0f ? stance.BodyDropFor(front) / DropCeiling(front) : 0f));
        bodyDropSlider.Interactable = Axles.Max(DropCeiling) > LeastDrop;
        bodyDropValue.Value = Readout(front => SafePercent(stance, front) is <= 100f and var share ? Invariant($"{share} %") : "SLAMMED");
        dropFill.Color = Axles.All(front => SafePercent(stance, front) <= 100f) ? dropFillColor : SlammedFill;
        // With practically the whole range safe, a mark at the very end would tell nothing.
        safeMark.Node.Active = SafeShare < LastMarkedShare;
        safeMark.SetAnchors(new Vector2(SafeShare, 0.5f));
    }

    void ShowTires(TireSettings tires)
    {
        bool read = scope != Scope.Rear;
        tireWidthSlider.SetWithoutNotice(tires.WidthScaleFor(read));
        tireProfileSlider.SetWithoutNotice(tires.AspectFor(read));
        tireWidthValue.Value = Readout(front => Invariant($"{tires.WidthScaleFor(front):0.00}x"));
        tireProfileValue.Value = Readout(front => Invariant($"{MathF.Round(tires.AspectFor(front))} %"));
        // The size code is read from the preview car, so new tyres must be put on it before Sync,
        // as CommitTires does.
        tireSizeValue.Value = Readout(front => TireVisualApplicator.GetFitment(Stage.PreviewCar, front).SizeCode);
    }

    /// <summary>The kit's button hangs from the top of its group.</summary>
    float HeightFor(Group of)
    {
        UiRect rows = groups[(int)of], kit = buyKitButton.Node.Rect();
        // Positions below the top are negative: a kit button at -200 with height 60 needs 260. If
        // the rows need 240, 260 wins, and a group offset of -50 plus the padding makes 334.
        float needed = of == Group.Stance && !HasKit ? Math.Max(rows.Height, kit.Height - kit.Position.Y) : rows.Height;
        return needed - rows.Position.Y + PlateBottomPadding;
    }

    void ShowTabs()
    {
        foreach (var (index, tab) in scopeTabs.Index()) tab.SetOn(index == (int)scope);
        foreach (var (index, tab) in groupTabs.Index())
        {
            tab.SetSelected(index == (int)group);
            groups[index].Node.Active = index == (int)group;
        }
        // A locked tab is only faded and still takes taps, which SelectGroup answers with a
        // notice.
        groupTabs[(int)Group.Tire].Node.GetOrAdd<OpacityGroup>().Alpha = TiresEditable ? 1f : LockedTabAlpha;
    }

    // The groups hang from the plate's top, which stays where it is: the tabs must not move away from the finger.
    void FitPlate()
    {
        // The top comes from the tallest group, not the chosen one, so changing tabs alters just
        // the height. plateHome is read once, before the plate is first moved; reading it again
        // would add the height to an already raised position.
        float tallest = groups.Index().Max(entry => HeightFor((Group)entry.Index));
        (plateTop, plateHeight) = ((plateHome ??= plate.Position.Y) + tallest, HeightFor(group));
        UiRect tag = previewTag.Rect();
        tag.Position = tag.Position.WithY(plateTop + TryOnTagGap);
    }
}
