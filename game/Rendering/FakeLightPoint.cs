namespace Vantor.Rendering;

/// <summary>
/// A lamp that the shaders work out themselves. Changes show at the manager's next <see cref="FakeLightManager.RebuildCache"/>.
/// </summary>
public sealed class FakeLightPoint : Component
{
    public const uint AllLayers = 255;

    const float Least = 0.1f;

    [Authored] Color color = Color.White;
    [Authored] float range = 22f, strength = 1f;
    [Authored] uint renderingLayerMask = AllLayers;

    public Color Color => color;
    public float Range => range;
    public float Strength => strength;
    public uint RenderingLayerMask => renderingLayerMask == 0 ? AllLayers : renderingLayerMask;

    /// <param name="color">Its alpha tells how far the lamp has come on.</param>
    public void Configure(Color color, float range, float strength) =>
        (this.color, this.range, this.strength) = (color, Math.Max(range, Least), Math.Max(strength, Least));
}
