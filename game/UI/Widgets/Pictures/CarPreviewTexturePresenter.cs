using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>Lets an image show a rendered picture in place of its sprite, with the image's colour, material, proportions and pivot.</summary>
public sealed class CarPreviewTexturePresenter : Component
{
    Image source;
    RawImage raw;
    AspectFit fitter;
    Routine arrival;
    int emptySince = Time.FrameCount;

    public bool IsShowing => raw is { Enabled: true, Node.Active: true };

    public float Opacity => IsShowing ? raw.Alpha : 0f;

    public static CarPreviewTexturePresenter? For(Image? image)
    {
        if (!image.IsAlive()) return null;
        var presenter = image.Node.GetOrAdd<CarPreviewTexturePresenter>();
        presenter.source = image;
        return presenter;
    }

    public void Show(Texture? texture, Rect uv)
    {
        source ??= Node.Get<Image>()!;
        if (source == null || texture == null)
        {
            Hide();
            return;
        }

        raw ??= CreateRaw();
        (raw.Color, raw.Material, raw.Touchable) = (source.Color, source.Material, source.Touchable);
        source.Enabled = false;
        (raw.Picture, raw.UvRect) = (texture, uv);
        fitter.Enabled = source.PreserveAspect;
        fitter.Aspect = Math.Max(1f, uv.Width * texture.Width) / Math.Max(1f, uv.Height * texture.Height);
        if (!source.PreserveAspect) raw.Rect.Fill();
        if (!IsShowing) Arrive();
        raw.Enabled = raw.Node.Active = true;
    }

    /// <summary>Leaves the image switched off; see <see cref="RestoreSprite"/>.</summary>
    public void Hide()
    {
        if (raw == null || IsShowing) emptySince = Time.FrameCount;
        if (raw == null) return;
        raw.Picture = null;
        raw.Enabled = raw.Node.Active = false;
    }

    public void SetColor(Color color) => raw?.Color = color;

    public void RestoreSprite()
    {
        Hide();
        source?.Enabled = source.Sprite != null;
    }

    // What was taken in time is there at once; a player who has seen the place empty sees the picture fade in.
    void Arrive()
    {
        StopRoutine(arrival);
        raw.Alpha = 1f;
        if (IsRunning && Time.FrameCount > emptySince + 1) arrival = StartRoutine(MenuMotion.Appear(raw));
    }

    RawImage CreateRaw()
    {
        var node = new Node("RuntimePreviewTexture", source.Node) { Layer = Node.Layer };
        node.Rect().Fill();
        node.Rect().Pivot = source.Rect.Pivot;
        fitter = node.Add(new AspectFit { Mode = AspectMode.InsideParent, Enabled = false });
        return node.Add(new RawImage { Enabled = false });
    }
}
