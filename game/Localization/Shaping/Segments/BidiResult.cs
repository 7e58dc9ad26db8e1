namespace Vantor.Localization.Shaping;

public enum BidiParagraphDirection { LeftToRight, RightToLeft, Auto }

public enum BidiDirection : byte { LeftToRight, RightToLeft }

/// <summary>A paragraph of a text, both ends included.</summary>
public readonly record struct BidiParagraph(int startIndex, int endIndex, byte baseLevel)
{
    public BidiDirection Direction => (BidiDirection)(baseLevel & 1);
    public int Length => endIndex - startIndex + 1;
}

/// <summary>The level of each code point; odd ones run right to left. The arrays are the thread's, and hold until its next text.</summary>
public readonly record struct BidiResult(byte[] levels, int levelsLength, BidiParagraph[] paragraphs, int paragraphCount)
{
    public ReadOnlySpan<BidiParagraph> ParagraphsSpan => paragraphs.AsSpan(0, paragraphCount);
    public BidiDirection Direction => paragraphCount == 0 ? BidiDirection.LeftToRight : paragraphs[0].Direction;

    public bool HasRtlContent
    {
        get
        {
            foreach (byte level in levels.AsSpan(0, levelsLength))
                if (level % 2 == 1) return true;
            return false;
        }
    }
}
