using Vantor.Environment;
using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>A place as the nearest piece of road sees it.</summary>
/// <param name="Edge">Metres from the asphalt; negative on it.</param>
public readonly record struct Verge(int Sample, int Side, float Edge, float RoadHeight);

/// <summary>The meshed road and its ground as the forest needs them: what lies under a point, and what must stay free there.</summary>
public sealed class Roadside
{
    public enum Surface { None, Ground, Built }

    const float BuildingRoom = 11f, FurnitureRoom = 1.6f, PadRoom = 2.5f, WindowLength = 110f;
    const float BridgeRoom = 8f, BankRoom = 1.5f, RiverReach = 120f;

    [ThreadStatic] static List<int> nearby;

    readonly LevelGeometry g;
    readonly TriangleTree surfaces;
    readonly int groundTriangles;
    readonly ILookup<Int2, Vector2> furniture;
    readonly Vector2[] clearings, poles;
    readonly (Vector2 Centre, Vector2 Direction, float Half)[] rivers;
    readonly FoliageMix[][] mixes;
    readonly float[][] openness;

    public Roadside(LevelLayout layout, LevelGround ground, IReadOnlyList<SectorBuild> sectors)
    {
        (Layout, Ground, g) = (layout, ground, layout.Geometry);
        var all = new MeshBuilder();
        void Add(Mesh mesh, Func<int, bool> takesSubMesh)
        {
            if (mesh == null) return;
            all.Indices().AddRange(Enumerable.Range(0, mesh.SubMeshes.Length).Where(takesSubMesh).SelectMany(mesh.ReadIndices)
                .Select(i => i + all.VertexCount));
            all.Positions.AddRange(mesh.ReadPositions());
        }

        foreach (var sector in sectors) Add(sector.ground, subMesh => subMesh == (int)TerrainMesher.Sub.Ground);
        groundTriangles = all.Indices().Count / 3;
        foreach (var sector in sectors)
        {
            Add(sector.ground, subMesh => subMesh != (int)TerrainMesher.Sub.Ground);
            foreach (var mesh in (Mesh[])[sector.parts[(int)SectorPart.Road], sector.paint, sector.frontage])
                Add(mesh, subMesh => subMesh == 0);
        }
        Points = [.. all.Indices().Distinct().Select(index => all.Positions[index])];
        FaceStyle faces = layout.Data.faceStyle ?? new FaceStyle();
        List<Material> faceMaterials = [];
        faces.Materials(faceMaterials);
        foreach (var sector in sectors) Add(sector.faces, subMesh => !faces.Grows(faceMaterials.ElementAtOrDefault(subMesh)));
        surfaces = new TriangleTree([.. all.Positions], [.. all.Indices()]);
        furniture = PlacementSites.All.Where(site => site.valid).Select(site => site.position.XZ).ToLookup(FurnitureCell);
        poles = [.. PlacementSites.All.Where(site => site.valid && PlacementSites.Catalog.kinds[site.kind].attach.Length > 0)
            .Select(site => site.position.XZ)];
        clearings = [.. BuildingPoints.Clearings(layout.Data.buildings)];
        rivers = TerrainMesher.RiverBeds(g, layout.Context, layout.Data);
        mixes = [.. Sides.Both.ToArray().Select(side => Enumerable.Range(0, g.SampleCount).Select(i => Layout.MixAt(i, side)).ToArray())];
        Rims = [.. Sides.Both.ToArray().Select(side => Enumerable.Range(0, g.SampleCount).Select(i => RimOf(i, side)).ToArray())];
        openness = [.. Sides.Both.ToArray().Select(side => Enumerable.Range(0, g.SampleCount).Select(i => OpennessOf(i, side)).ToArray())];
    }

    public LevelLayout Layout { get; }
    public LevelGround Ground { get; }

    /// <summary>Every vertex of the road and its ground.</summary>
    public Vector3[] Points { get; }

    /// <summary>By side index and sample: where the roadside's own ground ends.</summary>
    public Vector3[][] Rims { get; }

    public FoliageMix Mix(in Verge verge) => mixes[Sides.Index(verge.Side)][verge.Sample];

    public int SectorOf(int sample) => g.SectorOfSegment(g.SegmentOf(sample));

    public Surface Under(Vector2 point, out float height)
    {
        float top = surfaces.Bounds.Max.Y + 1f;
        bool found = surfaces.Raycast(point.AtHeight(top), Vector3.Down, surfaces.Bounds.Size.Y + 2f, out var hit, Faces.Both);
        height = top - hit.Distance;
        return !found ? Surface.None : hit.Triangle < groundTriangles ? Surface.Ground : Surface.Built;
    }

    /// <summary>Null when no road comes within the radius.</summary>
    public Verge? Near(Vector2 point, float radius)
    {
        var found = nearby ??= [];
        found.Clear();
        g.SamplesNear(point, radius, found);
        var (nearest, least) = (-1, radius * radius);
        foreach (int sample in found)
        {
            float squared = Vector2.DistanceSquared(point, g.Sample(sample).Plan);
            if (squared < least) (nearest, least) = (sample, squared);
        }
        return nearest < 0 ? null : From(nearest, point);
    }

    public Verge From(int sample, Vector2 point)
    {
        ref readonly var road = ref g.Sample(sample);
        int side = Vector2.Dot(point - road.Plan, road.right.XZ) < 0f ? Sides.Left : Sides.Right;
        return new Verge(sample, side, Vector2.Distance(point, road.Plan) - road.Width(side), road.position.Y);
    }

    /// <summary>Nothing grows in water, on a lay-by, in a house or through a sign.</summary>
    public bool IsFree(Vector2 point, in Verge verge)
    {
        float along = Layout.Context.along[verge.Sample];
        foreach (var pad in PadSpans.All)
            if (pad.side == verge.Side && PadSpans.Reaches(pad, along) && verge.Edge < pad.depth + PadRoom) return false;
        foreach (var clearing in clearings)
            if (Vector2.Distance(clearing, point) < BuildingRoom) return false;
        foreach (var bridge in StructureSpans.All)
        {
            bool beside = bridge.kind == StructureKind.Bridge && verge.Edge < BridgeRoom;
            if (beside && StructureSpans.Inside(along, bridge.start - BridgeRoom, bridge.end + BridgeRoom)) return false;
        }
        foreach (var (centre, direction, half) in rivers)
        {
            // It flows over the roadside's own ground only, and then into the woods.
            bool inLine = MathF.Abs((point - centre).PerpDot(direction)) < half + BankRoom && Vector2.Distance(point, centre) < RiverReach;
            if (inLine && Under(point, out _) != Surface.None) return false;
        }
        if (JunctionSpans.InRibbonGap(verge.Side, point, point)) return false;
        bool inLake = WaterSpans.At(point, out _, out float pastShore) && pastShore > 0f;
        return !inLake && !WaterSpans.InBuilding(point, FurnitureRoom);
    }

    /// <summary>Whether a tunnel's mouth is so near that a crown over the road would hang in it.</summary>
    public bool IsAtTunnel(in Verge verge)
    {
        const float Reach = 8f;
        float along = Layout.Context.along[verge.Sample];
        return StructureSpans.All.Any(span => span.kind == StructureKind.Tunnel
            && StructureSpans.Inside(along, span.start - Reach, span.end + Reach));
    }

    /// <summary>Each kind of path says how far from its edge a sort of plant must keep.</summary>
    public bool IsClearOfStrips(Vector2 point, Func<StripKind, float> room)
    {
        const float MostRoom = 10f;
        if (StripSpans.All.Count == 0 || Layout.Data.stripStyle is not { } style) return true;
        new StripRoad(Layout).Project(point.AtHeight(0f), out float along, out int side, out float lateral);
        return !StripSpans.At(side, along, lateral, MostRoom, out _, out float edge, out int kind)
            || edge > room(style.kinds.ElementAtOrDefault(kind));
    }

    public bool IsClearOfFurniture(Vector2 point) => Enumerable.Range(0, 9)
        .SelectMany(i => furniture[FurnitureCell(point) + new Int2(i % 3 - 1, i / 3 - 1)])
        .All(thing => Vector2.Distance(thing, point) > FurnitureRoom);

    /// <summary>How far a place is from the nearest arm that carries wires.</summary>
    public float ToPole(Vector2 point)
    {
        const float Arm = 1f;
        return poles.Length == 0 ? float.MaxValue : poles.Min(pole => Vector2.Distance(pole, point)) - Arm;
    }

    /// <summary>
    /// How high the crown of a plant may reach here without closing a window to the valley. Land that rises above the road has closed it.
    /// </summary>
    public float Ceiling(in Verge verge, float foot)
    {
        const float Dip = 0.1f, Unlimited = 45f, LeastRise = 0.04f, FullRise = 0.12f;
        float closed = 1f - openness[Sides.Index(verge.Side)][verge.Sample];
        float risen = Maths.SmoothRamp(LeastRise, FullRise, (foot - verge.RoadHeight) / Math.Max(verge.Edge, BuildingRoom));
        return verge.RoadHeight + 1.2f - Dip * verge.Edge + Math.Max(closed * closed, risen) * (Unlimited + verge.Edge)
            + risen * Math.Max(0f, foot - verge.RoadHeight);
    }

    static Int2 FurnitureCell(Vector2 point) => Int2.Floor(point / FurnitureRoom);

    Vector3 RimOf(int sample, int side)
    {
        Ground.PointAt(Layout.Context.along[sample], side, g.Edge(sample, side) - 0.5f, out var rim);
        return rim;
    }

    /// <summary>1 in a window: one that the level asks for, or one that chance opens on a drop side.</summary>
    float OpennessOf(int sample, int side)
    {
        var mix = Layout.Data.foliage.defaultMix;
        float drop = Maths.SmoothRamp(3f, 7f, g.Sample(sample).position.Y - Rims[Sides.Index(side)][sample].Y);
        float noise = GrovePatch.ValueNoise(Layout.Context.along[sample] / WindowLength, side, mix.seed, 11);
        return Math.Max(Maths.SmoothRamp(0.55f, 0.9f, g.Sample(sample).Shrink(side)),
            drop * Maths.SmoothRamp(-0.1f, 0.1f, mix.mountain.windows - noise));
    }
}
