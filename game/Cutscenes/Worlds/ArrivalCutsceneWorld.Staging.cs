/*
 * Builds a cutscene set on a road of its own while the menus are hidden, and takes it down again.
 * Create checks the template, instantiates it and calls TryStage, which spawns the road, lays the
 * set on a named site, plans the arriving car's path and stages the cars. The fields filled here
 * (site, path, car, playerCar, drive) are what the rest of the class uses to move the actors. End
 * undoes whatever part was built, so it also serves a TryStage that failed halfway.
 */
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.UI.Framework;

namespace Vantor.Cutscenes;

/// <summary>A car that stands about a set's site.</summary>
public sealed class ParkedVehicle
{
    public string character = "";
    public CarDefinition car;    // in place of the character's own
    public Vector2 spot;    // metres to the site's right, and ahead of it
    /// <summary>
    /// Degrees added to the site's own heading: 0 faces the way the site does.
    /// </summary>
    public float heading;
    public bool player;
}

// Building the set in place of the menus, and giving them back.
public sealed partial class ArrivalCutsceneWorld
{
    /// <summary>
    /// Metres of straight run-up behind the mark, used when no lane is found at approachStation.
    /// </summary>
    const float StraightApproach = 22f;

    [Authored] Camera sceneCamera;
    [Authored] Node carMark;
    [Authored] BotDriverDefinition driver;
    [Authored] TrackDefinition track;
    [Authored] string siteName = "Zaruza Garage";
    [Authored] Vector3 sitePosition = new(0f, -0.02f, 5.6f);    // the point of the set that lands on the site
    [Authored] float siteYaw = 180f;
    [Authored] float approachStation = 395f;    // where on the road the arriving car leaves its lane
    [Authored] ParkedVehicle[] parked = [];

    Node? previousArea;
    MenuUIManager? menus;
    bool previousAreaActive, previousMenuVisible, ended;

    public Camera SceneCamera => sceneCamera;
    public Node CarMark => carMark;
    public TrackDefinition Track => track;

    /// <summary>Leaves nothing behind when the set cannot be built.</summary>
    public static ArrivalCutsceneWorld? Create(string resourcePath)
    {
        var template = Assets.Load<Template>(resourcePath);
        // The references are checked on the template itself, before anything is instantiated, so
        // this failure has nothing to undo.
        if (template?.Root.Get<ArrivalCutsceneWorld>()
            is not { track.HasWorld: true, sceneCamera: not null, carMark: not null, driver.PreferredCar.Model: not null })
        {
            Log.Error("[Cutscene] Arrival set, its track or its car references are missing.");
            return null;
        }
        var set = template.Instantiate<ArrivalCutsceneWorld>();
        if (set!.TryStage()) return set;
        set.End();
        return null;
    }

    public void End()
    {
        // The flag makes a second call do nothing, and the alive check covers a set that was
        // destroyed from elsewhere.
        if (ended || !this.IsAlive()) return;
        ended = true;
        Node.Active = false;
        if (Road.IsAlive())
        {
            // The road's conditions are forgotten while the road still exists, so this comes
            // before DestroyNow.
            TrackConditionApplier.Forget(Road);
            Road.Node.DestroyNow();
        }
        Node.DestroyNow();
        Road = null;
        // The remembered state is put back, not simply true: an area that was already inactive
        // stays so. OrNull passes over an area or menu destroyed during the scene.
        previousArea.OrNull()?.Active = previousAreaActive;
        menus.OrNull()?.MenuCanvasVisible = previousMenuVisible;
        if (menus.OrNull() is { IsCovered: true }) Assets.UnloadUnused();
    }

    bool TryStage()
    {
        Road = track.Spawn();
        if (Road == null) return false;
        site = Road.FindSite(siteName);
        if (site == null)
        {
            Log.Error($"[Cutscene] Track '{track.Name}' has no '{siteName}' child to stage the arrival at.");
            return false;
        }
        // Comes after both checks that can fail. Until here previousArea and menus are null, so
        // End after a failed check leaves the menus as they were.
        HideMenus();
        sceneCamera.far = Road.CameraFarPlane;
        TrackConditionApplier.Apply(Road, new TrackConditions(TrackTimeOfDay.Day, TrackWeather.Clear));
        // With the site heading 90 and siteYaw 180 the set turns by -90, so whatever faces 180
        // within the set then faces 90, like the site. Subtracting the turned sitePosition brings
        // that point of the set onto the site.
        Quaternion turn = Turn.AboutUp(Turn.Heading(site.Forward) - siteYaw);
        Node.SetPose(site.Position - turn * sitePosition, turn);
        Node.Active = true;

        // Needs the set in its final pose, because the path is in world positions, and must
        // precede the staging of the car, because it can move carMark.
        BuildPullUpPath();
        foreach (var vehicle in parked) Park(vehicle);
        car = CutsceneCarSource.Stage(driver.PreferredCar, driver, carMark.Position, carMark.Forward, Node);
        drive = ScriptedDisplayDrive.Attach(car, engineOn: true);
        return true;
    }

    /// <summary>
    /// Both states are read before anything is switched off; read afterwards, they would be false
    /// and End would leave the menus hidden.
    /// </summary>
    void HideMenus()
    {
        previousArea = MenuAreaManager.Instance.OrNull()?.ActiveArea?.Node;
        menus = MenuNavigator.Instance.OrNull()?.Host.OrNull();
        (previousAreaActive, previousMenuVisible) = (previousArea is { Active: true }, menus is { MenuCanvasVisible: true });
        previousArea?.Active = false;
        menus?.MenuCanvasVisible = false;
    }

    /// <summary>
    /// The path ends at the mark, facing as it does. It starts in the left lane beside
    /// approachStation if the road yields one, and otherwise 22 metres straight behind the mark.
    /// </summary>
    void BuildPullUpPath()
    {
        Vector3 end = carMark.Position, facing = CutscenePoseRules.Flat(carMark.Forward);
        var (start, travel) = (end - facing * StraightApproach, facing);
        if (Road!.GetPointAtDistance(approachStation, out Vector3 centre, out Vector3 tangent, out _)
            && KeepLeftLane.Snap(Road, centre, tangent, out Vector3 lane, out Vector3 laneForward)) (start, travel) = (lane, laneForward);
        path = new CurvedLeg(start, travel, end, facing, startHandle: 0.45f, endHandle: 0.35f);
        // The mark takes the path's last point, so that "along" 0 is the same place for the path
        // and for TryRoadFrame.
        carMark.Position = path.Points[^1];
    }

    void Park(ParkedVehicle vehicle)
    {
        // Stays null for the player's car, so Stage gives it no driver's livery and the saved look
        // is applied below.
        BotDriverDefinition? owner = null;
        var definition = vehicle.player
            ? CarInventory.ActiveCarDefinition
            : CutsceneCarSource.Resolve(CutsceneCarSource.Character(vehicle.character), vehicle.car, out owner);
        if (definition?.Model == null)
        {
            if (vehicle.player)
                Log.Warning("[Cutscene] Arrival set has a player parking spot but no active car resolves; the spot stays empty.");
            return;
        }
        TrySitePose(siteName, vehicle.spot, vehicle.heading, out Vector3 point, out Vector3 forward);
        var standing = CutsceneCarSource.Stage(definition, owner, point, forward, Node);
        if (vehicle.player)
        {
            PlayerCarLook.ApplySaved(standing, definition);
            // Stage rested the car before it wore the saved look, so it is rested again once
            // dressed, at the same height.
            PreviewCarStaging.RestOnGround(standing, point.Y);
            // The first player spot supplies the Player actor; a car at a further one only stands
            // there.
            playerCar ??= standing;
        }
        PreviewCarStaging.SetParkedLightsOff(standing);
    }
}
