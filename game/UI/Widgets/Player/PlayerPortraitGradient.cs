/*
 * Draws a grey ramp behind the portrait and tints it with a blend of neutral grey and the car's
 * paint. SetCar keeps the car, so that OnEnable can repeat the drawing; the ramp texture is made
 * when first needed and shared by all instances.
 */
using Vantor.Car.Preview;

namespace Vantor.UI.Widgets;

/// <summary>The light behind a car's portrait, with a touch of the car's paint in it.</summary>
public sealed class PlayerPortraitGradient : Component
{
    const int RampHeight = 64;

    [Authored(Optional = true)] RawImage? target;
    [Authored] bool gradientEnabled = true;
    [Authored] float opacity = 0.96f, paintInfluence = 0.44f;
    [Authored] Color neutralTint = Color.FromRgb(0x6B6B6B);

    CarDefinition? car;

    /// <summary>From white at the bottom to a dark grey at the top.</summary>
    public static Texture GradientRamp => field = field.OrNull() ?? MakeRamp();

    public void SetCar(CarDefinition? shown)
    {
        car = shown;
        Refresh();
    }

    public void Refresh()
    {
        target ??= Node.Get<RawImage>();
        target?.Enabled = gradientEnabled;
        if (target == null || !gradientEnabled) return;
        // Without a car, white stands in for the paint: at an influence of 0.44 the neutral grey
        // of 0.42 becomes 0.42 * 0.56 + 0.44 = 0.675.
        Color paint = car == null ? Color.White : CarPreviewRequest.ForLocalSetup(car).Customization.PaintColor.Color;
        (target.Picture, target.Color) = (GradientRamp, Color.Lerp(neutralTint, paint, Maths.Clamp01(paintInfluence)).WithAlpha(opacity));
    }

    protected override void OnEnable() => Refresh();

    static Texture MakeRamp()
    {
        var ramp = new Texture(1, RampHeight) { Name = "Player Portrait Gradient" };
        Span<Color32> rows = ramp.Edit<Color32>();
        for (int row = 0; row < RampHeight; row++)
        {
            // Dividing by 63, not 64, lands the last row on 0.3: 1 - 0.7 * 63 / 63.
            float grey = 1f - 0.7f * row / (RampHeight - 1);
            rows[row] = new Color(grey, grey, grey);
        }
        return ramp;
    }
}
