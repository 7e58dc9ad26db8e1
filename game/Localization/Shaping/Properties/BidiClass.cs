namespace Vantor.Localization.Shaping;

/// <summary>How a character takes part in the direction of its text.</summary>
public enum BidiClass : byte
{
    LeftToRight, RightToLeft, ArabicLetter, EuropeanNumber, EuropeanSeparator, EuropeanTerminator, ArabicNumber, CommonSeparator,
    NonspacingMark, BoundaryNeutral, ParagraphSeparator, SegmentSeparator, WhiteSpace, OtherNeutral, LeftToRightEmbedding,
    LeftToRightOverride, RightToLeftEmbedding, RightToLeftOverride, PopDirectionalFormat, LeftToRightIsolate, RightToLeftIsolate,
    FirstStrongIsolate, PopDirectionalIsolate,
}

/// <summary>Which half of a pair of brackets a character is.</summary>
public enum BidiPairedBracketType : byte
{
    None, Open, Close,
}
