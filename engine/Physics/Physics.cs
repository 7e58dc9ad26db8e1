namespace Vantor.Engine;

/// <summary>
/// Moves the bodies and answers what rays and spheres meet, on the main thread. Bodies collide only in a RigidWorld.
/// A collider is hit at most once by a query; triggers, disabled colliders and the backs of triangles never are.
/// </summary>
public static partial class Physics
{
    static readonly Vector3 EarthGravity = new(0f, -9.81f, 0f);
    static readonly int[] ignoredLayers = new int[Layers.Count];

    internal static readonly List<Body> Bodies = [];
    internal static readonly List<Collider> Colliders = [];
    internal static readonly List<RigidWorld> Worlds = [];

    static Physics() => Reset();

    public static Vector3 Gravity { get; set; } = EarthGravity;

    /// <summary>Notes whether two layers are meant to touch, for the code that resolves contacts.</summary>
    public static void SetLayersCollide(int a, int b, bool collide)
    {
        ignoredLayers[a] = collide ? ignoredLayers[a] & ~(1 << b) : ignoredLayers[a] | 1 << b;
        ignoredLayers[b] = collide ? ignoredLayers[b] & ~(1 << a) : ignoredLayers[b] | 1 << a;
    }

    public static bool LayersCollide(int a, int b) => (ignoredLayers[a] & 1 << b) == 0;

    /// <summary>Step hooks see nodes where their bodies really are, so that the frame rate cannot change a run.</summary>
    internal static void BeginStep()
    {
        foreach (Body body in Bodies) body.Show(1f);
    }

    internal static void Integrate(float dt)
    {
        foreach (Body body in Bodies) body.Integrate(dt);
        foreach (RigidWorld world in Worlds) world.Step(dt);
    }

    internal static void Interpolate(float stepShare)
    {
        foreach (Body body in Bodies) body.Show(stepShare);
    }

    internal static void Reset()
    {
        Array.Clear(ignoredLayers);
        for (int layer = 0; layer < Layers.Count; layer++) SetLayersCollide(Layers.CargoProxy, layer, layer == Layers.CargoProxy);
        Gravity = EarthGravity;
    }
}
