using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>The meshes of one sector, each with the hash of the inputs it was made from.</summary>
public sealed class SectorBuild
{
    /// <summary>The sector's name across edits.</summary>
    public int startNodeId;

    /// <summary>By <see cref="SectorPart"/>.</summary>
    public Mesh[] parts = new Mesh[LevelVisibility.TargetsPerSector];
    public RibbonBake[] ribbons = [new(), new()];
    public float alongStart, alongEnd;
    public uint roadHash;
    public Mesh edges, structures, ground, paint, placements, frontage, faces;

    /// <summary>Made anew by every bake; none in most sectors.</summary>
    public Mesh openWater;

    public uint edgeHash, structureHash, groundHash, paintHash, placementHash, frontageHash, faceHash;
    public uint[] placeholderHashes = new uint[2];
    public uint[] ribbonGaps = new uint[2];

    public RibbonBake Ribbon(int side)
    {
        if (ribbons is not { Length: 2 }) ribbons = [new(), new()];
        return ribbons[Sides.Index(side)];
    }

    public ref uint RibbonGap(int side)
    {
        if (ribbonGaps is not { Length: 2 }) ribbonGaps = new uint[2];
        return ref ribbonGaps[Sides.Index(side)];
    }
}

/// <summary>One side's ribbons as baked: where each layer's texture starts and ends, and the material of each sub-mesh.</summary>
public sealed class RibbonBake
{
    public bool baked;
    public uint inputHash;
    public float[] uStart = [], uEnd = [];
    public Material[] materials = [];
}
