/*
 * Colours the plate behind a car's photo. Tint derives a pale colour from the paint, and
 * ApplyGradient lays it over the shared ramp. ApplyPlayerPortraitGradient mixes its own tint from
 * the menu card style and then uses ApplyGradient too.
 */
using Vantor.Car.Preview;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Stores;

/// <summary>The plate behind a car's photo: a gradient in the car's own paint.</summary>
public static class CarPhotoPlate
{
    public static readonly Color Neutral = new(0.94f, 0.93f, 0.9f);

    const float Whitening = 0.25f, FlatShade = 0.35f;

    static readonly MenuCardStyleSettings BuiltInStyle = new();

    public static Texture Gradient => PlayerPortraitGradient.GradientRamp;

    /// <summary>
    /// Moves the paint a quarter of the way to white: a channel at 0 becomes 0.25, one at 1 stays.
    /// An invalid request gives Neutral.
    /// </summary>
    public static Color Tint(CarPreviewRequest request) =>
        request.IsValid ? Color.Lerp(request.Customization.PaintColor.Color, Color.White, Whitening).WithAlpha(1f) : Neutral;

    public static void ApplyGradient(Graphic? plate, Color tint)
    {
        // Only a RawImage can carry the ramp. Another graphic gets one flat, opaque colour,
        // whatever the tint's alpha.
        if (plate is RawImage image) (image.Picture, image.UvRect, image.Color) = (Gradient, CarPreviewCards.FullRect, tint);
        else plate?.Color = tint.Brightened(FlatShade).WithAlpha(1f);
    }

    public static void ApplyPlayerPortraitGradient(Graphic plate, CarDefinition car)
    {
        var style = MenuCardStyleSettings.LoadDefault() ?? BuiltInStyle;
        plate?.Node.Active = style.playerPortraitGradientEnabled;
        if (!style.playerPortraitGradientEnabled) return;
        Color paint = car == null ? Color.White : CarPreviewRequest.ForLocalSetup(car).Customization.PaintColor.Color;
        // Influence 0 keeps the style's tint, 1 gives the pure paint.
        Color tint = Color.Lerp(style.playerPortraitGradientTint, paint, Maths.Clamp01(style.playerPortraitPaintInfluence));
        ApplyGradient(plate, tint.WithAlpha(style.playerPortraitGradientOpacity));
    }
}
