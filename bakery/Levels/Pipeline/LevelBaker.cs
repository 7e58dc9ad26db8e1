using System.Collections.Concurrent;
using System.Diagnostics;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Bakes one level: plans what lies along its road, meshes its sectors side by side and joins them into the two assets that
/// the game loads. The result is the same, byte for byte, however many threads work and whatever was baked before.
/// </summary>
public sealed partial class LevelBaker
{
    readonly LevelSource source;
    readonly LevelGeometry g;
    readonly RoadSurfaceContext ctx;
    readonly LevelData data;
    readonly LevelGround ground;
    readonly ParallelOptions threads;
    readonly Stopwatch clock = Stopwatch.StartNew();

    LevelBaker(LevelSource source, LevelLayout layout, int workers)
    {
        (this.source, Layout) = (source, layout);
        (g, ctx, data) = (layout.Geometry, layout.Context, layout.Data);
        ground = new LevelGround(layout);
        threads = new ParallelOptions { MaxDegreeOfParallelism = workers };
        Build = new LevelBuild { source = data, sectors = layout.Sectors };
    }

    public LevelLayout Layout { get; }
    public LevelBuild Build { get; }
    public LevelPath Path { get; private set; }
    public LevelGame Game => Build.game;

    /// <summary>What the terrain mesher met in the sectors that it built.</summary>
    public ConcurrentDictionary<int, TerrainReport> TerrainReports { get; } = [];

    /// <summary>Every place that the site planner considered, the refused ones too.</summary>
    public PlacementSites.Site[] Sites { get; private set; }

    public List<(string Step, double Seconds)> Timings { get; } = [];

    /// <param name="earlier">An earlier build of the level, whose meshes are taken over where their inputs are unchanged.</param>
    /// <param name="workers">How many threads may mesh at once; -1 for all.</param>
    public static LevelBaker Bake(LevelSource source, LevelLayout layout, LevelBuild earlier = null, int workers = -1)
    {
        using LevelScope scope = LevelScope.Open();
        var baker = new LevelBaker(source, layout, workers);
        baker.Step("planning", () => baker.Plan(earlier));
        baker.Step("sectors", baker.MeshSectors);
        baker.Step("towns", baker.MeshTowns);
        baker.Step("ribbons", baker.MeshRibbons);
        baker.Step("visibility", () => baker.BakeVisibility(earlier));
        baker.Step("path", baker.WritePath);
        baker.Step("groups", baker.WriteGame);
        baker.Step("thinning", baker.ThinGroups);
        var plants = baker.BakeForest();
        baker.Step("lamps", () => baker.Game.lampSight = LampSight.Table(baker.g, baker.Game, new TreeCrowns(plants), baker.threads));
        return baker;
    }

    void Step(string name, Action work)
    {
        clock.Restart();
        work();
        Timings.Add((name, clock.Elapsed.TotalSeconds));
    }

    void ForEachSector(Action<int> work) => Parallel.For(0, Build.sectors.Count, threads, work);

    void Plan(LevelBuild earlier)
    {
        TakeOver(earlier);
        SpanPlanning.Fill(Layout, source.Houses);
        ForEachSector(sector => ground.OfSector(sector));
        data.buildings = [.. source.Houses.Select(Stand), .. RailTrains.Cars(data)];
        SitePlanner.Plan(Layout, ground);
        Sites = [.. PlacementSites.All];
    }

    void TakeOver(LevelBuild earlier)
    {
        foreach (SectorBuild kept in earlier?.sectors ?? [])
        {
            int sector = Build.sectors.FindIndex(record => record.startNodeId == kept.startNodeId);
            if (sector < 0) continue;
            (kept.alongStart, kept.alongEnd) = (Build.sectors[sector].alongStart, Build.sectors[sector].alongEnd);
            Build.sectors[sector] = kept;
        }
    }

    LevelBuilding Stand(LevelSource.House house)
    {
        float along = Layout.Along(house.Place);
        RoadSample road = g.Sample(Layout.SampleAt(along));
        bool onGround = ground.PointAt(along, house.Side, road.Width(house.Side) + house.Back, out Vector3 foot);
        if (house.Lift is { } lift) foot.Y = Layout.Point(along, house.Side).Y + lift;
        else if (!onGround && data.terrainStyle != null)
            source.Fault(house.Line, "there is no ground for the house to stand on", "lower back=, give it a lift=, or raise outer= there");
        return new LevelBuilding
        {
            name = house.Name, prefab = house.Template, position = foot, rotation = house.Facing(road), fairWeather = house.FairWeather,
        };
    }

    float LowestForestEdge()
    {
        if (data.ribbonStyle == null) return data.settings.ribbonOuterHeight;
        var mixes = (data.foliage?.zones ?? []).Select(zone => zone.mix).Append(data.foliage?.defaultMix);
        return mixes.Min(mix => (mix?.ribbon ?? data.ribbonStyle).outerHeight);
    }

    /// <summary>The road inside each tunnel, where the walls hide all but what lies beyond the portals.</summary>
    IEnumerable<VisibilityBaker.Bore> Bores()
    {
        float beside = data.edgeStyle?.GutterRun ?? 0f;
        foreach (StructureSpans.Span tunnel in StructureSpans.All.Where(span => span.kind == StructureKind.Tunnel))
        {
            int[] samples = [.. Enumerable.Range(0, g.SampleCount).Where(i => Laps.Inside(ctx.along[i], tunnel.start, tunnel.end, Layout.Lap))
                .OrderBy(i => Laps.Near(ctx.along[i], tunnel.start, Layout.Lap))];
            float[] Walls(int side) => Array.ConvertAll(samples, i => g.Sample(i).Width(side) + beside);
            yield return new VisibilityBaker.Bore(samples, Walls(Sides.Left), Walls(Sides.Right));
        }
    }

    /// <summary>A side road is drawn with its sector's road, of which its far end may be all that can be seen.</summary>
    Vector2[][] SideRoadPoints()
    {
        const int EveryFewMetres = 8;
        var ofSector = JunctionSpans.All.Where(road => road.kind == JunctionKind.SideRoad && road.path != null)
            .ToLookup(road => Layout.SectorAt(road.station), road => road.path.Where((_, i) => i % EveryFewMetres == 0).Append(road.path[^1]));
        return [.. Build.sectors.Select((_, sector) => ofSector[sector].SelectMany(path => path).Select(point => point.XZ).ToArray())];
    }

    /// <summary>Only the road, its ground and the forest's edge decide what can be seen, so other edits keep the table.</summary>
    void BakeVisibility(LevelBuild earlier)
    {
        uint h = BuildHash.Style(data.settings);
        float forestHeight = LowestForestEdge();
        BuildHash.MixF(ref h, forestHeight);
        foreach (Sector sector in g.Sectors) BuildHash.MixU(ref h, sector.firstSegment);
        foreach (SectorBuild sector in Build.sectors) BuildHash.MixU(ref h, sector.groundHash);
        for (int i = 0; i < g.SampleCount; i++)
        {
            BuildHash.MixF(ref h, g.Sample(i).position);
            foreach (int side in Sides.Both)
                BuildHash.MixF(ref h, g.Sample(i).Width(side), g.Sample(i).Shrink(side), g.Edge(i, side), g.Clear(i, side),
                    g.Gather(i, side));
        }
        (Build.levelHash, Build.visibility) = ($"{h:x8}", earlier?.visibility);
        if (Build.VisibilityFresh) return;
        Build.visibility = VisibilityBaker.Bake(g, Build.levelHash, [.. Bores()], SideRoadPoints());
        Overlooks.Add(Build.visibility, Layout, ground, forestHeight);

        // A time would make two bakes of one level differ.
        Build.visibility.bakeSeconds = 0f;
    }
}
