using Vantor.Car.Preview;

namespace Vantor.UI.Widgets;

/// <summary>
/// Puts rendered pictures of cars on cards and images. The leases go into the caller's list, which it gives to
/// <see cref="ReleaseAll"/> before it binds again and when it hides.
/// </summary>
public static class CarPreviewCards
{
    public static readonly Rect FullRect = new(0f, 0f, 1f, 1f);

    const float SmallestSquare = 0.2f;

    /// <summary>The car that the player drives.</summary>
    public static CarPreviewRequest? OwnCar
    {
        get
        {
            if (CarInventory.ActiveCar is { } owned) return CarPreviewRequest.ForOwnedCar(owned);
            return SelectionState.SelectedCar is { } selected ? CarPreviewRequest.ForLocalSetup(selected) : null;
        }
    }

    public static void BindLocalSetup(SelectionCard card, CarDefinition? car, List<CarPreviewHandle> handles, int detail = 0)
    {
        if (car != null) Bind(card, CarPreviewRequest.ForLocalSetup(car).WithDetail(detail), handles);
    }

    public static void BindOwnedCar(SelectionCard card, OwnedCarData owned, List<CarPreviewHandle> handles, int detail = 0)
    {
        if (owned != null) Bind(card, CarPreviewRequest.ForOwnedCar(owned).WithDetail(detail), handles);
    }

    public static void Bind(SelectionCard card, CarPreviewRequest request, List<CarPreviewHandle> handles)
    {
        if (!card.IsAlive()) return;
        card.SetArtworkTexture(null, FullRect);
        Acquire(request, handles, texture =>
            card.OrNull()?.SetArtworkTexture(texture, SquareAround(RuntimeCarPreviewService.GetCropUV(request.CacheKey))));
    }

    public static void BindImage(
        Image? image, CarPreviewRequest request, List<CarPreviewHandle> handles, bool cropToCar = true, Action? landed = null)
    {
        if (!image.IsAlive()) return;
        Clear(image);
        Acquire(request, handles, texture =>
        {
            if (!image.IsAlive()) return;
            CarPreviewTexturePresenter.For(image)!.Show(texture,
                cropToCar ? RuntimeCarPreviewService.GetCropUV(request.CacheKey) : FullRect);
            landed?.Invoke();
        });
    }

    /// <summary>The cars are rendered side by side in one picture, and each image shows its part.</summary>
    public static void BindGroupImages(IReadOnlyList<Image> images, IReadOnlyList<CarPreviewRequest> requests,
        List<CarPreviewHandle> handles)
    {
        foreach (var image in images ?? [])
            Clear(image);
        if (images == null || requests is not { Count: > 0 } || handles == null) return;

        string key = RuntimeCarPreviewService.GroupKey(requests);
        Image[] members = [.. images.Take(requests.Count)];
        var handle = RuntimeCarPreviewService.AcquireGroup(requests, texture =>
        {
            for (int i = 0; i < members.Length; i++)
                CarPreviewTexturePresenter.For(members[i])?.Show(texture, RuntimeCarPreviewService.GetMemberCropUV(key, i));
        });
        if (handle != null) handles.Add(handle);
    }

    /// <summary>Leaves an image with neither a sprite nor a rendered picture.</summary>
    public static void Clear(Image? image)
    {
        CarPreviewTexturePresenter.For(image)?.Hide();
        image.ShowSprite(null);
    }

    public static Rect SquareAround(Rect crop)
    {
        var size = new Vector2(Maths.Clamp(Math.Max(crop.Width, crop.Height), SmallestSquare, 1f));
        return new Rect(Vector2.Clamp(crop.Center - size / 2f, Vector2.Zero, Vector2.One - size), size);
    }

    public static void ReleaseAll(List<CarPreviewHandle> handles)
    {
        handles?.ForEach(handle => handle?.Release());
        handles?.Clear();
    }

    /// <summary>The tint for a car that stands in a place: it is photographed by day.</summary>
    public static Color LightIn(TrackConditions place)
    {
        Color light = place.TimeOfDay switch
        {
            TrackTimeOfDay.Night => new(0.74f, 0.79f, 0.92f),
            TrackTimeOfDay.Sunset => new(1f, 0.86f, 0.84f),
            _ => Color.White,
        };
        return (place.IsRaining ? light * 0.9f : light).WithAlpha(1f);
    }

    static void Acquire(CarPreviewRequest request, List<CarPreviewHandle> handles, Action<Texture?> landed)
    {
        if (handles != null && request.IsValid && RuntimeCarPreviewService.Acquire(request, landed) is { } handle) handles.Add(handle);
    }
}
