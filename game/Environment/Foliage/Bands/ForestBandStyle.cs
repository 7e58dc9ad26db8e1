namespace Vantor.Environment;

/// <summary>How a far tree line is drawn: rows of tall painted strips that follow the road in place of single trees. Metres.</summary>
public sealed class ForestBandStyle : Asset
{
    /// <summary>The rows of the atlas that a row of strips may show.</summary>
    public struct RowVariants(int first, int count)
    {
        public int first = first, count = count;
    }

    public Material material;
    public int atlasVariants = 4;
    public float tileMeters = 24f;
    public int rows = 3;
    public float firstRowEdge = 22f, rowSpacing = 9f, sampleSpacing = 8f;
    public RowVariants[] rowVariants = [new(0, 1), new(1, 1), new(2, 2), new(2, 2)];
    public Vector2 height = new(12f, 18f);
    public float heightPatchLength = 36f, lateralJitter = 1.5f, lateralPatchLength = 28f, maxGroundSlope = 55f, minRunLength = 24f;
    public float chunkLength = 96f, drawDistance = 450f;
    public Color tintMin = new(0.7f, 0.74f, 0.68f), tintMax = new(0.9f, 0.94f, 0.86f);
    public int seedOffset;
}
