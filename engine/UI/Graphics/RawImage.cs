namespace Vantor.Engine.UI;

/// <summary>Shows a texture, such as a picture that the game has rendered: a chosen part of it, or as much as covers the rect.</summary>
public class RawImage : Graphic
{
    [Authored(Optional = true)] Texture? texture;
    [Authored] Rect uvRect = new(0f, 0f, 1f, 1f);
    [Authored] bool cover;

    Vector2 focus = new(0.5f);

    public override Texture? Texture => texture.OrNull();

    public Texture? Picture { get => texture; set => Change(ref texture, value); }
    public Rect UvRect { get => uvRect; set => Change(ref uvRect, value); }

    /// <summary>Keeps the picture's proportions and crops what does not fit.</summary>
    public bool Cover { get => cover; set => Change(ref cover, value); }

    /// <summary>The point of a cropped picture that stays in the middle where it can: 0 its left and bottom, 1 its right and top.</summary>
    public Vector2 Focus { get => focus; set => Change(ref focus, value); }

    /// <summary>The part of the texture that the rect shows.</summary>
    public Rect ShownUv
    {
        get
        {
            if (!cover || Texture is not { } shown || Rect.Size is not { X: > 0f, Y: > 0f } size) return uvRect;
            var part = size / size.CoverAspect(Math.Abs(shown.Width * uvRect.Width / (shown.Height * uvRect.Height)));
            return new Rect(uvRect.PointAt(Vector2.Clamp(focus - part / 2f, Vector2.Zero, Vector2.One - part)), uvRect.Size * part);
        }
    }

    protected override void BuildMesh(UiMesh mesh) => mesh.AddRect(Rect.Local, Color, ShownUv);
}
