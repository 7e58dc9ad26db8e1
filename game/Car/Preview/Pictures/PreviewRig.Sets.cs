using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

// The dealer's hall and the used-car lots. Each is built when a picture first asks for it, and hidden between pictures.
sealed partial class PreviewRig
{
    /// <summary>A seller's low snapshot must not look up through the ground.</summary>
    const float LowestEye = 0.25f;

    /// <summary>By how many degrees the camera looks up in a set, so that there is more of what stands behind the car than of its ground.</summary>
    const float LookUp = 4f;

    Place showroom;
    UsedCarStage? usedStage;
    bool showroomBuilt, usedStageBuilt;

    /// <summary>Whether nothing has to be read for a request.</summary>
    public bool Holds(in CarPreviewRequest request) =>
        Cars.Holds(request) && (showroomBuilt || !request.Showroom) && (!request.Stage.IsSet || usedStage?.Holds(request.Stage) == true);

    /// <summary>What has to be read for a request's car and its set. Any thread may call it.</summary>
    public void Read(in CarPreviewRequest request)
    {
        string set = request.Showroom ? settings.showroomSet : request.Stage.IsSet ? UsedCarStageLibrary.BackdropPath(request.Stage.Background) : "";
        ReadCar(request, set);
    }

    /// <summary>Any thread may call it.</summary>
    public static void ReadCar(in CarPreviewRequest request, string set)
    {
        foreach (Asset read in Assets.Preload(request.Car.TemplatePath, set))
            if (read is Template template) PictureUploads.ReadAhead(template.Root);
        CarReadAhead.Prepare(request.Car, request.Wheel);
    }

    /// <summary>Ahead of the picture: builds the set that a request wants.</summary>
    public void ReadySet(in CarPreviewRequest request)
    {
        ShowSet(request);
        HideSets();
    }

    /// <summary>Null if the request wants none, or its art is missing: the car is then drawn alone.</summary>
    Place? ShowSet(in CarPreviewRequest request) =>
        (request.Showroom ? ShowShowroom() : null) ?? (request.Stage.IsSet ? StageUsedSet(request.Stage) : null);

    Place? ShowShowroom()
    {
        if (!showroomBuilt && Assets.Load<Template>(settings.showroomSet) is { } hall) showroom = Place.SetUpForPhotos(hall, root);
        showroomBuilt = true;
        showroom?.Node.Active = true;
        return showroom;
    }

    Place? StageUsedSet(UsedStageLook look)
    {
        EnsureUsedStage();
        if (usedStage == null) return null;
        usedStage.Node.Active = true;
        return usedStage.Apply(look) ? usedStage.Place : null;
    }

    void EnsureUsedStage()
    {
        if (usedStageBuilt) return;
        usedStageBuilt = true;
        usedStage = Assets.Load<Template>(UsedCarStageLibrary.StagePrefab)?.Instantiate<UsedCarStage>(root);
        usedStage?.LightsScene = false;
        if (usedStage != null) return;
        Log.Error($"[RuntimeCarPreviewService] Missing {UsedCarStageLibrary.StagePrefab}; "
            + "Marketplace photos fall back to the cut-out look.");
    }

    // A set keeps its north, which its sky and its baked shadows share; car and camera turn in it.
    void StandInSet(CarController_V2 car, Place set, in CarPreviewRequest request)
    {
        float heading = set == showroom ? -settings.showroomEuler.Y : request.Stage.YawDegrees;
        root.Rotation = Turn.AboutUp(heading - Turn.Heading(car.Node.Forward));

        Node eye = Camera.Node;
        Vector3 aim = eye.Position + (car.Node.Position - eye.Position).Project(eye.Forward);
        car.Node.Position = aim.WithY(car.Node.Position.Y);
        float contact = PreviewCarStaging.MeasureWheelContactY(car, visibleOnly: true);
        Vector3 floor = float.IsFinite(contact) ? aim.WithY(contact) : aim;
        set.Node.SetPose(set == showroom ? floor + settings.showroomPosition : floor, Quaternion.Identity);
        set.Node.SetLayerOfTree(layer);
        eye.Position = eye.Position.WithY(MathF.Max(eye.Position.Y, floor.Y + LowestEye));
        eye.Rotation *= Turn.AboutRight(-LookUp);

        // The near end of a car reaches further from its middle than the far one, and a long car's would leave the picture.
        float aside = PreviewBoundsUtility.Measure(Camera, car.Node, 0f).Center.X - 0.5f;
        eye.Rotation = Turn.AboutUp(aside * Camera.fieldOfView) * eye.Rotation;
    }

    void HideSets()
    {
        showroom?.Node.Active = false;
        usedStage?.Node.Active = false;
    }
}
