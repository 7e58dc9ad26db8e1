using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

/// <summary>The rendered car on a pin or a card. It keeps its picture for as long as the same car is asked for.</summary>
public sealed class MapCarPicture : Component
{
    [Authored] int detail = 256;

    readonly List<CarPreviewHandle> leases = [];
    string? shownKey;

    /// <summary>Pictures are rendered one after another, so this one fades in some frames after <see cref="Show"/>.</summary>
    public float Opacity => Node.Active && Node.Get<CarPreviewTexturePresenter>() is { } photo ? photo.Opacity : 0f;

    /// <summary>That of the place in which the car stands.</summary>
    public Color Light
    {
        set
        {
            Image image = Node.Get<Image>()!;
            if (image.Color == value) return;
            image.Color = value;
            Node.Get<CarPreviewTexturePresenter>()?.SetColor(value);
        }
    }

    /// <summary>The player's own car where it is the subject, the lent one for a job, else none.</summary>
    public static CarPreviewRequest? For(MapPinFamily family, RaceConfig? config) => family switch
    {
        MapPinFamily.Time or MapPinFamily.Goal => CarPreviewCards.OwnCar,
        MapPinFamily.Job when config is { LoanerCar: { HasTemplate: true } loaner } =>
            CarPreviewRequest.ForBotDriver(config.LoanerLoadout, loaner),
        _ => null,
    };

    public void Show(CarPreviewRequest? car)
    {
        Node.Active = car != null;
        if (car?.CacheKey == shownKey) return;
        shownKey = car?.CacheKey;
        CarPreviewCards.ReleaseAll(leases);
        if (car is { } request) CarPreviewCards.BindImage(Node.Get<Image>(), request.WithDetail(detail), leases);
    }

    protected override void OnDestroy() => CarPreviewCards.ReleaseAll(leases);
}
