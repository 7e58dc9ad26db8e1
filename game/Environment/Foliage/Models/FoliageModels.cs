namespace Vantor.Environment;

/// <summary>The plant models that a baked level uses. Those that it does not use are stored empty, so that the indices stand.</summary>
public sealed class FoliageModels : Asset
{
    public TreeField.Variant[] trees = [];
    public GroundPlantField.Variant[] cover = [];
    public int usedTrees, usedCover;

    bool restored;

    public long Bytes => trees.Sum(tree => tree.trunk.Bytes + tree.canopy.Bytes + 8L * (tree.hull?.Length ?? 0))
        + cover.Sum(plant => plant.part.Bytes + (plant.farPart?.Bytes ?? 0));

    public void Store(TreeField.Variant[] treeModels, bool[] treeUsed, GroundPlantField.Variant[] coverModels, bool[] coverUsed)
    {
        trees = Keep(treeModels, treeUsed, out usedTrees);
        cover = Keep(coverModels ?? [], coverUsed ?? [], out usedCover);
        restored = true;
    }

    /// <summary>A hull or a far part that holds nothing counts as none.</summary>
    public void Restore()
    {
        if (restored) return;
        restored = true;
        foreach (var tree in trees.Where(tree => tree.hull is { Length: < 3 })) tree.hull = null;
        foreach (var plant in cover.Where(plant => plant.farPart is { positions: [] })) plant.farPart = null;
    }

    public TreeField.Variant[]? Trees()
    {
        Restore();
        return trees.Length > 0 ? trees : null;
    }

    public GroundPlantField.Variant[]? Cover()
    {
        Restore();
        return cover.Length > 0 ? cover : null;
    }

    static T[] Keep<T>(T[] models, bool[] used, out int count) where T : new()
    {
        count = used.Take(models.Length).Count(flag => flag);
        return [.. models.Select((model, index) => used.ElementAtOrDefault(index) ? model : new T())];
    }
}
