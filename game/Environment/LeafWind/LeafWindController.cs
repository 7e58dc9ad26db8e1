using Vantor.App;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>What the leaves of a road look like.</summary>
public readonly record struct LeafWindStyle(Material Material, ScatterMeshBuilder.LeafStyle Leaf, int Seed);

/// <summary>
/// Blows dry leaves over the road round the watched car: gusts ahead, small piles on the asphalt, and the burst when a car drives through
/// one. Leaves are launched here twenty times a second; their shader flies them.
/// </summary>
public sealed partial class LeafWindController : Component, ILevelLookEffect
{
    /// <summary>One leaf, from its launch on. A lifetime of 0 marks a free slot.</summary>
    public struct Leaf
    {
        public Vector3 position, velocity;
        public float start, end, phase, gravity;
        public bool moving;
    }

    const int WindCount = 60, PileSites = 3, PileLeaves = 8, BurstLeaves = 12;
    const int BurstStart = WindCount + PileSites * PileLeaves, Count = BurstStart + BurstLeaves;
    const float Step = 0.05f, LongestStep = 0.15f;

    [Authored] bool parkedMenu;
    [Authored] float menuStation = 40f;

    readonly Leaf[] leaves = new Leaf[Count];
    [AllowNull] ILeafWindRoad field;
    RaceTrack road;
    float timer;
    bool dry;

    public int VisibleLeaves { get; set; }

    /// <summary>How many piles have been driven through.</summary>
    public int Bursts { get; set; }

    public void Bind(in LevelLookContext context)
    {
        if (context.Track == null || context.Game?.leafWind is not { material: { } material, spans.Length: > 1 } record)
        {
            field = null;
            if (draw != null) draw.Enabled = false;
            return;
        }
        if (Node.Position.Length() > 0.001f || Node.Rotation.W * Node.Rotation.W < 0.99999f || Vector3.Distance(Node.Scale, Vector3.One) > 0.001f)
            Log.Error($"[Leaves] {Node.Name}: the look effects instance is not at the world origin; the leaf wind assumes it is.");
        List<float> covered = [];
        context.Track.AppendCoveredSpans(covered, []);
        Configure(context.Track, new RaceTrackLeafRoad(context.Track, record.spans, covered),
            new LeafWindStyle(material, new ScatterMeshBuilder.LeafStyle(record.length, record.width, record.tint), record.seed),
            raining: false);
    }

    public void CellChanged(float sunCover) { }

    public void Configure(RaceTrack track, ILeafWindRoad leafRoad, in LeafWindStyle style, bool raining)
    {
        (road, dry) = (track, !raining);
        if (leafRoad != null && leafRoad != field)
        {
            (field, leafSeed) = (leafRoad, style.Seed);
            consumed = new bool[Maths.CeilToInt(leafRoad.Length / PilePitch)];
        }
        if (mesh == null && leafRoad != null && style.Material != null) BuildMesh(style);
        if (raining)
        {
            Array.Clear(leaves);
            (previous, VisibleLeaves) = (null, 0);
            if (mesh != null) Upload(Vector3.Zero);
        }
        if (draw != null) draw.Enabled = dry;
    }

    /// <summary>Where a leaf is so many seconds after its launch; the shader works it out in the same way.</summary>
    public static Vector3 PositionAt(in Leaf leaf, float age)
    {
        const float Sway = 7f / 60f, SwayRate = 3f;
        if (!leaf.moving) return leaf.position;
        float sway = Sway * (MathF.Cos(leaf.phase) - MathF.Cos(SwayRate * age + leaf.phase));
        return leaf.position + leaf.velocity * age + new Vector3(sway, -leaf.gravity * age * age / 2f, 0f);
    }

    protected override void OnFrame()
    {
        if (!dry || field == null || !road.IsAlive()) return;
        timer += Time.Frame;
        if (parkedMenu)
        {
            float station = Maths.Clamp(menuStation, 0f, field.Length);
            if (timer >= Step && field.TryFrame(station, out var frame) | true) Advance(frame.centre, station, 0f);
        }
        else if (WatchedCar.DistanceOn(road) is { } distance)
        {
            draw.Enabled = true;
            if (timer >= Step) Advance(Node.PointToLocal(WatchedCar.Node!.Position), road.RawDistance(distance), WatchedCar.Speed);
        }
        else
        {
            (draw.Enabled, previous, timer) = (false, null, 0f);
            return;
        }
        PushClock();
    }

    protected override void OnDisable()
    {
        previous = null;
        if (draw != null) draw.Enabled = false;
    }

    protected override void OnDestroy()
    {
        mesh?.Destroy();
        draw?.Material!.Destroy();
    }

    void Advance(Vector3 centre, float station, float speed)
    {
        float elapsed = Math.Min(timer, LongestStep);
        timer = 0f;
        Tick(elapsed, centre, station, speed, GraphicsProfileController.Current.EffectDensity);
    }
}
