namespace Vantor.Engine.UI;

/// <summary>Shows a texture, such as a picture that the game has rendered: a chosen part of it, or as much as covers the rect.</summary>
public class RawImage : Graphic
{
    [Authored(Optional = true)] Texture? texture;
    [Authored] Rect uvRect = new(0f, 0f, 1f, 1f);
    [Authored] bool cover;

    public override Texture? Texture => texture.OrNull();

    public Texture? Picture { get => texture; set => Change(ref texture, value); }
    public Rect UvRect { get => uvRect; set => Change(ref uvRect, value); }

    /// <summary>Keeps the picture's proportions and crops what does not fit, evenly on both sides.</summary>
    public bool Cover { get => cover; set => Change(ref cover, value); }

    protected override void BuildMesh(UiMesh mesh)
    {
        Rect rect = Rect.Local, uv = uvRect;
        if (cover && Texture is { } shown && rect is { Width: > 0f, Height: > 0f })
        {
            var covering = rect.Size.CoverAspect(Math.Abs(shown.Width * uv.Width / (shown.Height * uv.Height)));
            uv = Engine.Rect.FromCenter(uv.Center, uv.Size * rect.Size / covering);
        }
        mesh.AddRect(rect, Color, uv);
    }
}
