namespace Vantor.UI.Widgets;

/// <summary>
/// A glow behind a plate that fades in and out: its sprite, or without one a halo round the kit's cut or leaning outline.
/// </summary>
public sealed class UiPlateGlow : Image
{
    [Authored] float fadeInSeconds = 0.12f, fadeOutSeconds = 0.18f;
    [Authored] bool lit = true;
    [Authored] bool leaning;
    [Authored] float cut = 16f, haloSize = 48f;

    public bool Lit => lit;

    float Target => lit ? 1f : 0f;

    public void SetLit(bool value, bool immediate = false)
    {
        lit = value;
        if (immediate || !IsRunning) Alpha = Target;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        (Touchable, Alpha) = (false, Target);
    }

    protected override void OnFrame() =>
        Alpha = Maths.MoveTowards(Alpha, Target, Time.UnscaledFrame / Math.Max(lit ? fadeInSeconds : fadeOutSeconds, 0.001f));

    protected override void BuildMesh(UiMesh mesh)
    {
        var outline = leaning ? Convex.Leaning(Rect.Local, cut) : Convex.Cut(Rect.Local, new Vector4(cut));
        if (Sprite == null) mesh.Halo(outline.Points, haloSize, Color);
        else base.BuildMesh(mesh);
    }
}
