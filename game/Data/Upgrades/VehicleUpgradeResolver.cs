namespace Vantor.Data;

/// <summary>What a list of installed parts adds up to.</summary>
public static class VehicleUpgradeResolver
{
    public static VehicleUpgradeStatBlock Resolve(IEnumerable<VehicleUpgradeDefinition> installed)
    {
        var block = new VehicleUpgradeStatBlock();
        foreach (var part in Distinct(installed))
        {
            foreach (var modifier in part.Modifiers) block.Add(modifier);
        }
        return block;
    }

    /// <summary>The parts to list for the player: of each family only the one that replaced the others.</summary>
    public static VehicleUpgradeDefinition[] ResolveVisibleParts(IEnumerable<VehicleUpgradeDefinition> installed) =>
        VehicleUpgradeCatalog.InListOrder(Present(installed)
            .GroupBy(part => part.FamilyId, StringComparer.OrdinalIgnoreCase)
            .Select(family => family.MaxBy(part => (part.MinimumStage, part.MaximumStage))!));

    /// <summary>Each part once, in the order of the list.</summary>
    public static IEnumerable<VehicleUpgradeDefinition> Distinct(IEnumerable<VehicleUpgradeDefinition> installed) =>
        Present(installed).DistinctBy(part => part.Id, StringComparer.OrdinalIgnoreCase);

    internal static HashSet<string> IdsOf(IEnumerable<VehicleUpgradeDefinition> installed) =>
        Present(installed).Select(part => part.Id).ToHashSet(StringComparer.OrdinalIgnoreCase);

    static IEnumerable<VehicleUpgradeDefinition> Present(IEnumerable<VehicleUpgradeDefinition>? parts) =>
        parts?.Where(part => part != null) ?? [];
}
