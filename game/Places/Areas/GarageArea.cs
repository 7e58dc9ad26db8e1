/*
 * Gives the garage screens a place for the preview car, its anchors and its storage camera, with
 * unauthored nodes falling back to the area's own, while enabling and disabling the area switches
 * the garage ambience on and off.
 */
using Vantor.Audio;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>Zaruza's garage, behind the garage and storage screens.</summary>
public sealed class GarageArea : MenuArea, ICarStage
{
    [Authored(Optional = true)] Node previewCarParent, previewCarSpawnPoint;
    [Authored] float previewCarGroundDrop = 0.5f;
    [Authored(Optional = true)] CarAnchorRig carAnchors;
    [Authored(Optional = true)] CameraPositionSet? cameraPositions;
    [Authored(Optional = true)] GarageCameraController storageCamera;

    public GarageCameraController StorageCamera => storageCamera;
    public Node PreviewCarParent => previewCarParent ?? Node;
    public Node PreviewCarSpawnPoint => previewCarSpawnPoint ?? PreviewCarParent;
    public float PreviewCarGroundY => PreviewCarSpawnPoint.Position.Y - previewCarGroundDrop;
    /// <summary>
    /// The first read that finds a camera set keeps it. Its anchors win, and the directly authored
    /// rig serves only when there is no set or the set has none.
    /// </summary>
    public CarAnchorRig CarAnchors => (cameraPositions ??= Node.FindInChildren<CameraPositionSet>())?.CarAnchors ?? carAnchors;

    public CarController_V2? CreatePreviewCar(CarController_V2? template)
    {
        var car = ICarStage.Spawn(template, PreviewCarParent, PreviewCarSpawnPoint);
        // OnCreate put out only the lights that were there then, so a clone's own lamps are put
        // out here.
        if (car != null) SwitchLightsOff(car.Node);
        return car;
    }

    protected override void OnCreate() => SwitchLightsOff(Node);

    // Also where it is set aside for a scene, or goes with the whole menu.
    protected override void OnEnable() => AmbienceController.SetGarageActive(true);

    protected override void OnDisable() => AmbienceController.SetGarageActive(false);

    // All the garage's light is baked.
    static void SwitchLightsOff(Node root) => root.FindAllInChildren<Light>().ForEach(light => light.Enabled = false);
}
