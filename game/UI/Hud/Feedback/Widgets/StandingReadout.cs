using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.UI.Hud;

/// <summary>The player's place, and the time to the next car. It jumps when somebody has passed.</summary>
public sealed class StandingReadout : Component
{
    /// <summary>Cars side by side change places every moment; one counts once it has held for so long.</summary>
    const float SteadySeconds = 0.3f;
    const float CarLength = 4f;    // metres
    const float PopSeconds = 0.9f, PopGrowth = 0.5f, MostSeconds = 99.9f;

    [Authored] Text placeLabel, gapLabel;

    int shownPlace, newPlace;
    float newFor, popAge = PopSeconds, shownGap;
    FeedbackTone popTone;

    /// <summary>By the place that is shown, which does not change with every metre of a duel side by side.</summary>
    public bool Leads => shownPlace == 1;

    public bool ShowsGap => gapLabel.Node.Active;

    /// <param name="settingOff">The place on the grid stands until somebody has pulled away from the player by a car's length.</param>
    /// <param name="metresBehind">To the car ahead.</param>
    /// <returns>The places that the player has just won; fewer than 0 when he was passed.</returns>
    public int SetPlace(int place, int fieldSize, bool settingOff = false, float metresBehind = 0f)
    {
        Animate();
        newFor = place == newPlace ? newFor + Time.Frame : 0f;
        newPlace = place;
        bool stands = newFor < SteadySeconds || (settingOff && (place < shownPlace || metresBehind < CarLength));
        if (place == shownPlace || (shownPlace > 0 && stands)) return 0;
        int won = shownPlace > 0 ? shownPlace - place : 0;
        shownPlace = place;
        HudText.Begin();
        HudText.Append('P');
        HudText.AppendInt(place);
        HudText.Append("<size=55%>/");
        HudText.AppendInt(fieldSize);
        HudText.Apply(placeLabel);
        if (won != 0) (popAge, popTone) = (0f, won > 0 ? FeedbackTone.Good : FeedbackTone.Danger);
        return won;
    }

    /// <summary>To the car ahead, or to the second while the player leads. Its word changes with the place that is shown.</summary>
    /// <param name="threatened">The lead may not last to the finish.</param>
    public void SetGap(float seconds, bool hidden, bool threatened = false)
    {
        ScreenBehaviour.SetShown(gapLabel, !hidden);
        if (hidden) return;
        seconds = HudText.Steady(ref shownGap, MathF.Min(seconds, MostSeconds), step: 0.1f);
        HudText.ShowFixed(gapLabel, Leads ? "LEAD " : "GAP ", seconds, decimals: 1, "s");
        gapLabel.Tint = threatened ? FeedbackPalette.Pulsed(FeedbackTone.Danger, 0.5f) : FeedbackPalette.Of(Leads ? FeedbackTone.Good : FeedbackTone.Caution);
    }

    /// <summary>Against a ghost no place is at stake, only time.</summary>
    /// <param name="seconds">How far the player is behind; below 0 he leads.</param>
    public void SetGhostGap(float seconds)
    {
        seconds = HudText.Steady(ref shownGap, seconds, step: 0.01f);
        float apart = MathF.Min(MathF.Abs(seconds), MostSeconds);
        HudText.ShowFixed(placeLabel, seconds < 0f ? "<size=80%>-" : "<size=80%>+", apart, apart < 10f ? 2 : 1);
        placeLabel.Tint = FeedbackPalette.Of(DeltaReadout.ToneFor(seconds));
        (gapLabel.Value, gapLabel.Tint, gapLabel.Node.Active) = ("GHOST", FeedbackPalette.Neutral, true);
    }

    public void ResetState()
    {
        shownPlace = 0;
        newPlace = 0;
        newFor = 0f;
        popAge = PopSeconds;
        Animate();
    }

    void Animate()
    {
        popAge = MathF.Min(popAge + Time.UnscaledFrame, PopSeconds);
        float left = 1f - Easing.OutCubic(popAge / PopSeconds);
        placeLabel.Node.LocalScale = new Vector3(1f + PopGrowth * left);
        placeLabel.Tint = Color.Lerp(Color.White, FeedbackPalette.Of(popTone), MathF.Min(1f, 3f * left));
    }
}
