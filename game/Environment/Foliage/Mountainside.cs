using Vantor.Track;

namespace Vantor.Environment;

/// <summary>The wooded land round a level's road, out to the far ranges, in tiles.</summary>
public sealed class Mountainside
{
    /// <summary>One of each for every tile.</summary>
    public Mesh[] ground = [], groves = [];
    public Material groundMaterial, groveMaterial;

    /// <summary>Drawn while the look has lit windows.</summary>
    public Mesh hamlets;
    public Material hamletMaterial;

    /// <summary>What each cell of the road sees over the land: the tiles' ground, then their groves, then the sectors' trees.</summary>
    public LevelVisibility sight;

    public int GroveTarget(int tile) => ground.Length + tile;

    public int SectorTarget(int sector) => 2 * ground.Length + sector;
}
