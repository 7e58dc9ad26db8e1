using Vantor.Environment;

namespace Vantor.Rendering;

/// <summary>
/// Now and then lets something happen in the sky. A moment is one draw whose shader moves everything by itself, so until it ends
/// it costs no work.
/// </summary>
public abstract class SkyMomentEmitter : Component
{
    /// <summary>Where and how a moment starts.</summary>
    protected readonly record struct Sight(float Yaw, float HalfWidth, Vector3 Forward, float FieldOfView);

    static readonly List<SkyMomentEmitter> active = new(8);

    // Seconds.
    [Authored] public Vector2 firstDelay = new(15f, 40f), interval = new(30f, 90f);

    /// <summary>How often nothing happens although it is time.</summary>
    [Authored] public float skipChance = 0.2f;

    [Authored] public Material material;

    [AllowNull] Mesh mesh;
    MeshRenderer meshRenderer;
    Random random;
    float nextTime, endTime;

    static SkyMomentEmitter() => GameLoop.Resetting += active.Clear;

    public static IReadOnlyList<SkyMomentEmitter> All => active;
    public static float Now => Time.Now;

    public bool IsShowing { get; private set; }

    /// <summary>What the moments of all will draw.</summary>
    public static IEnumerable<DrawItem> ToCome =>
        from emitter in active
        where emitter.mesh != null && emitter.meshRenderer.Material != null
        select new DrawItem(emitter.mesh, emitter.meshRenderer.Material!, Matrix4x4.Identity);

    /// <summary>Shows a moment at once; false when there is nothing to show it with.</summary>
    /// <param name="variant">Which kind, or -1 for any.</param>
    public bool TriggerNow(int variant = -1)
    {
        if (mesh == null || !Begin(variant)) return false;
        nextTime = endTime + Range(interval);
        return true;
    }

    protected abstract Mesh BuildMesh();

    /// <summary>Writes what the shader must know, and answers how many seconds it lasts; 0 for nothing to show.</summary>
    protected abstract float Configure(PropertyBlock properties, float now, in Sight sight, int variant);

    protected float Next01() => (float)random.NextDouble();

    protected float Range(Vector2 ends) => Maths.Lerp(ends.X, ends.Y, Next01());

    /// <summary>Angles in radians; 0 looks along z.</summary>
    protected static Vector3 Direction(float azimuth, float elevation) =>
        new(MathF.Sin(azimuth) * MathF.Cos(elevation), MathF.Sin(elevation), MathF.Cos(azimuth) * MathF.Cos(elevation));

    protected static float HalfHorizontalFov(Camera camera) =>
        MathF.Atan(MathF.Tan(camera.fieldOfView * Maths.Deg2Rad / 2f) * camera.Aspect);

    protected override void OnEnable()
    {
        random ??= new Random(System.Environment.TickCount ^ GetHashCode());
        mesh = BuildMesh();
        mesh.Name = $"{GetType().Name} (transient)";
        meshRenderer = Node.Get<MeshRenderer>() ?? Node.Add<MeshRenderer>();
        (meshRenderer.Mesh, meshRenderer.IsNeverCulled, meshRenderer.Enabled) = (mesh, true, false);
        if (material != null) meshRenderer.Material = material;
        IsShowing = false;
        nextTime = Now + Range(firstDelay);
        active.Add(this);
    }

    protected override void OnDisable()
    {
        active.Remove(this);
        Hide();
        if (meshRenderer.Mesh == mesh) meshRenderer.Mesh = null;
        mesh.Destroy();
        mesh = null;
    }

    protected override void OnFrame()
    {
        if (IsShowing && Now >= endTime) Hide();
        if (Now < nextTime) return;

        // A slot that falls into a moment is lost: they never overlap.
        nextTime = Now + Range(interval);
        if (!IsShowing && Next01() >= skipChance) Begin(-1);
    }

    bool Begin(int variant)
    {
        if (EnvironmentCameraResolver.Resolve(this) is not { } camera) return false;
        var forward = camera.Node.Forward;
        var sight = new Sight(MathF.Atan2(forward.X, forward.Z), HalfHorizontalFov(camera), forward, camera.fieldOfView * Maths.Deg2Rad);
        float duration = Configure(meshRenderer.Block, Now, sight, variant);
        if (duration <= 0f) return false;
        (meshRenderer.Enabled, IsShowing, endTime) = (true, true, Now + duration);
        return true;
    }

    void Hide() => (IsShowing, meshRenderer.Enabled) = (false, false);

    /// <summary>Quads that stand in the origin, with their corners and their number for the shader to place them by.</summary>
    protected static Mesh Quads(int count, ReadOnlySpan<Vector2> corners)
    {
        var builder = new MeshBuilder();
        for (int quad = 0; quad < count; quad++)
        {
            int first = builder.VertexCount;
            foreach (var corner in corners)
            {
                builder.AddVertex(Vector3.Zero, uv: corner);
                builder.Uvs(1).Add(new Vector4(quad, 0f, 0f, 0f));
            }
            builder.AddQuad(first, first + 1, first + 2, first + 3);
        }
        return builder.ToMesh("");
    }
}
