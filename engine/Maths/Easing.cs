namespace Vantor.Engine;

/// <summary>Shapes for progress from 0 to 1. All clamp what they are given.</summary>
public static class Easing
{
    /// <summary>Passes the end by a tenth.</summary>
    public const float UsualOvershoot = 1.70158f;

    public static float InQuad(float t) => Maths.Square(Maths.Clamp01(t));

    public static float OutQuad(float t) => 1f - InQuad(1f - t);

    public static float InCubic(float t) => InQuad(t) * Maths.Clamp01(t);

    public static float OutCubic(float t) => 1f - InCubic(1f - t);

    public static float InOutCubic(float t) => t < 0.5f ? InCubic(2f * t) * 0.5f : 1f - InCubic(2f - 2f * t) * 0.5f;

    public static float OutQuart(float t) => OutPower(t, 4f);

    public static float OutPower(float t, float power) => 1f - MathF.Pow(1f - Maths.Clamp01(t), power);

    public static float InOutSine(float t) => 0.5f - 0.5f * MathF.Cos(Maths.Clamp01(t) * Maths.Pi);

    public static float InBack(float t, float overshoot = UsualOvershoot) => (overshoot + 1f) * InCubic(t) - overshoot * InQuad(t);

    public static float OutBack(float t, float overshoot = UsualOvershoot) => 1f - InBack(1f - t, overshoot);

    /// <summary>Up to 1 at the middle and back to 0.</summary>
    public static float Arch(float t) => MathF.Sin(Maths.Clamp01(t) * Maths.Pi);
}
