/*
 * Draws a lens flare towards the sun as four quads, submitted each late frame with a property
 * block of its own. The sun comes from the look through Bind, else from the node's own mesh, else
 * from the fallback angles. CellChanged sets how much sun is let through, and OnLateFrame eases
 * towards it, though only for a sun that was bound. The quad mesh is shared by all flares and
 * forgotten when the game loop resets.
 */
using Vantor.Car.Effects;
using Vantor.Track;

namespace Vantor.Environment;

/// <summary>Streaks and ghosts in the lens towards the sun of a look. They ease out where the road's stretch lies under cover.</summary>
public sealed class SunFlare : Component, ILevelLookEffect
{
    const int QuadCount = 4;
    const float MinSunOffset = 1f, CoverEasePerSecond = 2f;

    static readonly ShaderId SunDirectionId = "_SunFlareDirection", CoverId = "_SunFlareCover";
    static readonly ShaderId StreakIntensityId = "_StreakIntensity", GhostIntensityId = "_GhostIntensity";

    [AllowNull] static Mesh sharedMesh;

    [Authored(Optional = true)] public Material flareMaterial;

    // For a flare without a sun, in degrees and metres.
    [Authored] public float fallbackAzimuth = 48f, fallbackElevation = 38f, fallbackDistance = 1950f;

    readonly PropertyBlock block = new();
    Vector4? boundSun;
    float cover = 1f, coverTarget = 1f;
    JumpWatch jump;
    bool ready, lit;

    static SunFlare() => GameLoop.Resetting += () => sharedMesh = null;

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>
    /// Works before or after OnEnable: an early sun is kept in boundSun and read there, a late one
    /// goes straight into the block. A look without a usable sun leaves the earlier one in place.
    /// </summary>
    public void Bind(in LevelLookContext context)
    {
        if (SunOf(context.Look?.sunMesh) is not { } sun) return;
        boundSun = sun;
        if (ready) block.Set(SunDirectionId, sun);
    }

    /// <summary>
    /// 1 lets the whole flare through and 0 hides it, despite the name.
    /// </summary>
    public void CellChanged(float sunCover) => coverTarget = Maths.Clamp01(sunCover);

    protected override void OnEnable()
    {
        ready = false;
        if (flareMaterial == null) return;
        sharedMesh ??= BuildMesh();
        block.Set(SunDirectionId, boundSun ?? OwnSun() ?? FallbackSun());
        // Starts at the target, so that a flare that is just enabled does not visibly fade.
        // Without a bound sun the cover stays at 1.
        if (boundSun != null) cover = coverTarget;
        block.Set(CoverId, cover);
        // Read once here, so a material whose intensities change later needs the component enabled
        // anew.
        lit = flareMaterial.Properties.GetFloat(StreakIntensityId) > 0f || flareMaterial.Properties.GetFloat(GhostIntensityId) > 0f;
        ready = true;
    }

    protected override void OnLateFrame()
    {
        if (!ready) return;
        bool isCut = Camera.Main is { } camera && jump.HasJumped(camera.Node.Position);
        // A cut takes the new cover at once, as easing would show the light of the last place.
        // Otherwise going from 1 to 0 takes half a second.
        if (boundSun != null && cover != coverTarget)
            block.Set(CoverId, cover = isCut ? coverTarget : Maths.MoveTowards(cover, coverTarget, CoverEasePerSecond * Time.Frame));
        if (lit && cover > 0f)
            Graphics.Draw(new DrawItem(sharedMesh, flareMaterial, Matrix4x4.Identity) { Block = block }, Node.Layer);
    }

    /// <summary>
    /// The direction is that of the centre of the mesh's bounds as seen from the origin, with the
    /// distance in W. A centre nearer than 1 metre gives no reliable direction and counts as no
    /// sun.
    /// </summary>
    static Vector4? SunOf(Mesh? mesh) =>
        mesh?.Bounds.Center is { } centre && centre.Length() >= MinSunOffset ? new Vector4(centre.Normalized(), centre.Length()) : null;

    Vector4? OwnSun()
    {
        if (SunOf(Node.Get<MeshRenderer>()?.Mesh) is not { } sun) return null;
        // Direction times distance restores the centre, which is then scaled and turned. The
        // node's position is left out.
        var inWorld = Node.Rotation * (sun.AsVector3() * sun.W * Node.Scale);
        return new Vector4(inWorld.Normalized(), inWorld.Length());
    }

    Vector4 FallbackSun() =>
        new(Turn.Euler(-fallbackElevation, fallbackAzimuth, 0f).Forward, Math.Max(fallbackDistance, 1f));

    /// <summary>The shader lays the quads into the picture by their numbers.</summary>
    static Mesh BuildMesh()
    {
        var builder = new MeshBuilder();
        for (int quad = 0; quad < QuadCount; quad++)
        {
            int first = builder.VertexCount;
            foreach (var corner in (ReadOnlySpan<Vector3>)[new(-1f, -1f, 0f), new(1f, -1f, 0f), new(1f, 1f, 0f), new(-1f, 1f, 0f)])
            {
                builder.AddVertex(corner);
                // All four quads have the same corners, so this number is all that tells them
                // apart.
                builder.Uvs(1).Add(new Vector4(quad, 0f, 0f, 0f));
            }
            builder.AddQuad(first, first + 1, first + 2, first + 3);
        }
        var mesh = builder.ToMesh("Sun Flare Quads");
        // The corners do not lie where the shader draws them, so bounds taken from them would cull
        // the flare wrongly.
        mesh.Bounds = Mesh.NeverCulled;
        return mesh;
    }
}
