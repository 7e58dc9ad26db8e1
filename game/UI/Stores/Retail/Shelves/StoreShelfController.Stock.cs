/*
 * Stocks a shelf with a page of catalogue items and keeps the products for the next time the same
 * page is asked for. PopulateCatalogPage compares page signatures, clears the shelf if they
 * differ, binds the price tags and has Fill place each product with its further copies. RearmStock
 * then wakes whatever stands there and reports it to the callbacks, for new and kept stock alike.
 * Originals and copies are held in separate lists, so that copies can be hidden alone and are left
 * out of the count.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

// A shelf that is asked for the page that it holds already only wakes it up again.
public sealed partial class StoreShelfController
{
    const int MostCopies = 3, FirstJitterDraw = 16;
    const float LeastSize = 0.001f;

    [Authored] float productSize = 0.48f;    // metres, of the largest dimension
    [Authored] Vector3 positionOffset, rotationOffset;

    /// <summary>The product's top is at the slot, and not its middle.</summary>
    [Authored] bool hangFromSlot;
    /// <summary>
    /// MostCopies caps this, and a value below 1 still gives one product.
    /// </summary>
    [Authored] int maxCopiesPerSlot = MostCopies;
    [Authored] float extraCopyChance = 0.55f;
    [Authored] Vector3 extraCopyOffset = new(0f, 0f, 0.12f), extraCopyRotationJitter;
    [Authored] int seed = 12345;

    readonly List<Node> spawnedItems = [], runtimeDuplicates = [];
    readonly List<StockedProduct> runtimeOriginals = [];
    /// <summary>
    /// The page that stands on the shelf, or null after a clearing.
    /// </summary>
    string? stockedSignature;

    /// <summary>
    /// Scale is the size after fitting, which RearmStock puts back when the product is shown again.
    /// </summary>
    readonly record struct StockedProduct(Node Instance, int ItemIndex, Vector3 Scale);

    public IReadOnlyList<Node> SpawnedItems => spawnedItems;
    public bool HasStandingStock => runtimeOriginals.Exists(static product => product.Instance.IsAlive());

    /// <param name="onSpawned">Gets each product and the place of its item in the list.</param>
    /// <param name="onDecorationSpawned">Gets the further copies.</param>
    /// <returns>How many products stand on the shelf, the further copies not counted.</returns>
    public int PopulateCatalogPage(
        IReadOnlyList<RetailStoreItem> items, int startIndex, Action<Node, int> onSpawned, Action<Node> onDecorationSpawned)
    {
        string signature = RetailStoreCatalog.PageSignature(items, startIndex, SlotCount);
        // One living original is enough for the page to count as standing. If they are all gone,
        // the page is built anew even though the signature matches.
        bool standing = signature == stockedSignature && HasStandingStock;
        if (!standing) ClearRuntime();
        // Has to follow ClearRuntime, which sets the signature to null.
        stockedSignature = signature;
        for (int slot = 0; slot < SlotCount; slot++)
        {
            // Past the end of the list the item is null, which empties the tag and leaves the slot
            // bare. With a start of 6, slot 2 shows item 8. Tags are bound again even when the
            // products stay.
            RetailStoreItem? item = items?.ElementAtOrDefault(startIndex + slot);
            BindPriceTag(slot, item);
            if (!standing && item?.DisplayTemplate != null && SpawnPositions[slot] is { } place) Fill(place, item, startIndex + slot);
        }
        return RearmStock(onSpawned, onDecorationSpawned);
    }

    public void ClearRuntime()
    {
        foreach (Node placed in spawnedItems.Where(placed => placed.IsAlive())) ShelfFittings.Discard(placed);
        spawnedItems.Clear();
        runtimeDuplicates.Clear();
        runtimeOriginals.Clear();
        stockedSignature = null;
        for (int slot = 0; slot < SlotCount; slot++) BindPriceTag(slot, null);
    }

    public void SetDuplicatesVisible(bool visible)
    {
        runtimeDuplicates.RemoveAll(static copy => !copy.IsAlive());
        foreach (Node copy in runtimeDuplicates) copy.Active = visible;
    }

    /// <summary>From 1 to 3. Each further copy needs luck of its own.</summary>
    public int CopyCountFor(int itemIndex)
    {
        // The first draw that misses ends the row: at a chance of 0.55, draws of 0.3 and 0.7 give
        // two copies. A chance of 1 or more skips the draw.
        int copies = 1, most = Math.Min(maxCopiesPerSlot, MostCopies);
        while (copies < most && (extraCopyChance >= 1f || Hash01(itemIndex, copies) < extraCopyChance)) copies++;
        return copies;
    }

    /// <summary>In degrees. The first copy stands straight.</summary>
    public Vector3 RotationJitterFor(int itemIndex, int copy)
    {
        if (copy == 0) return Vector3.Zero;
        // Three draws a copy, one for each axis: copy 1 takes 19 to 21 and copy 2 takes 22 to 24.
        // They stay clear of draws 1 and 2, which CopyCountFor uses.
        int draw = 3 * copy + FirstJitterDraw;
        return Vector3.Abs(extraCopyRotationJitter) * new Vector3(Side(draw), Side(draw + 1), Side(draw + 2));

        // Spreads a draw between 0 and 1 over -1 to 1, so 0.75 becomes 0.5 and turns a 10 degree
        // jitter into 5 degrees.
        float Side(int salt) => 2f * Hash01(itemIndex, salt) - 1f;
    }

    float Hash01(int itemIndex, int draw) => ShelfFittings.Chance(seed, itemIndex, draw);

    void Fill(Node slot, RetailStoreItem item, int itemIndex)
    {
        int copies = CopyCountFor(itemIndex);
        for (int copy = 0; copy < copies; copy++)
        {
            if (item.DisplayTemplate!.Instantiate(generatedParent ?? Node) is not { } product) continue;
            product.Name = $"Shelf Product - {item.Id}" + (copy == 0 ? "" : $" (Copy {copy + 1})");
            // Must come before FitToSlot, which takes the posed position as the point to fit to.
            // The offset grows with the copy: by default copy 2 stands 0.24 m along z.
            ShelfFittings.Pose(product, slot, positionOffset + copy * extraCopyOffset, rotationOffset + RotationJitterFor(itemIndex, copy));
            product.Get<StickerBag3D>()?.Sticker = item.Icon;
            FitToSlot(product, product.Position);
            spawnedItems.Add(product);
            if (copy == 0) runtimeOriginals.Add(new StockedProduct(product, itemIndex, product.LocalScale));
            else runtimeDuplicates.Add(product);
        }
    }

    void FitToSlot(Node product, Vector3 point)
    {
        // A product that can't be measured keeps its template's size and its posed place.
        if (ProductModels.Measure(product) is not { } box) return;
        // Scales the largest side to productSize: 0.96 m at a target of 0.48 m gives a factor of
        // 0.5. LeastSize keeps the divisor above zero.
        product.LocalScale *= MathF.Max(productSize, LeastSize) / MathF.Max(box.Size.Largest, LeastSize);
        // Measured again, since scaling about the product's origin also shifts the middle of its
        // box.
        box = ProductModels.ProductBounds(product);
        bool hangs = hangFromSlot || Department == RetailDepartment.Hangers;
        product.Position += point - (hangs ? box.Center.WithY(box.Max.Y) : box.Center);
    }

    int RearmStock(Action<Node, int> onSpawned, Action<Node> onDecorationSpawned)
    {
        // Products destroyed elsewhere are dropped first, so that neither the callbacks nor the
        // returned count include them.
        runtimeOriginals.RemoveAll(static product => !product.Instance.IsAlive());
        foreach (var (product, itemIndex, scale) in runtimeOriginals)
        {
            (product.Active, product.LocalScale) = (true, scale);
            onSpawned?.Invoke(product, itemIndex);
        }
        // Also removes dead copies, so the loop after it meets only living ones.
        SetDuplicatesVisible(true);
        foreach (Node copy in runtimeDuplicates) onDecorationSpawned?.Invoke(copy);
        return runtimeOriginals.Count;
    }
}
