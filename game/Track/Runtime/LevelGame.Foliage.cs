using System.Runtime.InteropServices;
using Vantor.Environment;

namespace Vantor.Track;

/// <summary>Angles are 256ths of a turn, the tilt is 255ths of the style's.</summary>
[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct LevelGameTree
{
    public Vector3 position;
    public float scale;
    public byte variant, yaw, tilt, tiltDirection, shade;
}

[StructLayout(LayoutKind.Sequential, Pack = 1)]
public struct LevelGamePlant
{
    public Vector3 position;
    public float scale;
    public byte variant, yaw, tint, tilt, tiltDirection, shade;
}

// What grows beside the road and behind it.
public sealed partial class LevelGame
{
    public FoliageStyle? foliageStyle;
    public FoliageModels foliageModels;
    public FoliageCapacity foliageCapacity = new();

    /// <summary>Sector after sector. The starts have one entry a sector, and then the total.</summary>
    public LevelGameTree[] trees = [];
    public LevelGamePlant[] cover = [];
    public int[] treeStart = [], coverStart = [];
    public Bounds[] treeBounds = [], coverBounds = [];

    /// <summary>One mesh a render group.</summary>
    public Mesh[] treeCards;

    public Mountainside mountainside;
    public AboveMap aboveMap;
}
