/*
 * Builds a row of reward chips from the template, retiring the previous ones first, with a larger
 * form for a reward that stands alone.
 */
using Vantor.Car.Look;

namespace Vantor.UI.Stores;

/// <summary>An offer's rewards as a row of small chips.</summary>
public sealed class ClubStoreItemStrip : Component
{
    [Authored] RowLayout layout;
    [Authored] Template chipTemplate;
    [Authored] float iconSize = 48f, soloIconSize = 64f, soloTileWidth = 260f;

    readonly List<ClubStoreRewardChip> chips = [];

    public int Count => chips.Count;

    public void Present(ClubOffer offer) => Build(ClubRewardVisual.Build(offer));

    public void Build(IReadOnlyList<ClubRewardVisual> items)
    {
        Clear();
        // The old chips are gone by now, so null items leave an empty row.
        if (chipTemplate == null || items == null) return;
        bool solo = items.Count == 1;
        // Several chips share the row's width, while a lone one keeps to soloTileWidth.
        layout.ExpandWidth = !solo;
        foreach (ClubRewardVisual item in items)
        {
            chips.Add(chipTemplate.Instantiate<ClubStoreRewardChip>(layout.Node));
            // A width of 0 is passed when there are several chips.
            chips[^1].Present(item, solo ? soloIconSize : iconSize, solo ? soloTileWidth : 0f);
        }
    }

    public void Clear()
    {
        foreach (ClubStoreRewardChip chip in chips) chip.Node.Retire();
        chips.Clear();
    }
}
