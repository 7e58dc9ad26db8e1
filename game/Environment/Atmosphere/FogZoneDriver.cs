/*
 * Each late frame the driver takes the main camera's position, finds its distance along the road,
 * and lays the matching zone's fog, ridge shade and smoke scale over the active atmosphere. Bind
 * comes first and ties the zones to that atmosphere; Station finds the distance; Write blends and
 * RestoreBase undoes it. The shader globals are shared with the atmosphere, whose every apply
 * overwrites them, so the driver compares apply counts to know whether its own values still stand.
 * City hiding runs beside the zones with its own record of what was written.
 */
using System.Globalization;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Follows the camera along its road and blends the fog zone that it is in over the active atmosphere.</summary>
public sealed class FogZoneDriver : Component
{
    const float SearchWindow = 25f, LostDistance = 30f, OffRoadRescanSeconds = 0.33f, WeightEpsilon = 0.002f;

    [Authored, AllowNull] FogZoneSet zoneSet;

    [AllowNull] RaceTrack road;
    Camera cachedCamera;
    SmokeFogController? smoke;
    [AllowNull] EnvironmentAtmosphereSettings boundLook;
    /// <summary>
    /// ApplyCount never falls to -1, so the first Bind always looks the zones up.
    /// </summary>
    int boundApplyCount = -1, boundVersion = -1;

    /// <summary>For each zone the entry that holds under the bound look, if any.</summary>
    FogZoneSet.ZoneLook?[] entries = [];
    bool anyZoneInLook;

    float hint, lastScanTime;
    bool hintValid, offRoad;
    /// <summary>
    /// -1 stands for no zone written, and for no city hiding published.
    /// </summary>
    int lastZone = -1, hideApplyCount = -1;
    float lastWeight, lastHide;

    /// <summary>Zone values lie over the atmosphere now.</summary>
    bool written;

    /// <summary>Turns the tools' previews off.</summary>
    public static bool PreviewDisabled { get; set; }

    public FogZoneSet ZoneSet => zoneSet;

    /// <summary>
    /// One step after the cameras, so the position read is this frame's.
    /// </summary>
    protected override int Order => HookOrder.AfterCameras + 1;

    public void SetZoneSet(FogZoneSet? set)
    {
        if (set == zoneSet) return;
        // Must come before Forget, which drops the bound look that the restore needs.
        RestoreBase();
        zoneSet = set;
        Forget();
    }

    /// <summary>For tools: shows the air as a camera at this place has it.</summary>
    public static void PreviewAt(Node root, Vector3 eye)
    {
        if (PreviewDisabled || root?.FindInChildren<FogZoneDriver>() is not { } driver) return;
        // Forces a new binding and a search of the whole road, since the previewed place may be
        // far from the last one.
        driver.Forget();
        driver.Evaluate(eye, force: true);
    }

    /// <summary>For tools: shows the air of a distance along the road, and says what it is made of.</summary>
    public static string PreviewSet(FogZoneSet set, float distance)
    {
        if (PreviewDisabled || set == null || EnvironmentAtmosphereSettings.Active is not { } look) return "no zone preview";
        float hidden = set.CityHideAt(distance);
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneCityHideId, hidden);
        string text = string.Create(CultureInfo.InvariantCulture, $"city hide {hidden:0.00}");
        foreach (var zone in set.zones)
        {
            // A zone without weight is passed over here, and a later one may still be shown;
            // Evaluate settles on the first zone that holds the distance.
            float weight = zone.Contains(distance) ? FogZoneSet.Weight(zone, distance) : 0f;
            if (weight <= 0f || zone.LookUnder(look) is not { } entry) continue;
            Write(look, entry, weight, null);
            return text + string.Create(CultureInfo.InvariantCulture, $", zone '{zone.id}' {weight:0.00}");
        }
        return text;
    }

    protected override void OnCreate() => road = Node.Get<RaceTrack>();

    protected override void OnEnable() => Forget();

    protected override void OnDisable()
    {
        RestoreBase();
        // RestoreBase leaves city hiding alone, so it is cleared here, and only if this driver has
        // published it.
        if (hideApplyCount >= 0) Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneCityHideId, 0f);
        (hintValid, hideApplyCount) = (false, -1);
    }

    protected override void OnLateFrame()
    {
        if (EnvironmentCameraResolver.CachedMain(ref cachedCamera) is { } camera) Evaluate(camera.Node.Position, force: false);
    }

    /// <summary>
    /// Leaves the written flag as it is, so that values still lying over the atmosphere can be
    /// restored after the next Bind.
    /// </summary>
    void Forget() => (boundLook, hintValid, offRoad) = (null, false, false);

    void Evaluate(Vector3 eye, bool force)
    {
        if (zoneSet == null || road == null || !Bind()) return;
        // The atmosphere or the zone set may have changed while a zone was shown, leaving nothing
        // that would replace its values.
        if (!anyZoneInLook) RestoreBase();
        if (!anyZoneInLook && zoneSet.cityHide.Length == 0) return;

        // Zones and city hiding are measured in raw road distance, so the spline distance is
        // converted first.
        float station = road.RawDistance(Station(eye));
        if (zoneSet.cityHide.Length > 0) HideCity(zoneSet.CityHideAt(station), force);
        if (!anyZoneInLook) return;

        // Where zones overlap, the first in the set wins; those without an entry for this look are
        // skipped. If none fits, the weight is 0 and the plain atmosphere returns.
        int zone = 0;
        while (zone < entries.Length && (entries[zone] == null || !zoneSet.zones[zone].Contains(station))) zone++;
        float weight = zone < entries.Length ? FogZoneSet.Weight(zoneSet.zones[zone], station) : 0f;
        if (weight <= 0f)
        {
            RestoreBase();
            return;
        }
        // Compared with the last weight written, not the last one seen, so slow changes still add
        // up: after 0.500, a weight of 0.501 is skipped and 0.503 is written.
        if (!force && written && zone == lastZone && Math.Abs(weight - lastWeight) < WeightEpsilon) return;
        (lastZone, lastWeight, written) = (zone, weight, true);
        Write(boundLook, entries[zone]!, weight, smoke);
    }

    /// <summary>False while no atmosphere is shown.</summary>
    bool Bind()
    {
        if (EnvironmentAtmosphereSettings.Active is not { } look)
        {
            (boundLook, written) = (null, false);
            return false;
        }
        int applied = EnvironmentAtmosphereSettings.ApplyCount;
        // The same look can be applied again and the same set can change, so the object alone does
        // not show that the binding still holds.
        if (look == boundLook && applied == boundApplyCount && zoneSet.Version == boundVersion) return true;

        // An apply has taken back all that was written over the atmosphere.
        if (applied != boundApplyCount) written = false;
        boundLook = look;
        boundApplyCount = applied;
        boundVersion = zoneSet.Version;
        // No zone matches -1, so the next one found is written even if its weight has not moved.
        lastZone = -1;
        FindEntries(look);
        anyZoneInLook = Array.Exists(entries, entry => entry != null);
        smoke = Node.FindAllInChildren<SmokeFogController>(Search.ActiveOnly).FirstOrDefault();
        // With the written flag cleared, RestoreBase would do nothing, and a scale left by an
        // earlier zone would stay on the smoke.
        smoke?.SetZoneOpacityScale(1f);
        return true;
    }

    // Apart from the caller, which runs every frame: what a lambda holds is allocated even where it is not reached.
    void FindEntries(EnvironmentAtmosphereSettings look) => entries = Array.ConvertAll(zoneSet.zones, zone => zone.LookUnder(look));

    float Station(Vector3 eye)
    {
        // Far from the road, a full search every frame would be wasted, so the last result serves
        // for 0.33 seconds of unscaled time.
        if (hintValid && offRoad && Time.UnscaledNow - lastScanTime < OffRoadRescanSeconds) return hint;
        // The cheap case: search only near the last distance, and accept a point less than 30 from
        // the eye. After a jump of the camera this fails, and the whole road is searched below.
        if (hintValid && !offRoad && road.GetNearestSplinePointNear(eye, hint, out var near, out _, out _, out float found, SearchWindow)
            && Vector3.Distance(near, eye) < LostDistance) return hint = found;

        road.GetNearestSplinePoint(eye, out var nearest, out _, out hint);
        (hintValid, lastScanTime, offRoad) = (true, Time.UnscaledNow, Vector3.Distance(nearest, eye) >= LostDistance);
        return hint;
    }

    void HideCity(float hidden, bool force)
    {
        // An apply sets the city hide global back to 0, so a new apply count forces a write even
        // when the value is unchanged.
        if (!force && hideApplyCount == boundApplyCount && Math.Abs(hidden - lastHide) < WeightEpsilon) return;
        (hideApplyCount, lastHide) = (boundApplyCount, hidden);
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneCityHideId, hidden);
    }

    static void Write(EnvironmentAtmosphereSettings look, FogZoneSet.ZoneLook entry, float weight, SmokeFogController? smoke)
    {
        // An entry's gradient top of 0 or less keeps the look's own.
        float top = entry.gradientTop > 0f ? Maths.Lerp(look.fogGradientTop, entry.gradientTop, weight) : look.fogGradientTop;
        // Blends from the look's stored values, not from the fog now shown, so repeated writes do
        // not pile up. A density scale of 3 at weight 0.5 gives 2, which turns a density of 0.015
        // into 0.03. The low colour is weighted twice: 0.5 of its own times 0.5 gives 0.25.
        look.ApplyFogBlend(Maths.Lerp(1f, entry.densityScale, weight),
            Color.Lerp(look.fogColorLow, entry.lowColor, entry.lowWeight * weight), top);
        // Each channel of the shade is capped at 1, and the fourth component carries the strength.
        var ridge = new Vector4(Vector3.Min(entry.ridgeShade.Rgb, Vector3.One), entry.ridgeWeight * weight);
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneRidgeId, ridge);
        smoke?.SetZoneOpacityScale(Maths.Lerp(1f, entry.smokeOpacityScale, weight));
    }

    void RestoreBase()
    {
        if (!written) return;
        (written, lastZone) = (false, -1);
        // Another atmosphere has since put its own values in place, and writing the old look's fog
        // would spoil them.
        if (boundLook == null || boundLook != EnvironmentAtmosphereSettings.Active) return;
        boundLook.ApplyFogBlend(1f, boundLook.fogColorLow, boundLook.fogGradientTop);
        Shader.Globals.Set(EnvironmentAtmosphereSettings.ZoneRidgeId, Vector4.Zero);
        smoke.OrNull()?.SetZoneOpacityScale(1f);
    }
}
