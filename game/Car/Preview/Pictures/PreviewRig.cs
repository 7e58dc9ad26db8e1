using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>The studio for car pictures, far below the world: a camera that sees only its own layer, the cars, and two sets.</summary>
sealed partial class PreviewRig
{
    static readonly Vector3 Origin = new(0f, -2500f, 0f);

    readonly RuntimeCarPreviewSettings settings;
    readonly Node root, stagingPivot;
    readonly int layer;

    Shot shot;

    public PreviewRig(Node parent, RuntimeCarPreviewSettings settings)
    {
        this.settings = settings;
        layer = ResolveLayer(settings);
        root = new Node("__CarPreviewRig", parent) { Position = Origin };
        stagingPivot = new Node("StagingPivot", root);
        Camera = new Node("PreviewCamera", root).Add(new Camera { Enabled = false, background = Color.Clear, layerMask = 1 << layer });
        Cars = new StagedCarPool(stagingPivot);
    }

    public Camera Camera { get; }
    public StagedCarPool Cars { get; }

    /// <summary>A request's car with its parts on. <see cref="Dress"/> it next, perhaps in a later frame.</summary>
    public CarController_V2 Fit(in CarPreviewRequest request)
    {
        var car = Cars.BorrowCar(request);
        car.Node.Get<CarDetail>()?.Level = Graphics.IsSoftware ? CarDetailLevel.Race : CarDetailLevel.Show;
        DisplayCarDresser.FitParts(car, request);
        return car;
    }

    /// <summary>Gives it its look and its pose for <see cref="Aim"/>, which may follow in a later frame.</summary>
    public void Dress(CarController_V2 car, in CarPreviewRequest request)
    {
        ConfigureCamera(request.Angle);
        Dress(car, request, settings.carPosition, request.Angle.Mirrored);
    }

    /// <summary>Stands the car in its set, if it has one, and answers where it will lie in the picture.</summary>
    public Rect Aim(CarController_V2 car, in CarPreviewRequest request, RenderTexture? picture)
    {
        Place? set = ShowSet(request);
        Camera.Target = picture;
        car.Node.Active = true;
        if (set != null) StandInSet(car, set, request);
        ReadyForShot(car);
        shot = new Shot(this, car, set, request.Stage);
        set?.Node.Active = false;
        return PreviewBoundsUtility.Measure(Camera, car.Node, PreviewBoundsUtility.PaddingUv);
    }

    /// <summary>Dresses one car of a row, and leaves it hidden until <see cref="AimAtRow"/>.</summary>
    public CarController_V2 StageInRow(in CarPreviewRequest request, int index, int count)
    {
        Vector3 step = ConfigureGroupCamera();
        var car = Fit(request);
        Dress(car, request, settings.carPosition + step * (index - (count - 1) / 2f), mirrored: false);
        car.Node.Active = false;
        return car;
    }

    public Rect[]? AimAtRow(List<CarController_V2> cars, RenderTexture? picture)
    {
        Camera.Target = picture;
        cars.ForEach(ReadyForShot);
        shot = new Shot(this, cars[0], null, UsedStageLook.None);
        return PreviewBoundsUtility.MeasureGroup(Camera, cars, PreviewBoundsUtility.PaddingUv);
    }

    /// <summary>Draws some of the picture. True once all of it is there.</summary>
    public bool Expose() => shot.Expose();

    /// <summary>Clears the studio, whether or not the picture was finished.</summary>
    public void EndShot()
    {
        HideSets();
        shot?.Dispose();
        (shot, Camera.Target, root.Rotation) = (null!, null, Quaternion.Identity);
    }

    internal static int ResolveLayer(RuntimeCarPreviewSettings settings)
    {
        if (Layers.Find(settings.previewLayerName) is >= 0 and var found) return found;
        Log.Warning($"[RuntimeCarPreviewService] Layer '{settings.previewLayerName}' is not defined; falling back to Default. "
            + "Previews still render (the rig sits far outside the world) but add the layer for proper isolation.");
        return Layers.Default;
    }

    void Dress(CarController_V2 car, in CarPreviewRequest request, Vector3 position, bool mirrored)
    {
        car.Node.Active = true;
        Cars.TrackRimMaterials(car.Node);
        DisplayCarDresser.ApplyLook(car, request);
        CarVisualCustomizationApplicator.ApplyLightWeave(car, request.Customization.LightWeave, freezeAtPreview: true);
        Vector3 euler = settings.carEuler + Vector3.Up * request.Angle.YawOffset;
        car.Node.SetLocalPose(MirrorPoint(position, mirrored), Turn.Euler(MirrorEuler(euler, mirrored)));
        car.Node.SetLayerOfTree(layer);
        PreviewCarStaging.FaceRimToCamera(car, Camera);
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, headlightIntensityScale: 1f);
    }

    void ReadyForShot(CarController_V2 car)
    {
        car.Node.Active = true;
        PreviewCarStaging.BuildTextMeshes(car);
        PreviewCarStaging.SyncFrozenBodies(car);
        car.Node.FindInChildren<CarGroundShadowController>()?.UpdateNow();
        PreviewCarStaging.AimPhotoFlares(car, Camera);
    }
}
