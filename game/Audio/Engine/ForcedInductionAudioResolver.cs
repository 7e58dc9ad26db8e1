/*
 * Builds the boost profile in layers: a base from the engine variant, then the summed changes of
 * the installed parts, then the car's own architecture preset, then the limits. Resolve runs all
 * of them, while ResolveStandalone skips the parts. Finish closes both paths, so what they return
 * has been through Normalize. BaseProfile and ApplyModifier called alone give values that are not
 * yet limited.
 */
using Architecture = Vantor.Audio.TurboAudioArchitecture;
using EngineVariant = Vantor.Audio.ProceduralEngineAudio.EngineVariant;

namespace Vantor.Audio;

/// <summary>Works out how a car's boost sounds from its engine and the parts on it.</summary>
public static class ForcedInductionAudioResolver
{
    public static ForcedInductionAudioProfile Resolve(
        CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed, CarInductionType induction)
    {
        var variant = car?.EngineAudio?.engineVariant ?? EngineVariant.I4_4AGE;
        // The flag matters only for a turbo. It picks the engine's own figures when the car left
        // the factory with one, and a general conversion when the turbo was added later.
        var profile = BaseProfile(variant, induction, factoryBoosted: induction == VehicleTraitResolver.FactoryInduction(car));
        // The parts fold in list order, which decides only the architecture: the last part that
        // names one wins, while the amounts simply add up.
        var parts = VehicleUpgradeResolver.Distinct(installed).Select(GetUpgradeModifier)
            .Aggregate(default(ForcedInductionAudioModifier), ForcedInductionAudioModifier.Combine);
        ApplyModifier(ref profile, parts);
        // No base profile flutters, so the parts alone decide this. It has to be set before
        // Finish, where Normalize clears it for a car without a turbo.
        profile.stuTuTuEnabled = parts.compressorSurge;
        return Finish(profile, car?.EngineAudio?.turboArchitecture ?? Architecture.Auto);
    }

    /// <summary>For an engine without a car definition.</summary>
    public static ForcedInductionAudioProfile ResolveStandalone(
        EngineVariant variant, CarInductionType induction, Architecture architecture) =>
        Finish(BaseProfile(variant, induction, factoryBoosted: induction == VehicleTraitResolver.InferInduction(variant)), architecture);

    public static ForcedInductionAudioProfile BaseProfile(EngineVariant variant, CarInductionType induction, bool factoryBoosted)
    {
        // The amounts stay 0 here, and Normalize later lifts size, response and charge volume to
        // their lower limits.
        if (induction == CarInductionType.Supercharged) return new() { induction = induction };
        if (induction != CarInductionType.Turbocharged) return new() { induction = CarInductionType.NaturallyAspirated };
        if (!factoryBoosted) return Turbo(Architecture.Single, 0.46f, 0.62f, 0.56f, 0.48f);
        return variant switch
        {
            EngineVariant.I4_SR20DET => Turbo(Architecture.Single, 0.40f, 0.72f, 0.48f, 0.40f),
            EngineVariant.I6_RB26DETT => Turbo(Architecture.TwinParallel, 0.28f, 0.82f, 0.50f, 0.43f),
            EngineVariant.I6_2JZ_GTE => Turbo(Architecture.TwinSequential, 0.35f, 0.68f, 0.52f, 0.48f),
            EngineVariant.Rotary_13B => Turbo(Architecture.TwinSequential, 0.27f, 0.80f, 0.49f, 0.39f),
            EngineVariant.Boxer4_EJ20 => Turbo(Architecture.Single, 0.34f, 0.76f, 0.47f, 0.37f),
            EngineVariant.I5_Diesel => Turbo(Architecture.Single, 0.31f, 0.74f, 0.43f, 0.42f),
            EngineVariant.V6_6G72TT => Turbo(Architecture.TwinParallel, 0.34f, 0.70f, 0.50f, 0.46f),
            EngineVariant.I4_4G63T => Turbo(Architecture.Single, 0.41f, 0.70f, 0.50f, 0.40f),
            EngineVariant.Flat6_930 => Turbo(Architecture.Single, 0.48f, 0.55f, 0.50f, 0.42f),
            _ => Turbo(Architecture.Single, 0.38f, 0.72f, 0.46f, 0.38f),
        };
    }

    public static ForcedInductionAudioModifier GetUpgradeModifier(VehicleUpgradeDefinition part)
    {
        if (part == null) return default;
        // A resolved modifier stands alone; adding the table's entry for the same id would count
        // the part's effect twice.
        if (part.HasResolvedForcedInductionAudioModifier) return part.ForcedInductionAudio;
        // The part's own data comes second, so its architecture beats the table's unless it is
        // Auto, and its amounts are added to the table's.
        return ForcedInductionAudioModifier.Combine(FallbackForId(part.Id), part.ForcedInductionAudio);
    }

    /// <summary>
    /// Spaces around the id and its case do not matter. A null or unknown id gives the default,
    /// which changes nothing.
    /// </summary>
    public static ForcedInductionAudioModifier FallbackForId(string partId) => partId?.Trim().ToLowerInvariant() switch
    {
        "turbo_conversion_i" => new(Architecture.Single, false, false, 0.02f, 0.06f, 0.08f, 0.06f),
        "single_turbo_conversion" => new(Architecture.Single, false, false, 0.25f, -0.18f, 0.18f, 0.12f),
        "twin_scroll_turbo_system" => new(Architecture.TwinScroll, turboResponseDelta: 0.18f, boostDelta: 0.12f),
        "small_turbo_upgrade_i" => new(turboSizeDelta: 0.04f, turboResponseDelta: 0.12f, boostDelta: 0.08f),
        "large_turbo_upgrade_ii" => new(turboSizeDelta: 0.30f, turboResponseDelta: -0.18f, boostDelta: 0.24f, chargeVolumeDelta: 0.12f),
        "sequential_twin_turbo_control" => new(preferSequentialWhenTwin: true, turboResponseDelta: 0.10f, boostDelta: 0.06f),
        "compressor_bypass_delete" => new(compressorSurge: true, chargeVolumeDelta: 0.05f),
        "intercooler_i" => new(boostDelta: 0.03f, chargeVolumeDelta: 0.12f),
        "boost_controller_i" => new(boostDelta: 0.10f),
        "large_throttle_body_i" => new(chargeVolumeDelta: 0.03f),
        _ => default,
    };

    public static void ApplyModifier(ref ForcedInductionAudioProfile profile, ForcedInductionAudioModifier modifier)
    {
        if (modifier.turboArchitecture != Architecture.Auto) profile.turboArchitecture = modifier.turboArchitecture;
        // Tested after the architecture above is replaced, so it acts on the result: a
        // TwinParallel engine becomes TwinSequential, but one that a part has just made Single
        // stays Single.
        if (modifier.preferSequentialWhenTwin && profile.turboArchitecture == Architecture.TwinParallel)
            profile.turboArchitecture = Architecture.TwinSequential;
        profile.turboSize += modifier.turboSizeDelta;
        profile.turboResponse += modifier.turboResponseDelta;
        profile.boost += modifier.boostDelta;
        profile.chargeVolume += modifier.chargeVolumeDelta;
    }

    /// <summary>
    /// Clamping waits until all parts are summed, so a gain and a loss can cancel out before a
    /// limit cuts either. For example, a response of 0.82 plus 0.18 makes 1.00 and ends as 0.98.
    /// </summary>
    public static void Normalize(ref ForcedInductionAudioProfile profile)
    {
        profile.turboSize = Maths.Clamp(profile.turboSize, 0.1f, 0.95f);
        profile.turboResponse = Maths.Clamp(profile.turboResponse, 0.08f, 0.98f);
        profile.boost = Maths.Clamp01(profile.boost);
        profile.chargeVolume = Maths.Clamp(profile.chargeVolume, 0.1f, 1);
        profile.stuTuTuEnabled &= profile.IsTurbo;
        // A turbo never leaves here as Auto, so a reader of the profile gets a definite layout.
        // Other kinds of induction may keep Auto.
        if (profile is { IsTurbo: true, turboArchitecture: Architecture.Auto }) profile.turboArchitecture = Architecture.Single;
    }

    static ForcedInductionAudioProfile Finish(ForcedInductionAudioProfile profile, Architecture preset)
    {
        // Applied after the parts, so a preset other than Auto overrides both the base profile's
        // architecture and theirs.
        if (preset != Architecture.Auto) profile.turboArchitecture = preset;
        Normalize(ref profile);
        return profile;
    }

    static ForcedInductionAudioProfile Turbo(Architecture architecture, float size, float response, float boost, float charge) => new()
    {
        induction = CarInductionType.Turbocharged,
        turboArchitecture = architecture,
        turboSize = size,
        turboResponse = response,
        boost = boost,
        chargeVolume = charge,
    };
}
