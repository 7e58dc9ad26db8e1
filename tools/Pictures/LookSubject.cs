using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Car.Preview;

namespace Vantor.Tools;

/// <summary>
/// One car in one or all of <see cref="Looks"/>, from the front and from behind; in each finish; or its four light animations, close up.
/// Options: --time, --version show|race|middle|far.
/// </summary>
public sealed class LookSubject : IPictureSubject
{
    public string Name => "look";
    public string Example => "Lissa[@finishes|@lamps|@slammed]";
    public Int2 Size => new(800, 420);

    /// <summary>The farthest that a build can go, by name. Each is made from a car's stock look.</summary>
    public static readonly Dictionary<string, Func<CarVisualCustomization, CarVisualCustomization>> Looks = new()
    {
        ["stock"] = stock => stock,
        ["worn"] = stock => stock with { Wear = VehicleWearSettings.Uniform(.7f, .7f, .6f, 17) },
        ["slammed"] = Slammed,
        ["dressed"] = Dressed,
        ["wide"] = stock => stock with { Stance = Wheels(StanceTuning.MaxWheelScale, StanceTuning.MaxWheelWidth, StanceTuning.MaxOffset) },
        ["big"] = stock => stock with { Stance = Wheels(StanceTuning.MaxWheelScale, StanceTuning.MaxWheelWidth, .06f) with { BodyDrop = 1 } },
        ["small"] = stock => stock with { Stance = Wheels(StanceTuning.MinWheelScale, StanceTuning.MinWheelWidth, 0) with { BodyDrop = 1 } },
        ["tall"] = stock => stock with { Tires = TireSettings.For(TireCompoundCatalog.GetById("street90")) },
        ["panels"] = stock => stock with { PaintElements = PaintElementSet.Elements.Aggregate(PaintElementSet.None, Repainted) },
        ["rake"] = stock => stock with { Stance = StanceSettings.Default with { FrontBodyDrop = 1, RearWheelScale = 1.1f } },
    };

    /// <summary>Everything that a look can have.</summary>
    public static CarVisualCustomization Dressed(CarVisualCustomization stock) => Slammed(stock) with
    {
        PaintColor = new PaintColor("violet", "Violet", Color.FromRgb(0x5A2BD0)),
        Underglow = UnderglowCustomization.FromIds("show", "neon-cyan"),
        Hangers = new CarHangerCustomization(
            HangerSlotCustomization.FromIds("hanger_star", "ion-yellow", "ice-white", default),
            HangerSlotCustomization.FromIds("hanger_heart", "", "ice-white", default)),
        LightWeave = new LightWeaveCustomization(new("spark", "cyan"), new("chevron", "")),
        LicensePlate = new LicensePlateCustomization("VANTOR 1", HideKana: true, default, default),
    };

    public static Func<CarVisualCustomization, CarVisualCustomization> LookNamed(string name) => Looks.TryGetValue(name, out var make)
        ? make
        : throw new UsageException($"There is no look \"{name}\". Choose one of {string.Join(", ", Looks.Keys)}.");

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('@');
        var definition = Assets.Load<CarDefinition>("Cars/" + parts[0]) ?? throw new UsageException($"There is no car \"{parts[0]}\".");
        var time = arguments.Get("time", TrackTimeOfDay.Day);
        CarSubject.LightAs(time);
        CarSubject.AddBackdrop(new Bounds(Vector3.Zero, new Vector3(1.2f, 1, 3f)));
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        var car = PreviewCarStaging.Spawn(definition, null);
        car.Node.Get<CarDetail>().Level = arguments.Get("version", CarDetailLevel.Show);
        PlayerCarLook.ApplySaved(car, definition);

        Texture Take(CarVisualCustomization look, float round, float fieldOfView)
        {
            CarVisualCustomizationApplicator.ApplyAll(car, look);
            CarVisualCustomizationApplicator.ApplyLightWeave(car, look.LightWeave, freezeAtPreview: true);
            PreviewCarStaging.InitializePhotoLights(car, time != TrackTimeOfDay.Day, 1);
            var aim = Turn.Euler(9, 180 + round, 0);
            camera.Node.SetPose(new Vector3(0, .5f, 0) - aim.Forward * 8, aim);
            camera.fieldOfView = fieldOfView;
            return Pictures.Capture();
        }

        var stock = SelectionState.GetVisualCustomization(definition);
        if (parts is [_, "lamps"])
        {
            var woven = Car.Effects.LightWeaveLibrary.Shared.Animations
                .Select(animation => stock.WithLightWeave(new(new(animation.ContentId, ""), new(animation.ContentId, ""))));
            return Pictures.Sheet([.. woven.SelectMany(look => new[] { Take(look, 0, 10), Take(look, 180, 10) })], columns: 2);
        }
        if (parts is [_, "finishes"])
        {
            var finishes = PaintPresetCatalog.All.Select(finish =>
                stock with { PaintPreset = finish, PaintColor = PaintColorCatalog.Resolve(finish.Id, stock.PaintColor.Id) });
            return Pictures.Sheet([.. finishes.Select(look => Take(look, 48, 18))], columns: 3);
        }
        string[] wanted = parts is [_, var one] ? [one] : [.. Looks.Keys];
        var looks = wanted.Select(name => LookNamed(name)(stock));
        return Pictures.Sheet([.. looks.SelectMany(look => new[] { Take(look, 48, 18), Take(look, 150, 18) })], columns: 2);
    }

    static StanceSettings Wheels(float scale, float width, float offset) => StanceSettings.Default with
    {
        WheelScale = scale,
        WheelWidth = width,
        FrontOffset = offset,
        RearOffset = offset,
        FrontCamber = -offset * 30,
        RearCamber = -offset * 30,
    };

    static PaintElementSet Repainted(PaintElementSet panels, PaintElement panel)
    {
        var finish = PaintPresetCatalog.All[(int)panel * 3 % PaintPresetCatalog.All.Count];
        var palette = PaintColorCatalog.PaletteFor(finish.Id);
        return panels.With(panel, finish, palette[(int)panel * palette.Count / (PaintElementSet.Count + 1)]);
    }

    static CarVisualCustomization Slammed(CarVisualCustomization stock) => stock with
    {
        Stance = StanceSettings.Default with { BodyDrop = 1, FrontCamber = -7, RearCamber = -10, FrontOffset = .025f, RearOffset = .025f },
    };
}
