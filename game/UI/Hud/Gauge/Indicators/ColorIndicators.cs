/*
 * Indicators that turn the position in the range into a colour, a picture or an opacity.
 * GaugeIndicator smooths the telemetry and calls ApplyValue; whatever target was not authored is
 * looked up then and kept. With headroom the position can lie outside 0 to 1, so the segments and
 * the pictures clamp it before they count or index.
 */
namespace Vantor.UI.Hud;

/// <summary>Colours a graphic, and blinks it from a threshold on.</summary>
public sealed class GaugeColor : GaugeIndicator
{
    [Authored(Optional = true)] Graphic? target;
    [Authored] Gradient colorOverValue = new();
    [Authored] float blinkThreshold = 1f, blinkMinimumAlpha = 0.2f, blinkFrequency = 5f;

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        // The sine is moved from -1..1 to 0..1, so with the defaults the alpha swings between 0.2
        // and 1 five times a second once the maximum is reached.
        bool blinks = normalized >= blinkThreshold && blinkFrequency > 0f;
        float blink = blinks ? Maths.Lerp(blinkMinimumAlpha, 1f, 0.5f + 0.5f * Wave(blinkFrequency, time)) : 1f;
        (target ??= Node.Get<Graphic>())?.Color = colorOverValue.Evaluate(normalized).Faded(blink);
    }
}

/// <summary>Lights a row of graphics one after another.</summary>
public sealed class GaugeSegments : GaugeIndicator
{
    [Authored(Optional = true)] Graphic[] segments = [];
    [Authored] bool reverse, partialSegment;
    [Authored] Gradient activeColor = new();
    [Authored] Color inactiveColor = new(0.15f, 0.18f, 0.2f, 0.35f);

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        // The search runs only while the row is empty, so children added after a successful one
        // are not picked up.
        if (segments.Length == 0) segments = [.. Node.FindAllInChildren<Graphic>()];
        for (int i = 0; i < segments.Length; i++)
        {
            int place = reverse ? segments.Length - 1 - i : i;
            // Five segments at 0.5 make 2.5: places 0 and 1 get 1, place 2 gets 0.5, the others 0.
            // Without partialSegment the floor below turns that 0.5 into 0, so a segment lights
            // only when it is full.
            float fill = Maths.Clamp01(Maths.Clamp01(normalized) * segments.Length - place);
            // A single segment takes the gradient's end, since its place would be divided by zero.
            Color active = activeColor.Evaluate(segments.Length < 2 ? 1f : place / (segments.Length - 1f));
            segments[i].Color = Color.Lerp(inactiveColor, active, partialSegment ? fill : MathF.Floor(fill));
        }
    }
}

/// <summary>Shows one of a row of pictures.</summary>
public sealed class GaugeSpriteSequence : GaugeIndicator
{
    [Authored(Optional = true)] Image? target;
    [Authored] Sprite[] frames = [];
    [Authored] bool reverse;

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        if (frames.Length == 0) return;
        // Rounds to the nearest picture, so the first and the last cover half as much of the range
        // as those between.
        int frame = Maths.RoundToInt(Maths.Clamp01(reverse ? 1f - normalized : normalized) * (frames.Length - 1));
        (target ??= Node.Get<Image>())?.Sprite = frames[frame];
    }
}

/// <summary>Fades a group in over a stretch of the range.</summary>
public sealed class GaugeVisibility : GaugeIndicator
{
    const float Invisible = 0.001f;

    [Authored(Optional = true)] OpacityGroup? target;
    [Authored] float fadeStart = 0.7f, fadeEnd = 0.9f;
    [Authored] bool reverse, disableWhenInvisible;

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        if ((target ??= Node.Get<OpacityGroup>()) == null) return;
        // The end is held at least 0.001 above the start. An end authored below the start
        // therefore acts as a switch at fadeStart, not as a division by zero.
        float alpha = Maths.InverseLerp(fadeStart, MathF.Max(fadeEnd, fadeStart + Invisible), normalized);
        target!.Alpha = reverse ? 1f - alpha : alpha;
        if (disableWhenInvisible) target.Interactable = target.BlocksRaycasts = target.Alpha > Invisible;
    }
}
