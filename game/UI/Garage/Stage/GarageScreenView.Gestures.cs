/*
 * Three trackers, UpdateFreeOrbit, UpdateSway and UpdateCarListTap, read the same pointer state
 * but keep fields of their own. A press arms them by where it falls, judged by raycasting and
 * walking up the node tree from what was hit. They work from positions stored on the call before,
 * so they expect to run each frame. SyncOrbitHandover decides whether a view gets its orbit at
 * once or after the camera's move, and TickPendingOrbit counts that wait down.
 */
using Vantor.Audio;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

// A finger on the bare stage orbits the car in the paint views, sways the camera elsewhere, and taps the car in the car list.
public sealed partial class GarageScreenView
{
    const float DragShareOfHeight = 0.02f, LongestTapSeconds = 0.4f, CarMiddle = 0.6f;

    /// <summary>
    /// These must match the node names exactly; plain graphics under a renamed group would count as
    /// bare stage.
    /// </summary>
    static readonly HashSet<string> BlockingGroups = ["00_Header", "01_Selectors", "02_Panels", "05_Overlays", "06_Footer"];
    static readonly List<Graphic> RaycastScratch = [];

    bool pendingOrbitEnable, orbitDragActive, swayArmed, swayActive, carTapArmed;
    float pendingOrbitDelay, carTapStartTime;
    Vector2 lastOrbitPosition, swayStart, lastSwayPosition, carTapStart;

    public static bool IsStageSurface(Node picked)
    {
        // Walks up to the root, so a label inside a button blocks through its parent. A null node
        // counts as stage.
        for (Node? node = picked; node != null; node = node.Parent)
        {
            if (node.Get<Control>() != null || node.Get<ScrollView>() != null || node.Get<MenuInputBlocker>() != null) return false;
            if (BlockingGroups.Contains(node.Name)) return false;
        }
        return true;
    }

    /// <summary>Where a finger does to the car what no button does, the middle of what it drags, or else of the car.</summary>
    public Vector2? HandBegins
    {
        get
        {
            GaragePanel? panel = Current == GarageView.Stickers ? stickerPanel : PanelFor(Current) as GaragePanel;
            if (!WorksOnCar(Current) || panel is GarageStickerPanel { TakesHand: false }
                || Stage is not { PreviewCar: { } car, AreaCamera: { } camera }) return null;
            return panel?.Grip is { Node.IsActiveInTree: true } grip ? grip.ScreenRect.Center
                : camera.WorldToScreen(car.Node.Position + CarMiddle * Vector3.UnitY).XY;
        }
    }

    public bool IsBackgroundPointer(Vector2 screenPos) => IsBackgroundTap(screenPos);

    /// <summary>
    /// With nothing hit, TrueForAll is true, so empty space is background as well.
    /// </summary>
    static bool IsBackgroundTap(Vector2 screenPos) => HitsAt(screenPos).TrueForAll(static hit => IsStageSurface(hit.Node));

    /// <summary>
    /// The list is shared and is overwritten by the next call, so use it up before asking again.
    /// </summary>
    static List<Graphic> HitsAt(Vector2 screenPos)
    {
        RaycastScratch.Clear();
        Canvases.Raycast(screenPos, RaycastScratch);
        return RaycastScratch;
    }

    /// <summary>
    /// The tolerance grows with the screen: at a height of 1080 a move counts beyond 21.6.
    /// </summary>
    static bool HasMoved(Vector2 from, Vector2 to) => Vector2.Distance(from, to) > DragShareOfHeight * Screen.Height;

    void SyncOrbitHandover(GarageView view, bool panelOwnsPointer, bool immediateCamera)
    {
        pendingOrbitEnable = orbitDragActive = false;
        // The booth's orbit is off for RimFinish because UpdateSway moves the camera in that view.
        Stage.BoothCamera?.SetOrbitEnabled(view != GarageView.RimFinish);
        if (Stage.InBooth || Stage.GarageCamera is not { } controller) return;
        pendingOrbitDelay = controller.TransitionDuration;
        // With a TransitionDuration of 0.5 a free orbit view waits half a second, unless the panel
        // owns the pointer; with 0, or an immediate camera, orbit is on at once.
        pendingOrbitEnable = IsFreeOrbitView(view) && !immediateCamera && pendingOrbitDelay > 0f;
        controller.SetOrbitEnabled(panelOwnsPointer || (IsFreeOrbitView(view) && !pendingOrbitEnable));
    }

    void TickPendingOrbit(float dt)
    {
        if (!pendingOrbitEnable || (pendingOrbitDelay -= dt) > 0f) return;
        pendingOrbitEnable = false;
        Stage.GarageCamera?.SetOrbitEnabled(true);
    }

    void UpdateFreeOrbit(in StagePointer pointer)
    {
        // A pending handover drops the drag, so a finger held through the camera's move must press
        // again to orbit.
        if (!IsFreeOrbitView(Current) || Stage.OrbitCamera == null || pendingOrbitEnable) orbitDragActive = false;
        else if (pointer.Pressed) orbitDragActive = IsBackgroundTap(pointer.Position);
        else if (orbitDragActive && pointer.Position != lastOrbitPosition) Stage.OrbitCamera.Orbit(pointer.Position - lastOrbitPosition);
        orbitDragActive &= pointer.Held;    // the frame of the release has led the car, too
        lastOrbitPosition = pointer.Position;
    }

    void UpdateSway(in StagePointer pointer)
    {
        if (Stage.OrbitCamera is not { } camera) return;
        bool sways = Stage.InBooth ? Current == GarageView.RimFinish : !pendingOrbitEnable && SwaysInBay(Current);
        // ReleaseSway is called only if a sway had begun; a press that never passed the tolerance
        // leaves the camera alone.
        if (!sways || !pointer.Held)
        {
            if (swayActive) camera.ReleaseSway();
            swayArmed = swayActive = false;
        }
        else if (pointer.Pressed) (swayArmed, swayActive, swayStart) = (IsBackgroundTap(pointer.Position), false, pointer.Position);
        else if (swayActive) camera.Sway((pointer.Position - lastSwayPosition) / Math.Max(Screen.Height, 1));
        else swayActive = swayArmed && HasMoved(swayStart, pointer.Position);
        lastSwayPosition = pointer.Position;
    }

    void UpdateCarListTap(in StagePointer pointer)
    {
        if (Current != GarageView.CarList || starterSelectionMode || skipArrivalButton.Node.Active || centeredItem is not OwnedCarData)
        {
            carTapArmed = false;
            return;
        }
        if (pointer.Pressed)
        {
            // A touchpad's tap that has just ended a talk is not meant for the car. In a wide window it is dark beside the picture.
            carTapArmed = DialoguePlayer.Opacity <= 0f && Screen.SafeArea.Contains(pointer.Position)
                && (IsBackgroundTap(pointer.Position) || IsCarBandTap(pointer.Position));
            (carTapStart, carTapStartTime) = (pointer.Position, Time.UnscaledNow);
        }
        // This is not an else to the press, so a press and release read in the same frame can
        // still be a tap.
        if (!pointer.Released || !carTapArmed) return;
        carTapArmed = false;
        if (pointer.Cancelled || HasMoved(carTapStart, pointer.Position) || Time.UnscaledNow - carTapStartTime > LongestTapSeconds) return;
        UIAudio.PlayFallback(UICue.Click);
        OnRowConfirmed(items.IndexOf(centeredItem));
    }

    // The carousel's own rect reaches up over the car; only its cards and arrows keep a tap for themselves there.
    bool IsCarBandTap(Vector2 screenPos)
    {
        if (garageRow == null || performanceTile == null) return false;
        // The band runs from the middle of the row up to the lower edge of the tile, or to the top
        // of the screen if the tile is hidden. With the row's centre at 200 and the tile's edge at
        // 900, a tap at 500 goes on to the hit test and one at 150 is refused.
        float top = performanceTile.Node.IsActiveInTree ? performanceTile.Node.Rect().ScreenRect.YMin : Screen.Height;
        if (screenPos.Y < garageRow.Node.Rect().ScreenRect.Center.Y || screenPos.Y > top) return false;
        foreach (Graphic hit in HitsAt(screenPos))
        {
            if (hit.Node != garageRow.Node && !IsStageSurface(hit.Node)) return false;
        }
        return true;
    }
}
