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

    public Zone[] zones = [];
    public CityHideSpan[] cityHide = [];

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
