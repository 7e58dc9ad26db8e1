/*
 * Loads the parts on first use, keeps them sorted, and builds the id index from that sorted list
 * when an id is first looked up. Both caches last until ClearCache, which also runs when the game
 * loop resets.
 */
namespace Vantor.Data;

/// <summary>All performance parts. Their ids are compared ignoring case.</summary>
public static class VehicleUpgradeCatalog
{
    const string ResourcePath = "Upgrades";

    static VehicleUpgradeDefinition[]? all;
    static Dictionary<string, VehicleUpgradeDefinition>? byId;

    static VehicleUpgradeCatalog() => GameLoop.Resetting += ClearCache;

    public static IReadOnlyList<VehicleUpgradeDefinition> All =>
        all ??= InListOrder(Assets.LoadAll<VehicleUpgradeDefinition>(ResourcePath));

    public static VehicleUpgradeDefinition? GetById(string? id)
    {
        if (string.IsNullOrWhiteSpace(id)) return null;
        if (byId == null)
        {
            byId = new(StringComparer.OrdinalIgnoreCase);
            // When ids repeat, the first in list order wins: the lowest minimum stage, then the
            // name.
            foreach (var part in All) byId.TryAdd(part.Id, part);
        }
        return byId.GetValueOrDefault(id);
    }

    public static IEnumerable<VehicleUpgradeDefinition> GetPool(VehicleUpgradeStage stage, VehicleUpgradeCompatibility traits) =>
        All.Where(part => part.IsAvailableAt(stage) && part.IsCompatibleWith(traits));

    /// <summary>
    /// The two go together, or the index would keep handing out parts of the old list.
    /// </summary>
    public static void ClearCache() => (all, byId) = (null, null);

    internal static VehicleUpgradeDefinition[] InListOrder(IEnumerable<VehicleUpgradeDefinition> parts) =>
        [.. parts.OrderBy(part => (int)part.MinimumStage).ThenBy(part => part.DisplayName, StringComparer.Ordinal)];
}
