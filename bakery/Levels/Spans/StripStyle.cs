namespace Vantor.Bakery.Levels;

/// <summary>The kinds of path and track that a level lays over its ground.</summary>
public sealed class StripStyle : Asset
{
    public StripKind[] kinds = [];
    public Material paint;
}

/// <summary>Whether a strip's colour multiplies the ground's or stands in its place.</summary>
public enum StripColourMode { Tint, Colour }

/// <summary>One kind of ground strip. Lengths are metres.</summary>
public struct StripKind
{
    public string name;
    public Color colour;
    public StripColourMode mode;
    public float width, fade;
    public float wobble, wobbleLength;      // of its edges
    public StripLane[] lanes;
    public float clearCover, clearTrees;    // how far beyond its edge nothing grows
    public float lift;
    public float batter;                    // metres that the sides of its bed run out per metre of height
    public Color debugColour;
}

/// <summary>A lighter or darker line along a strip, such as a rut.</summary>
public struct StripLane
{
    public float offset, width, tone;
    public bool soft;
}
