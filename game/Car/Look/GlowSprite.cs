namespace Vantor.Car.Look;

/// <summary>A soft picture of light over a lamp, drawn by the renderer on its node in a colour that can be changed.</summary>
public sealed class GlowSprite : Component
{
    static readonly ShaderId ColorId = "_Color";

    [Authored] Color color = Color.White;

    public Renderer? Renderer => Node.Get<Renderer>();

    public Color Color
    {
        get => color;
        set
        {
            color = value;
            Renderer?.Block.Set(ColorId, color);
        }
    }

    public float Alpha { get => color.A; set => Color = color.WithAlpha(value); }

    protected override void OnCreate() => Color = color;
}
