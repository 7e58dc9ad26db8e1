using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

/// <summary>A picture that fades in over the scene, or from the picture before it, and slowly draws nearer.</summary>
sealed class PictureLayer(OpacityGroup group, RawImage image)
{
    const float FadeSeconds = 0.3f, Growth = 0.05f, GrowthHalfSeconds = 6f;

    readonly RawImage former = image.Node.Clone(image.Node.Parent).Get<RawImage>()!; // in front, while it fades away

    bool shown;
    float age;

    /// <summary>Also while it is still fading away.</summary>
    public bool IsShown => group.Alpha > 0f;

    public bool IsWhole => group.Alpha >= 1f;

    /// <param name="speaks">Where a narrow window cuts the picture: whoever speaks there hides that side.</param>
    /// <param name="atOnce">It is there from the start, without a fade.</param>
    public void Show(Sprite art, DialogueSide speaks, bool atOnce)
    {
        former.Alpha = IsShown && !atOnce ? 1f : 0f;
        (former.Picture, former.UvRect, former.Focus) = (image.Picture, image.UvRect, image.Focus);
        former.Node.LocalScale = image.Node.LocalScale;
        KeyArtBackdrop.Show(image, art, focusX: speaks switch { DialogueSide.Left => 1f, DialogueSide.Right => 0f, _ => 0.5f });
        (shown, age) = (true, 0f);
        if (atOnce) group.Alpha = 1f;
        Tick(0f, still: true);
    }

    public void Leave() => shown = false;

    public void Tick(float dt, bool still)
    {
        age += dt;
        group.Alpha = Maths.MoveTowards(group.Alpha, shown ? 1f : 0f, dt / FadeSeconds);
        group.Node.Active = group.Alpha > 0f || shown;
        former.Alpha = Maths.MoveTowards(former.Alpha, 0f, dt / FadeSeconds);
        image.Node.LocalScale = new Vector3(still ? 1f : 1f + Growth * age / (age + GrowthHalfSeconds));
    }

    public void Hide()
    {
        (shown, group.Alpha, group.Node.Active) = (false, 0f, false);
        image.ShowSprite(null);
    }
}
