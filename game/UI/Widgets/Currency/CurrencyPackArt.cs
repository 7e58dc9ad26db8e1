namespace Vantor.UI.Widgets;

/// <summary>How a store pictures a pack of coins: the dearer the pack, the larger the heap.</summary>
public static class CurrencyPackArt
{
    public readonly record struct Shot(string Glyph, int Copies);

    static readonly Shot[] SilverLadder = [new("silver_stacks", 1)];

    static readonly Shot[] GoldLadder =
        [new("gold", 1), new("gold_stack", 1), new("gold_pile", 1), new("gold_stacks", 1), new("gold_stacks", 2), new("gold_stacks", 3)];

    public static Shot For(WheelSpinPrizeKind kind, int rank)
    {
        var ladder = kind == WheelSpinPrizeKind.Gold ? GoldLadder : SilverLadder;
        return ladder[Math.Clamp(rank, 0, ladder.Length - 1)];
    }
}
