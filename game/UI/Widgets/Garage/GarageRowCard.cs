using Vantor.Data;
using Vantor.Engine.UI;

namespace Vantor.UI.Widgets;

/// <summary>A card of the garage's carousel whose foot names what a tap does. A performance part also shows its slot's level.</summary>
public sealed class GarageRowCard : SelectionCard
{
    [Authored] Text actionLabel, slotLabel;
    [Authored] LeaningBar levels;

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
