/*
 * Holds the slots, price tags and placed nodes that both ways of filling the shelf share. Each rim
 * goes through Mount, which poses it, hides its tires, adds the rim house and records it for
 * Clear. Slots and tags are found or made on first use and then kept, while rims and cartons come
 * and go. Clear removes the goods, and ClearRuntime empties the price tags as well.
 */
using Vantor.Car.Look;

namespace Vantor.UI.Stores;

/// <summary>A wall shelf of the parts store: a row of slots, each with room for a rim and its price tag.</summary>
public sealed partial class RimShelfController : Component
{
    [Authored] List<Template> wheelTemplates = [];
    [Authored] Template rimHouseTemplate;

    /// <summary>Stands in a slot of the day's shelf that has no rim.</summary>
    [Authored(Optional = true)] Template cartonTemplate;

    /// <summary>If none are given, the points beside this node that are named <see cref="slotName"/> and a number from 0.</summary>
    [Authored(Optional = true)] List<Node> spawnPositions = [];
    [Authored] string slotName = "RimSlot";

    /// <summary>Its scale is the size of the rims.</summary>
    [Authored(Optional = true)] Node generatedParent;
    [Authored] bool hideTires = true;
    [Authored] Vector3 basePositionOffset, baseRotationOffset;
    [Authored] float secondWheelChance = 0.6f;
    [Authored] Vector3 secondWheelOffset = new(0f, 0.15f, 0.2f), secondWheelRotationOffset;
    [Authored] Template priceTagTemplate;
    [Authored(Optional = true)] Node priceTagParent;
    [Authored] Vector3 priceTagPositionOffset, priceTagRotationOffset;
    [Authored] int seed = 12345;

    /// <summary>
    /// spawnedItems holds every mounted rim, so the pairs and primaries are in it too. Cartons are
    /// kept apart.
    /// </summary>
    readonly List<Node> spawnedItems = [], runtimePairs = [], cartons = [];
    readonly List<StockedRim> runtimePrimaries = [];
    /// <summary>
    /// Describes the stock now on the shelf. It is null after Clear, so the next stocking starts
    /// afresh.
    /// </summary>
    string? stockedSignature;

    public int SlotCount => SpawnPositions.Count;
    /// <summary>
    /// Settled at the first read; later changes to the nodes are not noticed. The search by name
    /// stops at the first gap, so RimSlot0, RimSlot1 and RimSlot3 give two slots.
    /// </summary>
    public IReadOnlyList<Node> SpawnPositions => field ??= spawnPositions.Count > 0 ? spawnPositions : ShelfFittings.SlotsBeside(Node, slotName);
    /// <summary>
    /// The first read creates the tags. A missing slot keeps a null in its place, so tag and slot
    /// numbers stay the same.
    /// </summary>
    public IReadOnlyList<RimPriceTag?> SpawnedPriceTags => field ??= ShelfFittings.HangPriceTags(
        priceTagTemplate, priceTagParent ?? Node, SpawnPositions, priceTagPositionOffset, priceTagRotationOffset);
    public IReadOnlyList<Node> SpawnedItems => spawnedItems;
    public IReadOnlyList<Template> WheelTemplates => wheelTemplates;
    public Template PriceTagTemplate => priceTagTemplate;
    public bool HasStandingStock => runtimePrimaries.Exists(static rim => rim.Instance.IsAlive());

    Node Holder => generatedParent ?? Node;

    /// <summary>
    /// A slot number out of range, or a slot without a tag, is passed over.
    /// </summary>
    public void BindPriceTag(int slot, RetailStoreItem? item) => SpawnedPriceTags.ElementAtOrDefault(slot).OrNull()?.Bind(item);

    /// <summary>Only a tag that has an item shows.</summary>
    public void SetCatalogLabelsVisible(bool visible)
    {
        foreach (RimPriceTag? tag in SpawnedPriceTags) tag.OrNull()?.SetVisible(visible);
    }

    public void SetPairsVisible(bool visible)
    {
        runtimePairs.RemoveAll(static pair => !pair.IsAlive());
        foreach (Node pair in runtimePairs) pair.Active = visible;
    }

    public void ClearRuntime()
    {
        Clear(ShelfFittings.Discard);
        for (int slot = 0; slot < SlotCount; slot++) BindPriceTag(slot, null);
    }

    public void Clear(Action<Node> destroy)
    {
        ArgumentNullException.ThrowIfNull(destroy);
        // Newest first, then the cartons. Pairs and primaries need no pass of their own, as they
        // are also among spawnedItems.
        foreach (Node placed in Enumerable.Reverse(spawnedItems).Concat(cartons).Where(placed => placed.IsAlive())) destroy(placed);
        spawnedItems.Clear();
        cartons.Clear();
        runtimePairs.Clear();
        runtimePrimaries.Clear();
        stockedSignature = null;
    }

    static Node Copy(Template template, Node parent) => template.Instantiate(parent);

    static void ApplyFactoryAppearance(Node rim, string id)
    {
        // An id that is not a registered wheel keeps the look of its template.
        if (ContentRegistry.GetWheelById(id) is not { } wheel) return;
        CarVisualCustomizationApplicator.ApplyRimFinish(
            rim, wheel.DefaultRimFinish, wheel.DefaultRimColor.Color, wheel.FactoryLipTint, wheel.FactoryLipFinish);
    }

    void Mount(Node rim, Node anchor, Vector3 extraOffset, Vector3 extraDegrees, Func<Template, Node, Node> instantiate)
    {
        // Base and extra values are added before posing, and the offset is taken along the slot's
        // own axes. A second rim thus moves with the way its slot faces.
        ShelfFittings.Pose(rim, anchor, basePositionOffset + extraOffset, baseRotationOffset + extraDegrees);
        // Done before the rim house is attached, so the house's own parts are not tested as tires.
        foreach (Node part in rim.Tree().Skip(1).Where(part => hideTires && WheelVisualApplicator.IsTireObject(part))) part.Active = false;
        AttachRimHouse(rim, instantiate);
        // Clear destroys what is listed here, so a rim that skipped this step would stay behind.
        spawnedItems.Add(rim);
    }

    void AttachRimHouse(Node rim, Func<Template, Node, Node> instantiate)
    {
        // The same instantiate function as for the rim is used, so Rebuild's caller controls this
        // copy as well. No template or no copy means no house.
        if (rimHouseTemplate == null || instantiate(rimHouseTemplate, rim) is not { } house) return;
        (house.Name, house.LocalScale) = (rimHouseTemplate.Root.Name, Vector3.One);
        // Sits exactly at the rim's origin without rotation, after its own scale is set to one.
        house.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        CarVisualCustomizationApplicator.MatchRimHouseMaterial(rim, house);
    }

    readonly record struct StockedRim(Node Instance, int ItemIndex, Vector3 Scale);
}
