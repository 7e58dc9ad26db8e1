namespace Vantor.UI.Widgets;

/// <summary>The card of the garage's general grid, with two chips for a rim's tyres and finish.</summary>
public sealed class GarageGridSelectionCard : SelectionCard
{
    [Authored(Optional = true)] InfoChip tireChip, colorChip;

    protected override bool DriveSelectionVisuals => false;
    protected override bool DriveSelectionGlow => true;
    protected override bool AllowDarkeningOverlays => false;

    public void SetRimSpecs(string tireName, Sprite? tirePreview, string finishName, Color rimColor)
    {
        tireChip?.Show(tireName, tirePreview, Color.White, iconVisible: tirePreview != null);
        colorChip?.Show(finishName, null, rimColor, iconVisible: true);
    }

    public void HideRimSpecs()
    {
        tireChip?.Hide();
        colorChip?.Hide();
    }
}

/// <summary>A word beside a small picture, or beside a patch of colour.</summary>
public sealed class InfoChip : Component
{
    [Authored] Image icon;
    [Authored] Text label;

    public void Show(string text, Sprite? sprite, Color tint, bool iconVisible)
    {
        icon.Sprite = sprite;
        icon.Color = tint;
        icon.PreserveAspect = sprite != null;
        icon.Node.Active = iconVisible;
        label.Value = text ?? "";
        Node.Active = true;
    }

    public void Hide() => Node.Active = false;
}
