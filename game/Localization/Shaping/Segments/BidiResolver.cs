using static Vantor.Localization.Shaping.BidiClass;

namespace Vantor.Localization.Shaping;

/// <summary>One thread's work on a text's levels. Its lists only grow, so later texts allocate nothing. Rules are named as in UAX #9.</summary>
sealed partial class BidiResolver
{
    const int Unmatched = -1;

    PooledBuffer<byte> levelsBuffer;
    PooledBuffer<BidiParagraph> paragraphs;

    // For each code point: itself, its class in the data, its class so far, and for the two ends of an isolate the other end.
    PooledBuffer<int> codes, matchingIsolateBuffer;
    PooledBuffer<BidiClass> originals, classes;

    UnicodeDataProvider data;

    public BidiResult Resolve(UnicodeDataProvider properties, ReadOnlySpan<int> text, BidiParagraphDirection direction)
    {
        if (text.IsEmpty) return new BidiResult([], 0, [], 0);
        data = properties;
        Classify(text);
        paragraphs.FakeClear();
        for (int start = 0, end = 0; end < text.Length; end++)
        {
            if (originals[end] != ParagraphSeparator && end < text.Length - 1) continue;
            PairIsolates(start, end);
            bool detects = direction is not (BidiParagraphDirection.LeftToRight or BidiParagraphDirection.RightToLeft);
            var paragraph = new BidiParagraph(start, end, detects ? FirstStrongLevel(start, end) : (byte)direction);
            paragraphs.Add(paragraph);
            SetExplicitLevels(paragraph);
            ResolveSequences(paragraph);
            SetImplicitLevels(paragraph);
            start = end + 1;
        }
        return new BidiResult(levelsBuffer.data, text.Length, paragraphs.data, paragraphs.count);
    }

    static bool OpensIsolate(BidiClass kind) => kind is LeftToRightIsolate or RightToLeftIsolate or FirstStrongIsolate;

    static BidiClass DirectionOf(int level) => level % 2 == 0 ? LeftToRight : RightToLeft;

    void Classify(ReadOnlySpan<int> text)
    {
        levelsBuffer.EnsureCapacity(text.Length);
        codes.EnsureCapacity(text.Length);
        matchingIsolateBuffer.EnsureCapacity(text.Length);
        originals.EnsureCapacity(text.Length);
        classes.EnsureCapacity(text.Length);
        for (int i = 0; i < text.Length; i++)
        {
            codes[i] = (uint)text[i] <= 0x10FFFF ? text[i] : UnicodeData.ReplacementCharacter;
            classes[i] = originals[i] = data.GetBidiClass(codes[i]);
            matchingIsolateBuffer[i] = Unmatched;
        }
    }

    // BD9
    void PairIsolates(int start, int end)
    {
        openStack.FakeClear();
        for (int i = start; i <= end; i++)
        {
            if (OpensIsolate(originals[i])) openStack.Add(i);
            if (originals[i] != PopDirectionalIsolate || openStack.Count == 0) continue;
            int opener = openStack[openStack.Count - 1];
            openStack.RemoveAt(openStack.Count - 1);
            (matchingIsolateBuffer[opener], matchingIsolateBuffer[i]) = (i, opener);
        }
    }

    // P2, P3
    byte FirstStrongLevel(int start, int end)
    {
        for (int i = start; i <= end; i++)
        {
            if (originals[i] is LeftToRight or RightToLeft or ArabicLetter) return originals[i] == LeftToRight ? (byte)0 : (byte)1;
            if (OpensIsolate(originals[i])) i = matchingIsolateBuffer[i] == Unmatched ? end : matchingIsolateBuffer[i];
        }
        return 0;
    }

    // I1, I2, and L1 with the paragraph as one line.
    void SetImplicitLevels(BidiParagraph paragraph)
    {
        bool trailing = true;
        for (int i = paragraph.endIndex; i >= paragraph.startIndex; i--)
        {
            // The classes from the boundary neutral on, but for the other neutrals, are separators, blanks and controls.
            bool blank = originals[i] is >= BoundaryNeutral and not OtherNeutral;
            trailing = originals[i] is ParagraphSeparator or SegmentSeparator || trailing && blank;
            levelsBuffer[i] = trailing ? paragraph.baseLevel : (byte)(levelsBuffer[i] + (levelsBuffer[i] % 2, classes[i]) switch
            {
                (0, RightToLeft) or (1, LeftToRight or EuropeanNumber or ArabicNumber) => 1,
                (0, EuropeanNumber or ArabicNumber) => 2,
                _ => 0,
            });
        }
    }
}
