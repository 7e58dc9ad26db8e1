namespace Vantor.Environment;

/// <summary>The stretches of a road where the air is not the look's own, and those from which the far town is hidden.</summary>
public sealed class FogZoneSet : Asset
{
    /// <summary>A stretch in raw distances that fades in and out inside its ends.</summary>
    public sealed class Zone
    {
        public string id = "";
        public float start, end;
        public float blendIn = 120f, blendOut = 120f;
        public ZoneLook[] looks = [];

        public bool Contains(float distance) => distance > start && distance < end;

        public ZoneLook? LookUnder(EnvironmentAtmosphereSettings atmosphere) => Array.Find(looks, look => look.atmosphere == atmosphere);
    }

    /// <summary>What a zone does under one atmosphere.</summary>
    public sealed class ZoneLook
    {
        public EnvironmentAtmosphereSettings atmosphere;
        public float densityScale = 1f;
        public Color lowColor = Color.Black;
        public float lowWeight;

        /// <summary>0 keeps the atmosphere's own.</summary>
        public float gradientTop;

        public Color ridgeShade = Color.White;
        public float ridgeWeight;
        public float smokeOpacityScale = 1f;
    }

    public sealed class CityHideSpan
    {
        public string id = "";
        public float start, end;
        public float blendIn = 150f, blendOut = 150f;
    }

    /// <summary>What keeps a zone a change of the air and not a wall.</summary>
    public const float MinDensityScale = 0.6f, MaxDensityScale = 1.8f, MinGradientTop = 0.25f, MaxGradientTop = 0.8f;
    public const float MaxRidgeWeight = 0.6f, MinSmokeScale = 0.5f, MaxSmokeScale = 4f, MinBlend = 40f;

    public Zone[] zones = [];
    public CityHideSpan[] cityHide = [];

    /// <summary>Rises when the set is edited.</summary>
    public int Version { get; private set; }

    public void MarkChanged() => Version++;

    public static float Weight(Zone zone, float distance) => Weight(zone.start, zone.end, zone.blendIn, zone.blendOut, distance);

    public static float Weight(float start, float end, float blendIn, float blendOut, float distance)
    {
        if (distance < start || distance > end) return 0f;
        return Ramp(distance - start, blendIn) * Ramp(end - distance, blendOut);

        static float Ramp(float inside, float blend) => blend > 0f ? Maths.SmoothStep(inside / blend) : 1f;
    }

    public float CityHideAt(float distance)
    {
        float hidden = 0f;
        foreach (var span in cityHide) hidden = Math.Max(hidden, Weight(span.start, span.end, span.blendIn, span.blendOut, distance));
        return hidden;
    }
}
