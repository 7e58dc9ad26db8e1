namespace Vantor.Engine;

public enum LightKind { Point, Spot, Directional }

/// <summary>
/// A light's parameters at a node. The engine shades nothing itself: the game hands the lights that it picks to its shaders.
/// </summary>
public sealed class Light : Component
{
    static readonly List<Light> running = [];

    [Authored] public LightKind kind;
    [Authored] public Color color = Color.White;
    [Authored] public float intensity = 1f;
    [Authored] public float range = 10f;

    /// <summary>The whole cone of a spot, and its fully lit core, in degrees.</summary>
    [Authored] public float spotAngle = 30f, innerSpotAngle = 20f;

    /// <summary>The node layers that it is meant for.</summary>
    [Authored] public int layerMask = ~0;

    /// <summary>Matched against <see cref="Renderer.LightLayers"/>.</summary>
    [Authored] public uint lightLayers = 1;

    public static IReadOnlyList<Light> Running => running;

    protected override void OnEnable() => running.Add(this);

    protected override void OnDisable() => running.Remove(this);
}
