/*
 * Keeps the authored form of a tree field and turns it into the TreeField that the game draws.
 * CreateField checks the data, asks the materials how each model is to be coloured and faded, and
 * has Snapshot copy every mesh. Beside that stand the baked draw groups, which are valid only
 * while drawSourceHash equals a fresh DrawSourceHash over the materials. Material set 0 is the
 * main pair of materials, and higher numbers lead into extraMaterialSets.
 */
namespace Vantor.Environment;

/// <summary>
/// A field of trees as it is authored: packed placements, models that are still meshes, and the materials that draw them.
/// </summary>
public sealed partial class TreeFieldData : Asset
{
    public enum ImpostorMode { SingleView, FourCardinal }

    public struct MaterialSet
    {
        public Material trunk, canopy;
    }

    public struct Variant
    {
        /// <summary>
        /// Without a mesh here Snapshot gives null, and CreateField then refuses the whole field.
        /// </summary>
        public Mesh mesh;

        /// <summary>Every other sub-mesh is canopy.</summary>
        public int trunkSubmesh;
        public float height, width, depth;
        public Rect impostorUv;
        public ImpostorMode impostorMode;
        public Vector2[] impostorHull;
        public int materialSet;
        public Color32 leafColour, barkColour;
    }

    /// <summary>How one material set is drawn within a draw group that it shares with others.</summary>
    public struct DrawSet
    {
        /// <summary>
        /// The place in both drawTrunkMaterials and drawCanopyMaterials.
        /// </summary>
        public int group;
        public Color trunkColor, canopyColor;
        public float trunkAo, canopyAo;
        public bool trunkRootBlend, canopyRootBlend;
        public Rect canopyRect;
    }

    static readonly ShaderId RootBlendId = "_RootBlend", BaseMapId = "_BaseMap";
    /// <summary>
    /// Only red, green and blue are hashed, so a change of alpha leaves MaterialHash as it was.
    /// </summary>
    static readonly ShaderId[] HashedColours = ["_BaseColor", "_GroundColor", "_CentreAlbedo"];
    /// <summary>
    /// The order counts: moving, adding or removing a name changes the hash of materials that have
    /// the property, and draw groups baked from them then no longer match.
    /// </summary>
    static readonly ShaderId[] HashedNumbers =
    [
        "_AoStrength", "_Cutoff", "_EdgeSoftness", "_BackFaceNormal", "_RootBlend", "_RootBlendTop", "_RootBlendRange",
        "_CentreSolidTop", "_CentreGrow",
    ];

    public Material trunkMaterial, canopyMaterial, impostorMaterial;
    public MaterialSet[] extraMaterialSets = [];
    public Material[] drawTrunkMaterials = [], drawCanopyMaterials = [];
    /// <summary>
    /// One entry for each material set, in the order of the set numbers.
    /// </summary>
    public DrawSet[] drawSets = [];
    public int drawSourceHash;
    public Variant[] variants = [];
    public byte[] packed = [];
    public ushort[] stretches = [];
    public int count;
    public float scaleMin = 1f, scaleMax = 1f, detailBandWidth = 70f, silhouetteDistance = 250f;

    public int MaterialSetCount => extraMaterialSets.Length + 1;
    /// <summary>
    /// The bytes may run longer than needed but not shorter: 100 placements need at least 1800.
    /// </summary>
    public bool IsUsable => count > 0 && packed.Length >= count * PackedField.BytesPerPlacement && variants.Length > 0;

    /// <summary>The baked draw groups are whole and were made from the materials as they are now.</summary>
    public bool DrawGroupsValid => drawSets.Length == MaterialSetCount && drawSourceHash == DrawSourceHash()
        && drawSets.All(set => drawTrunkMaterials.ElementAtOrDefault(set.group) != null
            && drawCanopyMaterials.ElementAtOrDefault(set.group) != null);

    /// <summary>
    /// Numbers outside the extra sets fall back to the main material. With two extra sets, 1 and 2
    /// give the first and second of them, while 0, 3 and -1 give the main one.
    /// </summary>
    public Material TrunkOf(int set) => set >= 1 && set < MaterialSetCount ? extraMaterialSets[set - 1].trunk : trunkMaterial;

    public Material CanopyOf(int set) => set >= 1 && set < MaterialSetCount ? extraMaterialSets[set - 1].canopy : canopyMaterial;

    public int DrawSourceHash() =>
        Enumerable.Range(0, MaterialSetCount)
            .Aggregate(23, (hash, set) => hash * 961 + MaterialHash(TrunkOf(set)) * 31 + MaterialHash(CanopyOf(set)));

    /// <summary>
    /// Null if the data is unusable or any model lacks its mesh. The new field shares the packed
    /// and stretches arrays with this asset, so later writes to them show in it.
    /// </summary>
    public TreeField? CreateField()
    {
        if (!IsUsable) return null;
        var models = Array.ConvertAll(variants, variant =>
        {
            Material trunk = TrunkOf(variant.materialSet), canopy = CanopyOf(variant.materialSet);
            // Tinting needs both materials to read vertex colours, whereas one blending material
            // is enough for the root fade.
            return Snapshot(variant, ReadsVertexColour(trunk) && ReadsVertexColour(canopy), BlendsRoot(trunk) || BlendsRoot(canopy));
        });
        // Placements name their model by index, so a missing one cannot just be left out: those
        // after it would move down a place.
        return models.Contains(null) ? null : new TreeField(packed, count, models!, scaleMin, scaleMax, stretches);
    }

    /// <summary>
    /// The space that ends the prefix is part of the match.
    /// </summary>
    public static bool ReadsVertexColour(Material material) =>
        material != null && material.Shader.Name.StartsWith("Vantor/Vegetation ", StringComparison.Ordinal);

    public static bool BlendsRoot(Material material) =>
        material != null && material.Has(RootBlendId) && material.Properties.GetFloat(RootBlendId) > 0f;

    /// <summary>
    /// The built-in string hash differs from run to run, which would spoil a comparison with the
    /// kept drawSourceHash. Here "a" is always 5381 * 33 + 97 = 177670.
    /// </summary>
    public static int StableHash(string text) => text.Aggregate(5381, (hash, letter) => hash * 33 + letter);

    /// <summary>Changes with anything of a material that a draw group takes over.</summary>
    public static int MaterialHash(Material material)
    {
        // Textures here are never tiled or shifted; this is what a scale of one adds.
        const int Untiled = 1000 + 7000;
        if (material == null) return 0;
        var colours = HashedColours.Where(material.Has).Select(material.Properties.GetColor)
            .SelectMany(colour => new[] { colour.R, colour.G, colour.B });
        // Properties that the material lacks are skipped, not counted as zero. Values are rounded
        // to thousandths, so 0.5 enters as 500 and smaller differences may not show.
        int hash = colours.Concat(HashedNumbers.Where(material.Has).Select(material.Properties.GetFloat))
            .Aggregate(StableHash(material.Shader.Name), (sum, value) => sum * 31 + Maths.RoundToInt(value * 1000f));
        if (!material.Has(BaseMapId)) return hash;
        // A texture counts by its name and size, not its pixels: one of 512 by 256 adds 6912 to
        // its name's share. An empty slot gives 0.
        int picture = material.Properties.GetTexture(BaseMapId) is { } map ? StableHash(map.Name) * 7 + map.Width * 13 + map.Height : 0;
        return hash * 961 + picture * 31 + Untiled;
    }
}
