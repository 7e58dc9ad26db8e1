/*
 * Gives the garage its wording for upgrade rows, engine paths and levels, and converts engine
 * paths to and from a car's induction type. The methods are pure switches that share no state.
 * Their discard arms turn an undefined value into a plain answer instead of an exception.
 */
namespace Vantor.Data;

public enum UpgradeSlot { Engine, Tuning, Drivetrain, Suspension, Brakes }

public enum InductionPath { Natural, Supercharger, Turbo }

/// <summary>The rows of the upgrade ladder and the engine's three paths, as the garage names them.</summary>
public static class UpgradeSlots
{
    /// <summary>
    /// Both counts are written by hand, so they must change together with the members of the enums
    /// above.
    /// </summary>
    public const int Count = 5;
    public const int PathCount = 3;

    public static string DisplayName(UpgradeSlot slot) => slot switch
    {
        UpgradeSlot.Engine => "ENGINE",
        UpgradeSlot.Tuning => "TUNING",
        UpgradeSlot.Drivetrain => "DRIVETRAIN",
        UpgradeSlot.Suspension => "SUSPENSION",
        _ => "BRAKES",
    };

    public static string DisplayName(InductionPath path) => path switch
    {
        InductionPath.Supercharger => "SUPERCHARGED",
        InductionPath.Turbo => "TURBO",
        _ => "NATURAL",
    };

    public static string Character(InductionPath path) => path switch
    {
        InductionPath.Supercharger => "Instant low-end punch",
        InductionPath.Turbo => "Top-end surge",
        _ => "Sharp throttle response",
    };

    public static CarInductionType InductionOf(InductionPath path) => path switch
    {
        InductionPath.Supercharger => CarInductionType.Supercharged,
        InductionPath.Turbo => CarInductionType.Turbocharged,
        _ => CarInductionType.NaturallyAspirated,
    };

    /// <summary>
    /// Undoes InductionOf for its three results. Auto also lands on Natural, because nothing here
    /// looks at the engine.
    /// </summary>
    public static InductionPath PathOf(CarInductionType induction) => induction switch
    {
        CarInductionType.Turbocharged => InductionPath.Turbo,
        CarInductionType.Supercharged => InductionPath.Supercharger,
        _ => InductionPath.Natural,
    };

    /// <summary>
    /// Clamps at both ends: 0 reads STOCK, and 7 reads IV just as 4 does.
    /// </summary>
    public static string LevelMark(int level) => level switch { < 1 => "STOCK", 1 => "I", 2 => "II", 3 => "III", _ => "IV" };
}
