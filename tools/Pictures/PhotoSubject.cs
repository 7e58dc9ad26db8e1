using Vantor.Car.Preview;
using Vantor.Rendering;
using Vantor.Story;

namespace Vantor.Tools;

/// <summary>
/// Car pictures as the screens get them, on a sheet: "mixed" is thirty rivals' builds, "shop" a dealer's photos and those of five
/// used cars, "row" three cars in one picture, and an id that one car.
/// </summary>
public sealed class PhotoSubject : IPictureSubject
{
    const int SheetDetail = 320, LocalsTaken = 100, UsedCarsTaken = 60;

    static readonly Color32 Card = new(28, 38, 64);

    public string Name => "photo";
    public string Example => "mixed|shop|row|Citizen";

    public Texture Draw(string what, Arguments arguments)
    {
        LightingGlobals.Install();
        CarPreviewRequest[] requests = what switch
        {
            "mixed" => [.. Builds(30).Select((build, i) => build.Mirrored(i % 4 == 3).WithDetail(SheetDetail))],
            "shop" => [.. Builds(6).SelectMany(ShopPhotos)],
            "row" => [.. Builds(3)],
            _ => [PlaceSubject.StockCar(what)],
        };
        if (what == "row") return Take(RuntimeCarPreviewService.AcquireGroup(requests, null));
        Texture[] pictures = [.. requests.Select(request => Take(request))];
        return Pictures.Sheet(pictures, Math.Min(6, requests.Length));
    }

    /// <summary>Every car in turn, each time with other paint and parts.</summary>
    internal static IEnumerable<CarPreviewRequest> Builds(int count)
    {
        CarDefinition[] cars = [.. ContentRegistry.Cars.Where(car => car.HasTemplate)];
        var random = new Random(7);
        T Any<T>(IReadOnlyList<T> choices) => choices[random.Next(choices.Count)];
        for (int i = 0; i < count; i++)
        {
            var (car, paint, rim) = (cars[i % cars.Length], Any(PaintPresetCatalog.All), Any(RimFinishCatalog.All));
            var look = new CarVisualCustomization(
                paint, Any(PaintColorCatalog.PaletteFor(paint.Id)), StanceSettings.Default, rim, Any(RimColorCatalog.PaletteFor(rim.Id)));
            yield return new CarPreviewRequest(
                car, Any(ContentRegistry.Wheels), look, CarPreviewAngle.Default, exhaust: Any(ContentRegistry.Exhausts),
                spoiler: Any([null, .. ContentRegistry.SpoilersFor(car)]), overrideSpoiler: true);
        }
    }

    /// <summary>Each paint cut out, in the showroom and on a lot.</summary>
    internal static void TakeAllPaints()
    {
        LightingGlobals.Install();
        foreach (var (index, build) in Builds(30).Index())
        {
            UsedStageLook[] sets = [UsedStageLook.None, UsedStageLook.FromSeed(index)];
            CarPreviewRequest[] pictures = [build, .. sets.Select(set => InSet(build, CarPreviewAngle.Default, set))];
            foreach (CarPreviewRequest picture in pictures) Take(picture.WithDetail(SheetDetail));
        }
    }

    /// <summary>Each paint under the dirt of a used car, on a lot.</summary>
    internal static void TakeUsedCars()
    {
        LightingGlobals.Install();
        foreach (var (index, build) in Builds(UsedCarsTaken).Index())
        {
            var used = build.Wearing(build.Wheel, build.Customization with { Wear = VehicleWearSettings.CompletelyDirty });
            Take(InSet(used, CarPreviewAngle.Default, UsedStageLook.FromSeed(index)).WithDetail(SheetDetail));
        }
    }

    /// <summary>All whom the map has to race, and locals of every strength. It needs a running game.</summary>
    internal static void TakeRivals()
    {
        var locals = new RaceConfig();
        for (int i = 0; i < LocalsTaken; i++) MapCareerEvents.AddLocal(locals, $"local {i}", (float)i / LocalsTaken);
        var races = MapCareerEvents.Definitions.Select(MapCareerEvents.BuildConfig).OfType<RaceConfig>().Append(locals);
        var rivals = races.SelectMany(race => race.Opponents.Select(opponent => opponent.Driver).Append(race.DriftRival));
        foreach (var rival in rivals.Where(rival => rival != null).Distinct())
            Take(CarPreviewRequest.ForBotDriver(rival, rival.PreferredCar).WithDetail(SheetDetail));
    }

    /// <summary>On a lot, or without one in the showroom.</summary>
    internal static CarPreviewRequest InSet(CarPreviewRequest build, CarPreviewAngle angle, UsedStageLook lot) =>
        new(build.Car, build.Wheel, build.Customization, angle, showroom: !lot.IsSet, stage: lot);

    static IEnumerable<CarPreviewRequest> ShopPhotos(CarPreviewRequest build, int index)
    {
        UsedStageLook lot = index == 0 ? UsedStageLook.None : new UsedStageLook(index + 1, index, index * 67);
        var angles = lot.IsSet ? ShopPhotoAngles.ForListing(index) : ShopPhotoAngles.Dealer;
        return angles.Select(angle => InSet(build, angle, lot).WithDetail(SheetDetail));
    }

    static Texture Take(CarPreviewRequest request) => Take(RuntimeCarPreviewService.Acquire(request, null));

    static Texture Take(CarPreviewHandle handle)
    {
        while (RuntimeCarPreviewService.IsBusy) GameLoop.Advance();
        Texture picture = Pictures.Read((RenderTexture)handle.Texture ?? throw new UsageException($"{handle.Key} was not drawn."));
        handle.Release();
        foreach (ref Color32 pixel in picture.Edit<Color32>()) pixel = ((Color)pixel + (Color)Card * (1f - pixel.A / 255f)).WithAlpha(1f);
        return picture;
    }
}
