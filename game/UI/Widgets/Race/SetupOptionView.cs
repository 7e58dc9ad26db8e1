/*
 * Displays a caption and value with either a car's picture or a driver's portrait, and raises
 * Activated on a tap. A car appears first as its catalogue image; a requested render replaces it
 * later through ShowRender, provided its key is still the pending one. FitCrop works out which
 * part of that render fills the slot without distortion. Most of the widgets are optional, so one
 * component serves layouts that lack some of them.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Widgets;

/// <summary>One choice of the custom race: a caption and its value, below a car's picture or a driver's portrait.</summary>
public sealed class SetupOptionView : Component
{
    const float CropMargin = 1.08f;

    [Authored(Optional = true)] Button button;
    [Authored(Optional = true)] Text caption, value;
    [Authored(Optional = true)] RawImage carImage;
    [Authored] Rect carCrop = new(0.08f, 0.3043f, 0.84f, 0.3915f);
    [Authored(Optional = true)] Image portrait;
    [Authored(Optional = true)] UiRect portraitWindow;
    [Authored] float portraitHeadroom = 26f, portraitSideMargin = 26f;

    string? pendingPreviewKey;

    public event Action Activated;

    /// <summary>The part of a texture that shows a crop whole and unstretched in a slot.</summary>
    public static Rect FitCrop(Rect crop, Vector2 slot, float textureAspect)
    {
        if (slot.X <= 0f || slot.Y <= 0f || crop.Width <= 0f || crop.Height <= 0f) return CarPreviewCards.FullRect;
        // The slot's shape in texture coordinates. A 200 by 100 slot and a square texture give 2;
        // a crop of 0.84 by 0.3915 then needs max(0.42, 0.3915) * 1.08 = 0.4536 of height, so the
        // size is 0.9072 by 0.4536.
        float aspect = slot.X / slot.Y / textureAspect;
        Vector2 size = new Vector2(aspect, 1f) * MathF.Max(crop.Width / aspect, crop.Height) * CropMargin;
        // Shrinks both sides alike if one exceeds the texture, which keeps the shape and leaves
        // the clamp below a valid range.
        size /= MathF.Max(1f, MathF.Max(size.X, size.Y));
        return new Rect(Vector2.Clamp(crop.Center - size / 2f, Vector2.Zero, Vector2.One - size), size);
    }

    public void SetShown(bool shown) => Node.Active = shown;

    public void SetText(string captionText, string? valueText)
    {
        caption?.Value = captionText ?? "";
        value?.Value = string.IsNullOrEmpty(valueText) ? "-" : valueText.ToUpperInvariant();
    }

    public void ShowCar(CarDefinition? car)
    {
        // Forgets the earlier request, so a render that arrives late cannot cover the new car.
        pendingPreviewKey = null;
        carImage?.ShowSprite(car?.PreviewImage, carCrop);
    }

    /// <summary>The catalogue's picture at once, and the build's own when it is ready. The caller releases the handles.</summary>
    public void ShowCar(CarDefinition? car, CarPreviewRequest request, List<CarPreviewHandle> handles)
    {
        ShowCar(car);
        if (carImage == null || handles == null || !request.IsValid) return;
        // Set before Acquire, so that a callback made during that call would already find its key.
        string key = pendingPreviewKey = request.CacheKey;
        handles.Add(RuntimeCarPreviewService.Acquire(request, texture => ShowRender(key, texture))!);
    }

    public void ShowPortrait(Sprite? picture)
    {
        portrait?.ShowSprite(picture);
        if (portrait == null || picture == null || portraitWindow == null) return;

        Vector2 room = portraitWindow.Size - new Vector2(2f * portraitSideMargin, portraitHeadroom);
        portrait.Rect.SetAnchors(portrait.Rect.Pivot = new Vector2(0.5f, 1f));
        portrait.Rect.Position = new Vector2(0f, -portraitHeadroom);
        // Scales until the picture's upper half fills the room's height or its full width fills
        // the room's width, whichever is smaller. A 400 by 800 picture in a room of 300 by 200
        // gets min(0.5, 0.75), so 200 by 400, hanging from the top.
        portrait.Rect.Size = picture.Size * MathF.Min(room.Y / (picture.Size.Y / 2f), room.X / picture.Size.X);
    }

    protected override void OnCreate() => button.BindWithSound(() => Activated?.Invoke());

    void ShowRender(string key, Texture? texture)
    {
        // The render may come after another car was shown or the image was destroyed.
        if (texture == null || key != pendingPreviewKey || !carImage.IsAlive()) return;
        Rect crop = RuntimeCarPreviewService.GetCropUV(key);
        carImage.UvRect = FitCrop(crop, carImage.Rect.Size, texture.Width / (float)Math.Max(texture.Height, 1));
        (carImage.Picture, carImage.Enabled) = (texture, true);
    }
}
