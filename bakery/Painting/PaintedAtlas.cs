namespace Vantor.Bakery.Painting;

/// <summary>Where the pictures of an atlas lie. It is stored beside the texture, at the texture's path plus "Cells".</summary>
public sealed class PaintedAtlas : Asset
{
    public struct Cell
    {
        public string name;
        public Rect uv;

        /// <summary>Width over height.</summary>
        public float aspect;

        /// <summary>The smallest trapezoid round what is painted, in the cell's unit square.</summary>
        public Vector2[] hull;
    }

    public Cell[] cells = [];

    /// <summary>The variants of one motif.</summary>
    public Cell[] Named(string name) => Array.FindAll(cells, cell => cell.name == name);

    public static string PathBeside(string texturePath) => texturePath + "Cells";

    /// <summary>For a recipe that builds on an atlas.</summary>
    public static PaintedAtlas Load(ContentJob job, string texturePath)
    {
        job.DependOn(texturePath + ".atlas");
        var atlas = Assets.Load<PaintedAtlas>(PathBeside(texturePath));
        if (atlas == null) job.Fault(1, $"expected an atlas at \"{texturePath}\"");
        return atlas ?? new PaintedAtlas();
    }
}
