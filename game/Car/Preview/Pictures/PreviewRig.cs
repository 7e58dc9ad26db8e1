using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Places;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>The studio for car pictures, far below the world: a camera that sees only its own layer, the cars, and two sets.</summary>
sealed partial class PreviewRig
{
    static readonly Vector3 Origin = new(0f, -2500f, 0f);

    readonly RuntimeCarPreviewSettings settings;
    readonly Node root, stagingPivot;
    readonly int layer;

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

    /// <summary>Dresses one car for <see cref="Photograph"/>, which may follow in a later frame.</summary>
    public CarController_V2 Stage(in CarPreviewRequest request)
    {
        ConfigureCamera(request.Angle);
        return StageCar(request, settings.carPosition, request.Angle.Mirrored);
    }

    /// <summary>Draws the car, alone or in its set, and answers where it lies in the picture.</summary>
    public Rect Photograph(CarController_V2 car, in CarPreviewRequest request, RenderTexture picture)
    {
        try
        {
            Place set = ShowSet(request);
            Camera.Target = picture;
            car.Node.Active = true;
            if (set != null) StandInSet(car, set, request);
            ReadyForShot(car);
            Rect crop = PreviewBoundsUtility.Measure(Camera, car.Node, PreviewBoundsUtility.PaddingUv);
            RenderOneFrame(set, request.Stage, car);
            return crop;
        }
        finally
        {
            HideSets();
            (Camera.Target, root.Rotation) = (null, Quaternion.Identity);
        }
    }

    /// <summary>Dresses one car of a row, and leaves it hidden until <see cref="PhotographRow"/>.</summary>
    public CarController_V2 StageInRow(in CarPreviewRequest request, int index, int count)
    {
        Vector3 step = ConfigureGroupCamera();
        var car = StageCar(request, settings.carPosition + step * (index - (count - 1) / 2f), mirrored: false);
        car.Node.Active = false;
        return car;
    }

    public Rect[] PhotographRow(List<CarController_V2> cars, RenderTexture picture)
    {
        try
        {
            Camera.Target = picture;
            cars.ForEach(ReadyForShot);
            Rect[] crops = PreviewBoundsUtility.MeasureGroup(Camera, cars, PreviewBoundsUtility.PaddingUv);
            RenderOneFrame(set: null, UsedStageLook.None, cars[0]);
            return crops;
        }
        finally
        {
            Camera.Target = null;
        }
    }

    static int ResolveLayer(RuntimeCarPreviewSettings settings)
    {
        if (Layers.Find(settings.previewLayerName) is >= 0 and var found) return found;
        Log.Warning($"[RuntimeCarPreviewService] Layer '{settings.previewLayerName}' is not defined; falling back to Default. "
            + "Previews still render (the rig sits far outside the world) but add the layer for proper isolation.");
        return Layers.Default;
    }

    CarController_V2 StageCar(in CarPreviewRequest request, Vector3 position, bool mirrored)
    {
        var car = Cars.BorrowCar(request);
        car.Node.Get<CarDetail>()?.Level = Graphics.IsSoftware ? CarDetailLevel.Race : CarDetailLevel.Show;
        DisplayCarDresser.FitParts(car, request);
        Cars.TrackMaterials(car.Node);
        DisplayCarDresser.ApplyLook(car, request);
        CarVisualCustomizationApplicator.ApplyLightWeave(car, request.Customization.LightWeave, freezeAtPreview: true);
        Vector3 euler = settings.carEuler + Vector3.Up * request.Angle.YawOffset;
        car.Node.SetLocalPose(MirrorPoint(position, mirrored), Turn.Euler(MirrorEuler(euler, mirrored)));
        car.Node.SetLayerOfTree(layer);
        PreviewCarStaging.FaceRimToCamera(car, Camera);
        PreviewCarStaging.InitializePhotoLights(car, headlightsOn: true, headlightIntensityScale: 1f);
        return car;
    }

    void ReadyForShot(CarController_V2 car)
    {
        car.Node.Active = true;
        PreviewCarStaging.BuildTextMeshes(car);
        PreviewCarStaging.SyncFrozenBodies(car);
        car.Node.FindInChildren<CarGroundShadowController>()?.UpdateNow();
        PreviewCarStaging.AimPhotoFlares(car, Camera);
    }

    void RenderOneFrame(Place set, UsedStageLook look, CarController_V2 car)
    {
        using var lighting = set == null
            ? new PhotoLighting(settings.atmosphere, settings.ambientColor)
            : new PhotoLighting(set.atmosphere, settings.showroomAmbientColor);
        if (set != null)
        {
            if (set == showroom) StageReflections.BindDealer(1f);
            else StageReflections.Bind(look, 1f);
            StageReflections.SetFloor(set.Node.Position.Y);
        }
        var mirror = set is { Mirrors: true } ? FloorMirror.DrawOnce(Camera, set.Node.Position.Y, car.Node.Get<CarDetail>()) : null;
        Graphics.RenderSmoothly(Camera);
        mirror?.DestroyNow();
    }
}
