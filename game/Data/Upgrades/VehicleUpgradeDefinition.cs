using Vantor.Audio;

namespace Vantor.Data;

public enum VehicleUpgradeStage { Stock, StreetTune, MountainTune, RacingTune, FullSpec }

[Flags]
public enum VehicleUpgradeCategory
{
    None = 0, Engine = 1, Intake = 2, ForcedInduction = 4, Electronics = 8, Fuel = 16, Cooling = 32,
    Transmission = 64, Differential = 128, Brakes = 256, Suspension = 512, Chassis = 1024,
}

[Flags]
public enum VehicleUpgradeCompatibility
{
    Universal = 0, Rotary = 1, HighRevVariableValve = 2, AllWheelDrive = 4, FrontWheelDrive = 8, RearWheelDrive = 16,
    HeavyHighPower = 32, Lightweight = 64, NaturallyAspirated = 128, Turbocharged = 256, Supercharged = 512,
}

[Flags]
public enum VehicleUpgradeSupportRequirement
{
    None = 0, FuelSystem = 1, Cooling = 2, ComputerTune = 4, Drivetrain = 8, BuildStrength = 16,
}

/// <summary>One performance part and what it does to a car.</summary>
public sealed class VehicleUpgradeDefinition : Asset, IIdentified
{
    public string id = "";
    public string displayName = "";
    public string description = "";
    public string icon;    // a path, so that the pictures are loaded only when one is shown
    public VehicleUpgradeStage minimumStage = VehicleUpgradeStage.StreetTune;
    public VehicleUpgradeStage maximumStage = VehicleUpgradeStage.StreetTune;
    public string familyId = "";    // of one family, only the best part is listed
    public VehicleUpgradeCategory categories;
    public VehicleUpgradeCompatibility compatibility;
    public VehicleUpgradeSupportRequirement requiredSupport;
    public List<VehicleUpgradeModifier> modifiers = [];
    public ForcedInductionAudioModifier forcedInductionAudio;

    bool forcedInductionAudioResolvedPackage;

    public new string Id => id.OrIfBlank(Name);
    public string FamilyId => familyId.OrIfBlank(Id);
    public IReadOnlyList<VehicleUpgradeModifier> Modifiers => modifiers ??= [];

    /// <summary>This part stands for a whole package, and its sound change is already that of all of it.</summary>
    public bool HasResolvedForcedInductionAudioModifier => forcedInductionAudioResolvedPackage;

    public string DisplayName => displayName;
    public string Description => description;
    public Sprite? Icon => Assets.Load<Sprite>(icon);

    /// <summary>The same for what moves: another thread reads it, and a later frame is handed it.</summary>
    public void FindIcon(Action<Sprite?> use) => Assets.LoadAside(icon ?? "", use);

    public VehicleUpgradeStage MinimumStage => minimumStage;
    public VehicleUpgradeStage MaximumStage => maximumStage;
    public VehicleUpgradeCategory Categories => categories;
    public VehicleUpgradeCompatibility Compatibility => compatibility;
    public VehicleUpgradeSupportRequirement RequiredSupport => requiredSupport;
    public ForcedInductionAudioModifier ForcedInductionAudio => forcedInductionAudio;

    /// <summary>A part that looks like <paramref name="source"/> and carries the effect of a whole package.</summary>
    [return: NotNullIfNotNull(nameof(source))]
    public static VehicleUpgradeDefinition? CreateRuntimeConsolidated(
        VehicleUpgradeDefinition? source, IEnumerable<VehicleUpgradeModifier> modifiers, ForcedInductionAudioModifier audio,
        int packagedPartCount, string? packageDescription = null)
    {
        if (source == null) return null;
        string note = packagedPartCount > 1 ? $"\nCombined package: carries the tuning effect of {packagedPartCount} parts." : "";
        return new()
        {
            Name = source.Name,
            id = source.id,
            displayName = source.displayName,
            description = packageDescription.OrIfEmpty(source.description + note),
            icon = source.icon,
            minimumStage = source.minimumStage,
            maximumStage = source.maximumStage,
            familyId = source.familyId,
            categories = source.categories,
            compatibility = source.compatibility,
            requiredSupport = source.requiredSupport,
            modifiers = [.. modifiers ?? []],
            forcedInductionAudio = audio,
            forcedInductionAudioResolvedPackage = true,
        };
    }

    public bool IsAvailableAt(VehicleUpgradeStage stage) => minimumStage <= stage && stage <= maximumStage;

    public bool IsCompatibleWith(VehicleUpgradeCompatibility traits) =>
        compatibility == VehicleUpgradeCompatibility.Universal || (compatibility & traits) != 0;
}
