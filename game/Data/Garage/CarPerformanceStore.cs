/*
 * Keeps a list of bought part ids and an induction path for each car key in the save, and derives
 * levels, stages and installed parts from them on demand. CarLoadoutKey turns a car into its key,
 * so the same model can lead to different entries as the active car, scope or authoring prefix
 * changes. Changes edit the loaded save data directly and then request a commit through Save.
 * Purchase and Convert raise UpgradePurchased, and they wait for the commit to do it.
 */
using Vantor.App;

namespace Vantor.Data;

/// <summary>
/// Records which upgrades were bought for each car, and answers what that makes of it. Prices are the callers' business.
/// </summary>
public static class CarPerformanceStore
{
    /// <summary>Raised once a purchase or a change of induction has been committed.</summary>
    public static event Action<CarDefinition> UpgradePurchased;

    /// <summary>
    /// Gives the section held by the save coordinator, so edits to its entries take effect at once
    /// for later reads, before any commit.
    /// </summary>
    public static CarPerformanceSave Load() => SaveCoordinator.Data.performance;

    public static void Save() => SaveCoordinator.RequestCommit(SaveReason.Performance);

    public static CarPerformanceEntry? GetEntry(CarPerformanceSave section, CarDefinition? car, bool create) =>
        GetEntry(section, CarLoadoutKey.For(car), create);

    public static CarPerformanceEntry? GetEntry(CarPerformanceSave section, string key, bool create)
    {
        // A null car has an empty key and gets no entry, even when create is set.
        if (string.IsNullOrEmpty(key)) return null;
        var build = section.cars.Find(entry => entry?.carId == key);
        // A new entry is added to the save data, but the caller has to call Save.
        if (build == null && create) section.cars.Add(build = new() { carId = key });
        return build;
    }

    /// <summary>
    /// Builds a new set on each call, so changing it does not touch the save. Ids are compared
    /// without regard to case.
    /// </summary>
    public static HashSet<string> GetPurchasedSet(CarDefinition? car) =>
        new(CleanIds(GetEntry(Load(), car, create: false)?.purchasedIds), StringComparer.OrdinalIgnoreCase);

    public static bool IsPurchased(CarDefinition car, string partId) => GetPurchasedSet(car).Contains(partId);

    public static void Purchase(CarDefinition car, string partId)
    {
        // Buying a part twice changes nothing and raises no event.
        if (car == null || string.IsNullOrEmpty(partId) || IsPurchased(car, partId)) return;
        // The stage has to be read before the part is added, or there would be nothing to compare
        // with afterwards.
        int stageBefore = CompletedStage(car);
        PurchasedIds(car).Add(partId);
        Save();
        int stageAfter = CompletedStage(car);
        // Listeners run after the commit, but the stages were worked out beforehand and describe
        // this purchase. Buying the last missing part of stage 2 takes the car from 1 to 2 and
        // publishes stage 2.
        SaveCoordinator.AfterCommit(() =>
        {
            UpgradePurchased?.Invoke(car);
            if (stageAfter > stageBefore) TutorialEventBus.Publish(TutorialSignals.PerformanceStageCompleted(stageAfter), car);
        });
    }

    /// <summary>
    /// Replaces the whole list, with null meaning no parts. The induction path stays, and no
    /// purchase event is raised.
    /// </summary>
    public static void SetPurchased(CarDefinition car, IEnumerable<string>? partIds)
    {
        if (car == null) return;
        EntryOf(car).purchasedIds = [.. CleanIds(partIds)];
        Save();
    }

    public static void ClearPurchases(CarDefinition car) => SetPurchased(car, null);

    /// <summary>
    /// With no entry or no usable path name in it, the car is on its factory path.
    /// </summary>
    public static InductionPath GetPath(CarDefinition? car) =>
        Ids.Named<InductionPath>(GetEntry(Load(), car, create: false)?.inductionPath) ?? CarUpgradePlan.For(car).FactoryPath;

    /// <summary>The path can be chosen freely until the first part that belongs to one is bought.</summary>
    public static bool IsPathOpen(CarDefinition car) => SlotLevel(car, UpgradeSlot.Engine) < CarUpgradePlan.FirstPathLevel;

    public static void ChoosePath(CarDefinition car, InductionPath path)
    {
        // Once an engine part that belongs to a path has been bought, the request is ignored;
        // Convert is the way to change then.
        if (car != null && IsPathOpen(car)) StorePath(car, path);
    }

    /// <summary>Moves a built engine to another path, at the level that it has reached.</summary>
    public static void Convert(CarDefinition car, InductionPath path)
    {
        var oldPath = GetPath(car);
        if (car == null || path == oldPath) return;
        var plan = CarUpgradePlan.For(car);
        // Counted on the old path before any id is removed, since the loop below takes those very
        // parts away.
        int reached = SlotLevel(car, UpgradeSlot.Engine, oldPath);
        var ids = PurchasedIds(car);
        for (int level = CarUpgradePlan.FirstPathLevel; level <= reached; level++)
        {
            // SlotLevel has just found a part at each of these levels on the old path, so there is
            // one here.
            string oldId = plan.Part(UpgradeSlot.Engine, level, oldPath)!.Id;
            // Removing comes before adding, so a part that both paths share is put back rather
            // than lost.
            ids.RemoveAll(id => CarUpgradePlan.Same(id, oldId));
            // A level for which the new path has no part is dropped. The check reads the list
            // being edited, which prevents adding an id twice.
            if (plan.Part(UpgradeSlot.Engine, level, path) is { } part && !IsPurchased(car, part.Id)) ids.Add(part.Id);
        }
        // This also requests the commit, which therefore covers the swapped parts together with
        // the path.
        StorePath(car, path);
        SaveCoordinator.AfterCommit(() => UpgradePurchased?.Invoke(car));
    }

    public static int SlotLevel(CarDefinition? car, UpgradeSlot slot) => SlotLevel(car, slot, GetPath(car));

    /// <summary>How many levels of a slot are bought, without a gap, from the first up.</summary>
    public static int SlotLevel(CarDefinition? car, UpgradeSlot slot, InductionPath path)
    {
        var (plan, purchased) = (CarUpgradePlan.For(car), GetPurchasedSet(car));
        // A level with no part in the plan ends the count just as an unbought one does.
        return LevelsThatHold(level => plan.Part(slot, level, path) is { } part && purchased.Contains(part.Id));
    }

    public static int CompletedStage(CarDefinition? car) => car == null ? 0 : CompletedStage(car, GetPurchasedSet(car), GetPath(car));

    /// <summary>For a car whose build is not in the save, such as a rival's or a ghost's.</summary>
    public static int CompletedStage(CarDefinition car, IReadOnlyList<VehicleUpgradeDefinition>? installed) =>
        car == null || installed is not { Count: > 0 }
            ? 0
            : CompletedStage(car, VehicleUpgradeResolver.IdsOf(installed), CarUpgradePlan.For(car).PathOf(installed));

    public static bool IsFullyBuilt(CarDefinition car) => CompletedStage(car) == CarUpgradePlan.MaxStageIndex;

    /// <summary>
    /// A car with stage 2 completed may buy from levels 1 to 3. Level 1 needs nothing before it.
    /// </summary>
    public static bool CanBuyLevel(CarDefinition car, int level) =>
        car != null && level is >= 1 and <= CarUpgradePlan.MaxStageIndex && CompletedStage(car) >= level - 1;

    /// <summary>The bought parts, but for engine parts of a path that the car is not on.</summary>
    public static IReadOnlyList<VehicleUpgradeDefinition> GetInstalled(CarDefinition? car)
    {
        if (GetPurchasedSet(car) is not { Count: > 0 } purchased) return [];
        var (plan, path) = (CarUpgradePlan.For(car), GetPath(car));
        // Parts come in the plan's order, not in the order of purchase, and saved ids that the
        // plan does not know are left out.
        return [.. plan.AllParts().Where(part => purchased.Contains(part.Id) && plan.FitsOn(part, path))];
    }

    /// <summary>Gives a key that has no build yet a copy of another's.</summary>
    public static bool CopyEntry(string sourceKey, string targetKey)
    {
        // An entry under the target key blocks the copy even if it lists no parts.
        bool targetIsFree = !string.IsNullOrEmpty(targetKey) && GetEntry(Load(), targetKey, create: false) == null;
        // A source without bought parts is not copied, even if it has a path stored.
        if (!targetIsFree || GetEntry(Load(), sourceKey, create: false) is not { purchasedIds.Count: > 0 } source) return false;
        // The ids go into a new list, so later purchases for one car do not show up on the other.
        Load().cars.Add(new() { carId = targetKey, purchasedIds = [.. source.purchasedIds], inductionPath = source.inductionPath });
        Save();
        return true;
    }

    public static void DeleteEntry(string key)
    {
        if (string.IsNullOrEmpty(key)) return;
        Load().cars.RemoveAll(build => build?.carId == key);
        Save();
    }

    /// <summary>
    /// A stage counts when its whole kit is present; an empty kit would count as complete.
    /// </summary>
    static int CompletedStage(CarDefinition car, HashSet<string> partIds, InductionPath path) =>
        LevelsThatHold(stage => CarUpgradePlan.For(car).KitFor(stage, path).All(part => partIds.Contains(part.Id)));

    /// <summary>
    /// Counting stops at the first failure: if 1, 2 and 4 hold, the answer is 2.
    /// </summary>
    static int LevelsThatHold(Func<int, bool> holds) => Enumerable.Range(1, CarUpgradePlan.MaxStageIndex).TakeWhile(holds).Count();

    /// <summary>
    /// Callers rule out a null car first, because its empty key would yield no entry here.
    /// </summary>
    static CarPerformanceEntry EntryOf(CarDefinition car) => GetEntry(Load(), car, create: true)!;

    /// <summary>
    /// A missing list is created inside the entry itself, so that what callers add reaches the
    /// save.
    /// </summary>
    static List<string> PurchasedIds(CarDefinition car) => EntryOf(car).purchasedIds ??= [];

    /// <summary>
    /// Drops blanks and repeats, keeping the first spelling: "Turbo", "" and "turbo" leave "Turbo".
    /// </summary>
    static IEnumerable<string> CleanIds(IEnumerable<string>? ids) =>
        ids?.Where(id => !string.IsNullOrEmpty(id)).Distinct(StringComparer.OrdinalIgnoreCase) ?? [];

    static void StorePath(CarDefinition car, InductionPath path)
    {
        // The path is saved by name and GetPath looks it up by name, so renaming a member of
        // InductionPath affects existing saves.
        EntryOf(car).inductionPath = path.ToString();
        Save();
    }
}
