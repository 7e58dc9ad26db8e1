using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

// Touches on the hall itself, and the strip of empty frames behind which it hangs the goods of a department without shelves.
public sealed partial class RetailStoreScreenView : IClickHandler, IDragHandler, IWheelHandler
{
    const float PixelsAPinchStep = 35f;
    const float PanelCorner = 0.016f, HallEdgeSpeed = 2f;    // shares of the screen's height, and of it in a second

    /// <summary>Lies over the whole hall. While it is disabled, its touches come here.</summary>
    [Authored] ScrollView worldCatalogScroll;
    [Authored] UiRect wheelCatalogContent, hangerCatalogContent;

    /// <summary>Fades the hall out where its picture ends, beside the panel.</summary>
    [Authored] UiRect hallEdge;
    [Authored] Vector2 wheelCatalogItemSize = new(420f, 900f), hangerCatalogItemSize = new(1080f, 560f);

    readonly List<UiRect> worldCatalogGuides = [];
    float lastPinchDistance, hallEnd;

    bool TakesTouches => area != null && storeView != StoreView.PartPreview;
    bool BrowsesShelves => TakesTouches && area.UsesAuthoredShelfCatalog(area.ActiveDepartment);

    bool IDragHandler.TakesSeveral => BrowsesShelves;

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (TakesTouches && !pointer.IsDragging && IsOnHall(pointer)) area.TapProductAt(pointer.Position);
    }

    // A press on a button drags nothing, and stays one however the hand trembles.
    void IDragHandler.OnPotentialDrag(PointerEvent pointer)
    {
        if (!IsOnHall(pointer)) pointer.DragThreshold = float.PositiveInfinity;
    }

    void IDragHandler.OnDragBegin(PointerEvent pointer)
    {
        if (!TakesTouches) return;
        if (area.HasFocusedItem) area.BeginFocusOrbit();
        else area.BeginShelfCameraDrag();
    }

    void IDragHandler.OnDrag(PointerEvent pointer)
    {
        if (!TakesTouches) return;
        if (area.HasFocusedItem) area.OrbitFocusedItem(pointer.Delta);
        else area.PanShelfCamera(pointer.Delta);
    }

    void IDragHandler.OnDragEnd(PointerEvent pointer)
    {
        if (!TakesTouches) return;
        if (area.HasFocusedItem) area.EndFocusOrbit();
        else area.EndShelfCameraDrag();
    }

    void IWheelHandler.OnWheel(PointerEvent pointer)
    {
        if (BrowsesShelves && pointer.Hit?.Node == worldCatalogScroll.Node) area.ZoomShelfCamera(pointer.Wheel.Y);
    }

    protected override void OnEnable() => Canvases.BeforeDraw += FitHall;

    protected override void OnDisable() => Canvases.BeforeDraw -= FitHall;

    protected override void OnFrame()
    {
        float before = lastPinchDistance;
        var fingers = Input.Fingers;
        lastPinchDistance = fingers.Length > 1 && BrowsesShelves ? Vector2.Distance(fingers[0].Position, fingers[1].Position) : 0f;
        if (before > 0f && lastPinchDistance > 0f) area.ZoomShelfCamera((lastPinchDistance - before) / PixelsAPinchStep);
    }

    protected override void OnLateFrame()
    {
        if (worldCatalogGuides.Count > 0 && worldCatalogScroll.IsRunning) SyncWorldCatalog();
    }

    // The panel hides the rest of the hall, which is a third of what a frame would cost. Only before drawing is its height final.
    // Beside the panel that shows, so the hall's end comes and goes with it.
    void FitHall()
    {
        if (!Visible || !area.IsAlive()) return;
        UiRect? panel = Leaving ? null : shelfTray.IsShown ? shelfTray.Node.Rect() : focusPanel.IsShown ? focusDock : null;
        float hidden = panel == null ? 0f : Maths.Clamp01(panel.ScreenRect.YMax / Screen.Height - PanelCorner);
        hallEnd = IsTransitionCovered ? hidden : Maths.MoveTowards(hallEnd, hidden, HallEdgeSpeed * MenuMotion.Step);
        area.AreaCamera.SeenPart = Rect.FromMinMax(0f, hallEnd, 1f, 1f);
        hallEdge.Node.Active = hallEnd > 0f;
        (hallEdge.AnchorMin, hallEdge.AnchorMax) = (new Vector2(0f, hallEnd), new Vector2(1f, hallEnd));
    }

    bool IsOnHall(PointerEvent pointer) => pointer.PressHit?.Node == worldCatalogScroll.Node;

    void SyncWorldCatalog() => area.OrNull()?.SyncWorldCatalogLayout(worldCatalogGuides, worldCatalogScroll.Viewport);

    void PopulateWorldCatalog()
    {
        ClearWorldCatalog();
        worldCatalogScroll.Node.Active = !UsesUiCatalog;
        worldCatalogScroll.Enabled = !UsesUiCatalog && !area.UsesAuthoredShelfCatalog(department);
        if (!worldCatalogScroll.Enabled) return;

        // Rims and steering wheels go by sideways, hangers and stickers downwards.
        bool sideways = department is RetailDepartment.Wheels or RetailDepartment.Steering;
        wheelCatalogContent.Node.Active = sideways;
        hangerCatalogContent.Node.Active = !sideways;
        (worldCatalogScroll.Horizontal, worldCatalogScroll.Vertical) = (sideways, !sideways);
        UiRect content = worldCatalogScroll.Content = sideways ? wheelCatalogContent : hangerCatalogContent;
        for (int i = 0; i < items.Count; i++)
        {
            UiRect guide = new Node($"WorldGuide_{i:000}", content.Node).Rect();
            guide.Size = sideways ? wheelCatalogItemSize : hangerCatalogItemSize;
            worldCatalogGuides.Add(guide);
        }
        Layouts.RebuildNow(content.Node);
        worldCatalogScroll.Stop();
        worldCatalogScroll.NormalizedPosition = Vector2.UnitY;
        SyncWorldCatalog();
    }

    void ClearWorldCatalog()
    {
        foreach (UiRect guide in worldCatalogGuides) guide.Node.Destroy();
        worldCatalogGuides.Clear();
    }

    /// <summary>The strip stands still while the camera is at one product.</summary>
    void FreezeWorldCatalog(bool frozen)
    {
        worldCatalogScroll.Stop();
        worldCatalogScroll.Enabled = !frozen && worldCatalogGuides.Count > 0;
    }
}
