/*
 * Lays out one reward as an icon beside a text, all in a single call to Present, which leaves the
 * choice of graphic to RewardArtwork and keeps nothing between calls.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>A reward's small picture beside its name.</summary>
public sealed class ClubStoreRewardChip : Component
{
    [Authored] RawImage icon;
    [Authored] StickerBagGraphic stickerBag;
    [Authored] LayoutSize iconLayout, stickerBagLayout, layout;
    [Authored] Text label;

    /// <param name="fixedWidth">0 shares the row with the other chips.</param>
    public void Present(ClubRewardVisual visual, float iconSize, float fixedWidth)
    {
        RewardArtwork.Show(visual, icon, stickerBag);
        iconLayout.Preferred = stickerBagLayout.Preferred = new Vector2(iconSize);
        // An amount of 0 or 1 shows the name alone; 5 shows as "5x" before the kind's label.
        label.Value = visual.Amount < 2 ? visual.Name : $"{visual.Amount:N0}x {visual.KindLabel}";
        layout.Minimum = layout.Minimum.WithX(MathF.Max(fixedWidth, 0f));
        layout.Preferred = layout.Preferred.WithX(layout.Minimum.X);
        // A fixed width of 120 gives a minimum and preferred width of 120 with no growth; 0 gives
        // 0, 0 and a growth share of 1.
        layout.Flexible = layout.Flexible.WithX(fixedWidth > 0f ? 0f : 1f);
    }
}
