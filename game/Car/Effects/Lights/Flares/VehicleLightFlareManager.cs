/*
 * Keeps the registered emitters and, before a camera renders, turns their lamps into instanced
 * quads for that camera alone. DrawFor loads the material, then for each kind of lamp lets Place
 * collect what TryPlaceFlare accepts, and sends the list out in batches. The lists placed and
 * batches are reused from call to call, so whoever calls Place must clear placed first.
 * LoadMaterial has to run before headlightBlock is used, because it fills that block.
 */
using System.Runtime.InteropServices;
using static Vantor.Car.Effects.VehicleLightFlareEmitter;

namespace Vantor.Car.Effects;

/// <summary>Places the flares of all cars for each camera and draws them together: first the headlights, then the tail lamps.</summary>
public static partial class VehicleLightFlareManager
{
    /// <summary>One instance of the quad.</summary>
    /// <param name="Params">Strength, the streak's strength, and the cosine and sine of the streak's angle.</param>
    public readonly record struct FlarePlacement(Vector3 Position, float Size, Vector4 Color, Vector4 Params);

    public const int MaxInstancesPerDraw = 1023;
    public const string MaterialResource = "VehicleFlares/VehicleLightFlare", HeadlightTextureResource = "VehicleFlares/HeadlightBulbFlare";

    /// <summary>The share of the view by which a lamp may lie outside it, and of its reach after which it begins to fade.</summary>
    const float ViewMargin = 0.08f, FadeStart = 0.72f;

    static readonly ShaderId FlareTexId = "_FlareTex";
    /// <summary>
    /// Must match FlarePlacement field by field, since its memory is handed over as it is: position
    /// and size share Uv1, the colour is Uv2 and Params is Uv3.
    /// </summary>
    static readonly VertexLayout InstancedLayout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3),
        new(VertexChannel.Uv1, VertexFormat.Float, 4, VertexLayout.InstanceStream),
        new(VertexChannel.Uv2, VertexFormat.Float, 4, VertexLayout.InstanceStream),
        new(VertexChannel.Uv3, VertexFormat.Float, 4, VertexLayout.InstanceStream));

    static readonly List<VehicleLightFlareEmitter> Emitters = new(32);
    static readonly List<FlarePlacement> placed = [];
    /// <summary>
    /// Grows to the most batches one camera has needed. The meshes are kept and only their
    /// instances are replaced.
    /// </summary>
    static readonly List<Mesh> batches = [];
    static readonly PropertyBlock headlightBlock = new();

    static VehicleLightFlareManager() => Graphics.BeforeCamera += DrawFor;

    public static void Register(VehicleLightFlareEmitter emitter)
    {
        if (!Emitters.Contains(emitter)) Emitters.Add(emitter);
    }

    public static void Unregister(VehicleLightFlareEmitter emitter) => Emitters.Remove(emitter);

    /// <summary>
    /// Mixes the bits so that neighbouring seeds give unrelated values. The products wrap round on
    /// purpose, and 0 stays 0.
    /// </summary>
    public static uint Hash(uint x)
    {
        x = (x ^ x >> 16) * 0x7feb352du;
        x = (x ^ x >> 15) * 0x846ca68bu;
        return x ^ x >> 16;
    }

    /// <summary>Moves a flare along the line of sight until its own car cannot cover it, and shrinks it to look the same there.</summary>
    public static bool TryPlaceFlare(
        VehicleLightFlareEmitter emitter, int index, Camera camera, VehicleLightFlareSettings settings, out FlarePlacement placement)
    {
        placement = default;
        if (!emitter.TryGetFlare(index, out Flare flare)) return false;
        // Size and streak are the same for all lamps of a kind here; the flare's own size and
        // strength are multiplied in at the end.
        var (intensity, size, streak, reach) = emitter.Kind == LampKind.Headlight
            ? (settings.HeadlightIntensity, settings.HeadlightSize, settings.HeadlightStreakStrength, settings.HeadlightMaxDistance)
            : (settings.RearLightIntensity, settings.RearLightSize, settings.RearLightStreakStrength, settings.RearLightMaxDistance);
        reach *= emitter.CarScale;

        float distance = Vector3.Distance(camera.Node.Position, flare.Position);
        // Besides dropping flares right at the lens, the lower limit keeps the division below away
        // from zero.
        if (distance < 0.1f * emitter.CarScale || distance > reach) return false;
        Vector3 toCamera = (camera.Node.Position - flare.Position) / distance;
        float facing = emitter.FacingStrength(flare.Facing, toCamera);
        if (facing <= 0.001f || !IsInView(camera, flare.Position)) return false;

        // The flare stops 1.5 near distances before the camera, or it would be clipped. With near
        // 0.3, a lamp 10 away that needs 2 moves the full 2, and its size is multiplied by 8 / 10.
        float moved = Math.Min(emitter.RequiredCameraSeparation(flare.Position, toCamera), Math.Max(0, distance - 1.5f * camera.near));
        if (!camera.orthographic) size *= Math.Max(0.02f, (distance - moved) / distance);
        // The fade is squared. With a reach of 420 it begins at 302.4, and at 361.2, halfway, a
        // quarter of the strength is left.
        float strength = Maths.Square(Maths.InverseLerp(reach, FadeStart * reach, distance)) * facing * intensity * emitter.Intensity;
        // The upper 16 bits of the hash become a number from -1 to 1, so 0 gives the full
        // variation one way and 65535 the other. The angle hangs on the seed alone and does not
        // jitter between frames.
        Vector2 turn = Vector2.FromAngle((2f * (Hash((uint)flare.Seed) >> 16) / ushort.MaxValue - 1f) * settings.StreakAngleVariation);
        var parameters = new Vector4(strength * flare.Strength, streak, turn.X, turn.Y);
        placement = new FlarePlacement(flare.Position + toCamera * moved, size * flare.Size, flare.Color, parameters);
        return true;
    }

    /// <summary>
    /// The depth is tested too, because a point behind the camera can still have X and Y within the
    /// view.
    /// </summary>
    static bool IsInView(Camera camera, Vector3 point)
    {
        Vector3 seen = camera.WorldToViewport(point);
        return seen.Z > camera.near && seen is { X: >= -ViewMargin and <= 1 + ViewMargin, Y: >= -ViewMargin and <= 1 + ViewMargin };
    }

    /// <summary>
    /// Writes the shape into the loaded material on each call, so changed settings show at the next
    /// draw. Null means that no flare can be drawn.
    /// </summary>
    static Material? LoadMaterial(VehicleLightFlareSettings settings)
    {
        if (Assets.Load<Material>(MaterialResource) is not { } material) return null;
        settings.WriteShape(material.Properties);
        headlightBlock.Set(FlareTexId, Assets.Load<Texture>(HeadlightTextureResource) ?? Texture.Black);
        return material;
    }

    static void Place(VehicleLightFlareEmitter emitter, Camera camera, VehicleLightFlareSettings settings)
    {
        if (!emitter.IsRunning || emitter.Intensity <= LeastStrength) return;
        for (int i = 0; i < emitter.FlareCount; i++)
            if (TryPlaceFlare(emitter, i, camera, settings, out FlarePlacement placement)) placed.Add(placement);
    }

    static void DrawFor(Camera camera)
    {
        // An empty layer mask must end here, since its count of trailing zeros below would name no
        // layer.
        if (Emitters.Count == 0 || camera.layerMask == 0 || camera.PixelRect.Height < 1) return;
        var settings = VehicleLightFlareSettings.Load();
        if (LoadMaterial(settings) is not { } material) return;

        int batch = 0;
        foreach (var kind in (ReadOnlySpan<LampKind>)[LampKind.Headlight, LampKind.RearLight])
        {
            placed.Clear();
            foreach (var emitter in Emitters)
                if (emitter.Kind == kind && !emitter.UsesPhotoBillboards) Place(emitter, camera, settings);
            for (int first = 0; first < placed.Count; first += MaxInstancesPerDraw)
            {
                if (batch == batches.Count) batches.Add(NewBatch());
                // The index runs on from headlights to tail lamps, so the second kind does not
                // overwrite instances just handed over for the first.
                Mesh quads = batches[batch++];
                // With 1500 flares of one kind the first batch takes 1023 and the second 477.
                int count = Math.Min(MaxInstancesPerDraw, placed.Count - first);
                quads.SetInstances<FlarePlacement>(CollectionsMarshal.AsSpan(placed).Slice(first, count));
                var item = new DrawItem(quads, material, Matrix4x4.Identity) { Block = kind == LampKind.Headlight ? headlightBlock : null };
                // Uses the lowest layer this camera sees: a mask of binary 10100 gives layer 2.
                Graphics.Draw(item, layer: BitOperations.TrailingZeroCount(camera.layerMask), only: camera);
            }
        }
    }

    static Mesh NewBatch()
    {
        // The vertices form a unit quad round the origin while the instances lie anywhere, so
        // bounds taken from the vertices would cull visible flares.
        var mesh = new Mesh { Name = "Vehicle Light Flare Quad", Bounds = Mesh.NeverCulled };
        mesh.SetVertices<Vector3>(InstancedLayout, [new(-0.5f, -0.5f, 0), new(0.5f, -0.5f, 0), new(0.5f, 0.5f, 0), new(-0.5f, 0.5f, 0)]);
        mesh.SetIndices((ReadOnlySpan<ushort>)[0, 1, 2, 0, 2, 3]);
        return mesh;
    }
}
