namespace Vantor.UI.Widgets;

/// <summary>Shows a car's photo cropped to fill its frame, whatever size the frame takes.</summary>
public sealed class CarPhotoFrame : Component, IResizeHandler
{
    public RawImage? Photo => field ??= Node.FindInChildren<RawImage>();

    public void SetPhoto(Texture? texture)
    {
        Photo?.Enabled = texture != null;
        Photo?.Picture = texture;
        Refit();
    }

    /// <summary>Shows this part of the texture until the frame is next fitted.</summary>
    public void SetPhoto(Texture texture, Rect uv)
    {
        SetPhoto(texture);
        Photo?.UvRect = texture != null ? uv : new Rect(0f, 0f, 1f, 1f);
    }

    public void ClearPhoto() => SetPhoto(null);

    void IResizeHandler.OnResized() => Refit();

    protected override void OnEnable() => Refit();

    void Refit()
    {
        if (Photo is not { Texture: { } texture, Rect.Size: { X: > 0f, Y: > 0f } size }) return;
        Photo.UvRect = Rect.FromCenter(new Vector2(0.5f), size / size.CoverAspect(texture.Width / (float)texture.Height));
    }
}
