using System.Globalization;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Environment;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// A car on a plain stage, from some degrees round it (0 is its nose), from behind as in a race, or from eight sides.
/// Options: --time, --version show|race|middle|far, --above DEGREES, --brake, --finish ID, --colour #RRGGBB,
/// --rims ID, --cutout (on its shadow alone, premultiplied).
/// </summary>
public sealed class CarSubject : IPictureSubject
{
    const float Distance = 8, SteeredDegrees = 12, TallestCar = 1.5f;

    static readonly string[] EightSides = ["0", "35", "90", "145", "180", "chase", "-125", "-55"];

    public string Name => "car";
    public string Example => "Citizen[@30|@chase|@sides]";
    public Int2 Size => new(960, 540);

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('@');
        var car = Stand(parts[0], arguments);
        var bounds = car.FindDescendant("Shell").Get<Renderer>().WorldBounds;
        if (arguments.Has("cutout")) AddShadow(bounds);
        else AddBackdrop(bounds);

        var camera = new Node("Camera").Add(new Camera { isMain = true });
        if (arguments.Has("cutout")) (camera.Target, camera.background) = (new RenderTexture(Screen.Width, Screen.Height), Color.Clear);
        Texture From(string side)
        {
            Aim(camera, side, bounds, arguments);
            var picture = Pictures.Capture();
            return camera.Target == null ? picture : Pictures.Read(camera.Target);
        }
        string view = parts.Length > 1 ? parts[1] : "30";
        return view == "sides" ? Pictures.Sheet([.. EightSides.Select(From)], columns: 2) : From(view);
    }

    public static void LightAs(TrackTimeOfDay time)
    {
        LightingGlobals.Install();
        Assets.Load<EnvironmentAtmosphereSettings>($"Environment/Atmospheres/{time}Clear").Apply();
    }

    /// <summary>A painted car in the light of a time of day.</summary>
    public static Node Stand(string id, Arguments arguments)
    {
        var template = Assets.Load<Template>("CarModels/" + id) ?? throw new UsageException($"There is no car \"{id}\".");
        var time = arguments.Get("time", TrackTimeOfDay.Day);
        LightAs(time);

        var car = Park(template, arguments.Get("version", CarDetailLevel.Show));
        car.Get<CarVisuals>().SetHeadlightsOn(time != TrackTimeOfDay.Day);
        car.Get<CarLightController>().SetBrake(arguments.Has("brake"));
        Paint(car, Assets.Load<CarDefinition>("Cars/" + id) ?? Assets.Load<CarDefinition>("Trucks/" + id), arguments);
        if (arguments.Has("rims")) PartsSubject.FitRims(car.Get<CarController_V2>(), arguments.Get("rims", ""));
        return car;
    }

    /// <summary>A car that only stands there, its front wheels turned a little.</summary>
    public static Node Park(Template template, CarDetailLevel level)
    {
        var car = template.InstantiateDormant();
        foreach (var component in car.Components) component.Enabled = component is CarDetail or CarLightController;
        car.Get<Body>().IsKinematic = true;
        car.SetParent(null);
        car.Get<CarDetail>().Level = level;
        foreach (string wheel in (string[])["FrontLeft", "FrontRight"])
            car.FindDescendant(wheel).LocalRotation = Turn.AboutUp(-SteeredDegrees);
        return car;
    }

    static void Paint(Node car, CarDefinition definition, Arguments arguments)
    {
        if (definition == null) return;
        var finish = PaintPresetCatalog.GetById(arguments.Get("finish", definition.StockPaint.Id));
        var colour = arguments.Get("colour", definition.StockPaintColor.Color);
        CarVisualCustomizationApplicator.ApplyPaint(car.Get<CarController_V2>(), finish, colour);
    }

    /// <summary>A rounded patch under the car that fades outwards.</summary>
    static void AddShadow(Bounds car)
    {
        const int Spokes = 32;
        const float CoreInset = .3f, DarkReach = .3f, FadedReach = .62f;
        var patch = new MeshBuilder();
        var dark = new Color32(2, 4, 10, 200);
        for (int i = 0; i < Spokes; i++)
        {
            var outwards = Vector2.FromAngle(360f * (i + .5f) / Spokes);
            var corner = car.Center.XZ + Vector2.CopySign(car.Extents.XZ - new Vector2(CoreInset), outwards);
            patch.AddVertex((corner + outwards * DarkReach).AtHeight(0), color: dark);
            patch.AddVertex((corner + outwards * FadedReach).AtHeight(0), color: dark.WithAlpha(0));
            int next = (i + 1) % Spokes;
            patch.AddQuad(2 * i, 2 * i + 1, 2 * next + 1, 2 * next);
            patch.AddTriangle(0, 2 * i, 2 * next);
        }
        new Node("Shadow").Add(new MeshRenderer { Mesh = patch.ToMesh(), Material = Assets.Load<Material>("Materials/Basic/Sprite") });
    }

    internal static void AddBackdrop(Bounds car)
    {
        var quad = new MeshBuilder();
        quad.Positions.AddRange([new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)]);
        quad.AddQuad(0, 1, 2, 3);
        var mesh = quad.ToMesh();
        mesh.Bounds = Mesh.NeverCulled;
        var material = new Material(Assets.Load<Shader>("Shaders/Vehicle/Turntable"));
        material.Properties.Set("_CarSize", new Vector3(car.Extents.X - .08f, car.Extents.Z, car.Center.Z));
        new Node("Backdrop").Add(new MeshRenderer { Mesh = mesh, Material = material });
    }

    internal static void Aim(Camera camera, string side, Bounds car, Arguments arguments)
    {
        float degrees = 172;
        bool chasing = side == "chase";
        if (!chasing && !float.TryParse(side, CultureInfo.InvariantCulture, out degrees))
            throw new UsageException($"\"{side}\" is no angle.");

        var look = Turn.Euler(arguments.Get("above", chasing ? 15f : 5f), 180 + degrees, 0);
        float scale = Math.Max(1, car.Max.Y / TallestCar);
        camera.Node.SetPose(new Vector3(0, .6f * scale, car.Center.Z) - look.Forward * Distance * scale, look);
        float halfWidth = Math.Abs(look.Right.X) * car.Extents.X + Math.Abs(look.Right.Z) * car.Extents.Z;
        float halfHeight = Math.Max(1.12f, 1.12f * halfWidth / scale / camera.Aspect);
        camera.fieldOfView = 2 * MathF.Atan(halfHeight / (Distance - .4f)) * Maths.Rad2Deg;
    }
}
