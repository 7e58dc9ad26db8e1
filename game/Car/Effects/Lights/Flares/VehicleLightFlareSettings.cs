/*
 * Holds the tuning values for flares, which take two ways to the screen. Strengths, sizes and
 * distances are read by the code that places flares, while WriteShape copies the halo, texture,
 * streak falloff and edge values into a material's properties. Load gives the asset or, if there
 * is none, one shared set of defaults, so callers need no null check.
 */
namespace Vantor.Car.Effects;

/// <summary>The strength, size and shape of the flares round car lamps. Sizes and distances scale with the car.</summary>
public sealed class VehicleLightFlareSettings : Asset
{
    /// <summary>
    /// One instance serves all callers that find no asset, so a field changed on it changes for all
    /// of them.
    /// </summary>
    static readonly VehicleLightFlareSettings Defaults = new();

    /// <summary>
    /// TryPlaceFlare multiplies the distance by the car's scale: 420 becomes 840 for a car of scale
    /// 2.
    /// </summary>
    public float HeadlightIntensity = 0.85f, HeadlightSize = 1, HeadlightStreakStrength = 0.11f, HeadlightMaxDistance = 420;
    public float RearLightIntensity = 0.62f, RearLightSize = 1, RearLightStreakStrength = 0.075f, RearLightMaxDistance = 320;

    /// <summary>A bulb of the reference emission has a flare of this intensity.</summary>
    public float BulbEmissionReference = 8, BulbIntensity = 1;
    public float BulbHeadlightSizePerRadius = 12, BulbHeadlightMinSize = 0.35f, BulbHeadlightMaxSize = 1.1f;
    public float BulbRearSizePerRadius = 10, BulbRearMinSize = 0.25f, BulbRearMaxSize = 0.85f;
    public float HaloIntensity = 0.42f, HaloFalloff = 3.2f;
    public float TextureContribution = 0.16f, TextureBlackPoint = 0.004f, TextureResponse = 0.7f;
    public float StreakLengthFalloff = 1.25f, StreakWidthFalloff = 8;

    /// <summary>Degrees either way.</summary>
    public float StreakAngleVariation = 9;
    public float EdgeFadeStart = 0.78f, EdgeFadeEnd = 0.995f, DitherStrength = 0.0007f;

    public static VehicleLightFlareSettings Load() =>
        Assets.Load<VehicleLightFlareSettings>("VehicleFlares/VehicleLightFlareSettings") ?? Defaults;

    /// <summary>
    /// Only the limits follow the car's scale, not the radius. A headlight radius of 0.05 gives 0.6
    /// at scale 1, but at scale 2 the lower limit of 0.7 takes over. A negative radius counts as 0,
    /// and limits entered the wrong way round are swapped.
    /// </summary>
    public float BulbFlareSize(float radius, bool headlight, float carScale)
    {
        var (perRadius, min, max) = headlight
            ? (BulbHeadlightSizePerRadius, BulbHeadlightMinSize, BulbHeadlightMaxSize)
            : (BulbRearSizePerRadius, BulbRearMinSize, BulbRearMaxSize);
        return Maths.Clamp(Math.Max(radius, 0) * perRadius, carScale * Math.Min(min, max), carScale * Math.Max(min, max));
    }

    internal void WriteShape(PropertyBlock block)
    {
        block.Set(Ids.HaloIntensity, HaloIntensity);
        block.Set(Ids.HaloFalloff, HaloFalloff);
        block.Set(Ids.TextureContribution, TextureContribution);
        block.Set(Ids.TextureBlackPoint, TextureBlackPoint);
        block.Set(Ids.TextureResponse, TextureResponse);
        block.Set(Ids.StreakLengthFalloff, StreakLengthFalloff);
        block.Set(Ids.StreakWidthFalloff, StreakWidthFalloff);
        // Both lines read the raw fields and keep the start below the end, even if they are equal
        // or reversed: 0.9 and 0.9 become 0.899 and 0.901. The defaults pass unchanged.
        block.Set(Ids.EdgeFadeStart, Math.Min(EdgeFadeStart, EdgeFadeEnd - 0.001f));
        block.Set(Ids.EdgeFadeEnd, Math.Max(EdgeFadeEnd, EdgeFadeStart + 0.001f));
        block.Set(Ids.DitherStrength, DitherStrength);
    }

    static class Ids
    {
        public static readonly ShaderId HaloIntensity = "_HaloIntensity", HaloFalloff = "_HaloFalloff", DitherStrength = "_DitherStrength";
        public static readonly ShaderId TextureContribution = "_TextureContribution", TextureBlackPoint = "_TextureBlackPoint";
        public static readonly ShaderId TextureResponse = "_TextureResponse";
        public static readonly ShaderId EdgeFadeStart = "_EdgeFadeStart", EdgeFadeEnd = "_EdgeFadeEnd";
        public static readonly ShaderId StreakLengthFalloff = "_StreakLengthFalloff", StreakWidthFalloff = "_StreakWidthFalloff";
    }
}
