namespace Vantor.Bakery.Levels;

/// <summary>The look of one kind of overhead wire.</summary>
public struct WireTier
{
    public string name;
    public Material material;
    public float halfWidth;
    public float sagPerMetre;    // sag in the middle per metre of span
}

/// <summary>One wire from a slot of a pole to a slot of the next.</summary>
public struct WireRun
{
    public string fromSlot, toSlot;
    public int tier;
}

/// <summary>The wires that hang between neighbouring poles of a line.</summary>
public struct WireSet
{
    public string name;
    public WireRun[] wires;
    public float maxSpan;
}

/// <summary>How roadside objects follow the road of one level, which wires hang between them and what they are drawn with.</summary>
public sealed class PlacementStyle : Asset
{
    public PlacementCatalog catalog;
    public PlacementRule[] rules = [];
    public WireTier[] wireTiers = [];
    public WireSet[] wireSets = [];
    public float wireChordError = 0.03f;     // metres by which a straight piece may miss the sagging curve
    public Material[] palette = [];          // a piece whose material is missing here is not drawn
    public Material lampPool, lampFlare;
    public int nextRuleId = 1;

    /// <summary>Tiers that share a material share a submesh.</summary>
    public int WireSubCount => FirstTiers().Count();

    public int PaletteIndex(Material material) => material == null ? -1 : Array.IndexOf(palette, material);

    public bool FirstOfMaterial(int tier) => FirstTierLike(tier) == tier;

    public int WireSub(int tier) => Enumerable.Range(0, FirstTierLike(tier)).Count(FirstOfMaterial);

    public Material WireMaterial(int submesh) => FirstTiers().Select(tier => wireTiers[tier].material).ElementAtOrDefault(submesh);

    IEnumerable<int> FirstTiers() => Enumerable.Range(0, wireTiers.Length).Where(FirstOfMaterial);

    int FirstTierLike(int tier) => Array.FindIndex(wireTiers, other => other.material == wireTiers[tier].material);
}
