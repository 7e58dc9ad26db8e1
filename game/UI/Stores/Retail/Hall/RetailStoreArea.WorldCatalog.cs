/*
 * Hangs goods in the air behind the frames that the screen scrolls. SyncWorldCatalogLayout pairs
 * guide and item by index, and PlaceBehind builds a product when its frame first comes into sight,
 * then moves, turns or hides it. Products made here go into spawnedProducts for clearing and into
 * worldProducts for tapping. All of it needs an active department with living sockets.
 */
using Vantor.Car.Look;

namespace Vantor.UI.Stores;

// Goods without shelves. The screen scrolls a strip of empty frames, and each frame in sight gets its product behind it.
public sealed partial class RetailStoreArea
{
    const float LeastWheelScale = 0.1f;

    [Authored] float wheelDisplayScale = 1f;
    [Authored] Vector3 wheelRotationOffset;    // degrees

    public void SyncWorldCatalogLayout(IReadOnlyList<UiRect> guides, UiRect viewport)
    {
        if (activeBinding?.HasSockets != true || !AreaCamera.IsAlive() || viewport == null || guides == null) return;
        ApplyLiveWheelScale();
        // Positions are worked out from the camera, so goods would drift with it while it moves in
        // on one of them.
        if (HasFocusedItem) return;
        // Surplus guides or items are left alone.
        for (int i = 0; i < Math.Min(guides.Count, worldCatalogItems.Count); i++)
        {
            if (guides[i].IsAlive()) PlaceBehind(guides[i], viewport, i);
        }
    }

    /// <summary>Rims are models of a car's right side, and show the shopper that one.</summary>
    static bool FacesShopper(RetailDepartment department) => department != RetailDepartment.Wheels;

    static bool Overlap(Rect a, Rect b) => a.XMax >= b.XMin && a.XMin <= b.XMax && a.YMax >= b.YMin && a.YMin <= b.YMax;

    static float DisplaySize(RetailDepartment department) => department switch
    {
        RetailDepartment.Wheels => 0.52f,
        RetailDepartment.Steering => 0.5f,
        RetailDepartment.Hangers => 0.48f,
        _ => 0.34f,
    };

    void ApplyLiveWheelScale()
    {
        if (!ShowsRims) return;
        // Read anew at each sync, so a changed wheelDisplayScale shows at once. The floor keeps a
        // zero or negative value from making rims vanish or turn inside out.
        foreach (var (_, root, baseScale) in worldProducts.Values)
            root.OrNull()?.LocalScale = baseScale * MathF.Max(wheelDisplayScale, LeastWheelScale);
    }

    void PlaceBehind(UiRect guide, UiRect viewport, int index)
    {
        bool inSight = Overlap(guide.BoundsIn(viewport), viewport.Local);
        if (inSight && !worldProducts.ContainsKey(index)) CreateWorldProduct(index);
        if (!worldProducts.TryGetValue(index, out DisplayedProduct product) || !product.Root.IsAlive()) return;
        // Hidden and not retired, so that scrolling back finds the same product.
        product.Root.Active = inSight;
        if (!inSight) return;

        Ray ray = AreaCamera.ScreenToRay(guide.ScreenRect.Center);
        // The plane passes through the look-at socket and faces the camera, so all frames get
        // their goods at one depth, whether in the middle or at the edge.
        if (!ray.HitsPlane(activeBinding.lookAtSocket.Position, AreaCamera.Node.Forward, out float distance)) return;
        product.Root.Position = ray.PointAt(distance);
        // Turned after it is moved, since the direction to the camera socket depends on where the
        // product hangs.
        TurnToShopper(product.Root);
        if (ActiveDepartment == RetailDepartment.Hangers) ProductModels.HangFrom(product.Root, ray.PointAt(distance).Y);
    }

    void TurnToShopper(Node product)
    {
        if (FacesShopper(ActiveDepartment))
        {
            ProductModels.FaceCamera(product, activeBinding.cameraSocket);
            return;
        }
        ProductModels.FaceWheelToCamera(product, activeBinding.cameraSocket);
        // Multiplied from the right, so the offset turns the rim about its own axes.
        product.Rotation *= Turn.Euler(wheelRotationOffset);
    }

    void CreateWorldProduct(int index)
    {
        RetailStoreItem item = worldCatalogItems[index];
        if (ProductModels.Create(item, activeBinding.lookAtSocket) is not { } product) return;
        product.Name = "DISPLAY_" + item.Id;
        if (ContentRegistry.GetWheelById(item.Id) is { } wheel)
            CarVisualCustomizationApplicator.ApplyRimFinish(product, wheel.DefaultRimFinish, wheel.DefaultRimColor.Color);
        TurnToShopper(product);
        ProductModels.NormalizeDisplay(product, DisplaySize(item.Department));
        spawnedProducts.Add(product);
        // Comes after the sizing, because registration records the present scale as BaseScale and
        // measures the tap ball by it.
        RegisterShelfProduct(product, index);
        // Selects the same item again, to give the newcomer its scale and drawing order.
        SelectItem(selectedItemIndex);
    }
}
