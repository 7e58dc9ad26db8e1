using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>The ink that comes down on what has just been bought, once the popup that sold it is out of the way.</summary>
public sealed class BoughtStamp : Component
{
    const float WaitSeconds = 0.15f, FallSeconds = 0.18f, FallsFrom = 2.6f, StaysFor = 2.4f, FadeSeconds = 0.5f, NoteSeconds = 0.2f, FullWidth = 400f;

    [Authored] OpacityGroup ink, note;
    [Authored] Text noteLabel;

    float age, size;

    /// <param name="hint">What to do with it now; it appears below the stamp once that is down.</param>
    public void ComeDownOn(UiRect picture, string? hint)
    {
        (note.Node.Active, noteLabel.Value) = (hint != null, hint ?? "");
        Node.SiblingIndex = int.MaxValue;
        Node.Rect().LocalPosition = picture.BoundsIn(Node.Parent!.Rect()).Center;
        (age, size) = (-WaitSeconds, Maths.Clamp(picture.Width / FullWidth, 0.7f, 1f));
        Show();
        ScreenBehaviour.SetShown(this, true);
    }

    protected override void OnFrame()
    {
        age += MathF.Min(Time.UnscaledFrame, 1f / 30f);
        Show();
        Node.Active = age < StaysFor + FadeSeconds;
    }

    void Show()
    {
        float fallen = Maths.Clamp01(age / FallSeconds), scale = size * Maths.Lerp(FallsFrom, 1f, fallen * fallen);
        Node.LocalScale = new Vector3(scale, scale, 1f);
        note.Alpha = Maths.Clamp01((age - FallSeconds) / NoteSeconds);
        ink.Alpha = fallen * (1f - Maths.Clamp01((age - StaysFor) / FadeSeconds));
    }
}
