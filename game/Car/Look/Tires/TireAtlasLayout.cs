namespace Vantor.Car.Look;

/// <summary>Which strip of the tyre atlas holds which artwork.</summary>
public static class TireAtlasLayout
{
    public const int BoreSlot = 10;

    static readonly int[] SidewallSlots = [0, 1, 2, 3, 4, 11, 12, 13, 14, 15], TreadSlots = [5, 6, 7, 8, 9, 5, 6, 7, 8, 9];

    public static int Index(TireDesign design) => (uint)design < SidewallSlots.Length ? (int)design : 0;

    public static int SidewallSlot(TireDesign design) => SidewallSlots[Index(design)];

    public static int TreadSlot(TireDesign design) => TreadSlots[Index(design)];

    /// <summary>The texture's v for a share of the way across a strip's artwork.</summary>
    public static float AtlasV(int slot, float across) =>
        (slot + float.Lerp(TireMeshBuilder.AtlasGuardFraction, 1 - TireMeshBuilder.AtlasGuardFraction, across))
        / TireMeshBuilder.AtlasSlots;
}
