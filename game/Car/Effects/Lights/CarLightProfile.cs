/*
 * Holds the lamp data of a car as public fields, with properties over them for reading and for
 * limited writing. Code that has an island id, such as the flare emitter's set-up, gets the lamp
 * through FindIsland. The edge overrides are clamped in their setters only, so a value written
 * straight to a field is kept as it is.
 */
namespace Vantor.Car.Effects;

/// <summary>All lamps of one car: an island for each lamp assembly, and the kind of bulb in its headlights.</summary>
public sealed class CarLightProfile : Asset
{
    public const int CurrentVersion = 25;

    public int version = CurrentVersion;
    public string sourceCarGuid;
    public List<CarLightIsland> islands = [];
    public List<CarLightSourceRenderer> sourceRenderers = [];
    public bool overrideEdgeSettings;
    public float edgeThicknessOverride = 0.005f;
    public float edgeDarknessOverride = 0.75f;
    public HeadlightBulb headlightBulb;

    public int Version => version;
    public string SourceCarGuid => sourceCarGuid;
    public IReadOnlyList<CarLightIsland> Islands => islands;
    public IReadOnlyList<CarLightSourceRenderer> SourceRenderers => sourceRenderers;
    public bool IsMigrated => islands is { Count: > 0 };
    public bool OverrideEdgeSettings { get => overrideEdgeSettings; set => overrideEdgeSettings = value; }
    public HeadlightBulb HeadlightBulb { get => headlightBulb; set => headlightBulb = value; }
    public float EdgeDarknessOverride { get => edgeDarknessOverride; set => edgeDarknessOverride = Maths.Clamp01(value); }

    /// <summary>
    /// The lens mask cannot tell distances beyond the encoding range, so 0.08 is stored as 0.05.
    /// </summary>
    public float EdgeThicknessOverride
    {
        get => edgeThicknessOverride;
        set => edgeThicknessOverride = Maths.Clamp(value, 0, CarLightSurfaceSettings.EdgeDistanceEncodingRange);
    }

    /// <summary>
    /// Goes through the list in order, so the first of two islands with the same id wins. Null
    /// entries are skipped, and an unknown id gives null.
    /// </summary>
    public CarLightIsland? FindIsland(string id)
    {
        if (islands == null) return null;
        foreach (var island in islands)
        {
            if (island != null && island.id == id) return island;
        }
        return null;
    }
}

/// <summary>For authoring: a renderer out of which lamps were cut.</summary>
public sealed class CarLightSourceRenderer
{
    public string rendererPath;
    public Mesh sourceMesh, bodyMesh;
    public List<int> removedSubMeshes = [];
}
