/*
 * Opens a baked level as a RaceTrack. Spawn instantiates the shared prefab and calls Open, which
 * loads the path and game assets, binds the path, adds the colliders and lets the renderer show
 * the level, in that order. SpawnBare takes a ready path and stops after the colliders, so such a
 * track has no renderer, no game data and no sites. Bind sets the state that the distance queries
 * read, while ShowLevel fills the sites that FindSite and IsSpannedAt look through. ShowLook can
 * be called again later to change the time of day and weather.
 */
using System.Diagnostics;
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>A baked level as the road of a race: its colliders, its picture and the answers to every question about it.</summary>
public sealed partial class LevelTrack : RaceTrack
{
    public const string PrefabResource = "TrackPrefabs/LevelTrack", ResourcesFolder = "GeneratedLevels";
    public const string RoadColliderName = "__RoadCollision", WallColliderName = "__WallCollision";
    public const string CameraBlockColliderName = "__CameraBlock";

    /// <summary>
    /// Measured in space and not in plan, so a building whose origin lies well above or below the
    /// road does not count.
    /// </summary>
    const float OnCentreLine = 1.5f;
    const float CrownMiddle = 0.65f;    // of a tree's height

    /// <summary>Of a tree's width and height.</summary>
    static readonly Vector2 CrownReach = new(0.46f, 0.35f);

    [Authored] LevelRenderer levelRenderer;
    [Authored] FogZoneDriver fogZoneDriver;
    [Authored(Optional = true)] RockShedGalleries rockSheds;

    /// <summary>
    /// Named buildings of the shown level, by the name in its game data; empty on a bare track.
    /// </summary>
    readonly Dictionary<string, Node> sites = [];
    LevelPath path;
    [AllowNull] LevelGame game;
    MeshCollider wallCollider;
    TrackSpeedBakeData? speedBake;
    int revision, crossSlopeSignature;

    public string LevelKey { get; private set; } = "";
    public double LastOpenMilliseconds { get; private set; }

    /// <summary>The part of the last opening that went into the colliders.</summary>
    public double LastCookMilliseconds { get; private set; }

    public LevelPath Path => path;
    public LevelRenderer Renderer => levelRenderer;
    /// <summary>
    /// Two samples are the least that give the road a direction; the pattern also fails on a null
    /// path.
    /// </summary>
    public bool Ready => path is { SampleCount: >= 2 };

    /// <summary>
    /// The key names both the folder and the file: "coast" gives GeneratedLevels/coast/coast_Path.
    /// </summary>
    public static string PathResource(string levelKey) => $"{ResourcesFolder}/{levelKey}/{levelKey}_Path";
    public static string GameResource(string levelKey) => $"{ResourcesFolder}/{levelKey}/{levelKey}_Game";

    /// <summary>
    /// Looks for the path alone. Open also wants the game asset and two samples, so true does not
    /// promise that Spawn succeeds.
    /// </summary>
    public static bool Exists(string levelKey) => !string.IsNullOrEmpty(levelKey) && Assets.Load<LevelPath>(PathResource(levelKey)) != null;

    /// <summary>Reads a level's assets, on any thread.</summary>
    public static Asset[] ReadAhead(string levelKey) =>
        string.IsNullOrEmpty(levelKey) ? [] : Assets.Preload(GameResource(levelKey), PathResource(levelKey));

    /// <summary>
    /// The opened track of a level, standing at the world's origin. One that cannot be opened leaves nothing behind.
    /// </summary>
    public static LevelTrack? Spawn(string levelKey, Node? parent = null)
    {
        var track = Instantiate(levelKey, parent);
        // Returns null for a missing prefab and the track for an opened one; only a failed opening
        // goes on to remove the node.
        if (track == null || track.Open(levelKey)) return track;
        track.Node.DestroyNow();
        return null;
    }

    /// <summary>A track with a road to drive on and nothing to look at.</summary>
    public static LevelTrack SpawnBare(LevelPath path, Node? parent = null)
    {
        // The path must not be null, as AddColliders reads its meshes. Bind and ShowLook cope with
        // the authored parts that a bare node lacks.
        var track = new Node("LevelTrack", parent).Add<LevelTrack>();
        track.Bind(path);
        track.AddColliders();
        return track;
    }

    public bool Open(string levelKey)
    {
        var clock = Stopwatch.StartNew();
        LevelKey = levelKey ?? "";
        var loadedPath = Assets.Load<LevelPath>(PathResource(LevelKey));
        game = Assets.Load<LevelGame>(GameResource(LevelKey));
        // Both assets are checked before anything is bound, so a failed opening adds no colliders
        // and does not raise the revision.
        if (loadedPath is not { SampleCount: >= 2 } || game == null)
        {
            Log.Error($"[LevelTrack] Level '{LevelKey}' has no saved game assets on this machine "
                + $"({PathResource(LevelKey)} and _Game). Run ./tool content to bake it.");
            return false;
        }
        Bind(loadedPath);

        // Marks the time after binding, so that the cook time covers AddColliders and neither
        // loading nor showing.
        var bound = clock.Elapsed;
        AddColliders();
        LastCookMilliseconds = (clock.Elapsed - bound).TotalMilliseconds;

        ShowLevel();
        LastOpenMilliseconds = clock.Elapsed.TotalMilliseconds;
        return true;
    }

    /// <summary>Makes a path the road's geometry, and drops a speed bake made for the one before.</summary>
    public void Bind(LevelPath levelPath)
    {
        // Only the geometry data changes here; the colliders are left alone, and Open and
        // SpawnBare add them straight afterwards.
        path = levelPath;
        speedBake = null;
        fogZoneDriver?.SetZoneSet(path?.fogZones);
        if (rockSheds.IsAlive()) rockSheds.galleries = path?.galleries;
        crossSlopeSignature = path == null ? 0 : BankingSignature(path);
        // Callers compare this number to drop what they cached, so it rises even when the same
        // path is bound again.
        revision++;
    }

    public override bool ShowLook(TrackConditions conditions)
    {
        if (!levelRenderer.IsAlive()) return false;
        // A missing look is logged and still counts as shown; false is kept for a track without a
        // renderer.
        if (!levelRenderer.SetLook(conditions.TimeOfDay, conditions.Weather))
            Log.Error($"[LevelTrack] Level '{LevelKey}' has no {conditions.TimeOfDay} {conditions.Weather} look; "
                + "its default look is shown.");
        levelRenderer.ShowEffectsNow();

        // A road that stays for another race starts it like a new one.
        foreach (var train in levelRenderer.TrainMovers) train.Rearm();
        return true;
    }

    public override Node? FindSite(string siteId) => string.IsNullOrEmpty(siteId) ? null : sites.GetValueOrDefault(siteId);

    // A building that stands on the centre line can only span the road.
    public override bool IsSpannedAt(float distance) => GetPointAtDistance(distance, out Vector3 point, out _, out _)
        && sites.Values.Any(site => Vector3.Distance(site.Position, point) < OnCentreLine);

    public override IEnumerable<Vector3> Lamps => game == null ? [] : game.lightPoints.Select(static lamp => lamp.position);

    /// <summary>
    /// Empty without game data or tree models. The variant of each tree is an index into the
    /// models.
    /// </summary>
    public override IEnumerable<(Vector3 Middle, Vector2 Reach)> Crowns => game?.foliageModels?.Trees() is not { } models ? []
        : game.trees.Select(tree =>
        {
            // A model 4 wide and 10 high at scale 1 has its crown's middle 6.5 up and a reach of
            // 1.84 aside and 3.5 up and down, so the crown runs from 3 to the tree's top at 10.
            Vector2 size = tree.scale * new Vector2(models[tree.variant].width, models[tree.variant].height);
            return (tree.position + CrownMiddle * size.Y * Vector3.Up, CrownReach * size);
        });

    /// <summary>
    /// Letting go of the game data also leaves Lamps and Crowns empty from here on.
    /// </summary>
    protected override void OnDestroy() => game = null;

    static LevelTrack? Instantiate(string levelKey, Node? parent)
    {
        var template = Assets.Load<Template>(PrefabResource);
        if (template == null)
        {
            Log.Error($"[LevelTrack] The shared level track prefab is missing ({PrefabResource}).");
            return null;
        }
        var node = template.Instantiate(Vector3.Zero, Quaternion.Identity, parent);
        node.Name = $"LevelTrack {levelKey}";
        return node.Get<LevelTrack>();
    }

    /// <summary>
    /// Adds new child nodes without looking for earlier ones, so it is meant to run once per track.
    /// The path must be bound first.
    /// </summary>
    void AddColliders()
    {
        AddCollider(RoadColliderName, LevelPath.RoadLayer, path.roadCollision);
        // Kept because IsBoundaryWall recognises the wall by this very collider.
        wallCollider = AddCollider(WallColliderName, LevelPath.WallLayer, path.wallCollision);
        // The camera block is optional: a null or empty mesh gets no node.
        if (path.cameraBlock is { VertexCount: > 0 }) AddCollider(CameraBlockColliderName, LevelPath.CameraBlockLayer, path.cameraBlock);
    }

    MeshCollider AddCollider(string name, int layer, Mesh mesh) =>
        new Node(name, Node) { Layer = layer }.Add(new MeshCollider { Mesh = mesh });

    void ShowLevel()
    {
        // Cleared before the renderer is tested, so no names of an earlier level survive.
        sites.Clear();
        if (!levelRenderer.IsAlive()) return;
        levelRenderer.game = game;
        // The renderer must hold the new game data before it rebinds, and its buildings are asked
        // for only after that.
        levelRenderer.Rebind();
        // Buildings without a name or a spawned node are left out, and of two with the same name
        // the first keeps it.
        for (int i = 0; i < game.buildings.Length; i++)
            if (game.buildings[i].name is { Length: > 0 } name && levelRenderer.SpawnedBuilding(i) is { } site) sites.TryAdd(name, site);
    }

    static int BankingSignature(LevelPath path)
    {
        byte[] banks = path.speedBank ?? [];
        // An empty or missing bank table counts as neutral, so a flat road without one gives 0,
        // which lets GetCrossSlopeAtDistance skip the path.
        if (path.crossSlope.All(slope => slope == 0f) && banks.All(bank => bank == LevelPath.NeutralBank)) return 0;
        var words = path.crossSlope.Select(slope => slope.GetHashCode()).Concat(banks.Select(bank => (int)bank));
        // The order counts: words 0, 3 give 17 * 31 + 0 = 527 and then 16340, while 3, 0 give 530
        // and then 16430. Overflow wraps round, which does a hash no harm.
        return words.Aggregate(17, (hash, word) => unchecked(hash * 31 + word));
    }
}
