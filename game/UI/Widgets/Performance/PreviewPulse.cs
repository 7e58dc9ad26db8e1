namespace Vantor.UI.Widgets;

/// <summary>The breath of whatever is previewed on a car's sheet.</summary>
static class PreviewPulse
{
    /// <summary>From one value to the other and back, once in so many seconds.</summary>
    public static float Between(float low, float high, float seconds) =>
        Maths.Lerp(low, high, 0.5f - 0.5f * MathF.Cos(Maths.Tau * Time.UnscaledNow / Math.Max(seconds, 0.1f)));
}
