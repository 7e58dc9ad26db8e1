using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>Names what was just won or done, large over the scene, and goes by itself. Its owner ticks it.</summary>
public sealed class CalledTitle : Component
{
    const float InSeconds = 0.35f, OutSeconds = 0.3f, LeastSeconds = 2.8f, LettersReadASecond = 12f;
    const float Shortest = 0.6f;    // the press that bought the thing does not skip it

    [Authored] OpacityGroup group;
    [Authored] ArcadeText title;
    [Authored] Text note;
    [Authored] UiRect rule;

    float age, seconds;
    bool still;

    /// <summary>Until the last of the letters have gone; 0 while nothing is called.</summary>
    public float SecondsLeft => Node.Active ? seconds - age : 0f;

    /// <param name="reducedMotion">The letters stand instead of landing.</param>
    public void Call(string small, string large, bool reducedMotion)
    {
        (note.Value, title.Text) = (small, large.ToUpperInvariant());
        seconds = Math.Max(LeastSeconds, InSeconds + (small.Length + large.Length) / LettersReadASecond + OutSeconds);
        (age, still, Node.Active) = (0f, reducedMotion, true);
        Pose();
    }

    public void Skip()
    {
        if (Node.Active && age >= Shortest) age = Math.Max(age, seconds - OutSeconds);
    }

    public void Tick(float dt)
    {
        if (!Node.Active) return;
        if (age == 0f) UIAudio.Play(UICue.Milestone);
        age += dt;
        if (age >= seconds) Hide();
        else Pose();
    }

    public void Hide() => Node.Active = false;

    void Pose()
    {
        float entered = Easing.OutCubic(age / InSeconds);
        group.Alpha = Math.Min(entered, (seconds - age) / OutSeconds);
        title.Node.LocalScale = new Vector3(still ? 1f : 1.35f - 0.35f * entered);
        rule.Node.LocalScale = new Vector3(Easing.OutCubic(age / (2f * InSeconds)), 1f, 1f);
    }
}
