/*
 * Splits a run of code points into the units a reader sees as single letters. Both the flag array
 * and the count walk the text once from the left and put each neighbouring pair to BreaksAfter, so
 * the two agree. BreaksAfter looks up the classes and carries the running count of regional
 * indicators, and ShouldBreak applies the rules, looking further back only for conjuncts and
 * joined emoji.
 */
using static Vantor.Localization.Shaping.GraphemeClusterBreak;

namespace Vantor.Localization.Shaping;

/// <summary>Finds where what a reader takes for one letter ends, by UAX #29. Several joiners in a row keep an emoji together.</summary>
public sealed class GraphemeBreaker(UnicodeDataProvider dataProvider)
{
    readonly UnicodeDataProvider data = dataProvider ?? throw new ArgumentNullException(nameof(dataProvider));

    public bool[] GetBreakOpportunities(ReadOnlySpan<int> codePoints)
    {
        var breaks = new bool[codePoints.Length + 1];
        GetBreakOpportunities(codePoints, breaks);
        return breaks;
    }

    /// <param name="breaks">Whether a boundary lies before each code point, and one more for the end.</param>
    public void GetBreakOpportunities(ReadOnlySpan<int> codePoints, Span<bool> breaks)
    {
        if (breaks.Length <= codePoints.Length)
            throw new ArgumentException($"breaks array must have length at least {codePoints.Length + 1}");
        // An empty text needs one slot: both indexes are then 0 and the loop does not run.
        breaks[0] = breaks[codePoints.Length] = true;
        for (int i = 0, indicators = 0; i < codePoints.Length - 1; i++) breaks[i + 1] = BreaksAfter(codePoints, i, ref indicators);
    }

    public int CountGraphemeClusters(ReadOnlySpan<int> codePoints)
    {
        // The first cluster is counted here and each inner break adds one, so CR, LF, A gives 1 +
        // 1 = 2 and an empty text 0.
        int count = Math.Min(codePoints.Length, 1);
        for (int i = 0, indicators = 0; i < codePoints.Length - 1; i++)
            if (BreaksAfter(codePoints, i, ref indicators)) count++;
        return count;
    }

    bool BreaksAfter(ReadOnlySpan<int> codePoints, int index, ref int indicators)
    {
        var before = data.GetGraphemeClusterBreak(codePoints[index]);
        // Callers must go through the indexes in order from 0 with the same counter. In a row of
        // four indicators the count after the second is 2, which is even, so the break falls
        // between two flags.
        indicators = before == Regional_Indicator ? indicators + 1 : 0;
        return ShouldBreak(before, data.GetGraphemeClusterBreak(codePoints[index + 1]), indicators, codePoints, index);
    }

    /// <summary>
    /// The first arm that fits wins: CR with LF must be tested before the arm that breaks round
    /// controls.
    /// </summary>
    bool ShouldBreak(GraphemeClusterBreak before, GraphemeClusterBreak after, int indicators, ReadOnlySpan<int> codePoints, int index) =>
        (before, after) switch
        {
            (CR, LF) => false,
            (CR or LF or GraphemeClusterBreak.Control, _) or (_, CR or LF or GraphemeClusterBreak.Control) => true,
            (L, L or V or LV or LVT) or (V or LV, V or T) or (T or LVT, T) => false,
            (_, Extend or ZWJ or SpacingMark) or (Prepend, _) => false,
            _ when data.GetIndicConjunctBreak(codePoints[index + 1]) == IndicConjunctBreak.Consonant
                && HasPrecedingLinkerAndConsonant(codePoints, index) => false,
            (Regional_Indicator, Regional_Indicator) => indicators % 2 == 0,
            (ZWJ, _) => !(data.IsExtendedPictographic(codePoints[index + 1]) && HasPrecedingExtPict(codePoints, index)),
            _ => true,
        };

    bool HasPrecedingLinkerAndConsonant(ReadOnlySpan<int> codePoints, int index)
    {
        for (bool linked = false; index >= 0; index--)
        {
            var part = data.GetIndicConjunctBreak(codePoints[index]);
            // Going back from a linker to a consonant gives true; a consonant reached with no
            // linker on the way gives false.
            if (part == IndicConjunctBreak.Linker) linked = true;
            else if (part != IndicConjunctBreak.Extend) return linked && part == IndicConjunctBreak.Consonant;
        }
        return false;
    }

    bool HasPrecedingExtPict(ReadOnlySpan<int> codePoints, int joiner)
    {
        for (int i = joiner - 1; i >= 0; i--)
        {
            if (data.IsExtendedPictographic(codePoints[i])) return true;
            // Extend and further joiners are stepped over, so a pictograph, Extend, ZWJ, ZWJ still
            // finds its pictograph.
            if (data.GetGraphemeClusterBreak(codePoints[i]) is not (Extend or ZWJ)) return false;
        }
        return false;
    }
}
