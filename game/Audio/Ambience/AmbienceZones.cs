namespace Vantor.Audio;

/// <summary>How much wind, leaves and wildlife there are at a place on the road.</summary>
public static class AmbienceZones
{
    /// <summary>A zone fades in and out over this length, centred on each of its ends.</summary>
    public const float EdgeMetres = 40f;

    public static bool IsPlaced(AmbienceZone zone) => zone != null && zone.startMetres < zone.endMetres;

    public static float Weight(AmbienceZone zone, float metres, float roadLength)
    {
        float Past(float edge) => Maths.SmoothStep((metres - edge) / EdgeMetres + 0.5f);
        float entered = zone.startMetres <= 0f ? 1f : Past(zone.startMetres);
        return roadLength > 0f && zone.endMetres >= roadLength ? entered : entered * (1f - Past(zone.endMetres));
    }

    /// <summary>Where no zone applies all three are 1; zones that overlap are averaged.</summary>
    public static void Evaluate(List<AmbienceZone> zones, float metres, float roadLength, out float wind, out float foliage, out float life)
    {
        (Vector3 sum, float total) = (Vector3.Zero, 0f);
        foreach (AmbienceZone zone in zones)
        {
            if (!IsPlaced(zone)) continue;
            float weight = Weight(zone, metres, roadLength);
            sum += weight * new Vector3(zone.wind, zone.foliage, zone.life);
            total += weight;
        }
        Vector3 mix = total > 1f ? sum / total : sum + new Vector3(1f - total);
        (wind, foliage, life) = (mix.X, mix.Y, mix.Z);
    }
}
