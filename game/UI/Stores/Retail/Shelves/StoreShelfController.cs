namespace Vantor.UI.Stores;

/// <summary>
/// A shelf for steering wheels, hangers or stickers: a row of slots, each with room for a product, a few more of the same behind it,
/// and a price tag.
/// </summary>
public sealed partial class StoreShelfController : Component
{
    [Authored] RetailDepartment department = RetailDepartment.Steering;

    /// <summary>Holds no goods, but gives its department to the shelves below it.</summary>
    [Authored] bool isSection;
    [Authored] bool useOwnDepartment;

    /// <summary>If none are given, the points beside this node that are named <see cref="slotName"/> and a number from 0.</summary>
    [Authored(Optional = true)] List<Node> spawnPositions = [];
    [Authored] string slotName = "Slot";
    [Authored] Template priceTagTemplate;
    [Authored(Optional = true)] Node priceTagParent, generatedParent;
    [Authored] Vector3 priceTagPositionOffset = new(0f, -0.27f, 0.015f), priceTagRotationOffset;
    [Authored] float priceTagScale = 0.2f;

    public bool IsSection => isSection;
    public bool InheritsSectionDepartment => Section != null;
    public RetailDepartment Department => Section?.department ?? department;
    public int SlotCount => SpawnPositions.Count;
    public IReadOnlyList<Node> SpawnPositions => field ??= spawnPositions.Count > 0 ? spawnPositions : ShelfFittings.SlotsBeside(Node, slotName);
    public IReadOnlyList<RimPriceTag?> PriceTags => field ??= HangPriceTags();

    /// <summary>The middle of its slots, in the world.</summary>
    public Vector3 SlotCentre => ShelfFittings.CentreOf(SpawnPositions);

    // Only a shelf that nobody has set to a department asks for one.
    StoreShelfController? Section => isSection || useOwnDepartment || department != RetailDepartment.Steering ? null : SectionAbove(Node.Parent);

    public void BindPriceTag(int slot, RetailStoreItem? item) => PriceTags.ElementAtOrDefault(slot).OrNull()?.Bind(item);

    /// <summary>Only a tag that has an item shows.</summary>
    public void SetCatalogLabelsVisible(bool visible)
    {
        foreach (RimPriceTag? tag in PriceTags) tag.OrNull()?.SetVisible(visible);
    }

    static StoreShelfController? SectionAbove(Node? node)
    {
        for (; node != null; node = node.Parent)
        {
            if (node.Get<StoreShelfController>() is { isSection: true } section) return section;
        }
        return null;
    }

    List<RimPriceTag?> HangPriceTags()
    {
        var tags = ShelfFittings.HangPriceTags(
            priceTagTemplate, priceTagParent ?? Node, SpawnPositions, priceTagPositionOffset, priceTagRotationOffset);
        foreach (RimPriceTag? tag in tags) tag?.Node.LocalScale = new Vector3(priceTagScale);
        return tags;
    }
}
