using Vantor.Car.Look;
using Vantor.Vehicle;
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Tools;

/// <summary>
/// Parts from the shop, close up on a car: all rims, tyres, exhausts, mufflers, spoilers or hangers on one car (--car), or one part, the
/// plate or the stock build on every car. Options: --version show|race|middle, --time, --kmh SPEED (spins the wheels), --from DEGREES.
/// </summary>
public sealed class PartsSubject : IPictureSubject
{
    /// <summary>What to fit, and where to look from: degrees round and above, and how many metres the picture is high.</summary>
    sealed record Shot(string Id, Action<CarController_V2> Fit, string Target, float Round, float Above, float Height);

    public string Name => "parts";
    public string Example => "rims|tyres|exhausts|mufflers|spoilers|hangers|plate|stock|wing_hoop";
    public Int2 Size => new(400, 340);

    public Texture Draw(string what, Arguments arguments)
    {
        var groups = new Dictionary<string, Shot[]>
        {
            ["rims"] = [.. Assets.LoadAll<WheelDefinition>("Wheels").Select(wheel => WheelShot(wheel.Id, car => FitRims(car, wheel)))],
            ["tyres"] = [.. TireCompoundCatalog.All.Select(compound =>
                WheelShot(compound.Id, car => FitTyres(car, compound)))],
            ["exhausts"] = [.. Assets.LoadAll<ExhaustDefinition>("Exhausts").Select(exhaust =>
                new Shot(exhaust.Id, car => ExhaustVisualApplicator.ApplyToCar(car, exhaust), ExhaustMount.AnchorName, 152, 10, 1.35f))],
            ["mufflers"] = [.. Enum.GetValues<MufflerVariant>().Select(muffler =>
                new Shot(muffler.ToString(), car => Muffle(car, muffler), ExhaustMount.AnchorName, 165, 5, 1.35f))],
            ["spoilers"] = [.. Assets.LoadAll<SpoilerDefinition>("Spoilers").Select(wing =>
                new Shot(wing.Id, car => SpoilerVisualApplicator.ApplyToCar(car, wing), SpoilerVisualApplicator.MountName, 145, 12, 1.7f))],
            ["hangers"] = [.. Assets.LoadAll<HangerDefinition>("Hangers").Select(hanger =>
                new Shot(hanger.Id, car => Hang(car, hanger), CarHangerMounts.RearMountName, 155, 6, .5f))],
        };
        var plate = new Shot("plate", _ => { }, "RearPlate", 160, 8, .5f);
        var stock = new Shot("stock", _ => { }, "Body", 135, 8, 3.8f);
        var cars = Assets.LoadAll<CarDefinition>("Cars").Where(car => car.HasTemplate).ToArray();
        string carId = arguments.Get("car", "Lissa");
        var chosen = Array.Find(cars, car => car.Id == carId) ?? throw new UsageException($"There is no car \"{carId}\".");

        CarSubject.LightAs(arguments.Get("time", TrackTimeOfDay.Day));
        CarSubject.AddBackdrop(new Bounds(Vector3.Zero, new Vector3(1.8f, 1, 4.1f)));
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        if (groups.TryGetValue(what, out var shots)) return Sheet(shots.Select(shot => Take(chosen, shot, camera, arguments)));

        var single = groups.Values.SelectMany(group => group).Append(plate).Append(stock).FirstOrDefault(shot => shot.Id == what)
            ?? throw new UsageException($"There is no part \"{what}\".");
        return Sheet(cars.Select(car => Take(car, single, camera, arguments)));
    }

    static Texture Sheet(IEnumerable<Texture> pictures)
    {
        Texture[] all = [.. pictures];
        return Pictures.Sheet(all, columns: all.Length <= 9 ? 3 : 5);
    }

    static Shot WheelShot(string id, Action<CarController_V2> fit) => new(id, fit, "RearRight", 106, 4, 0.76f);

    static void FitTyres(CarController_V2 car, TireCompound compound)
    {
        TireVisualApplicator.ApplyToCar(car, TireSettings.For(compound));
        CarVisualCustomizationApplicator.ApplyStance(car, SelectionState.GetVisualCustomization(car.AppliedDefinition).Stance);
    }

    static void Muffle(CarController_V2 car, MufflerVariant muffler) => car.Node.FindInChildren<ExhaustTipSet>()?.ShowMuffler(muffler);

    static void Hang(CarController_V2 car, HangerDefinition hanger)
    {
        var slot = HangerSlotCustomization.FromIds(hanger.Id, "", "", default);
        CarVisualCustomizationApplicator.ApplyHangers(car, new CarHangerCustomization(slot, slot));
    }

    internal static void FitRims(CarController_V2 car, string id) =>
        FitRims(car, Assets.Load<WheelDefinition>("Wheels/" + id) ?? throw new UsageException($"There is no rim \"{id}\"."));

    static void FitRims(CarController_V2 car, WheelDefinition wheel)
    {
        WheelVisualApplicator.ApplyToCar(car, wheel, refreshTires: true);
        CarVisualCustomizationApplicator.ApplyRimFinish(car, wheel.DefaultRimFinish, wheel.DefaultRimColor.Color);
    }

    static Texture Take(CarDefinition definition, Shot shot, Camera camera, Arguments arguments)
    {
        const float distance = 6;
        var level = arguments.Get("version", CarDetailLevel.Show);
        var car = CarSubject.Park(definition.Model, level).Get<CarController_V2>();
        car.ApplyDefinition(definition);
        PlayerCarLook.ApplySaved(car, definition);
        if (level == CarDetailLevel.Show) TireVisualApplicator.SetQuality(car, TireQuality.Garage);
        shot.Fit(car);
        if (arguments.Has("kmh")) Roll(car, arguments.Get("kmh", 0f) / 3.6f);

        var look = Turn.Euler(shot.Above, 180 + arguments.Get("from", shot.Round), 0);
        Vector3 target = car.Node.FindDescendant(shot.Target).Position;
        camera.Node.SetPose(target.WithY(Math.Max(target.Y, shot.Height / 4)) - look.Forward * distance, look);
        camera.fieldOfView = 2 * MathF.Atan(shot.Height / 2 / distance) * Maths.Rad2Deg;
        var picture = Pictures.Capture();
        car.Node.DestroyNow();
        Time.Scale = 1;
        return picture;
    }

    /// <summary>Pushes the car up to its place, so that it arrives with its wheels turning, and stops the clock.</summary>
    static void Roll(CarController_V2 car, float speed)
    {
        const float frame = 1 / 60f;
        car.Node.Get<CarVisuals>().Enabled = car.Node.Get<WheelBlur>().Enabled = true;
        for (int framesLeft = 40; framesLeft >= 0; framesLeft--)
        {
            car.Node.Position = Vector3.Back * (speed * frame * framesLeft);
            GameLoop.Advance(frame);
        }
        Time.Scale = 0;
    }
}
