namespace Vantor.Bakery.Levels;

/// <summary>The kinds of path and track that a level lays over its ground.</summary>
public sealed class StripStyle : Asset
{
    public StripKind[] kinds = [];
}

/// <summary>One kind of ground strip.</summary>
public struct StripKind
{
    public string name;
    public float batter;    // metres that the sides of its bed run out per metre of height
}
