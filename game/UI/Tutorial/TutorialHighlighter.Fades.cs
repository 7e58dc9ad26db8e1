/*
 * Takes a full-screen cover through In, Hold and Out, and calls an action once while the screen is
 * covered. BeginCover sets the phase and wakes the overlay, OnFrame advances it through
 * TickScreenFade, and ShowCover draws it. There is one cover at a time: a new one replaces the one
 * running, together with an action that has not been called yet.
 */
namespace Vantor.UI.Tutorial;

// Covers the whole screen for a moment, by a fade or by a wipe from the left.
public sealed partial class TutorialHighlighter
{
    enum FadePhase { None, In, Hold, Out }

    /// <summary>
    /// Durations are kept above zero because ShowCover divides by them.
    /// </summary>
    const float ShortestFade = 0.01f, WipeWidths = 1.05f;

    FadePhase fadePhase;
    float fadeTimer, fadeInDuration, fadeHoldDuration, fadeOutDuration;
    Action? fadeAtBlack;
    bool fadeIsWipe;

    public static bool IsScreenFading => Existing is { fadePhase: not FadePhase.None };

    public static void FadeScreen(Action atBlack, float fadeIn, float hold, float fadeOut) =>
        Ensure()?.BeginCover(atBlack, fadeIn, hold, fadeOut, wipe: false);

    public static void WipeScreen(Action atCovered, float wipeIn, float hold, float wipeOut) =>
        Ensure()?.BeginCover(atCovered, wipeIn, hold, wipeOut, wipe: true);

    void BeginCover(Action atCovered, float coming, float hold, float going, bool wipe)
    {
        fadeAtBlack = atCovered;
        fadePhase = FadePhase.In;
        fadeTimer = 0f;
        fadeIsWipe = wipe;
        (fadeInDuration, fadeHoldDuration, fadeOutDuration) = (Math.Max(ShortestFade, coming), hold, Math.Max(ShortestFade, going));
        // Wake leaves the fade of an overlay already shown where it is, so one on its way out is
        // made full here.
        fade = 1f;
        Wake();
        ShowCover();
    }

    void TickScreenFade(float dt)
    {
        if (fadePhase == FadePhase.None) return;
        fadeTimer += dt;
        // At most one phase passes per frame, so even a hold of zero covers the screen for a
        // frame. The step by + 1 relies on the order of the enum.
        if (fadeTimer >= fadePhase switch { FadePhase.In => fadeInDuration, FadePhase.Hold => fadeHoldDuration, _ => fadeOutDuration })
            (fadePhase, fadeTimer) = (fadePhase == FadePhase.Out ? FadePhase.None : fadePhase + 1, 0f);
        ShowCover();
        if (fadePhase != FadePhase.Hold || fadeAtBlack is not { } atBlack) return;
        // Cleared before the call, because the action may begin another cover and set a new one.
        fadeAtBlack = null;
        atBlack();
    }

    void ShowCover()
    {
        // From -1 as it comes, through 0 while it covers, to 1 when it has gone.
        float way = fadePhase switch
        {
            FadePhase.In => fadeTimer / fadeInDuration - 1f,
            FadePhase.Out => fadeTimer / fadeOutDuration,
            _ => 0f,
        };
        var cover = view.ScreenFade;
        cover.Node.Active = fadePhase != FadePhase.None;
        cover.Alpha = fadeIsWipe ? 1f : 1f - Math.Abs(way);
        // A wipe goes from -1.05 mask widths on the left through 0 to +1.05 on the right.
        float offset = fadeIsWipe ? Math.Sign(way) * Maths.SmoothStep(Math.Abs(way)) : 0f;
        cover.Rect.Position = Vector2.UnitX * (offset * WipeWidths * Mask.Rect.Width);
    }
}
