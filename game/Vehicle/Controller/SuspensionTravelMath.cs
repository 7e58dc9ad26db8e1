using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

/// <summary>The end of a strut's travel: a rubber stop that starts soft and stiffens until the wheel meets its arch.</summary>
public static class SuspensionTravelMath
{
    public const float MaximumCompressionTravel = 0.16f, BumpStopZone = 0.035f;                     // m
    public const float ProgressiveBumpStopStiffness = 140000f, OverTravelStiffness = 120000f;       // N/m
    public const float BumpStopDamping = 4500f;                                                     // N s/m
    public const float CompressionFilterResponse = 35f;                                             // 1/s
    public const float MaximumBumpStopForce = 30000f;                                               // N

    public static float ClampCompressionLimit(float metres) => MathF.Min(Sanitise(metres), MaximumCompressionTravel);

    public static float ClampVisualOffset(float offset, float compressionLimit, float droop) =>
        Clamp(offset, -MathF.Max(droop, 0f), ClampCompressionLimit(compressionLimit));

    /// <summary>Keeps the edge between two triangles of the road from hammering the stop.</summary>
    public static float FilterBumpStopCompression(float previous, float measured, float deltaTime) =>
        Smooth.Towards(Sanitise(previous), Sanitise(measured), CompressionFilterResponse, deltaTime);

    public static float CalculateBumpStopForce(float compression, float compressionLimit, float suspensionSpeed)
    {
        float limit = ClampCompressionLimit(compressionLimit);
        float zone = MathF.Min(limit, BumpStopZone);
        float into = compression - (limit - zone);
        if (into <= 0f) return 0f;

        float engaged = Clamp01(into / MathF.Max(zone, 0.005f));
        float overTravel = MathF.Max(compression - limit, 0f) * OverTravelStiffness;
        float force = overTravel + ProgressiveBumpStopStiffness * Square(engaged) * into - BumpStopDamping * engaged * suspensionSpeed;
        return Clamp(force, 0f, MaximumBumpStopForce);
    }

    static float Sanitise(float metres) => float.IsFinite(metres) ? MathF.Max(metres, 0f) : 0f;
}
