using Vantor.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Hud;

/// <summary>How much of the car is left. What a hit took stays lit for a moment, and then drains.</summary>
public sealed class CarHealthBar : Component
{
    [Authored] UiRect bar;
    [Authored] Graphic fill, loss;
    [Authored] Text value;
    [Authored] float lossHoldSeconds = 0.45f, lossDrainSeconds = 0.6f, hitFlashSeconds = 0.3f, hitPunch = 0.14f;

    float lossHealth = 1f, lossHold, flash;

    public float Health01 { get; private set; } = 1f;

    /// <summary>The tip of the fill, in screen pixels.</summary>
    public Vector2 ImpactPoint => fill.Rect.ScreenRect.PointAt(new Vector2(1f, 0.5f));

    /// <summary>The car is at 0 only when it is lost.</summary>
    public static int Percent(float health01) => Maths.CeilToInt(Maths.Clamp01(health01) * 100f);

    /// <summary>Only a drop counts.</summary>
    public void Land(float healthAfter)
    {
        healthAfter = Maths.Clamp01(healthAfter);
        if (healthAfter >= Health01) return;
        lossHealth = MathF.Max(lossHealth, Health01);
        Health01 = healthAfter;
        flash = 1f;
        lossHold = lossHoldSeconds;
    }

    public void Tick(float deltaTime)
    {
        if (lossHold > 0f) lossHold -= deltaTime;
        else lossHealth = Maths.MoveTowards(lossHealth, Health01, deltaTime / lossDrainSeconds);
        flash = MathF.Max(0f, flash - deltaTime / hitFlashSeconds);
        Draw();
    }

    public void ResetState()
    {
        Health01 = 1f;
        lossHealth = 1f;
        lossHold = 0f;
        flash = 0f;
        Draw();
    }

    void Draw()
    {
        bar.Node.LocalScale = new Vector3(1f + hitPunch * flash * flash);
        value.Tint = FeedbackPalette.Ramp(1f - Health01);
        HudText.ShowInt(value, Percent(Health01), "%");
        fill.Tint = Color.Lerp(value.Tint, Color.White, flash);
        BarFill.SetShare(fill, Health01);
        loss.Enabled = lossHealth > Health01 + 0.001f;
        loss.Tint = Color.Lerp(FeedbackPalette.Critical, Color.White, Maths.InverseLerp(0f, lossHoldSeconds, lossHold));
        BarFill.SetShare(loss, lossHealth);
    }
}
