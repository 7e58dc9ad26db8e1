using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.Places;
using Vantor.Rendering;
using Vantor.Story;
using Vantor.UI.Stores;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// A menu area as its screen would set it up, through its own camera: "Garage@Wheels/GT4R". After the @ comes a garage view, a booth
/// look, the seed of a used-car lot, "pair" or "chase" for the rivals, a theme's colour, a club card's place from 0 to 1, or "round"
/// for eight headings, which a lot's seed may follow: "CarVisit@round5".
/// </summary>
public sealed class AreaSubject : IPictureSubject
{
    const int Headings = 8;
    const float SettleSeconds = 1f;

    // A still picture is put together from several.
    const int LeadInFrames = 5;

    public string Name => "area";
    public string Example => "Garage[@Wheels|@round][/GT4R]";

    public Texture Draw(string what, Arguments arguments)
    {
        LightingGlobals.Install();
        MenuArea area = Stage(what);
        if (!what.Contains("@round")) return Settled();
        return Pictures.Sheet([.. Enumerable.Range(0, Headings).Select(i => Turned(area, i == 0 ? 0f : 360f / Headings))], Headings);
    }

    public static MenuArea Stage(string what)
    {
        string[] withCar = what.Split('/'), withView = withCar[0].Split('@');
        var template = Assets.Load<Template>("UI/Menu/Areas/Area_" + withView[0])
            ?? throw new UsageException($"There is no area \"{withView[0]}\".");
        var (view, car) = (withView.ElementAtOrDefault(1) ?? "", PlaceSubject.StockCar(withCar.ElementAtOrDefault(1) ?? "TR86"));
        if (view is "pair" or "chase") StoryRaceContext.Active = RaceWithRivals(view == "chase");

        var area = template.Instantiate<MenuArea>();
        area.Activate();
        if (withCar.Length > 1) area.Node.FindInChildren<MenuCarStage>()?.SetCarOverride(car.Car, null);
        if (Color.TryParse(view, out Color theme)) area.Node.FindInChildren<MainMenuBackdrop>()?.SetThemeTint(theme);
        if (area is ICarStage stage) ShowInWorkshop(stage, car, view);
        if (area is CarSelectArea select) DisplayCarDresser.Show(car, select.CarPivot, select.CarPivot.Position.Y, "");
        if (area is ClubStoreArea club) ShowDeal(club, car.Car, view);
        if (area is not CarVisitArea visit) return area;
        var source = int.TryParse(view.Replace("round", ""), out int seed) ? CarVisitSource.Marketplace : CarVisitSource.Dealer;
        visit.Stage(new CarVisitContext { Source = source, Appearance = car, Stage = UsedStageLook.FromSeed(seed) });
        return area;
    }

    /// <summary>Drags the area's camera round its car, if it can be dragged.</summary>
    public static void Drag(MenuArea area, float degrees)
    {
        if (area is CarVisitArea { Orbit: var visit })
            visit.Orbit(Vector2.Right * degrees / (visit.degreesPerPixel * CarVisitOrbitCamera.ReferenceScale));
        if (area.AreaCamera.Node.Get<CarOrbitCamera>() is not { } orbit) return;
        orbit.SetOrbitEnabled(true);
        orbit.Orbit(Vector2.Right * degrees / orbit.orbitDegreesPerPixel);
    }

    static Texture Turned(MenuArea area, float degrees)
    {
        Drag(area, degrees);
        return Settled();
    }

    static Texture Settled()
    {
        GameLoop.AdvanceFor(SettleSeconds);
        for (int i = 0; i < LeadInFrames; i++) Pictures.DrawFrame();
        return Pictures.Capture();
    }

    static RaceConfig RaceWithRivals(bool chase) => new()
    {
        IsChase = chase,
        Opponents = [.. ContentRegistry.Cars.Where(car => car.HasTemplate).Skip(2).Take(3).Select(car => new RaceOpponent { Car = car })],
    };

    static void ShowInWorkshop(ICarStage stage, CarPreviewRequest request, string view)
    {
        Node spot = stage.PreviewCarSpawnPoint, eye = stage.AreaCamera.Node;
        CarController_V2 car = DisplayCarDresser.Show(request, stage.PreviewCarParent, stage.PreviewCarGroundY, "");
        stage.CarAnchors.Resolve(car, spot.Position, spot.Rotation, Vector3.One);
        eye.Get<ICarOrbitCamera>().SetOrbitTarget(spot.Position, PreviewBoundsUtility.VisibleBounds(car.Node).Value);
        eye.Get<GarageCameraController>()?.SetViewAngle(view, immediate: true);
        if (Enum.TryParse(view, out BoothLook look)) PaintBoothLookPreview.Active?.Show(look);
    }

    static void ShowDeal(ClubStoreArea club, CarDefinition car, string view)
    {
        club.ShowDailyDeal(new UsedCarListing { carId = car.Id, paintPresetId = car.StockPaint.Id, paintColorId = car.StockPaintColor.Id });
        if (!float.TryParse(view, System.Globalization.CultureInfo.InvariantCulture, out float height)) return;
        var card = new Node("Card", Canvas.Create("Store").Node).Add<UiRect>();
        card.Size = new Vector2(900f, 520f);
        card.ScreenPosition = new Vector2(0.5f, height) * Screen.Size;
        club.TrackUiSlot(card);
    }
}
