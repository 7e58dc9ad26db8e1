/*
 * Dresses a parked car and photographs it from one side or four, or lays the sticker artwork out
 * in a grid. Draw first reads the name as a driver's and then as a car's. A driver's car gets its
 * authored look, while a plain car gets the player's saved look and then a sticker at each entry
 * of Places, which Placement fills in. One camera is aimed anew for each side, so the views are
 * captured one after another.
 */
using Vantor.AI;
using Vantor.Car.Decals;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// A car covered in stickers of every kind, or a rival's with those of its driver, from four sides or from one. Options: --time, --version show|race|middle, --above DEGREES,
/// --sticker ID (that one everywhere), --finish vinyl|chrome|engraved, --worn. "sheet" is the artwork of all of them.
/// </summary>
public sealed class StickersSubject : IPictureSubject
{
    /// <summary>
    /// Degrees handed to CarSubject.Aim, in the order in which the sheet shows them, two to a row.
    /// </summary>
    static readonly string[] Sides = ["-60", "60", "150", "-135"];

    /// <summary>From the car's middle; then the size and the turn.</summary>
    static readonly (Vector3 Towards, float Size, float Turn)[] Places =
    [
        (new(-1, -.05f, 0), .16f, 0), (new(1, -.05f, 0), .16f, 0), (new(0, .38f, 1), .14f, 0), (new(-.12f, .1f, -1), .06f, 0), (new(.1f, 1, 0), .1f, 20),
        (new(-1, -.02f, -1.55f), .13f, 0), (new(1, -.02f, -1.55f), .13f, 0), (new(-1, 0, 1.4f), .1f, 10), (new(1, 0, 1.4f), .1f, -10),
        (new(.45f, -.06f, -1), .06f, 0), (new(.5f, -.02f, 1), .07f, 0),
    ];

    public string Name => "stickers";
    public string Example => "Citizen[@150], Tuva, sheet";
    public Int2 Size => new(960, 540);

    public Texture Draw(string what, Arguments arguments)
    {
        if (what == "sheet") return DrawSheet();
        string[] parts = what.Split('@');
        // A name found among the drivers wins over a car of the same name. A driver without a
        // preferred car falls through to the car lookup, and the error comes when that finds
        // nothing either.
        var driver = Assets.Load<BotDriverDefinition>("BotDrivers/" + parts[0]);
        var definition = driver?.PreferredCar ?? Assets.Load<CarDefinition>("Cars/" + parts[0]) ?? throw new UsageException($"There is no car \"{parts[0]}\".");
        CarSubject.LightAs(arguments.Get("time", TrackTimeOfDay.Day));
        var car = CarSubject.Park(definition.Model, arguments.Get("version", CarDetailLevel.Show)).Get<CarController_V2>();
        car.ApplyDefinition(definition);
        if (driver == null) PlayerCarLook.ApplySaved(car, definition);
        else BotCarDress.ApplyAuthoredLook(car, driver, definition);
        if (arguments.Has("worn")) CarVisualCustomizationApplicator.ApplyWear(car, VehicleWearSettings.CompletelyDirty);
        // --sticker and --finish are read in Placement, so they bear on a plain car and leave a
        // driver's alone.
        if (driver == null) CarDecalApplicator.Apply(car.Node, [.. Places.Select((place, i) => Placement(place, i, arguments))]);

        var bounds = car.Node.FindDescendant("Shell").Get<Renderer>().WorldBounds;
        CarSubject.AddBackdrop(bounds);
        var camera = new Node("Camera").Add(new Camera { isMain = true });
        Texture From(string side)
        {
            CarSubject.Aim(camera, side, bounds, arguments);
            return Pictures.Capture();
        }
        // "Citizen@150" returns a single view from 150 degrees; "Citizen" returns a sheet of the
        // four sides.
        return parts.Length > 1 ? From(parts[1]) : Pictures.Sheet([.. Sides.Select(From)], columns: 2);
    }

    static Texture DrawSheet()
    {
        StickerDefinition[] all = [.. ContentRegistry.CrewStickers, .. ContentRegistry.Stickers];
        var grid = new Node("Sheet", Canvas.Create("Canvas").Node);
        grid.Add(new Image { Color = Color.Parse("#33506A") }).Rect.Fill();
        grid.Add(new GridLayout { Columns = 6, CellSize = new(170f), Spacing = new(9f) });
        foreach (var sticker in all) new Node(sticker.Id, grid).Add(new Image { Sprite = sticker.Sprite, PreserveAspect = true });
        // Gives the grid a frame to lay out its cells before the capture.
        GameLoop.Advance();
        return Pictures.Capture();
    }

    static DecalPlacement Placement((Vector3 Towards, float Size, float Turn) place, int index, Arguments arguments)
    {
        // Crew stickers come first, so they take the first places. With four stickers in all,
        // place 5 gets number 5 % 4 = 1. The default id is worked out even when --sticker is
        // given, so the registry must hold at least one sticker.
        StickerDefinition[] all = [.. ContentRegistry.CrewStickers, .. ContentRegistry.Stickers];
        return new DecalPlacement
        {
            AnchorDirection = Vector3.Normalize(place.Towards),
            SizeFraction = place.Size,
            RotationDegrees = place.Turn,
            StickerId = arguments.Get("sticker", all[index % all.Length].Id),
            Text = "VANTOR",
            Finish = StickerFinishCatalog.StoredId(arguments.Get("finish", "")),
        };
    }
}
