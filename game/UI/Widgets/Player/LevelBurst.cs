/*
 * Places the parts of a burst for a moment t of its life, from 0 to just under 1; Hide makes them
 * transparent outside it. Nothing is kept between calls, so a caller can pose the moments in any
 * order.
 */
namespace Vantor.UI.Widgets;

/// <summary>The streaks and shockwaves that fly from a new level's number.</summary>
public static class LevelBurst
{
    const float ShockwaveLag = 0.14f;

    public static void Hide(Graphic[] streaks, Graphic[] shockwaves)
    {
        foreach (Graphic streak in streaks) streak.Alpha = 0f;
        foreach (Graphic shockwave in shockwaves) shockwave.Alpha = 0f;
    }

    /// <param name="radius">Of the streaks, at the start and at the end.</param>
    public static void Pose(Graphic[] streaks, Graphic[] shockwaves, Vector2 radius, float shockwaveEndScale, float t)
    {
        for (int i = 0; i < streaks.Length; i++)
        {
            // Odd streaks fly 70% as far: with radius.Y at 330 they end at 231.
            float angle = i * 360f / streaks.Length + 11f, reach = radius.Y * (i % 2 == 1 ? 0.7f : 1f);
            streaks[i].Rect.Position = Vector2.FromAngle(angle) * Maths.Lerp(radius.X, reach, Easing.OutCubic(t));
            streaks[i].Node.LocalRotation = Turn.AboutForward(angle - 90f);
            streaks[i].Node.LocalScale = new Vector3(1f, 1.6f - 1.4f * t, 1f);
            streaks[i].Alpha = Maths.Square(1f - t);
        }
        for (int i = 0; i < shockwaves.Length; i++)
        {
            // Wave 1 sets out at t = 0.14 and wave 2 at 0.28, but all end at t = 1; until a wave
            // sets out its alpha is 0.
            float grown = Maths.InverseLerp(ShockwaveLag * i, 1f, t);
            shockwaves[i].Node.SetFlatScale(Maths.Lerp(0.85f, shockwaveEndScale + 0.5f * i, Easing.OutCubic(grown)));
            shockwaves[i].Alpha = grown > 0f ? 0.75f * (1f - grown) : 0f;
        }
    }
}
