/*
 * Clamps a percentage to a share from 0 to 1 and stretches a fill that far, leaving it to a
 * LeaningBar where SetPercent finds one; a null fill is ignored.
 */
namespace Vantor.UI.Widgets;

/// <summary>Stretches a fill over a percentage of its parent.</summary>
public static class UiFill
{
    public static void SetPercent(UiRect? fill, float percent)
    {
        float share = Maths.Clamp01(percent / 100f);
        if (fill?.Node.Get<LeaningBar>() is { } bar) bar.Value = share;
        else fill?.Cover(Vector2.Zero, new Vector2(share, 1f));
    }

    public static void SetPercentVertical(UiRect fill, float percent) =>
        fill?.Cover(Vector2.Zero, new Vector2(1f, Maths.Clamp01(percent / 100f)));
}
