/*
 * Registers the goods that can be tapped and carries a tap through to the camera. AddTapTarget
 * gives a product a ball and a hit target; TapProductAt casts a ray at the ball, and the target
 * calls ToggleProductFocus, which leads to Focus and PreviewItem. The products on show are kept in
 * worldProducts by their place in the department's list, and SelectItem sets their scale and
 * drawing order from there.
 */
using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Environment;

namespace Vantor.UI.Stores;

// What can be tapped and looked at. Shelves own the goods that they report; those that hang in the air belong to the hall.
public sealed partial class RetailStoreArea
{
    const float TapReach = 100f, TapMargin = 1.12f, LeastScale = 0.001f;

    /// <summary>
    /// BaseScale is the scale at registration. SelectItem multiplies from it afresh, so repeated
    /// calls don't make a product grow.
    /// </summary>
    readonly record struct DisplayedProduct(int Index, Node Root, Vector3 BaseScale);

    /// <summary>
    /// Products that the hall built and must retire itself. Those on shelves appear in
    /// worldProducts but not here.
    /// </summary>
    readonly List<Node> spawnedProducts = [];
    readonly Dictionary<int, DisplayedProduct> worldProducts = [];

    /// <summary>Focuses the product under a point of the screen.</summary>
    public void TapProductAt(Vector2 pixel)
    {
        if (!AreaCamera.IsAlive()) return;
        Ray ray = AreaCamera.ScreenToRay(pixel);
        // The mask limits the ray to the layer that MakeGoods gives to products, so walls and
        // shelves on other layers don't stop a tap.
        if (Physics.Raycast(ray.Origin, ray.Direction, out RayHit hit, TapReach, 1 << Place.SmallThingsLayer))
            hit.Collider.Node.FindInParents<RetailStoreProductHitTarget>()?.Tap();
    }

    /// <summary>Only back leaves a product; tapping it again does nothing.</summary>
    public void ToggleProductFocus(int itemIndex)
    {
        if (IgnoresTaps || IsItemFocused(itemIndex)) return;
        UIAudio.PlayFallback(UICue.Click);
        Focus(itemIndex);
    }

    /// <summary>Turns to the item's page first.</summary>
    public void FocusItem(int itemIndex)
    {
        if (itemIndex < 0 || itemIndex >= worldCatalogItems.Count) return;
        // Whole division: with 10 slots, item 23 is on page 2, counted from 0.
        int page = itemIndex / PageCapacity;
        if (HasStoreShelves(ActiveDepartment) && page != ActivePage)
        {
            // Must come before Focus, because it clears the focused index and registers the
            // products that PreviewItem looks up.
            ShowPage(page);
            DepartmentChanged.Raise(ActiveDepartment);
        }
        if (!IsItemFocused(itemIndex)) Focus(itemIndex);
    }

    void Focus(int itemIndex)
    {
        // Set before PreviewItem, whose call to SelectItem asks which product is focused.
        focusedItemIndex = itemIndex;
        SetWheelPriceTagsVisible(false);
        PreviewItem(itemIndex, forceBlackout: false);
        ItemTapped.Raise(itemIndex);
    }

    // From close by they would fill the foot of the picture.
    void SetWheelPriceTagsVisible(bool visible)
    {
        foreach (var shelf in BrowsableWheelShelves) shelf.SetCatalogLabelsVisible(visible);
        foreach (var shelf in storeShelves) shelf.SetCatalogLabelsVisible(visible);
    }

    void RegisterShelfProduct(Node product, int itemIndex)
    {
        MakeGoods(product);
        AddTapTarget(product, itemIndex);
        worldProducts[itemIndex] = new DisplayedProduct(itemIndex, product, product.LocalScale);
    }

    /// <summary>
    /// Takes an index it does not need, so that the stocking methods can be handed either this or
    /// RegisterShelfProduct.
    /// </summary>
    void RegisterShelfScenery(Node product, int itemIndex) => MakeGoods(product);

    void RegisterShelfDecoration(Node product) => MakeGoods(product);

    void SelectItem(int itemIndex)
    {
        selectedItemIndex = Math.Max(0, itemIndex);
        // Rims that hang in the air take the authored scale; on shelves they keep the size they
        // were registered with.
        float scale = ShowsRims && wheelShelves.Length == 0 ? wheelDisplayScale : 1f;
        foreach (var (index, root, baseScale) in worldProducts.Values.Where(product => product.Root.IsAlive()))
        {
            root.LocalScale = baseScale * scale;
            ProductModels.DrawFirst(root, IsItemFocused(index));
        }
    }

    /// <summary>Shelf products are scenery again.</summary>
    void ReleaseShelfProducts()
    {
        foreach (var product in worldProducts.Values) DisarmTapTarget(product.Root);
        worldProducts.Clear();
    }

    void ClearProducts()
    {
        // Disarms while the nodes still live, and empties worldProducts before the hall's own
        // nodes are retired.
        ReleaseShelfProducts();
        foreach (Node product in spawnedProducts) product.OrNull()?.Retire();
        spawnedProducts.Clear();
    }

    // They are too small for the floor to mirror.
    static void MakeGoods(Node product)
    {
        ProductModels.DisableGameplayComponents(product);
        product.SetLayerOfTree(Place.SmallThingsLayer);
    }

    void AddTapTarget(Node product, int itemIndex)
    {
        // A product that was disarmed earlier still has its ball, which is used again instead of
        // adding a second.
        if (product.Get<SphereCollider>() is not { } ball)
        {
            Bounds box = ProductModels.ProductBounds(product);
            // The radius is in the product's own space, so the measured size is divided by its
            // scale: 0.3 at scale 0.5 gives 0.6, and 0.672 with the margin. LeastScale prevents a
            // division by zero.
            float scale = MathF.Max(Vector3.Abs(product.Scale).Largest, LeastScale);
            ball = product.Add(new SphereCollider { Center = product.PointToLocal(box.Center), Radius = box.Extents.Largest / scale * TapMargin });
        }
        var target = product.GetOrAdd<RetailStoreProductHitTarget>();
        target.Configure(this, itemIndex);
        target.Enabled = ball.Enabled = true;
    }

    static void DisarmTapTarget(Node product)
    {
        if (!product.IsAlive()) return;
        product.Get<SphereCollider>()?.Enabled = false;
        product.Get<RetailStoreProductHitTarget>()?.Enabled = false;
    }
}
