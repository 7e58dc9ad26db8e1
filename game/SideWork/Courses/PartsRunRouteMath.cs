namespace Vantor.Story;

/// <summary>Arithmetic with stations, the metres along a road that may be a loop and may be driven backwards.</summary>
public static partial class PartsRunRouteMath
{
    const float Millimetre = 0.001f;

    public static bool ValidLength(float length) => float.IsFinite(length) && length > Millimetre;

    public static float Normalize(float station, float length, bool closed)
    {
        if (!ValidLength(length) || !float.IsFinite(station)) return 0;
        return closed ? Maths.Repeat(station, length) : Math.Clamp(station, 0, length);
    }

    /// <summary>Turns a station of the road as it was authored into one of the road as it is driven.</summary>
    public static float Mirror(float rawStation, float length, bool closed, bool reversed)
    {
        float station = Normalize(rawStation, length, closed);
        return reversed ? Normalize(length - station, length, closed) : station;
    }

    public static bool TryForwardDistance(float from, float to, float length, bool closed, out float distance)
    {
        distance = 0;
        if (!ValidLength(length) || !float.IsFinite(from) || !float.IsFinite(to)) return false;
        distance = Normalize(Normalize(to, length, closed) - Normalize(from, length, closed), length, closed);
        return distance > Millimetre;
    }
}
