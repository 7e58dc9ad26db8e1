namespace Vantor.Environment;

public struct FoliageSpecies
{
    public FoliageKind kind;
    public Vector2 scaleRange;
    public bool tinted, rootFade, sheds;
}

public struct FoliagePaletteEntry
{
    /// <summary>The name by which mixes ask for it. The painted variants of one plant share a name.</summary>
    public string template;
    public FoliageSpecies species;
    public TreeFieldData.Variant model;

    /// <summary>A lighter model of the plant, if it has one.</summary>
    public string light;
    public TreeFieldData.Variant lightModel;

    public readonly bool Baked => model is { mesh: not null, height: > 0f } && (light == null || lightModel.mesh != null);
}

public struct CoverSpecies
{
    public CoverKind kind;
    public Vector2 scaleRange;
    public int sizeClass;
    public bool pavement;
}

public struct FoliageCoverEntry
{
    public string template;
    public CoverSpecies species;
    public GroundPlantFieldData.Variant model;
}

/// <summary>A stretch of the roadside with a mix of its own. Side 0 is both.</summary>
public struct FoliageZone
{
    public string label;
    public int fromNode, toNode, side;
    public float fromOffset, toOffset;
    public FoliageMix mix;
}

/// <summary>A tree set by hand, beside a place on the road. Negative laterals lie on the left.</summary>
public struct LevelTree
{
    public int node;
    public float offset, lateral, scale;
    public byte variant, yaw, tilt, tiltDirection;
    public bool pinned, faceRoad;

    public readonly int Side => lateral < 0f ? -1 : 1;
    public readonly float Out => Math.Abs(lateral);
}

/// <summary>The plants that a level may use, and which mixes grow where along its road.</summary>
public sealed class LevelFoliage : Asset
{
    /// <summary>A model's index is stored in a byte.</summary>
    const int MostSnapshots = 256;

    public FoliageStyle style;
    public List<FoliagePaletteEntry> palette = [];
    public List<FoliageCoverEntry> coverPalette = [];
    public List<LevelTree> trees = [];
    public bool coverOn = true;
    public FoliageMix defaultMix;
    public List<FoliageZone> zones = [];

    TreeField.Variant[]? snapshots;
    GroundPlantField.Variant[]? coverSnapshots;

    public bool Drawable => style is { LookUsable: true } && palette.Count > 0
        && palette.All(entry => entry.Baked && (uint)entry.model.materialSet < style.drawSets.Length);

    public bool CoverDrawable => style is { CoverLookUsable: true } && coverPalette.Count > 0;
    public bool HasLights => SnapshotCount > palette.Count;
    public int SnapshotCount => palette.Count + palette.Count(entry => entry.light != null);

    public FoliagePaletteEntry Entry(int index) => palette[Math.Clamp(index, 0, palette.Count - 1)];

    public FoliageSpecies Species(int index) => Entry(index).species;

    public TreeFieldData.Variant Model(int index) => Entry(index).model;

    public string PlantName(int index) => (palette.Count == 0 ? null : Entry(index).template ?? Model(index).mesh?.Name) ?? "none";

    /// <summary>The snapshot of an entry's light model, or else the entry's own.</summary>
    public int LightVariant(int entry) =>
        palette.ElementAtOrDefault(entry).light == null ? entry : palette.Count + palette.Take(entry).Count(before => before.light != null);

    /// <summary>The palette's models, then the light ones, if they can all be drawn.</summary>
    public TreeField.Variant[]? Snapshots()
    {
        if (snapshots?.Length == SnapshotCount) return snapshots;
        if (!Drawable || SnapshotCount > MostSnapshots) return null;
        var lights = palette.Where(entry => entry.light != null).Select(entry => entry with { model = entry.lightModel });
        return snapshots = [.. palette.Concat(lights)
            .Select(entry => TreeFieldData.Snapshot(entry.model, entry.species.tinted, entry.species.rootFade)!)];
    }

    public GroundPlantField.Variant[]? CoverSnapshots()
    {
        if (coverSnapshots?.Length == coverPalette.Count) return coverSnapshots;
        if (!CoverDrawable || coverPalette.Exists(entry => entry.model.mesh == null)) return null;
        return coverSnapshots = [.. coverPalette.Select(entry => GroundPlantFieldData.Snapshot(entry.model)!)];
    }

    public void Invalidate() => (snapshots, coverSnapshots) = (null, null);
}
