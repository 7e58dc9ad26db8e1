/*
 * Gives both brackets of a pair one direction, between the weak and the neutral rules of a
 * sequence. TryFindPairs scans the sequence with a stack of openers, and Close pairs a closer with
 * the nearest opener that matches. ResolveBrackets then writes the directions into sequence, where
 * later pairs and ResolveNeutrals see them as strong. The two lists are scratch space reused for
 * the next sequence.
 */
using static Vantor.Localization.Shaping.BidiClass;

namespace Vantor.Localization.Shaping;

// BD16 and N0: the two halves of a pair of brackets run the same way.
sealed partial class BidiResolver
{
    const int MostOpenBrackets = 63;

    /// <summary>Places in the sequence.</summary>
    readonly record struct BracketPair(int OpenIndex, int CloseIndex);

    readonly PooledList<int> openStack = new();
    readonly PooledList<BracketPair> bracketPairs = new();

    public static bool BracketsMatch(UnicodeDataProvider data, int opener, int closer)
    {
        if (data.GetBidiPairedBracketType(opener) == BidiPairedBracketType.None) return (opener, closer) is ('(', ')');
        return data.GetBidiPairedBracket(opener) == closer
            || opener is UnicodeData.LeftPointingAngleBracket or UnicodeData.LeftAngleBracket
            && closer is UnicodeData.RightPointingAngleBracket or UnicodeData.RightAngleBracket;
    }

    void ResolveBrackets(BidiClass embedding)
    {
        if (!TryFindPairs()) return;
        // Pairs are found in the order of their closers, inner before outer. The outer one has to
        // go first, since its new direction may be the context of the inner one.
        bracketPairs.Sort(static (a, b) => a.OpenIndex - b.OpenIndex);
        foreach (BracketPair pair in bracketPairs.Span)
        {
            if (DirectionOfPair(pair, embedding) is not { } direction) continue;
            SetWithItsMarks(pair.OpenIndex, direction);
            SetWithItsMarks(pair.CloseIndex, direction);
        }
    }

    bool TryFindPairs()
    {
        openStack.FakeClear();
        bracketPairs.FakeClear();
        for (int i = 1; i < seqIndices.Count; i++)
        {
            // A bracket that an override has made L or R is no longer neutral and takes no part.
            var half = sequence[i] == OtherNeutral ? data.GetBidiPairedBracketType(codes[seqIndices[i]]) : BidiPairedBracketType.None;
            if (half == BidiPairedBracketType.Close) Close(i);
            if (half != BidiPairedBracketType.Open) continue;
            // A 64th open bracket gives up on the whole sequence: the pairs found so far go unused
            // as well.
            if (openStack.Count == MostOpenBrackets) return false;
            openStack.Add(i);
        }
        return true;
    }

    void Close(int closer)
    {
        for (int depth = openStack.Count - 1; depth >= 0; depth--)
        {
            if (!BracketsMatch(data, codes[seqIndices[openStack[depth]]], codes[seqIndices[closer]])) continue;
            bracketPairs.Add(new BracketPair(openStack[depth], closer));
            openStack.RemoveRange(depth, openStack.Count);
            return;
        }
    }

    BidiClass? DirectionOfPair(BracketPair pair, BidiClass embedding)
    {
        BidiClass? inside = null;
        // One character of the embedding direction settles the matter and ends the loop.
        for (int i = pair.OpenIndex + 1; i < pair.CloseIndex && inside != embedding; i++) inside = StrongDirection(sequence[i]) ?? inside;
        if (inside == null || inside == embedding) return inside;

        // Just the opposite direction was found, so the text before the opener decides. In a
        // right-to-left run, a (b) has L inside and L before, and the pair becomes L. The walk
        // back ends at place 0 at the latest, which holds L or R.
        int context = pair.OpenIndex - 1;
        while (StrongDirection(sequence[context]) == null) context--;
        return StrongDirection(sequence[context]);
    }

    void SetWithItsMarks(int bracket, BidiClass direction)
    {
        sequence[bracket] = direction;
        // W1 gave these marks the bracket's neutral class, so originals is asked which they were.
        for (int i = bracket + 1; i < seqIndices.Count && originals[seqIndices[i]] == NonspacingMark; i++) sequence[i] = direction;
    }
}
