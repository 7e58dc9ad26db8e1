namespace Vantor.Car.Effects;

/// <summary>The flares of all head lamps or all tail lamps of one car: where they are, how large and how bright.</summary>
public sealed partial class VehicleLightFlareEmitter : Component
{
    public enum LampKind { Headlight, RearLight }

    /// <param name="Seed">Stays the same for a lamp, and decides how its streak is turned.</param>
    public readonly record struct Flare(Vector3 Position, Vector3 Facing, int Seed, Color Color, float Strength, float Size);

    /// <summary>Lamps that were built on to the car, in the emitter's space. Their owner may go on writing to the arrays.</summary>
    sealed record FabricatedLamps(Vector3[] Points, Vector3[] Directions, Color[] Colors, float[] Radii, float[] Levels, int Count);

    public const float LeastStrength = 0.0001f;

    const float BodyMargin = 0.06f;

    [Authored] LampKind kind;

    VehicleLightFlareSettings settings;
    Node facingReference;
    Node[] anchors = [];
    CarLightGlowView[] glowShapes = [];
    FabricatedLamps fabricated;
    MeshRenderer[] opaqueVehicleRenderers = [];
    Color tint = Color.White;
    float worldSize = 2, runtimeMultiplier = 1, fade = 1;
    bool lightsOn = true, lightSystemOwned;

    public LampKind Kind => kind;

    /// <summary>The car carries its flares as nodes, and cameras do not place them again.</summary>
    public bool UsesPhotoBillboards { get; set; }

    public float CarScale => Math.Max(0.0001f, MeanScale(Car));
    public float WorldSize => worldSize * CarScale;
    public Vector3 EmissionDirection => IsHeadlight ? Car.Forward : -Car.Forward;
    public int FlareCount => fabricated?.Count ?? (glowShapes.Length > 0 ? glowShapes.Length : anchors.Length);
    public float Intensity => lightSystemOwned || fabricated != null ? fade : lightsOn ? runtimeMultiplier : 0;

    bool IsHeadlight => kind == LampKind.Headlight;
    Node Car => facingReference.OrNull() ?? Node;

    /// <summary>How much of a flare shows, by the cosine between its lamp's direction and the way to the camera.</summary>
    public static float EvaluateFacing(float dot, LampKind kind) =>
        kind == LampKind.Headlight ? Maths.SmoothRamp(0.22f, 0.94f, dot) : Maths.SmoothRamp(0.08f, 0.82f, dot);

    public float FacingStrength(Vector3 facing, Vector3 toCamera) => EvaluateFacing(Vector3.Dot(facing, toCamera), kind);

    public void SetLightsOn(bool on) => lightsOn = on;

    public void SetRuntimeMultiplier(float multiplier) => runtimeMultiplier = Math.Max(multiplier, 0);

    public void SetFade(float value) => fade = Maths.Clamp01(value);

    /// <summary>False for a lamp that is dark, hidden or gone.</summary>
    public bool TryGetFlare(int index, out Flare flare)
    {
        flare = default;
        if ((uint)index >= FlareCount) return false;
        flare = fabricated != null ? FabricatedFlare(index)
            : glowShapes.Length > 0 ? ViewFlare(glowShapes[index])
            : AnchorFlare(anchors[index]);
        return flare.Strength > LeastStrength;
    }

    /// <summary>How far a flare has to move towards the camera to stand in front of all of its own car.</summary>
    public float RequiredCameraSeparation(Vector3 lampPosition, Vector3 toCamera)
    {
        float farthest = 0;
        foreach (var renderer in opaqueVehicleRenderers)
        {
            if (!renderer.IsAlive() || !renderer.Node.IsActiveInTree) continue;
            Bounds box = renderer.WorldBounds;
            float depth = Vector3.Dot(Vector3.Abs(toCamera), box.Extents);
            farthest = Math.Max(farthest, Vector3.Dot(toCamera, box.Center - lampPosition) + depth);
        }
        return farthest + BodyMargin * CarScale;
    }

    protected override void OnEnable() => VehicleLightFlareManager.Register(this);

    protected override void OnDisable() => VehicleLightFlareManager.Unregister(this);

    static float MeanScale(Node node) => Vector3.Sum(Vector3.Abs(node.Scale)) / 3;

    Flare FabricatedFlare(int index) => !Node.IsActiveInTree ? default : new Flare(
        Node.PointToWorld(fabricated.Points[index]), Node.DirectionToWorld(fabricated.Directions[index]).Normalized(), index + 31 * Id,
        fabricated.Colors[index], fabricated.Levels[index] * settings.BulbIntensity,
        settings.BulbFlareSize(fabricated.Radii[index] * MeanScale(Node), IsHeadlight, CarScale));

    Flare ViewFlare(CarLightGlowView view) => !view.IsAlive() || !view.Node.IsActiveInTree ? default : new Flare(
        view.FlarePosition, EmissionDirection, view.Node.Id, view.FlareColor,
        settings.BulbIntensity * view.FlareIntensity / Math.Max(settings.BulbEmissionReference, 0.01f),
        settings.BulbFlareSize(view.WorldRadius, IsHeadlight, CarScale) * view.FlareSize);

    Flare AnchorFlare(Node anchor) =>
        anchor.IsAlive() && anchor.IsActiveInTree ? new Flare(anchor.Position, EmissionDirection, anchor.Id, tint, 1, WorldSize) : default;
}
