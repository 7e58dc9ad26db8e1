using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

/// <summary>One side of the coming race. Whatever is missing is not shown.</summary>
public readonly record struct VersusSide(
    string? Name, CarPreviewRequest Photo = default, CarDefinition? Car = null, IReadOnlyList<VehicleUpgradeDefinition>? Build = null);

/// <summary>One side's band on the versus card: the car's photo, the driver's name and the car's ratings.</summary>
public sealed class VersusPanel : Component
{
    const float WindRiseSeconds = 1.5f;

    [Authored] Image car;
    [Authored] Text driver;
    [Authored] VersusStatGrid stats;
    [Authored] WindStreaks wind;
    [Authored] bool mirrorCar;
    [Authored] int photoDetail = 1024;

    readonly List<CarPreviewHandle> previewHandles = [];
    Vector2? home, carHome;

    public Image Car => car;

    /// <summary>Lets go of all photos, also of those that <see cref="ShowPhoto"/> has put elsewhere.</summary>
    public void Clear()
    {
        CarPreviewCards.ReleaseAll(previewHandles);
        wind.Blow(0f, 0f);
        Show(default, default);
    }

    public void Show(VersusSide side, VersusSide against)
    {
        ShowPhoto(car, side.Photo.IsValid ? side.Photo.Mirrored(mirrorCar) : default, cropped: true);
        UserTextFont.Apply(driver, side.Name ?? "");
        stats.Node.Active = side.Car != null;
        if (side.Car != null) stats.Bind(side.Car, side.Build!, against.Car, against.Build!);
    }

    public void ShowPhoto(Image slot, CarPreviewRequest photo, bool cropped)
    {
        CarPreviewCards.Clear(slot);
        if (photo.IsValid) CarPreviewCards.BindImage(slot, photo.WithDetail(photoDetail), previewHandles, cropped);
    }

    public void ShowPack(Image[] slots, IEnumerable<CarPreviewRequest> photos) =>
        CareerRivalPhotos.BindPack(
            slots, [.. photos.Select(photo => photo.IsValid ? photo.WithDetail(photoDetail) : photo)], previewHandles);

    public void Place(float sideways, float alpha)
    {
        Node.Rect().Position = (home ??= Node.Rect().Position) + new Vector2(sideways, 0f);
        Node.GetOrAdd<OpacityGroup>().Alpha = alpha;
    }

    public void Reveal(float carLead, float nameAlpha, float ratings)
    {
        RollCar(carLead);
        driver.Alpha = nameAlpha;
        if (stats.IsRunning) stats.Reveal(ratings);
    }

    /// <summary>The longer the road takes, the faster the car seems to be on its way to it.</summary>
    public void Drive(float seconds, float sideways)
    {
        RollCar(sideways);
        wind.Blow(seconds, Maths.Clamp01(seconds / WindRiseSeconds));
    }

    void RollCar(float sideways) => car.Rect.Position = (carHome ??= car.Rect.Position) + new Vector2(sideways, 0f);

    protected override void OnDestroy() => CarPreviewCards.ReleaseAll(previewHandles);
}
