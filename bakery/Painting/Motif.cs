namespace Vantor.Bakery.Painting;

public enum MotifKind
{
    Conifer, Pine, Broadleaf, Bamboo, Bush, Rock, Grove, ForestEdge,
    Grass, Pampas, Fern, Flowers, Litter,
    Cumulus, Streaks, CloudBank,
    Town, TownLights,
}

/// <summary>One entry of an atlas text: what is painted, how large, and in how many variants.</summary>
public sealed class Motif
{
    public string name = "";
    public MotifKind kind;
    public int width = 256, height = 256, count = 1, seed = 1;

    /// <summary>The bare share of a tree's height, from the first variant to the last. For litter, the share of its leaves.</summary>
    public Vector2 trunk = new(0.1f);

    /// <summary>How far a broadleaf tree's trunk reaches into the crown before it parts, as a share of the tree's height.</summary>
    public float stem = 0.06f;

    /// <summary>Dark scars across the bark of that trunk.</summary>
    public int scars;

    /// <summary>Skirts of a conifer, clumps of a crown, trees of a grove, blades of grass, fallen leaves, heaps of a cloud.</summary>
    public int parts = 12;

    /// <summary>The length of a leaf as a share of the plant's height.</summary>
    public float leaf = 0.035f;

    /// <summary>The share of broadleaf trees in a grove or a forest edge, and of trees in place of houses in a village.</summary>
    public float leafy;
}
