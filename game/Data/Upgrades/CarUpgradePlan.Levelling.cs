/*
 * Builds the plans of the whole roster and evens out what their upgrades are worth.
 * BuildResourceCarPlans first has Build pack the parts of each car into cells, then ComputeTargets
 * works out the points to aim for, and only then does Level turn the packages into final parts.
 * The targets stay in groupTargets, where For also uses them to level a car that was not in the
 * roster.
 */
using Stat = Vantor.Data.VehicleUpgradeStat;

namespace Vantor.Data;

// A stage must gain every car the same, whichever parts its traits picked. So the total of each stat group in a cell
// is scaled to the average of that cell over all different packages of the roster.
public sealed partial class CarUpgradePlan
{
    /// <summary>
    /// The numeric values are offsets into groupTargets, so they must run from 0 without gaps, and
    /// Groups must list them all.
    /// </summary>
    public enum StatGroup { Power, Response, Cornering, Braking }

    static readonly StatGroup[] Groups = [StatGroup.Power, StatGroup.Response, StatGroup.Cornering, StatGroup.Braking];

    /// <summary>Points for each slot, level and group.</summary>
    static float[]? groupTargets;

    /// <summary>
    /// A stat without a group gives null: it counts towards no total and keeps its points unscaled.
    /// </summary>
    public static StatGroup? GroupOf(Stat stat) => stat switch
    {
        Stat.Acceleration or Stat.LowSpeedPull or Stat.SpeedRecovery or Stat.UphillPerformance => StatGroup.Power,
        Stat.HighSpeedPull or Stat.CourseSpeed or Stat.MaximumSpeed => StatGroup.Power,
        Stat.ThrottleResponse or Stat.ShiftSpeed => StatGroup.Response,
        Stat.SteeringResponse or Stat.CornerGrip or Stat.CornerSpeed => StatGroup.Cornering,
        Stat.DriftRotation or Stat.DriftControl or Stat.DriftExit => StatGroup.Cornering,
        Stat.BrakingPower or Stat.BrakeControl or Stat.BrakingStability or Stat.BrakeResponse => StatGroup.Braking,
        _ => null,
    };

    public static bool IsLowEnd(Stat stat) =>
        stat is Stat.Acceleration or Stat.LowSpeedPull or Stat.SpeedRecovery or Stat.UphillPerformance;

    /// <summary>How much of an engine part's power comes low in the range.</summary>
    public static float LowEndShare(InductionPath path) =>
        path switch { InductionPath.Supercharger => 0.7f, InductionPath.Turbo => 0.3f, _ => 0.5f };

    static void BuildResourceCarPlans()
    {
        var roster = ContentRegistry.Cars.OrderBy(car => car.Id, StringComparer.Ordinal).Select(Build).ToList();
        // Must come after all plans are packed and before the loop, because Level reads
        // groupTargets.
        groupTargets = ComputeTargets(roster);
        foreach (var plan in roster)
        {
            plan.Level();
            Cache[plan.Car!.Id] = plan;
        }
    }

    static CarUpgradePlan Build(CarDefinition car)
    {
        var plan = new CarUpgradePlan(car) { Maintenance = VehicleUpgradeCatalog.GetById(RevisionUpgradeId) };
        var traits = new Traits(car);
        // The slot pass finds engine parts only at level 1 and the path pass only from level 2, as
        // the other lists are empty. So a plan has at most 1 + 4 × 4 + 3 × 3 = 26 cells.
        for (int level = 1; level <= MaxStageIndex; level++)
        {
            for (var slot = UpgradeSlot.Engine; slot <= UpgradeSlot.Brakes; slot++)
                plan.Pack(slot, level, null, traits.PartIds(slot, level));
            for (var path = InductionPath.Natural; path <= InductionPath.Turbo; path++)
                plan.Pack(UpgradeSlot.Engine, level, path, traits.PartIds(path, level));
        }
        return plan;
    }

    void Pack(UpgradeSlot slot, int level, InductionPath? path, string?[] partIds)
    {
        Package? package = null;
        foreach (string? id in partIds)
        {
            // An id that the catalogue does not resolve is skipped. The first one that does
            // resolve heads the package, and if none does, the cell is not added.
            if (VehicleUpgradeCatalog.GetById(id) is not { } part) continue;
            if (package == null) package = new Package(part);
            else package.Absorb(part);
        }
        if (package != null) cells.Add(new Cell(slot, level, path, package));
    }

    static float[] ComputeTargets(List<CarUpgradePlan> plans)
    {
        var targets = new float[UpgradeSlots.Count * MaxStageIndex * Groups.Length];
        var samples = new int[targets.Length];
        // A package that several cars share counts once for its slot and level, so a common one
        // does not weigh more in the average.
        foreach (var cell in plans.SelectMany(plan => plan.cells).DistinctBy(cell => $"{FirstTargetOf(cell)}:{cell.Package.Signature}"))
        {
            foreach (var group in Groups)
            {
                // Packages with no gain in a group stay out of its average: totals of 6, 10 and 0
                // give a target of 8, not 5.33.
                if (cell.Package.GroupTotal(group) is not (> 0 and var total)) continue;
                targets[FirstTargetOf(cell) + (int)group] += total;
                samples[FirstTargetOf(cell) + (int)group]++;
            }
        }
        // The divisor of at least 1 leaves a group without samples at 0, which Package.Build takes
        // as no target.
        for (int index = 0; index < targets.Length; index++) targets[index] /= Math.Max(samples[index], 1);
        return targets;
    }

    /// <summary>
    /// Slot number 1 at level 2 starts at (1 × 4 + 1) × 4 = 20 and fills 20 to 23, one for each
    /// group. The path is not part of the index, so an engine level has the same targets on all
    /// three paths.
    /// </summary>
    static int FirstTargetOf(Cell cell) => ((int)cell.Slot * MaxStageIndex + cell.Level - 1) * Groups.Length;

    void Level()
    {
        foreach (var cell in cells)
        {
            float? lowEndShare = cell.Path is { } path ? LowEndShare(path) : null;
            cell.Part = cell.Package.Build(groupTargets.AsSpan(FirstTargetOf(cell), Groups.Length), lowEndShare);
        }
    }
}
