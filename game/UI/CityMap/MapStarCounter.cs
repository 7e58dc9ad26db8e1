/*
 * Writes the star total and moves a single star along a curve from a pin to the total's icon. Lift
 * must come before Fly, since it stores the start and size that each later frame works from; Fly
 * then sets the whole pose from the share alone.
 */
namespace Vantor.UI.CityMap;

/// <summary>The career's stars at the top of the map, and the star that flies there from a cleared pin.</summary>
public sealed class MapStarCounter : Component
{
    const float BeatStarPeak = 1.5f, SpinDegrees = -288f;

    static readonly Vector2 ArcBow = new(220f, 120f);

    [Authored] UiRect starPlate, clearStar;
    [Authored] Image totalStarsIcon;
    [Authored] Text totalStarsText;
    [Authored] Graphic clearStarEdge;

    Vector2 flightStart;
    float startScale;
    /// <summary>
    /// No real total, so that a first total of 0 is still written.
    /// </summary>
    int shownStars = -1;

    public void RefreshStarTotal(int stars)
    {
        if (stars != shownStars) (shownStars, totalStarsText.Value) = (stars, $"{Math.Max(0, stars):N0}");
    }

    public void ApplyStarPunch(float punch) => starPlate.Node.LocalScale = new Vector3(punch, punch, 1f);

    public void Lift(UiRect from) => (flightStart, startScale) = (from.ScreenRect.Center, ScaleToMatch(from));

    /// <param name="share">Of the flight; outside 0 to 1 the star is hidden.</param>
    public void Fly(float share)
    {
        clearStar.Node.Active = share is >= 0f and < 1f;
        if (!clearStar.Node.Active) return;
        float u = Maths.SmoothStep(share);
        Vector2 target = totalStarsIcon.Rect.ScreenRect.Center;
        // The middle point of a quadratic curve, shifted away from the target's side: from x 100
        // to 900 at canvas scale 1 it lies at 280, not 500, so the star first swings out.
        Vector2 bow =
            (flightStart + target) / 2f + ArcBow * new Vector2(flightStart.X < target.X ? -1f : 1f, 1f) * totalStarsIcon.Canvas!.Scale;
        clearStar.LocalPosition =
            clearStar.Parent!.ScreenToLocal(Vector2.Lerp(Vector2.Lerp(flightStart, bow, u), Vector2.Lerp(bow, target, u), u));
        // Grows to its peak at u 0.4, then shrinks to the icon's size by 0.9; the edge fades
        // between 0.6 and 0.85.
        float scale = u < 0.4f
            ? Maths.LerpUnclamped(startScale, BeatStarPeak, Easing.OutBack(u / 0.4f))
            : Maths.Lerp(BeatStarPeak, ScaleToMatch(totalStarsIcon.Rect), Maths.Square(Maths.Clamp01((u - 0.4f) * 2f)));
        (clearStar.Node.LocalScale, clearStar.Node.LocalRotation) = (new Vector3(scale, scale, 1f), Turn.AboutForward(SpinDegrees * u));
        clearStarEdge.Alpha = 1f - Maths.Clamp01((u - 0.6f) * 4f);
    }

    float ScaleToMatch(UiRect other) => other.ScreenRect.Height / (clearStar.Height * totalStarsIcon.Canvas!.Scale);
}
