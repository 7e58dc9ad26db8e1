using Vantor.Audio;
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>The paint booth, into which the garage moves the car for paint, stickers and body work.</summary>
public sealed class PaintBoothArea : MenuArea, ICarStage
{
    [Authored(Optional = true)] Node previewCarParent, previewCarSpawnPoint;

    /// <summary>A car that was only stood there to show where the floor is.</summary>
    [Authored(Optional = true)] CarController_V2? authoringPlaceholder;
    [Authored] float previewCarGroundDrop = 0.5f;
    [Authored(Optional = true)] CarAnchorRig carAnchors;

    float measuredGroundY = float.NegativeInfinity;

    public Node PreviewCarParent => previewCarParent ?? previewCarSpawnPoint ?? Node;
    public Node PreviewCarSpawnPoint => previewCarSpawnPoint ?? PreviewCarParent;
    public float PreviewCarGroundY =>
        float.IsFinite(measuredGroundY) ? measuredGroundY : PreviewCarSpawnPoint.Position.Y - previewCarGroundDrop;
    public CarAnchorRig CarAnchors => carAnchors;
    public PaintBoothCamera? OrbitCamera => AreaCamera?.Node.Get<PaintBoothCamera>();

    public CarController_V2? CreatePreviewCar(CarController_V2? template) =>
        ICarStage.Spawn(template, PreviewCarParent, PreviewCarSpawnPoint);

    // It is a room of the garage, whose engine idles on under the same quiet song.
    protected override void OnEnable() => AmbienceController.SetGarageActive(true);

    protected override void OnDisable() => AmbienceController.SetGarageActive(false);

    protected override void OnActivated()
    {
        if (!authoringPlaceholder.IsAlive()) return;
        measuredGroundY = PreviewCarStaging.MeasureWheelContactY(authoringPlaceholder, visibleOnly: true);
        if (!float.IsFinite(measuredGroundY))
            measuredGroundY = PreviewCarStaging.MeasureWheelContactY(authoringPlaceholder, visibleOnly: false);
        authoringPlaceholder.Node.Active = false;
        authoringPlaceholder = null;
    }
}
