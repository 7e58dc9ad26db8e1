/*
 * Turns a car's definition into the compatibility flags that parts are matched against. For
 * settles the induction first, from the car's own setting or else from its engine sound, then adds
 * one drivetrain flag and whatever special traits apply. VehicleUpgradeCatalog.GetPool takes such
 * flags and keeps the parts that share at least one, or that are universal.
 */
using static Vantor.Audio.ProceduralEngineAudio.EngineVariant;
using EngineVariant = Vantor.Audio.ProceduralEngineAudio.EngineVariant;
using Fits = Vantor.Data.VehicleUpgradeCompatibility;

namespace Vantor.Data;

/// <summary>Sorts cars by what decides which parts fit them.</summary>
public static class VehicleTraitResolver
{
    public const float LightweightMaxKg = 1150;
    public const float HeavyMinKg = 1450;
    public const float HeavyPowerMinHp = 260;
    public const float KeiPowerHp = 64;

    public static CarInductionType FactoryInduction(CarDefinition? car)
    {
        // An explicit setting wins. Auto, or no car, falls through to the engine sound, and
        // without a sound the answer is naturally aspirated.
        if (car is { induction: not CarInductionType.Auto }) return car.induction;
        return car?.engineAudio is { } audio ? InferInduction(audio.engineVariant) : CarInductionType.NaturallyAspirated;
    }

    public static CarInductionType InferInduction(EngineVariant variant) => variant
        is I4_SR20DET or I6_RB26DETT or I6_2JZ_GTE or Rotary_13B or Boxer4_EJ20 or I5_Diesel or V6_6G72TT or I4_4G63T or Flat6_930
        ? CarInductionType.Turbocharged
        : CarInductionType.NaturallyAspirated;

    /// <summary>A diesel leaves nothing to burn in the exhaust, and a kei engine next to nothing.</summary>
    public static bool SpitsFlames(CarDefinition? car) =>
        car?.engineAudio?.engineVariant != I5_Diesel && car?.enginePowerHp is not (> 0 and <= KeiPowerHp);

    public static bool IsRotary(CarDefinition car) => car?.engineAudio?.engineVariant == Rotary_13B;

    public static bool IsTwinTurbo(CarDefinition car) => car?.engineAudio?.engineVariant is I6_RB26DETT or I6_2JZ_GTE or V6_6G72TT;

    /// <summary>
    /// The lower bound keeps a weight of 0 from counting as light; 1150 kg still qualifies.
    /// </summary>
    public static bool IsLightweight(CarDefinition car) => car is { weightKg: > 0 and <= LightweightMaxKg };

    /// <summary>
    /// Both limits are inclusive and both must hold: 1450 kg with 260 hp qualifies, 1450 kg with
    /// 259 hp does not.
    /// </summary>
    public static bool IsHeavyHighPower(CarDefinition car) => car is { weightKg: >= HeavyMinKg, enginePowerHp: >= HeavyPowerMinHp };

    public static Fits For(CarDefinition car) => For(car, FactoryInduction(car));

    /// <summary>
    /// Takes the induction separately, so a car can be judged with another one than its factory's.
    /// A naturally aspirated front-wheel-drive car of 1000 kg with a high cam and no rotary gets
    /// 128 + 8 + 2 + 64 = 202.
    /// </summary>
    public static Fits For(CarDefinition car, CarInductionType induction)
    {
        // Having no flags would leave only universal parts, so a missing car gets a plain default
        // pair.
        if (car == null) return Fits.NaturallyAspirated | Fits.RearWheelDrive;
        var traits = induction switch
        {
            CarInductionType.Turbocharged => Fits.Turbocharged,
            CarInductionType.Supercharged => Fits.Supercharged,
            _ => Fits.NaturallyAspirated,
        };
        traits |= car.drivetrain switch
        {
            DrivetrainLayout.FWD => Fits.FrontWheelDrive,
            DrivetrainLayout.AWD => Fits.AllWheelDrive,
            _ => Fits.RearWheelDrive,
        };
        if (IsRotary(car)) traits |= Fits.Rotary;
        if (car.hasHighCam) traits |= Fits.HighRevVariableValve;
        if (IsLightweight(car)) traits |= Fits.Lightweight;
        if (IsHeavyHighPower(car)) traits |= Fits.HeavyHighPower;
        return traits;
    }

    public static CarInductionType ClassifyForcedInduction(VehicleUpgradeDefinition part)
    {
        if (part == null || !part.Categories.HasFlag(VehicleUpgradeCategory.ForcedInduction)) return CarInductionType.NaturallyAspirated;
        // The kind is read from the id, and case counts here: an id without this lower-case word
        // is taken for a turbo.
        return part.Id.Contains("supercharger") ? CarInductionType.Supercharged : CarInductionType.Turbocharged;
    }

    public static CarInductionType ResolveInstalledInduction(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition> installed) =>
        CarUpgradePlan.For(car).InductionOf(installed);
}
