/*
 * Shows the limit less the elapsed time handed to Show, once SetLimit has set the limit and
 * switched the node on.
 */
namespace Vantor.UI.Hud;

/// <summary>The time that is left in a race against the clock.</summary>
public sealed class TimeLimitClock : Component
{
    const float UrgentSeconds = 10f, PulseHz = 3f, PulseFloor = 0.55f;
    const int Decimals = 2;

    static readonly Color TimeLimitCalm = new(1f, 0.52f, 0.24f), TimeLimitUrgent = new(0.95f, 0.2f, 0.12f);

    [Authored] Text label;

    float timeLimitSeconds;

    /// <param name="seconds">0 hides the clock.</param>
    public void SetLimit(float seconds) => (timeLimitSeconds, Node.Active) = (seconds, seconds > 0f);

    public void Show(float elapsed)
    {
        if (timeLimitSeconds <= 0f) return;
        float left = timeLimitSeconds - elapsed;
        HudText.Begin();
        HudText.AppendClock(HudText.Scale(left, Decimals), Decimals);
        HudText.Apply(label);
        // There and back is two units of the ping-pong, so at 3 units a second the alpha goes from
        // 0.55 to 1 and back in 2/3 s. At exactly 10 s left the urgent colour already applies.
        float pulse = Maths.Lerp(PulseFloor, 1f, Maths.PingPong(PulseHz * Time.UnscaledNow, 1f));
        label.Tint = left > UrgentSeconds ? TimeLimitCalm : TimeLimitUrgent.WithAlpha(pulse);
    }
}
