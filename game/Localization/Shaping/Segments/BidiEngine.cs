namespace Vantor.Localization.Shaping;

/// <summary>Works out which way each character of a mixed text runs, by UAX #9, and puts a line into the order that it is seen in.</summary>
public sealed class BidiEngine(UnicodeDataProvider unicodeData)
{
    public const int MaxExplicitLevel = 125;

    [ThreadStatic] static BidiResolver resolver;

    readonly UnicodeDataProvider data = unicodeData ?? throw new ArgumentNullException(nameof(unicodeData));

    public BidiEngine() : this(UnicodeData.Provider)
    {
    }

    public BidiResult Process(ReadOnlySpan<int> codePoints, BidiParagraphDirection direction) =>
        (resolver ??= new BidiResolver()).Resolve(data, codePoints, direction);

    public BidiResult Process(ReadOnlySpan<int> codePoints, int paragraphDirection) => paragraphDirection is >= 0 and <= 2
        ? Process(codePoints, (BidiParagraphDirection)paragraphDirection)
        : throw new ArgumentOutOfRangeException(nameof(paragraphDirection));

    /// <summary>The direction of the first letter, inside an isolate or not.</summary>
    public BidiDirection DetectDirection(ReadOnlySpan<int> codePoints)
    {
        foreach (int code in codePoints)
        {
            if (data.GetBidiClass(code) is var kind and (BidiClass.LeftToRight or BidiClass.RightToLeft or BidiClass.ArabicLetter))
                return kind == BidiClass.LeftToRight ? BidiDirection.LeftToRight : BidiDirection.RightToLeft;
        }
        return BidiDirection.LeftToRight;
    }

    public int[] GetVisualOrder(ReadOnlySpan<int> codePoints, BidiParagraphDirection direction)
    {
        var order = new int[codePoints.Length];
        ReorderLine(Process(codePoints, direction).levels, 0, order.Length - 1, order);
        return order;
    }

    /// <summary>Writes the index that is seen at each place of a line, from the left. Both ends are included.</summary>
    public static void ReorderLine(byte[] levels, int start, int end, int[] indexMap)
    {
        int count = end - start + 1, highest = 0, lowestOdd = int.MaxValue;
        for (int place = 0; place < count; place++)
        {
            int level = levels[indexMap[place] = start + place];
            highest = Math.Max(highest, level);
            if (level % 2 == 1) lowestOdd = Math.Min(lowestOdd, level);
        }
        for (int level = highest; level >= lowestOdd; level--)
        {
            for (int place = 0; place < count; place++)
            {
                int first = place;
                while (place < count && levels[indexMap[place]] >= level) place++;
                indexMap.AsSpan(first, place - first).Reverse();
            }
        }
    }

    public bool BracketsMatch(int opener, int closer) => BidiResolver.BracketsMatch(data, opener, closer);
}
