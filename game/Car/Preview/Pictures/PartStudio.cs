using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Vehicle;
using static Vantor.Car.Look.CarVisualCustomizationApplicator;

namespace Vantor.Car.Preview;

/// <summary>A part, how a rim is painted or an exhaust finished, and the car whose own wing is meant.</summary>
readonly record struct PartLook(Asset Part)
{
    public PaintPreset RimFinish { get; init; }
    public PaintColor RimColor { get; init; }
    public RimLip RimLip { get; init; }
    public ExhaustFinish ExhaustFinish { get; init; }
    public CarDefinition? Car { get; init; }

    /// <summary>Of the picture, in pixels.</summary>
    public int Side { get; init; } = 320;
}

/// <summary>Draws single parts, cut out, far below the world. A rim is shown in its tyre, on an otherwise unseen car.</summary>
sealed class PartStudio : IDisposable
{
    const float Distance = 6f, Margin = 1.04f, ChimneyRoom = 0.22f, LowestWing = 0.16f;
    const string RimCar = "Lissa", Daylight = "Environment/Atmospheres/DayClear", BodyPaint = "Materials/Vehicle/BodyColor";

    static readonly ShaderId ShelteredId = "_Sheltered", RepaintedId = "_Repainted";
    static readonly Vector3 Origin = new(0f, -2700f, 0f);
    static readonly Quaternion RimView = Turn.Euler(3f, 256f, 0f), ExhaustView = Turn.Euler(14f, -28f, 0f);
    static readonly Quaternion SpoilerView = Turn.Euler(22f, -46f, 0f), LipView = Turn.Euler(28f, -60f, 0f);
    static readonly Quaternion FabricatedView = Turn.Euler(34f, -32f, 0f);
    static readonly Color WingPaint = Color.FromRgb(0x4DB6F2);      // as in the menus' drawings

    readonly Node root;
    readonly Camera camera;
    readonly int layer = PreviewRig.ResolveLayer(RuntimeCarPreviewService.Settings);
    CarController_V2 car;

    public PartStudio(Node parent)
    {
        root = new Node("PartStudio", parent) { Position = Origin };
        camera = new Node("Camera", root).Add(new Camera { Enabled = false, background = Color.Clear, far = 2f * Distance, layerMask = 1 << layer });
    }

    /// <summary>The car that wears the rims takes a frame of its own. False if it is there already.</summary>
    public bool FetchRimCar()
    {
        if (car != null) return false;
        car = PreviewCarStaging.Spawn(ContentRegistry.GetCarById(RimCar)!, root);
        car.Node.Get<CarDetail>()?.Level = CarDetailLevel.Show;
        car.Node.Active = false;
        return true;
    }

    public void Photograph(PartLook look, RenderTexture picture)
    {
        camera.Target = picture;
        if (look.Part is WheelDefinition wheel) PhotographRim(wheel, look);
        else if (look.Part is ExhaustDefinition exhaust) PhotographExhaust(exhaust, look.ExhaustFinish);
        else if (look.Part is SpoilerDefinition spoiler) PhotographSpoiler(spoiler, look.Car);
        else if (look.Part is FabricationPartDefinition fabricated) PhotographFabricated(fabricated);
        camera.Target = null;
    }

    public void Dispose() => root.Destroy();

    void PhotographRim(WheelDefinition wheel, PartLook look)
    {
        FetchRimCar();
        car.Node.Active = true;
        WheelVisualApplicator.ApplyToCar(car, wheel, refreshTires: true);
        ApplyRimFinish(car.Node, look.RimFinish, look.RimColor.Color, look.RimLip);
        Node shown = car.Node.FindDescendant("RearRight")!;
        foreach (Renderer renderer in car.Node.FindAllInChildren<Renderer>())
            renderer.ForcedOff = !renderer.Node.IsWithin(shown) || WheelController.IsBrakePart(renderer.Node);
        Shoot(shown, RimView);
        car.Node.Active = false;
    }

    void PhotographExhaust(ExhaustDefinition exhaust, ExhaustFinish finish)
    {
        Node model = exhaust.Template!.Instantiate(root);
        ExhaustVisualApplicator.ApplyFinish(model, finish);
        foreach (Renderer renderer in model.FindAllInChildren<Renderer>())
            for (int slot = 0; slot < renderer.Materials.Length; slot++) renderer.OwnMaterial(slot)!.Properties.Set(ShelteredId, 0f);
        Shoot(model, ExhaustView, roomAbove: ChimneyRoom);
        model.DestroyNow();
    }

    void PhotographSpoiler(SpoilerDefinition spoiler, CarDefinition? wearer)
    {
        Node? own = wearer?.Model?.Root.FindDescendant(SpoilerVisualApplicator.MountName) is { } mount ? spoiler.FindAuthoredFit(mount) : null;
        Node model = own?.Clone(root) ?? spoiler.Template!.Instantiate(root);
        model.Active = true;
        var arts = model.FindAllInChildren<MeshRenderer>();
        // One that is black all over would be lost on the cards, so it is shown in paint like the others.
        bool isBlack = !arts.Any(HasPaint);
        foreach (MeshRenderer art in arts)
            art.Materials = [.. art.Materials.Select(material => isBlack || IsBodyColorMaterial(material) ? PaintedWing() : material)];
        // From where a wing shows its profile, a lip is a line.
        bool isLip = arts.All(art => art.Mesh?.Bounds.Size.Y < LowestWing);
        Shoot(model, isLip ? LipView : SpoilerView);
        model.DestroyNow();
    }

    static Material PaintedWing()
    {
        Material paint = Assets.Load<Material>(BodyPaint)!.Copy();
        paint.Properties.Set(RepaintedId, -1f);
        ApplyPaintToMaterial(paint, PaintPresetCatalog.GetById("gloss"), WingPaint);
        return paint;
    }

    void PhotographFabricated(FabricationPartDefinition part)
    {
        // It lies on the ground, its front to the viewer's left.
        var model = new Node("Part", root) { LocalRotation = Turn.AboutRight(-90) };
        MeshRenderer art = model.Add(FabricationArt.Of(part));
        Shoot(model, FabricatedView);
        art.Mesh!.Destroy();
        model.DestroyNow();
    }

    /// <param name="roomAbove">What a subject that stands high gets above and below it, as a share of its height.</param>
    void Shoot(Node subject, Quaternion view, float roomAbove = 0f)
    {
        // Rain and sky follow every camera that can see them.
        subject.SetLayerOfTree(layer);
        Quaternion toView = view.Inverted();
        Vector3[] points =
        [
            .. subject.FindAllInChildren<MeshRenderer>().Where(art => art.IsRunning && art.Mesh != null)
                .SelectMany(art => art.Mesh!.ReadPositions().Select(point => toView * (art.Node.PointToWorld(point) - Origin))),
        ];
        var seen = Bounds.Around(points);
        camera.Node.SetPose(Origin + view * seen.Center - view.Forward * Distance, view);
        // What stands nearer than the middle is seen larger.
        float reach = points.Select(point => point - seen.Center)
            .Max(point => Math.Max(MathF.Abs(point.X), MathF.Abs(point.Y) * (1f + roomAbove)) / (Distance + point.Z));
        camera.fieldOfView = 2f * MathF.Atan(Margin * reach) * Maths.Rad2Deg;
        using var lighting = new PhotoLighting().Begin(Assets.Load<EnvironmentAtmosphereSettings>(Daylight), Color.White);
        Graphics.RenderSmoothly(camera);
    }
}
