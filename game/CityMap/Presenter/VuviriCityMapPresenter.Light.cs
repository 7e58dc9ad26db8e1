/*
 * Controls which land is lit, through a light mask and global shader values. BuildLightMask lays
 * out roads, whole passes and the garage, and keeps their handles in MaskRoad and MaskArea.
 * ApplyRegionShading then changes only the weights behind those handles, so a road can brighten
 * during a reveal without a new layout. ApplyCaps closes the light off at two loose road ends and
 * applies the mask. The layout follows Shown and FullyShown, so it must be built again after they
 * change.
 */
namespace Vantor.CityMap;

// The land wakes along open roads, within whole passes and round the garage.
public sealed partial class VuviriCityMapPresenter
{
    const float LitCore = 35f, LitFade = 120f, SleepDepth = 0.78f, GarageFade = 85f, MaskPadding = 200f, OpenPassPadding = 560f;
    const float OpenPassCore = 110f, OpenPassFade = 520f, OpenPassWall = 45f;

    static readonly ShaderId RegionId = "_VuviriRegion", JunctionId = "_VuviriJunction", GatesId = "_VuviriGates";
    static readonly ShaderId SunsetKeyword = "VUVIRI_SUNSET", DayKeyword = "VUVIRI_DAY", RainKeyword = "VUVIRI_RAIN";
    static readonly ShaderId[] GateIds = ["_VuviriGateA", "_VuviriGateB"];

    readonly VuviriCityLightMask lightMask = new();

    /// <summary>On entering, hour and weather of the race which comes next, as in the garage.</summary>
    public static void ShowHour(TrackConditions conditions)
    {
        // Each keyword is written on or off at every call, so none lingers from an earlier race.
        Shader.SetGlobalKeyword(SunsetKeyword, conditions.TimeOfDay == TrackTimeOfDay.Sunset);
        Shader.SetGlobalKeyword(DayKeyword, conditions.TimeOfDay == TrackTimeOfDay.Day);
        Shader.SetGlobalKeyword(RainKeyword, conditions.Weather == TrackWeather.Rain);
    }

    /// <summary>
    /// NewSpan is set only during a reveal, and ClearReveal resets it; from then on the road has
    /// full light.
    /// </summary>
    float StageLight(MapStage stage) => stage.NewSpan ? RevealProgress : 1f;

    float PassLight(MapTrack track) => LowestLight(track.Stages);

    /// <summary>
    /// The darkest stage decides, so a pass does not light up ahead of a road still tracing itself
    /// in. An empty list gives 1.
    /// </summary>
    float LowestLight(MapStage[] some)
    {
        float light = 1f;
        foreach (MapStage stage in some) light = MathF.Min(light, StageLight(stage));
        return light;
    }

    void BuildLightMask()
    {
        Vector3 root = Node.Position;
        List<Bounds> lit = [.. stages.Where(stage => stage.Shown).Select(stage => stage.Bake.bounds)];
        bool hasGarage = TryLocation(GarageLocationId, out var garage);
        if (hasGarage) lit.Add(new Bounds(garage!.anchor, Vector3.Zero).Grown(garage.brightRadius + GarageFade));
        // Without a box there is no rectangle to begin a mask with, so the present one stays.
        if (lit.Count == 0) return;

        // Stage bounds and the garage anchor are relative to the map's node; the mask is laid out
        // in world positions.
        Bounds all = Bounds.Around([.. lit.SelectMany(box => new[] { box.Min + root, box.Max + root })]);
        lightMask.Begin(
            Rect.FromMinMax(all.Min.XZ, all.Max.XZ).Grown(tracks.Any(track => track.FullyShown) ? OpenPassPadding : MaskPadding));
        // Hidden stages get -1, so that no handle from an earlier layout is kept.
        foreach (MapStage stage in stages)
            stage.MaskRoad = stage.Shown ? lightMask.AddRoad(stage.Line, root, LitCore, LitFade, StageLight(stage)) : -1;
        foreach (MapTrack track in tracks)
        {
            track.MaskArea = track.FullyShown ? lightMask.BeginArea(OpenPassCore, OpenPassFade, PassLight(track)) : -1;
            if (!track.FullyShown) continue;
            foreach (MapStage stage in track.Stages) lightMask.AddAreaLine(track.MaskArea, stage.Line, root);
            lightMask.EndArea(track.MaskArea, OpenPassWall);
        }
        if (hasGarage) lightMask.AddDisc(root + garage!.anchor, garage.brightRadius);
    }

    void ApplyRegionShading()
    {
        Shader.Globals.Set(RegionId, new Vector4(LitCore, LitFade, SleepDepth, 1f));
        foreach (MapStage stage in stages) lightMask.SetWeight(stage.MaskRoad, StageLight(stage));
        foreach (MapTrack track in tracks) lightMask.SetWeight(track.MaskArea, PassLight(track));
    }

    void ApplyCaps()
    {
        // Both gates or neither: a single loose end turns the caps off, and of three only the
        // first two count.
        bool bothEnds = boundaries.Count >= GateIds.Length;
        for (int i = 0; bothEnds && i < GateIds.Length; i++)
        {
            var (point, outward, owner) = boundaries[i];
            // A new road's gate waits at Endless until its trace is over, 1.25 seconds in for a
            // new stage.
            bool reached = !owner.InGroup || RevealSeconds >= TraceEnd;
            Vector2 gate = reached ? (point + Node.Position).XZ : new Vector2(Endless);
            Shader.Globals.Set(GateIds[i], new Vector4(gate, outward.X, outward.Z));
            // From the start, or the land beyond a new road's end would wake with it and go dark in one frame.
            lightMask.SetCap(i, on: true, point + Node.Position, outward);
        }
        lightMask.SetCapsEnabled(bothEnds);
        lightMask.Apply();
        Shader.Globals.Set(GatesId, bothEnds ? 1f : 0f);
    }
}
