namespace Vantor.Environment;

/// <summary>The planned tree lines of a level: samples of ground, strips through them, and the strips that are drawn together.</summary>
public sealed class ForestBandData : Asset
{
    public struct Sample
    {
        public Vector3 ground;
        public float topY;
        public Color32 tint;
        public byte viewBlend;
    }

    /// <summary>One strip.</summary>
    public struct Run
    {
        public const byte Mirrored = 1;

        public int firstSample;
        public ushort sampleCount;
        public byte atlasVariant, flags;
        public sbyte side;
        public byte row, material;
        public float uStart;
    }

    public struct Chunk
    {
        public int firstRun;
        public ushort runCount, materialIndex;
        public Bounds bounds;
    }

    /// <summary>Where the forest is open, between two distances of the road.</summary>
    public struct OpenSpan
    {
        public float from, to;
        public sbyte side;
    }

    public Material[] materials = [];
    public Sample[] samples = [];
    public Run[] runs = [];
    public Chunk[] chunks = [];
    public OpenSpan[] openSpans = [];
    public float drawDistance = 450f;

    // One for each material.
    public float[] materialTileMeters = [];
    public int[] materialAtlasVariants = [];
    public float[] materialTallHeights = [];

    public bool IsUsable => materials.Length > 0 && samples.Length > 1 && runs.Length > 0 && chunks.Length > 0;

    public float TileMetersOf(int material) => material < materialTileMeters.Length ? materialTileMeters[material] : 24f;

    public int AtlasVariantsOf(int material) => material < materialAtlasVariants.Length ? materialAtlasVariants[material] : 4;

    /// <summary>The height up to which a strip's picture is not stretched; 0 for none.</summary>
    public float TallHeightOf(int material) => material < materialTallHeights.Length ? materialTallHeights[material] : 0f;
}
