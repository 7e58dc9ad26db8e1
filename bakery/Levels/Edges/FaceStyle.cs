namespace Vantor.Bakery.Levels;

/// <summary>How a cut slope is dressed: not at all, with a ribbed frame, or with a plain sheet.</summary>
public enum FaceKind { Plain, Frame, Concrete }

/// <summary>What fills the cells of a frame.</summary>
public enum FaceInfill { Concrete, Ground, Planted }

/// <summary>One way to dress a cut slope. Lengths are metres; a size left at 0 takes its usual value.</summary>
public sealed class FaceTreatment
{
    public string name;
    public FaceKind kind;
    public float runShare;       // horizontal run per metre of height
    public bool covers;          // the ground behind the dressing need not be built
    public Material ribs, infill, sheet;
    public float cellWidth, cellHeight, ribWidth, ribDepth, edgeBeam;
    public FaceInfill infillKind;
    public float backingDepth;
    public bool mossAtlas;
    public float cellPlantShare;
}

/// <summary>The treatments that a level's cut slopes choose from.</summary>
public sealed class FaceStyle : Asset
{
    public FaceTreatment[] treatments = [];
    public int defaultTreatment;

    /// <summary>Lists each material once, in the submesh order of the slope face mesh.</summary>
    public void Materials(List<Material> into)
    {
        into.Clear();
        foreach (var treatment in treatments)
        {
            if (treatment.kind == FaceKind.Concrete) Add(into, treatment.sheet);
            if (treatment.kind != FaceKind.Frame) continue;
            Add(into, treatment.ribs);
            Add(into, treatment.infill);
        }
    }

    /// <summary>Plants take root in the cells of a frame, unless those are concrete too, and nowhere else on a dressed slope.</summary>
    public bool Grows(Material material) =>
        treatments.Any(t => t.kind == FaceKind.Frame && t.infill == material && t.infillKind != FaceInfill.Concrete);

    public static void Add(List<Material> into, Material material)
    {
        if (material != null && !into.Contains(material)) into.Add(material);
    }
}
