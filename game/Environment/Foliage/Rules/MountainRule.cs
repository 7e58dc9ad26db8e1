namespace Vantor.Environment;

/// <summary>The land behind the roadside: its shape in metres, how much of it is open, and its colours.</summary>
public sealed class MountainRule
{
    /// <summary>Of the land, and of the lights of its hamlets; without that one there are none.</summary>
    public Material material, hamlets;

    /// <summary>How high it climbs behind a bank, and how deep it falls behind a drop.</summary>
    public float rise = 200f, fall = 190f;

    /// <summary>The height of spurs over their gullies, and of the mountains across the valley.</summary>
    public float spurs = 70f, ranges = 320f;

    /// <summary>Roughly the shares of meadow and of bare rock.</summary>
    public float clearings = 0.15f, crags = 0.1f;

    /// <summary>The share of a drop side along which no crown rises above the road.</summary>
    public float windows = 0.5f;

    /// <summary>What stands on bare rock, and the card material of all that grows here.</summary>
    public FoliageMix.Plant[] rocks = [];
    public Material groves;

    public Color meadow = Color.FromRgb(0x7FAE58), stone = Color.FromRgb(0x9A968C);
}
