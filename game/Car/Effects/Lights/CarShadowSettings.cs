namespace Vantor.Car.Effects;

/// <summary>The size, darkness and shape of the shadows under cars.</summary>
public sealed class CarShadowSettings : Asset
{
    static readonly Vector2 BodyBlobExtents = new(0.62f, 0.7f);
    static readonly CarShadowSettings Defaults = new();

    public float bodyOpacity = 0.42f, wheelOpacity = 0.5f;

    /// <summary>Multiples of the car's footprint.</summary>
    public float bodyWidthScale = 1.22f, bodyLengthScale = 1.12f;

    /// <summary>Multiples of the wheel's radius.</summary>
    public float wheelWidthScale = 0.8f, wheelLengthScale = 1f;
    public float bodyCornerRadius = 0.34f, bodyFadeStart = -0.22f, bodyFadeEnd = 0.3f;
    public float wheelFadeStart = 0.3f, wheelFadeEnd = 0.92f;

    /// <summary>Raise it after a change at run time, and the blobs are painted again.</summary>
    public int Version;

    public static CarShadowSettings Instance => Assets.Load<CarShadowSettings>("CarShadowSettings") ?? Defaults;

    /// <summary>The centre of the rounded rectangle's corner.</summary>
    public Vector2 BodyBlobCorner => BodyBlobExtents - new Vector2(bodyCornerRadius);

    /// <summary>A rounded rectangle's opacity, for a place from -1 to 1.</summary>
    public float BodyBlobAt(Vector2 place)
    {
        Vector2 beyond = Vector2.Abs(place) - BodyBlobCorner;
        float distance = MathF.Min(MathF.Max(beyond.X, beyond.Y), 0f) + Vector2.Max(beyond, Vector2.Zero).Length() - bodyCornerRadius;
        return Fade(distance, bodyFadeStart, bodyFadeEnd);
    }

    public float WheelBlobAt(Vector2 place) => Fade(place.Length(), wheelFadeStart, wheelFadeEnd);

    static float Fade(float distance, float start, float end) => 1f - Maths.SmoothRamp(start, MathF.Max(end, start + 0.01f), distance);
}
