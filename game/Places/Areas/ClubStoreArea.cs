/*
 * Stages the daily deal car on a turntable and places the area's camera so that the car appears
 * inside a UI rectangle. ShowDailyDeal records the rest poses, builds or reuses the car, measures
 * it and fits the view. Each late frame then turns the recorded nodes from their rest poses and
 * fits again. ClearDisplay puts the poses back, keeps the car as a spare and empties the state of
 * the display; it runs before a new car is staged and when the area closes.
 */
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>
/// The club's hall, where the day's bargain turns on its stand. The screen names a card, and the view is fitted so that the car
/// shows in it. It is the camera that moves for this, since the stand must stay on its floor.
/// </summary>
public sealed class ClubStoreArea : MenuArea
{
    [Authored(Optional = true)] Node carSocket, standSurface;
    [Authored(Optional = true)] Node[] carriedWithCar = [];
    [Authored] Vector3 carLocalEuler = new(0f, 28f, 0f);
    [Authored] float turntableDegreesPerSecond = 3.5f;
    [Authored] bool followUiSlot = true;
    [Authored] Vector2 slotFill = new(0.92f, 0.86f), slotPixelOffset, stageDistanceLimits = new(1.5f, 60f);

    /// <summary>The car is seen from the same side wherever on the screen its card lies.</summary>
    [Authored] bool holdViewAngle = true;

    (Node Node, Vector3 Position, Quaternion Rotation)[]? rests;
    Quaternion restView;
    CarController_V2? displayedCar;
    string? displayedListingId, blockedReason;

    /// <summary>The last car that stood here, since it is often the next one too.</summary>
    (string? ListingId, CarController_V2? Car) spare;

    UiRect? uiSlot;
    Bounds? carBox;
    float turntableYaw;

    protected override int Order => HookOrder.Cameras;

    /// <summary>
    /// The top of the stand's visible surface, or the socket's height when there is no stand or
    /// nothing of it is visible.
    /// </summary>
    float GroundY => (standSurface == null ? null : PreviewBoundsUtility.VisibleBounds(standSurface)?.Max.Y) ?? carSocket.Position.Y;

    /// <summary>The same listing again leaves its car turning where it is.</summary>
    public void ShowDailyDeal(UsedCarListing? listing)
    {
        // The key is made of looks, not of the listing's identity, so two listings with the same
        // car, paint and wheels share one staged car.
        string? key = listing == null ? null : $"{listing.carId}|{listing.paintPresetId}|{listing.paintColorId}|{listing.wheelId}";
        if (displayedCar.IsAlive() && key == displayedListingId) return;
        ClearDisplay();
        // The old car is already cleared, so returning here leaves the stand empty.
        if (listing == null || carSocket == null || StoryMarket.UsedPhotoRequest(listing) is not { IsValid: true } request) return;

        // Must follow ClearDisplay, which has put the nodes back; otherwise a turned pose would be
        // recorded as the rest pose.
        RecordRests();
        displayedCar = spare.ListingId == key && spare.Car.IsAlive()
            ? spare.Car
            : DisplayCarDresser.Show(request, carSocket, GroundY, "DISPLAY_ClubStoreDailyCar_");
        // A reused spare was switched off by ClearDisplay.
        displayedCar.Node.Active = true;
        displayedCar.Node.LocalRotation = Turn.Euler(carLocalEuler);
        (displayedListingId, carBox) = (key, MeasureCar(displayedCar.Node));
        FollowUiSlot();
    }

    /// <summary>
    /// The slot itself is kept, not its present area, so OnLateFrame goes on following it when it
    /// moves.
    /// </summary>
    public void TrackUiSlot(UiRect slot)
    {
        uiSlot = slot;
        FollowUiSlot();
    }

    /// <summary>The view stays as it is.</summary>
    public void ClearUiSlot() => uiSlot = null;

    /// <summary>For whoever wonders why the car is not in its card.</summary>
    public string DescribeStage()
    {
        if (!displayedCar.IsAlive()) return "no car is staged.";
        if (!uiSlot.IsAlive()) return "a car is staged but no UI slot has been handed over.";
        string report = $"slot '{uiSlot.Node.Name}' active={uiSlot.Node.IsActiveInTree}\n"
            + $"following: {followUiSlot}, footprint: {(carBox is { } box ? $"{box.Size:F2} m" : "NOT MEASURED")}\n"
            + $"blocked: {blockedReason ?? "no"}\n";
        if (AreaCamera == null || !RectStageSolver.TryGetScreenRect(uiSlot, out Rect card))
            return report + "no camera, or the slot has no area on screen.";
        Vector3 centre = displayedCar.Node.PointToWorld(carBox?.Center ?? default);
        // The distance shown is the solver's own result, before FitView applies its limits.
        return report + $"slot rect: {card}\n"
            + $"solved distance: {DistanceFor(AreaCamera, card, carBox ?? default):F2} m\n"
            + $"off-axis: {AreaCamera.Node.Forward.Angle(AreaCamera.ScreenToRay(card.Center).Direction):F1} deg"
            + (holdViewAngle ? " (cancelled)\n" : " (NOT cancelled)\n")
            + $"car centre {centre:F2} projects to {AreaCamera.WorldToScreen(centre).XY:F0}, slot centre {card.Center:F0}\n"
            + $"car centre world {displayedCar.Node.Position:F2}";
    }

    protected override void OnActivated()
    {
        StoryMarket.EnsureUsedRotation();
        ShowDailyDeal(StoryMarket.DailyDealListing);
    }

    protected override void OnDeactivated() => ClearDisplay();

    protected override void OnLateFrame()
    {
        if (!displayedCar.IsAlive()) return;
        // At 3.5 degrees a second a full turn takes about 103 seconds. A negative speed counts as
        // 0.
        turntableYaw = Maths.Repeat(turntableYaw + MathF.Max(turntableDegreesPerSecond, 0f) * Time.UnscaledFrame, 360f);
        Quaternion turn = Turn.AboutUp(turntableYaw);
        Vector3 axle = carSocket.Position;
        // Poses are worked out from the rest poses and the total angle, not from the last frame,
        // so rounding errors do not add up. The socket is among these nodes but turns about its
        // own position, so the axle stays put.
        foreach (var (node, position, rotation) in rests!)
        {
            // The camera is recorded only so that ClearDisplay can restore it; it must not be
            // carried round with the stand.
            if (node != AreaCamera?.Node) node.SetPose(axle + turn * (position - axle), turn * rotation);
        }
        PreviewCarStaging.SyncFrozenBodies(displayedCar);
        FollowUiSlot();
    }

    /// <summary>
    /// Gives a box in the car's own space around its solid colliders. Each one's eight corners go
    /// through world space into the car's, so colliders turned or nested below it are enclosed
    /// whole. Without such colliders the result is null, and FollowUiSlot reports that.
    /// </summary>
    static Bounds? MeasureCar(Node car)
    {
        Vector3[] corners = [.. car.FindAllInChildren<BoxCollider>().Where(box => !box.IsTrigger).SelectMany(box => Enumerable.Range(0, 8)
            .Select(corner => car.PointToLocal(box.Node.PointToWorld(new Bounds(box.Center, box.Size).Corner(corner)))))];
        return corners.Length == 0 ? null : Bounds.Around(corners);
    }

    void RecordRests()
    {
        // The area may have no camera, and the filter on the next line takes out such gaps.
        Node[] moved = [carSocket, (AreaCamera?.Node)!, .. carriedWithCar];
        rests = [.. moved.Where(node => node.IsAlive()).Select(node => (node, node.Position, node.Rotation))];
        restView = AreaCamera?.Node.Rotation ?? Quaternion.Identity;
    }

    void ClearDisplay()
    {
        if (displayedCar.IsAlive())
        {
            // After a reuse the spare is the displayed car itself and must not be retired; only a
            // different, older one goes.
            if (spare.Car != displayedCar) spare.Car.OrNull()?.Node.Retire();
            // The key is stored with the car, before the fields are emptied below, so that
            // ShowDailyDeal can tell whether the spare fits the next listing.
            spare = (displayedListingId, displayedCar);
            displayedCar.Node.Active = false;
        }
        foreach (var (node, position, rotation) in rests ?? []) node.SetPose(position, rotation);
        displayedCar = null;
        displayedListingId = null;
        blockedReason = null;
        carBox = null;
        rests = null;
        turntableYaw = 0f;
    }

    /// <summary>
    /// Returns quietly when following is off, no car stands or the slot is hidden. The cases after
    /// that are reported, and they leave the view as it is.
    /// </summary>
    void FollowUiSlot()
    {
        if (!followUiSlot || !displayedCar.IsAlive() || uiSlot.OrNull()?.Node.IsActiveInTree != true) return;
        if (carBox is not { } box) ReportBlocked("the car has no box to measure");
        else if (AreaCamera is not { orthographic: false } camera) ReportBlocked("the area has no perspective camera");
        else if (!RectStageSolver.TryGetScreenRect(uiSlot, out Rect card)) ReportBlocked("the slot has no area on screen");
        else FitView(camera, card, box);
    }

    /// <summary>
    /// Neither the box, measured in the car's own space, nor the footprint call takes in the
    /// turntable's angle, so the distance does not pulse as the car turns.
    /// </summary>
    float DistanceFor(Camera camera, Rect card, Bounds box) =>
        RectStageSolver.DistanceToFit(camera, card, RectStageSolver.TurntableFootprint(box.Size, camera), slotFill);

    void FitView(Camera camera, Rect card, Bounds box)
    {
        blockedReason = null;
        // Each fit starts from the rest rotation. Starting from the last leaned view would feed
        // one result into the next.
        camera.Node.Rotation = restView;
        float distance = DistanceFor(camera, card, box);
        if (distance <= 0f) return;
        // The upper limit is raised to the lower one if need be, so the range stays in order:
        // limits of 5 and 3 give 5 to 5.
        float nearest = MathF.Max(stageDistanceLimits.X, 0.01f);
        distance = Maths.Clamp(distance, nearest, MathF.Max(nearest, stageDistanceLimits.Y));

        // Only the offset from the camera to the point behind the card matters here, not where the
        // camera happens to stand.
        Vector3 toCar = RectStageSolver.WorldPoint(camera, card.Center + slotPixelOffset, distance) - camera.Node.Position;
        // The lean turns that offset onto the rest view's forward direction. Applied to both
        // offset and rotation, it leaves the car at the same place on screen while the camera
        // looks at it from the rest direction.
        Quaternion lean = holdViewAngle ? Turn.FromTo(toCar, restView.Forward) : Quaternion.Identity;
        // The point aimed at lies above the socket at the height of the box's centre: a car at
        // height 0.2 with its centre at 0.7 gives 0.9.
        camera.Node.SetPose(carSocket.Position.WithY(displayedCar!.Node.Position.Y + box.Center.Y) - lean * toCar, lean * restView);
    }

    void ReportBlocked(string reason)
    {
        // This is reached every frame while the fit is blocked, so a reason is logged once and
        // again only after another reason, a successful fit or a cleared display.
        if (!Application.IsDevelopmentBuild || reason == blockedReason) return;
        blockedReason = reason;
        Log.Warning($"[Club Store] The daily car is not following its slot: {reason}.");
    }
}
