namespace Vantor.Bakery.Levels;

/// <summary>The two sides of the road, seen along the order of its nodes. Negative is left; pairs are stored left first.</summary>
public static class Sides
{
    public const int Left = -1, Right = 1;

    public static ReadOnlySpan<int> Both => [Left, Right];

    /// <summary>The place of a side in a pair.</summary>
    public static int Index(int side) => side < 0 ? 0 : 1;
}
