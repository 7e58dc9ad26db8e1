/*
 * Resolves the classes of one paragraph once the explicit levels are set. ResolveSequences finds
 * where a sequence starts, Gather copies its classes, jumping from an isolate's opener to its
 * closer, and the weak, bracket and neutral rules rewrite that copy in this order. Its first and
 * last places hold L or R, so the rules can look one place aside and their scans end there. The
 * result goes back to classes by way of seqIndices.
 */
using static Vantor.Localization.Shaping.BidiClass;

namespace Vantor.Localization.Shaping;

// X9, X10, W1 to W7, N1 and N2: each isolating run sequence is gathered without its boundary neutrals, and resolved by itself.
sealed partial class BidiResolver
{
    // The places of the sequence in the text, and its classes with the direction before it first and the one after it last.
    readonly PooledList<int> seqIndices = new();
    readonly PooledList<BidiClass> sequence = new();

    void ResolveSequences(BidiParagraph paragraph)
    {
        int previousLevel = -1;
        for (int i = paragraph.startIndex; i <= paragraph.endIndex; i++)
        {
            // A boundary neutral doesn't end a run; the level before it is still the one compared.
            if (classes[i] == BoundaryNeutral || levelsBuffer[i] == previousLevel) continue;
            int levelBefore = previousLevel < 0 ? paragraph.baseLevel : previousLevel;
            previousLevel = levelsBuffer[i];
            // A matched closer belongs to the sequence of its opener, and Gather has taken it in
            // there.
            if (originals[i] == PopDirectionalIsolate && matchingIsolateBuffer[i] != Unmatched) continue;

            Gather(i, levelBefore, paragraph);
            ResolveWeakTypes(sequence.Span);
            ResolveBrackets(DirectionOf(levelsBuffer[i]));
            ResolveNeutrals(sequence.Span, DirectionOf(levelsBuffer[i]));
            for (int k = 1; k < sequence.Count - 1; k++) classes[seqIndices[k]] = sequence[k];
        }
    }

    void Gather(int start, int levelBefore, BidiParagraph paragraph)
    {
        int level = levelsBuffer[start], last = start, next = start;
        seqIndices.FakeClear();
        sequence.FakeClear();
        seqIndices.Add(Unmatched);
        // The border takes the direction of the higher level: a run of level 1 after level 0
        // starts as right to left.
        sequence.Add(DirectionOf(Math.Max(level, levelBefore)));
        for (; next <= paragraph.endIndex; next++)
        {
            if (classes[next] == BoundaryNeutral) continue;
            if (levelsBuffer[next] != level)
            {
                // Another level ends the sequence, unless the last character opened a matched
                // isolate; then the walk goes on at its closer.
                if (!OpensIsolate(originals[last]) || matchingIsolateBuffer[last] == Unmatched) break;
                next = matchingIsolateBuffer[last];
            }
            seqIndices.Add(last = next);
            sequence.Add(classes[next]);
        }
        // At the end of the paragraph, or after an opener without a closer, the paragraph's level
        // stands in for the next one. The first test also keeps next from being used past the end.
        bool atEnd = next > paragraph.endIndex || originals[next] == ParagraphSeparator || OpensIsolate(originals[last]);
        sequence.Add(DirectionOf(Math.Max(level, atEnd ? paragraph.baseLevel : levelsBuffer[next])));
    }

    static void ResolveWeakTypes(Span<BidiClass> run)
    {
        // Runs forward, so a row of marks passes on the class before the first. The comparison
        // needs the isolate classes to come last in BidiClass.
        for (int i = 1; i < run.Length - 1; i++)    // W1
            if (run[i] == NonspacingMark) run[i] = run[i - 1] >= LeftToRightIsolate ? OtherNeutral : run[i - 1];
        // Has to come before W3, which turns the Arabic letters into plain right to left.
        RenameFiguresAfter(run, ArabicLetter, ArabicNumber);    // W2
        foreach (ref BidiClass kind in run)    // W3
            if (kind == ArabicLetter) kind = RightToLeft;
        for (int i = 1; i < run.Length - 1; i++)    // W4
        {
            // In 1,2 the comma joins the number, but in 1,,2 neither comma has figures on both
            // sides, and W6 makes them neutral.
            bool separates = (run[i], run[i - 1]) is (EuropeanSeparator or CommonSeparator, EuropeanNumber) or (CommonSeparator, ArabicNumber);
            if (separates && run[i - 1] == run[i + 1]) run[i] = run[i - 1];
        }
        for (int i = 1; i < run.Length - 1; i++)    // W5, W6
        {
            if (run[i] is EuropeanSeparator or CommonSeparator) run[i] = OtherNeutral;
            if (run[i] != EuropeanTerminator) continue;
            int end = i;
            while (run[end] == EuropeanTerminator) end++;
            // A number on one side is enough: the $ of $5 and the % of 5% both become part of it.
            run[i..end].Fill(run[i - 1] == EuropeanNumber || run[end] == EuropeanNumber ? EuropeanNumber : OtherNeutral);
        }
        RenameFiguresAfter(run, LeftToRight, LeftToRight);    // W7
    }

    static void RenameFiguresAfter(Span<BidiClass> run, BidiClass letter, BidiClass renamed)
    {
        // Before the first letter, the border's direction counts as the last one seen.
        BidiClass lastLetter = run[0];
        foreach (ref BidiClass kind in run)
        {
            if (kind is LeftToRight or RightToLeft or ArabicLetter) lastLetter = kind;
            else if (kind == EuropeanNumber && lastLetter == letter) kind = renamed;
        }
    }

    /// <summary>Figures count as right to left.</summary>
    static BidiClass? StrongDirection(BidiClass kind) =>
        kind switch { LeftToRight => LeftToRight, RightToLeft or EuropeanNumber or ArabicNumber => RightToLeft, _ => null };

    static void ResolveNeutrals(Span<BidiClass> run, BidiClass embedding)
    {
        for (int i = 1; i < run.Length - 1; i++)
        {
            if (StrongDirection(run[i]) != null) continue;
            int end = i;
            while (StrongDirection(run[end]) == null) end++;
            // Figures count as right to left here: a space between a Hebrew letter and a 1 turns
            // right to left even in a left-to-right run. Where the sides differ, the embedding
            // wins.
            BidiClass direction = StrongDirection(run[i - 1]) is { } before && before == StrongDirection(run[end]) ? before : embedding;

            // Isolates with nothing strong beside them stay what they are, and so keep their level.
            bool alone = i == 1 && end == run.Length - 1;
            // Leaves i on the strong class that ended the stretch, which the outer loop may step
            // over.
            for (; i < end; i++)
                if (!alone || run[i] < LeftToRightIsolate) run[i] = direction;
        }
    }
}
