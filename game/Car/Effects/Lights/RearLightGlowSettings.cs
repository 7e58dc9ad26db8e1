namespace Vantor.Car.Effects;

/// <summary>The glow over the tail lamps and its pool on the road, running and braking.</summary>
public sealed class RearLightGlowSettings : Asset
{
    public float ExpandDistance = 0.2f, ShellOffsetNear = 0.01f, ShellOffsetFar = 0.045f;
    public float IslandBridgeDistance = 0.1f, SurfaceBendPenalty = 6;
    public float GlowOpacity = 1, BrakeOpacityBoost = 2.5f, BrakeFadeDuration = 0.12f;
    public Color PoolTint = new(1, 0.09f, 0.03f);
    public float PoolStrength = 0.375f, PoolBackOffset = 0.45f, PoolHalfLength = 0.7f, PoolWidthScale = 0.55f;
    public float PoolBrakeBoost = 2, PoolBrakeSizeBoost = 1.35f;
    public bool HidePositionSprites = true;

    public static RearLightGlowSettings? Load() => Assets.Load<RearLightGlowSettings>("RearLightGlowSettings");
}
