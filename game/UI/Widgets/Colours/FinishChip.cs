/*
 * Shows one finish as a button whose sample, lock and detail text depend on the locked flag. Bind
 * stores the finish and its callback, and SetRequiredLevel then settles the lock. The tint and the
 * detail are kept in fields, so they may be set before or after the level. Pick hands the stored
 * finish to the callback.
 */
namespace Vantor.UI.Widgets;

/// <summary>One finish to pick: a sample of it in the chosen colour, its name, and its price or the level that it needs.</summary>
public sealed class FinishChip : Component
{
    [Authored] Button button;
    [Authored] Graphic ring, frame;
    [Authored] PaintSampleGraphic sample;
    [Authored] Text label, lockLabel, detailLabel;
    [Authored] Node lockBadge, onCarBadge;
    [Authored] GraphicSkin frameRest, frameSelected;
    [Authored] Color ringSelected = new(0.36f, 0.91f, 1f), ringRest = new(1f, 1f, 1f, 0.1f);
    [Authored] Color labelSelected = new(0.36f, 0.91f, 1f), labelRest = new(0.86f, 0.88f, 0.92f), lockedPlate = new(0.07f, 0.08f, 0.1f);

    ColorPicker.FinishOption option;
    Action<ColorPicker.FinishOption> picked;
    Color tint = Color.Grey;
    bool locked;
    string? detail;

    public string FinishId => option.Id;
    public UiRect RectTransform => Node.Rect();

    public void Bind(ColorPicker.FinishOption finish, Action<ColorPicker.FinishOption> onPick)
    {
        (option, picked) = (finish, onPick);
        label?.Value = finish.DisplayName?.ToUpperInvariant();
        button.BindWithSound(Pick);
        SetTint(tint);
    }

    public void SetRequiredLevel(int requiredLevel)
    {
        locked = !ContentLocks.IsUnlocked(requiredLevel);
        lockBadge.Active = locked;
        if (locked) lockLabel.Value = ContentLocks.Label(requiredLevel);
        // The lock decides what the detail and the sample show, so both are applied again from
        // their stored values.
        SetDetail(detail);
        SetTint(tint);
    }

    public void SetSelected(bool value)
    {
        button.Chosen = value;
        ring.Color = value ? ringSelected : ringRest;
        frame.Wear(value ? frameSelected : frameRest);
        label?.Color = value ? labelSelected : labelRest;
    }

    public void SetTint(Color color)
    {
        tint = color;
        // A locked chip shows a flat dark plate whatever its tint, which stays stored for when a
        // lower level unlocks it.
        if (locked) sample.SetSample(lockedPlate, new ColorPicker.FinishOption("", "", Look: PaintSampleLook.Flat));
        else sample.SetSample(tint, option);
    }

    public void SetDetail(string? value)
    {
        detail = value;
        detailLabel.Value = value;
        // The text is kept while the chip is locked, and only its node is hidden.
        detailLabel.Node.Active = !locked && !string.IsNullOrEmpty(value);
    }

    public void SetOnCar(bool value) => onCarBadge.Active = value;

    public void Pick() => picked?.Invoke(option);
}
