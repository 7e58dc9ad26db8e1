using Vantor.Audio;
using Vantor.Race;

namespace Vantor.UI.Hud;

/// <summary>The large word that lands in the middle of the screen at the start of a run and at its end.</summary>
public sealed class CountdownLabel : Component
{
    const float NumberSeconds = 0.85f, GoSeconds = 0.7f, FinishSeconds = 1.05f, PopSeconds = 0.18f, FadeSeconds = 0.14f, PopGrowth = 0.55f;

    /// <summary>Beside it stands the player's place.</summary>
    const float GoRoom = 610f;

    [Authored] Text label;
    [Authored] OpacityGroup group;
    [Authored] Glow glow;
    [Authored] float numberSize = 300f, wordSize = 170f;

    float shownAt, hideAt = -1f, growth;

    public bool IsShowing => Time.UnscaledNow < hideAt;

    /// <param name="remaining">0 is GO.</param>
    public void ShowCount(int remaining)
    {
        if (remaining < 1) Show("GO!", HudColors.CountdownGo, numberSize, GoSeconds, GoRoom);
        else Show(HudText.SmallInt(remaining), Color.White, numberSize, NumberSeconds);
        UIAudio.Play(remaining switch { < 1 => UICue.RaceGo, 1 => UICue.RaceCount1, 2 => UICue.RaceCount2, _ => UICue.RaceCount3 });
        if (remaining < 1) HudHaptics.Go();
        else HudHaptics.CountdownTick();
    }

    public void ShowFinish()
    {
        if (RaceEndReport.Cause == RaceEndCause.FinishLine) Show("FINISH!", HudColors.CountdownGo, wordSize, FinishSeconds);
        else Show(RaceEndReport.Headline, Color.White, wordSize, FinishSeconds);
    }

    public void Hide() => (hideAt, group.Alpha) = (-1f, 0f);

    public void Tick()
    {
        group.Alpha = Maths.Clamp01((hideAt - Time.UnscaledNow) / FadeSeconds);
        Node.LocalScale = new Vector3(1f + growth * Easing.InQuad(1f - (Time.UnscaledNow - shownAt) / PopSeconds));
    }

    /// <param name="room">No part of the word's way to its place is wider.</param>
    void Show(string word, Color color, float size, float seconds, float room = float.PositiveInfinity)
    {
        label.Value = word;
        label.Color = color;
        label.FontSize = size;
        glow.Color = color.WithAlpha(glow.Color.A);

        // A long word lands from no further than the screen's edges.
        growth = Maths.Clamp(MathF.Min(room, label.Rect.Width) / Math.Max(label.PreferredWidth, 1f) - 1f, 0f, PopGrowth);
        (shownAt, hideAt) = (Time.UnscaledNow, Time.UnscaledNow + seconds);
        Tick();
    }
}
