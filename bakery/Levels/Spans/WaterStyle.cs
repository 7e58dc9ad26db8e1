namespace Vantor.Bakery.Levels;

/// <summary>One kind of water, such as a still lake or a river.</summary>
public struct WaterKind
{
    public const float MinShore = 6f;

    public string name;
    public Material material;
    public float shoreWidth, depth, deepAfter;
    public bool still;
    public Color debugColour;
}

/// <summary>The kinds of water that a level may use.</summary>
public sealed class WaterStyle : Asset
{
    public WaterKind[] kinds = [];

    /// <summary>The material of a view's floor that shows the level's n-th body of water, counted from 1.</summary>
    public static Material FloorMaterial(LevelData data, int floorWater)
    {
        if (floorWater < 1 || data?.waters == null || data.waters.Count < floorWater) return null;
        if (data.waterStyle?.kinds is not { Length: > 0 } kinds) return null;
        return kinds[Math.Clamp(data.waters[floorWater - 1].kind, 0, kinds.Length - 1)].material;
    }
}
