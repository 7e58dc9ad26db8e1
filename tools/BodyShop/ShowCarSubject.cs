/*
 * Paints a car, lets BodyShop build its parts and stickers in the garage, and returns a single row
 * of five pictures: two in the garage, one from the drive and two from a free camera on the road.
 * Everything the panels rely on is prepared first, namely the save, the owned and active car, its
 * paint and the cash. If a step in the panels fails, the error is logged and one picture of the
 * screen where it stopped is returned instead.
 */
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>Show cars, built from their factory shape in the garage's panels, and pictured there and on the road.</summary>
public sealed class ShowCarSubject : IPictureSubject
{
    /// <summary>
    /// Added to the save's own cash, so that the parts and stickers can be paid for in the panels.
    /// </summary>
    const int Purse = 400_000;

    /// <summary>Where the camera stands on the road, round the car.</summary>
    static readonly Vector3[] RoadViews = [new(5f, 1.9f, 8f), new(-4.6f, 2.2f, -8.2f)];

    /// <summary>
    /// The key is the car's id in the registry and the inventory, and also the name asked for on
    /// the command line. The steps run in the order written, so the roundel is on the door before
    /// the number at the same place. Places are given for the right side, where pair and bothSides
    /// bring in the left. An arch pulled from x = 0.79 by 0.1 ends at 0.89.
    /// </summary>
    static readonly Dictionary<string, (string Finish, string Colour, Action<BodyShop> Build)> Cars = new()
    {
        // An old hill climber: wide arches, lamps wherever one fits, and its number on the doors.
        ["Citizen"] = ("gloss", "pc-0-0", static shop => shop
            .Pull(
                ("ARCH", new(0.79f, 0.72f, 1.23f), new(0.1f, 0.04f, 0f)),
                ("ARCH", new(0.79f, 0.72f, -1.23f), new(0.1f, 0.04f, 0f)))
            .Fit("FOG LAMP", new(0.22f, 0.5f, 2f), pair: true)
            .Fit("FOG LAMP", new(0.42f, 0.5f, 2f), pair: true)
            .Fit("LIGHT BAR", new(0f, 1.3f, 0.3f))
            .Fit("TOW HOOK", new(-0.5f, 0.4f, -1.9f))
            .Stick("HOT SILLS", new(0.8f, 0.36f, -0.1f), 0.3f, bothSides: true, colour: (2, 5))
            .Stick("NUMBER ROUNDEL", new(0.8f, 0.62f, 0.25f), 0.1f, bothSides: true)
            .Stick("RACE LETTERS", new(0.8f, 0.62f, 0.25f), 0.05f, bothSides: true, text: "86", colour: (0, 0))
            .Stick("DRIFT KANA", new(0f, 0.9f, 1.35f), 0.14f, colour: (2, 5))),

        // Built for the clock: fins, a scoop and canards, and every sponsor that would pay.
        ["GT4R"] = ("metallic", "pc-16-6", static shop => shop
            .Fit("CANARD", new(0.7f, 0.45f, 2.05f), pair: true)
            .Fit("HOOD SCOOP", new(0f, 0.9f, 1.4f))
            .Fit("VORTEX FINS", new(0f, 1.25f, -0.1f))
            .Fit("DIFFUSER FINS", new(0f, 0.35f, -2.1f))
            .Stick("RIDGE CLAWS", new(0.85f, 0.65f, -1.1f), 0.13f, bothSides: true, colour: (6, 4))
            .Stick("RACE LETTERS", new(0.85f, 0.6f, 0.2f), 0.1f, bothSides: true, text: "RIDGE 04", colour: (0, 0))
            .Stick("CALDRIC FORGED", new(0.85f, 0.36f, 0.3f), 0.12f, bothSides: true)
            .Stick("FINISH LINE", new(0f, 0.9f, 1.7f), 0.16f, colour: (0, 0))),

        // Low, long and pink, with chrome where others have black.
        ["Lissa"] = ("pearl", "pc-21-3", static shop => shop
            .Pull(("SKIRT", new(0.82f, 0.3f, 0f), new(0.06f, -0.05f, 0f)))
            .Fit("SIDE PIPE", new(0.85f, 0.3f, 0f), pair: true)
            .Fit("SHARK FIN", new(0f, 1.2f, -0.9f))
            .Stick("ROAD BLOSSOM", new(0.85f, 0.62f, -1.5f), 0.1f, turn: 20f, bothSides: true, colour: (0, 0))
            .Stick("ROAD BLOSSOM", new(0.85f, 0.55f, -0.9f), 0.06f, turn: -25f, bothSides: true, colour: (0, 0))
            .Stick("ROAD BLOSSOM", new(0.85f, 0.68f, -0.5f), 0.04f, bothSides: true, colour: (0, 0))
            .Stick("SWEETHEART", new(-0.45f, 0.8f, 1.75f), 0.05f, turn: 20f, colour: (0, 0))
            .Stick("NIGHT RUN", new(0f, 0.9f, 1.3f), 0.13f, colour: (0, 0))),
    };

    public string Name => "showcar";
    public string Example => string.Join('|', Cars.Keys);

    public Texture Draw(string what, Arguments arguments)
    {
        // Checked before the game is booted, so a wrong name fails at once. Case counts.
        if (!Cars.TryGetValue(what, out var plan)) throw new UsageException($"There is no show car \"{what}\".");
        Log.ConsoleLevel = LogLevel.Warning;
        ScriptedPlayer player = ScriptedPlayer.Boot(arguments.With("screen", "Sample").With("save", "late").With("open-held", ""));
        CarDefinition car = ContentRegistry.GetCarById(what);
        // Added only if the model is missing, so a save that has it gets no second one, and the
        // search below finds an instance either way.
        if (!CarInventory.OwnsModel(what)) CarInventory.AddCar(what, CarAcquisitionSource.Dealer);
        // The active car is one owned instance, not a model, so the id has to be looked up in the
        // inventory.
        CarInventory.SetActive(CarInventory.OwnedCars.First(owned => owned.carId == what).instanceId);
        SelectionState.SelectedCar = car;
        // The paint goes straight into the store before the garage opens; only body work and
        // stickers are left to the panels.
        GarageCustomizationStore.SetPaintPreset(car, plan.Finish);
        GarageCustomizationStore.SetPaintColor(car, plan.Colour);
        StoryEconomy.AddCash(Purse, CurrencyFlow.Unknown);
        player.Navigator.OpenGarage();
        player.Settle().Wait(1f);

        var shop = new BodyShop(player);
        try
        {
            // Enter must run before the first step, as each step expects to begin in the menu of
            // body work.
            plan.Build(shop.Enter());
        }
        catch (PlayException failure)
        {
            Log.Error(failure.Message);
            // The screen as it stands shows which panel the step got stuck in.
            return player.Picture();
        }
        List<Texture> pictures = [player.Wait(1f).Picture()];
        // Three steps back undo the three taps of Enter, so the second picture shows the car
        // outside the paint menus.
        player.Back().Wait(1f).Back().Wait(1f).Back().Wait(1.5f);
        pictures.Add(player.Picture());

        player.Navigator.StartRace(RunTicket.ToOrigin(RunKind.Custom));
        player.Drive(9f);
        pictures.Add(player.Picture());
        // With the canvases off, the pictures that follow show the road without the display of the
        // race. The list is copied so that switching one off cannot disturb the loop.
        foreach (Canvas canvas in Canvases.Running.ToArray()) canvas.Enabled = false;
        Node driven = GameManager.Instance.PlayerCar.Node;
        Camera eye = new Node("Eye").Add(new Camera { depth = 50, fieldOfView = 48f });
        foreach (Vector3 view in RoadViews)
        {
            // The view is in the car's space, so it holds wherever the drive ended: (5, 1.9, 8) is
            // 5 m to the right, 1.9 m up and 8 m ahead.
            Vector3 place = driven.PointToWorld(view);
            // The look is aimed 0.6 m above the car's origin, as the difference between that point
            // and the camera's place.
            eye.Node.SetPose(place, Turn.Look(driven.PointToWorld(new Vector3(0f, 0.6f, 0f)) - place));
            pictures.Add(Pictures.Capture(0f));
        }
        // As many columns as pictures, which keeps them in one row.
        return Pictures.Sheet(pictures, pictures.Count);
    }
}
