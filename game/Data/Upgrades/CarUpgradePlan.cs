/*
 * Answers what a car can buy, what a stage contains and where a part belongs. For is the way in:
 * its first call builds and levels the whole roster, and later calls read the Cache. A plan is a
 * flat list of cells, and the queries filter it by level, slot and induction path, where a cell
 * without a path fits all of them. Cache and groupTargets are shared by all plans and last until
 * GameLoop.Resetting clears them.
 */
namespace Vantor.Data;

/// <summary>
/// One car's upgrade ladder: five slots of four levels, where level N of every slot makes the kit of stage N.
/// From its second level on, the engine has one part for each induction path.
/// </summary>
public sealed partial class CarUpgradePlan
{
    public const int MaxStageIndex = 4;
    public const int FirstPathLevel = 2;
    public const string RevisionUpgradeId = "revision";

    /// <summary>
    /// Keyed by car id. Plans for a null car are not kept here.
    /// </summary>
    static readonly Dictionary<string, CarUpgradePlan> Cache = [];

    /// <summary>The filled cells by level; within one, the slots come before the engine's paths.</summary>
    readonly List<Cell> cells = [];

    static CarUpgradePlan() => GameLoop.Resetting += static () =>
    {
        // Must run before Cache.Clear, which drops the plans through which these parts are
        // reached.
        foreach (var cell in Cache.Values.SelectMany(plan => plan.cells))
        {
            // Package.Build can hand back the catalogue's own headline, so a part is destroyed
            // only if it carries a resolved sound modifier.
            if (cell.Part.HasResolvedForcedInductionAudioModifier) cell.Part.DestroyNow();
        }
        Cache.Clear();
        // Null is the sign for For to build the roster again on its next call.
        groupTargets = null;
    };

    CarUpgradePlan(CarDefinition? car)
    {
        Car = car;
        FactoryPath = UpgradeSlots.PathOf(VehicleTraitResolver.FactoryInduction(car));
    }

    public CarDefinition? Car { get; }
    public InductionPath FactoryPath { get; }
    public VehicleUpgradeDefinition? Maintenance { get; set; }

    public static CarUpgradePlan For(CarDefinition? car)
    {
        // Without a car the plan has no cells and no maintenance part, so its kits are empty.
        if (car == null) return new(null);
        // The whole roster is needed even for one car, because the targets are averages over it.
        if (groupTargets == null) BuildResourceCarPlans();
        if (Cache.TryGetValue(car.Id, out var plan)) return plan;
        // A car outside the roster is levelled to the existing targets and does not change them.
        plan = Build(car);
        plan.Level();
        return Cache[car.Id] = plan;
    }

    public static bool Same(string? a, string? b) => Ids.SameIgnoringCase(a, b);

    public static bool IsMaintenance(VehicleUpgradeDefinition part) => Same(part?.Id, RevisionUpgradeId);

    public static string StageName(int stage) =>
        stage switch { 0 => "STOCK", 1 => "STREET TUNE", 2 => "MOUNTAIN TUNE", 3 => "RACING TUNE", _ => "FULL SPEC" };

    public static string StageBadge(int stage) =>
        stage switch { < 1 => "STOCK", 1 => "STAGE I", 2 => "STAGE II", 3 => "STAGE III", _ => "FULL SPEC" };

    /// <summary>
    /// Stages 0 and 4 have the same badge and name, so the text appears once; stage 2 gives "STAGE
    /// II · MOUNTAIN TUNE".
    /// </summary>
    public static string StageTitle(int stage) =>
        StageBadge(stage) == StageName(stage) ? StageBadge(stage) : $"{StageBadge(stage)} · {StageName(stage)}";

    /// <summary>
    /// At engine level 1 the path makes no difference, since that cell has none. Null if the cell
    /// was not filled.
    /// </summary>
    public VehicleUpgradeDefinition? Part(UpgradeSlot slot, int level, InductionPath path) =>
        cells.Find(cell => cell.Slot == slot && cell.Level == level && cell.IsOn(path))?.Part;

    public IReadOnlyList<VehicleUpgradeDefinition> KitFor(int stage) => KitFor(stage, FactoryPath);

    /// <summary>
    /// The sort is needed because engine cells with a path are stored after the other slots of
    /// their level; it brings the engine back to the front.
    /// </summary>
    public IReadOnlyList<VehicleUpgradeDefinition> KitFor(int stage, InductionPath path) =>
        [.. cells.Where(cell => cell.Level == stage && cell.IsOn(path)).OrderBy(cell => (int)cell.Slot).Select(cell => cell.Part)];

    public IReadOnlyList<VehicleUpgradeDefinition> InstalledAt(int stage) => InstalledAt(stage, FactoryPath);

    /// <summary>
    /// Adds up the kits from level 1 to the stage, since a stage includes those below it. With all
    /// cells filled, stage 2 gives the maintenance part and 5 + 5 others. Stages above 4 count as
    /// 4, and stage 0 leaves out even the maintenance part.
    /// </summary>
    public IReadOnlyList<VehicleUpgradeDefinition> InstalledAt(int stage, InductionPath path) => stage <= 0
        ? []
        : [.. AfterMaintenance(Enumerable.Range(1, Math.Min(stage, MaxStageIndex)).SelectMany(level => KitFor(level, path)))];

    public IReadOnlyList<VehicleUpgradeDefinition> FullBuild() => FullBuild(FactoryPath);

    public IReadOnlyList<VehicleUpgradeDefinition> FullBuild(InductionPath path) => InstalledAt(MaxStageIndex, path);

    /// <summary>Every part that the car can have, on any path.</summary>
    public IEnumerable<VehicleUpgradeDefinition> AllParts() => AfterMaintenance(cells.Select(cell => cell.Part));

    /// <summary>Where a part sits in the ladder. The maintenance part sits at level 0.</summary>
    public bool TryLocate(string partId, out UpgradeSlot slot, out int level, out InductionPath path)
    {
        (slot, level, path) = (UpgradeSlot.Engine, 0, FactoryPath);
        if (string.IsNullOrEmpty(partId)) return false;
        // The maintenance part is in no cell, so it must be checked before CellOf; it keeps the
        // defaults set above.
        if (Same(Maintenance?.Id, partId)) return true;
        if (CellOf(partId) is not { } cell) return false;
        (slot, level, path) = (cell.Slot, cell.Level, cell.Path ?? FactoryPath);
        return true;
    }

    public InductionPath PathOf(IReadOnlyList<VehicleUpgradeDefinition> installed) => ChosenPath(installed) ?? FactoryPath;

    /// <summary>
    /// Without a chosen path this asks for the factory induction itself and does not go through
    /// FactoryPath.
    /// </summary>
    public CarInductionType InductionOf(IReadOnlyList<VehicleUpgradeDefinition> installed) =>
        ChosenPath(installed) is { } path ? UpgradeSlots.InductionOf(path) : VehicleTraitResolver.FactoryInduction(Car);

    /// <summary>False only for an engine part of another path.</summary>
    internal bool FitsOn(VehicleUpgradeDefinition part, InductionPath path) => CellOf(part.Id)?.IsOn(path) ?? true;

    /// <summary>
    /// The first installed part with a path decides. Null if the list is null or holds only parts
    /// shared by the paths.
    /// </summary>
    InductionPath? ChosenPath(IReadOnlyList<VehicleUpgradeDefinition> installed) =>
        installed?.Select(part => CellOf(part?.Id)?.Path).FirstOrDefault(path => path != null);

    /// <summary>
    /// Compares with the part that stands for each cell, not with those absorbed into its package.
    /// FitsOn takes a part not found here as fitting.
    /// </summary>
    Cell? CellOf(string? partId) => cells.Find(cell => Same(cell.Part.Id, partId));

    IEnumerable<VehicleUpgradeDefinition> AfterMaintenance(IEnumerable<VehicleUpgradeDefinition> parts) =>
        Maintenance == null ? parts : parts.Prepend(Maintenance);

    /// <summary>One purchase of the ladder. Only the engine's upper levels have a path.</summary>
    sealed class Cell(UpgradeSlot slot, int level, InductionPath? path, Package package)
    {
        public readonly UpgradeSlot Slot = slot;
        public readonly int Level = level;
        public readonly InductionPath? Path = path;
        public readonly Package Package = package;
        /// <summary>
        /// Starts as the headline and is replaced by Level. Cell has to be a class for that, so
        /// that the change reaches the one in the list.
        /// </summary>
        public VehicleUpgradeDefinition Part = package.Headline;

        /// <summary>
        /// No path means that the cell is shared, so it fits whichever path is wanted.
        /// </summary>
        public bool IsOn(InductionPath wanted) => Path == null || Path == wanted;
    }
}
