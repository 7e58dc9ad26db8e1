namespace Vantor.Story;

/// <summary>Arithmetic with stations, the metres along a road that may be a loop and may be driven backwards.</summary>
public static class PartsRunRouteMath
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

    /// <summary>On a loop, the short way round.</summary>
    public static float SignedStep(float from, float to, float length, bool closed)
    {
        float step = to - from;
        return closed && MathF.Abs(step) > length / 2f ? step - Maths.Sign(step) * length : step;
    }

    public static bool Crossed(float before, float after, float gate) => before < gate && after >= gate;

    /// <summary>How far before its stop a car must be taken over to come to rest in comfort.</summary>
    public static float ArrivalLead(float speed, float deceleration, float minimumLead = 20f, float marginSeconds = 0f)
    {
        const float LeastDeceleration = 0.5f, SpareMetres = 5f;
        speed = MathF.Max(speed, 0f);
        float braking = speed * speed / (2f * MathF.Max(deceleration, LeastDeceleration));
        return MathF.Max(speed * marginSeconds + braking + SpareMetres, minimumLead);
    }

    /// <summary>0 once the stop is passed; on a loop, for the first metres after it.</summary>
    public static float Remaining(float station, float stop, float length, bool closed, float passedWindow)
    {
        float ahead = Normalize(stop - station, length, closed);
        return closed && ahead > length - passedWindow ? 0f : ahead;
    }

    public static int DrivenSide(int rawSide, bool reversed) => reversed ? -rawSide : rawSide;
}
