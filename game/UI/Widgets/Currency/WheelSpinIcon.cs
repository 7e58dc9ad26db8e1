using Vantor.Rendering;

namespace Vantor.UI.Widgets;

/// <summary>The wheel as a hologram: green, or gold for a super spin, with "3x" on a triple one.</summary>
public sealed class WheelSpinIcon : Component
{
    [Authored(Optional = true)] Y2KHologramGraphic hologram, rotorHologram;
    [Authored(Optional = true)] ArcadeText tripleBadge;

    ArcadeTextEffect? restingBadgeEffect;

    public void Show(WheelSpinType type)
    {
        bool super = WheelSpinWallet.IsSuper(type);
        Y2KHologramPalette palette = super ? Y2KHologramPalette.Gold : Y2KHologramPalette.Green;
        hologram?.Palette = palette;
        rotorHologram?.Palette = palette;
        tripleBadge?.Node.Active = WheelSpinWallet.IsTriple(type);
        if (tripleBadge is not { Node.Active: true }) return;
        restingBadgeEffect ??= tripleBadge.Effect;
        (tripleBadge.Effect, tripleBadge.Text) = (super ? ArcadeTextEffect.ChromeGold : restingBadgeEffect.Value, "3x");
    }
}
