using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

/// <summary>A picture that fades in over the scene and slowly draws nearer.</summary>
sealed class PictureLayer(OpacityGroup group, RawImage image)
{
    const float FadeSeconds = 0.3f, Growth = 0.05f, GrowthHalfSeconds = 6f;

    bool shown;
    float age;

    /// <summary>Also while it is still fading away.</summary>
    public bool IsShown => group.Alpha > 0f;

    /// <param name="atOnce">It is there from the start, without a fade.</param>
    public void Show(Sprite art, bool atOnce)
    {
        KeyArtBackdrop.Show(image, art);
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
        image.Node.LocalScale = new Vector3(still ? 1f : 1f + Growth * age / (age + GrowthHalfSeconds));
    }

    public void Hide()
    {
        (shown, group.Alpha, group.Node.Active) = (false, 0f, false);
        image.ShowSprite(null);
    }
}
