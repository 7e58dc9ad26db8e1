namespace Vantor.UI.Widgets;

/// <summary>A card of the garage's carousel whose foot names what a tap does. A performance part also shows its slot's level.</summary>
public sealed class GarageRowCard : SelectionCard
{
    [Authored] Text actionLabel, slotLabel;
    [Authored] LeaningBar levels;
    [Authored] Node picture;
    [Authored] float carPhotoScale = 1.7f;

    /// <summary>A car fills only a band of its square photo, which is therefore shown larger than a part's picture.</summary>
    public void SetShowsCar(bool car) => picture.LocalScale = new Vector3(car ? carPhotoScale : 1f);

    public void SetAction(string word) => actionLabel.Value = word;

    /// <param name="level">How many levels of the slot the car has; the card sells the next.</param>
    public void ShowSlot(UpgradeSlot slot, int level)
    {
        slotLabel.Value = $"{UpgradeSlots.DisplayName(slot)} {UpgradeSlots.LevelMark(level + 1)}";
        (levels.Value, levels.Potential) = ((float)level / levels.Pips, (level + 1f) / levels.Pips);
        slotLabel.Node.Active = levels.Node.Active = true;
    }

    public void HideSlot() => slotLabel.Node.Active = levels.Node.Active = false;
}
