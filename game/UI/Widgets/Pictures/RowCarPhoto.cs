using Vantor.Car.Preview;
using Vantor.Replay;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>The car of a board's row: a rendered picture that it holds a lease on, or a sprite, cropped to the row's window.</summary>
public sealed class RowCarPhoto(RawImage image, Rect crop)
{
    CarPreviewHandle? lease;
    string? leaseKey;
    int askedIn;

    public void ShowPhoto(CarPreviewRequest request)
    {
        if (image == null || (lease != null && leaseKey == request.CacheKey)) return;
        Clear();
        askedIn = Time.FrameCount;
        if (request.IsValid) (leaseKey, lease) = (request.CacheKey, RuntimeCarPreviewService.Acquire(request, OnLanded));
    }

    /// <summary>Shows it if it has been taken already, and otherwise nothing.</summary>
    public void ShowTaken(CarPreviewRequest request)
    {
        if (request.IsValid && RuntimeCarPreviewService.GetCached(request.CacheKey) != null) ShowPhoto(request);
        else Clear();
    }

    /// <summary>
    /// The car as its driver built it. Where that is not told, the player's own stands as in the garage, and any other as it leaves the
    /// dealer's.
    /// </summary>
    public static CarPreviewRequest RequestFor(string? snapshotJson, CarDefinition? car, bool isOwn = false)
    {
        if (GhostCar.TryBuildPreviewRequest(snapshotJson, out CarPreviewRequest built, isOwn)) return built;
        return isOwn && car != null ? CarPreviewRequest.ForPlayersBuild(car) : CarPreviewRequest.ForStockCar(car);
    }

    public void ShowSprite(Sprite? sprite)
    {
        Release();
        image.ShowSprite(sprite, crop);
    }

    public void Clear() => ShowSprite(null);

    /// <summary>To be called when the row is hidden, so that the picture can be freed.</summary>
    public void Release()
    {
        lease?.Release();
        (lease, leaseKey) = (null, null);
    }

    void OnLanded(Texture? texture)
    {
        if (!image.IsAlive() || texture == null) return;
        (image.Picture, image.UvRect, image.Enabled) = (texture, crop, true);
        if (Time.FrameCount > askedIn + 1) image.StartRoutine(MenuMotion.Appear(image));
    }
}
