using Vantor.Rendering;
using Part = Vantor.Track.LevelGame.Part;

namespace Vantor.Track;

// Which material draws which part. It changes with the lamps and with the headlights.
public sealed partial class LevelRenderer
{
    const string HeadlightOnlyTag = "VantorHeadlightOnly";

    /// <summary>
    /// Stands in when the level has no wall material. Leave it empty: the walls are tall planes that only block the view.
    /// </summary>
    [Authored] public Material wallMaterial;

    [Authored] public Material wallDebugMaterial;
    [Authored] public bool wallDebug;

    Material[] placedBeam = [];
    Material[]? placedNoBeam;
    bool appliedDebug, placementBeam;

    /// <summary>The light of tunnels, galleries and street lamps, and that of the street lamps alone.</summary>
    Material[] glow = [], lampsAlone = [];

    static bool BeamsAreOn => VantorHeadlightManager.BeamCount >= 1;

    public void ApplyMaterials()
    {
        ApplyLights();
        if (!IsBound) return;
        appliedDebug = wallDebug;
        if (sectorViews != null) ApplyPreviewMaterials();
        placedBeam = !lampsLit && level.placementsUnlit.Length > 0 ? level.placementsUnlit : level.placements;
        placedNoBeam = placedBeam is [.., { } last] && IsHeadlightOnly(last) ? WithoutHalos(placedBeam) : null;
        placementBeam = BeamsAreOn;
        glow = lampsLit ? level.glow : [.. level.glow.Take(TunnelGlowSubs)];
        lampsAlone = [.. new Material[TunnelGlowSubs], .. glow.Skip(TunnelGlowSubs)];
        foreach (var part in Enum.GetValues<Part>()) SetMaterials(part, MaterialsOf(part));
    }

    /// <summary>Reflector halos are drawn only while some headlight could light them.</summary>
    void FollowHeadlights()
    {
        if (placedNoBeam == null || placementBeam == BeamsAreOn) return;
        placementBeam = BeamsAreOn;
        SetMaterials(Part.PlacementsNear, MaterialsOf(Part.PlacementsNear));
        SetMaterials(Part.Placements, MaterialsOf(Part.Placements));
    }

    static bool IsHeadlightOnly(Material material) =>
        string.Equals(material.Tag(HeadlightOnlyTag), "True", StringComparison.OrdinalIgnoreCase);

    // Only the last slot holds the halos: the one before it belongs to the palette, whose things must stay by day.
    static Material[] WithoutHalos(Material[] placed) => placed[..^1];

    Material[] MaterialsOf(Part part) => part switch
    {
        Part.Asphalt => [level.asphalt],
        Part.Overlays => level.overlays,
        Part.Ribbons => level.ribbons,
        Part.Walls => [(wallDebug ? wallDebugMaterial : null) ?? level.wall ?? wallMaterial],
        Part.Structures => level.structures,
        Part.Retaining => level.retaining,
        Part.Trim => level.trim,
        Part.Fences => level.fences,
        Part.Bores => level.bores,
        Part.Props => level.props,
        Part.Glow => glow,
        Part.Ground => [level.ground, level.groundPaint ?? level.ground],
        Part.Water => [level.water, .. level.waterKinds],
        Part.PlacementsNear or Part.Placements => placementBeam ? placedBeam : placedNoBeam ?? placedBeam,
        Part.Wires => level.wires,
        Part.Pads => [level.pads ?? level.ground],
        _ => level.faces,
    };

    void SetMaterials(Part part, Material[] materials)
    {
        for (int group = 0; group < GroupCount; group++) GroupRenderer(group, part).Materials = materials;
    }
}
