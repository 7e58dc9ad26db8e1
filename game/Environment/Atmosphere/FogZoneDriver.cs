using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Follows the camera along its road and blends the fog zone that it is in over the active atmosphere.</summary>
public sealed class FogZoneDriver : Component
{
    const float LostDistance = 30f, OffRoadRescanSeconds = 0.33f;

    [Authored] FogZoneSet zoneSet;

    RaceTrack road;
    float hint, lastScanTime;
    bool hintValid, offRoad;

    /// <summary>The atmosphere that zone values were last written over.</summary>
    EnvironmentAtmosphereSettings writtenOver;

    public FogZoneSet ZoneSet => zoneSet;

    protected override int Order => HookOrder.AfterCameras;

    public void SetZoneSet(FogZoneSet set)
    {
        if (set == zoneSet) return;
        Withdraw();
        zoneSet = set;
    }

    protected override void OnCreate() => road = Node.Get<RaceTrack>();

    protected override void OnDisable() => Withdraw();

    protected override void OnLateFrame()
    {
        if (zoneSet == null || road == null || EnvironmentAtmosphereSettings.Active is not { } look || Camera.Main is not { } camera)
            return;
        float station = road.RawDistance(Station(camera.Node.Position));
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneCityHideId, zoneSet.CityHideAt(station));
        foreach (var zone in zoneSet.zones)
        {
            if (station <= zone.start || station >= zone.end) continue;
            foreach (var entry in zone.looks)
            {
                if (entry.atmosphere != look) continue;
                Write(look, entry, FogZoneSet.Weight(zone, station));
                return;
            }
        }
        RestoreBase();
    }

    float Station(Vector3 position)
    {
        if (hintValid && offRoad && Time.UnscaledNow - lastScanTime < OffRoadRescanSeconds) return hint;
        if (hintValid && !offRoad && road.GetNearestSplinePointNear(position, hint, out var near, out _, out _, out hint)
            && Vector3.Distance(near, position) < LostDistance) return hint;

        road.GetNearestSplinePoint(position, out var nearest, out _, out hint);
        (hintValid, lastScanTime, offRoad) = (true, Time.UnscaledNow, Vector3.Distance(nearest, position) >= LostDistance);
        return hint;
    }

    void Write(EnvironmentAtmosphereSettings look, FogZoneSet.ZoneLook entry, float weight)
    {
        writtenOver = look;
        float top = entry.gradientTop > 0f ? Maths.Lerp(look.fogGradientTop, entry.gradientTop, weight) : look.fogGradientTop;
        look.ApplyFogBlend(Maths.Lerp(1f, entry.densityScale, weight),
            Color.Lerp(look.fogColorLow, entry.lowColor, entry.lowWeight * weight), top);
        var ridge = new Vector4(Vector3.Min(entry.ridgeShade.Rgb, Vector3.One), entry.ridgeWeight * weight);
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneRidgeId, ridge);
    }

    void RestoreBase()
    {
        if (writtenOver != null && writtenOver == EnvironmentAtmosphereSettings.Active)
        {
            writtenOver.ApplyFogBlend(1f, writtenOver.fogColorLow, writtenOver.fogGradientTop);
            Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneRidgeId, Vector4.Zero);
        }
        writtenOver = null;
    }

    void Withdraw()
    {
        RestoreBase();
        if (hintValid) Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneCityHideId, 0f);
        hintValid = false;
    }
}
