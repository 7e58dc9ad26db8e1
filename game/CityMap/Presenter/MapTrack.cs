namespace Vantor.CityMap;

/// <summary>One mountain on the map, with its stages.</summary>
sealed class MapTrack(int index, VuviriTrackBake bake)
{
    const float ShortestStretch = 0.01f;

    static readonly string[] JoinedPairIds = ["vuzezad-s1", "vuzezad-s2"];

    public MapStage[] Stages = [];
    public MeshRenderer RouteRenderer;
    public bool Open, FullyShown;
    public int MaskArea = -1;

    /// <summary>The middle of its drawn roads.</summary>
    public Vector3 Centre;

    /// <summary>The first two stages of the home pass, which light their part of the whole road together.</summary>
    public MapStage[] JoinedPair = [];

    public Vector4 JoinedRouteEnds;

    public int Index => index;
    public VuviriTrackBake Bake => bake;
    public TrackDefinition? Definition => ContentRegistry.GetTrackById(bake.trackId);
    public string DisplayName => Definition?.DisplayName ?? bake.displayName;
    public float[] CenterlineMetres => field ??= MeasureCenterline();

    public MapStage? Stage(string? stageId)
    {
        foreach (MapStage stage in Stages)
            if (stage.Bake.stageId == stageId) return stage;
        return null;
    }

    /// <summary>The stage that holds this metre of the real road: the preferred one, else the shortest that is shown.</summary>
    public MapStage? StageAt(float station, MapStage? preferred = null)
    {
        MapStage[] holding = Array.FindAll(Stages, stage => stage.Stations is var (start, end) && station >= start && station <= end);
        return holding.Contains(preferred) ? preferred : holding.Where(stage => stage.Shown).MinBy(stage => stage.Metres);
    }

    /// <summary>What a drive over so many metres of the real road covers of each stage that is shown. It may run over the start line.</summary>
    public IEnumerable<StageWindow> Along(float start, float length) =>
        from stage in Stages
        where stage.Shown
        from first in new[] { start, start - CenterlineMetres[^1] }
        let stretch = StageWindow.Between(stage, first, first + length)
        where stretch.Share > ShortestStretch
        select stretch;

    public void CacheJoinedRoutes()
    {
        MapStage[] pair = Array.FindAll(Stages, stage => JoinedPairIds.Contains(stage.Bake.stageId));
        if (pair.Length != 2) return;
        var vertices = bake.routeMesh.ReadPositions().Zip(bake.routeMesh.Read(VertexChannel.Uv0)).ToArray();
        float AlongAt(Vector3 end) => vertices.MinBy(vertex => Vector3.DistanceSquared(vertex.First, end)).Second.Y;
        float[] ends = [.. pair.SelectMany(stage => new[] { stage.Line[0], stage.Line[^1] }).Select(AlongAt)];
        (JoinedPair, JoinedRouteEnds) = (pair, new Vector4(ends.Min(), ends.Max(), pair.Max(stage => stage.FadeV), 1f));
    }

    float[] MeasureCenterline()
    {
        if (Definition is not { HasBakedCenterline: true, RacedCenterline: var line }) return [];
        var metres = new float[line!.Count];
        for (int i = 1; i < metres.Length; i++) metres[i] = metres[i - 1] + Vector3.Distance(line[i - 1], line[i]);
        return metres;
    }
}
