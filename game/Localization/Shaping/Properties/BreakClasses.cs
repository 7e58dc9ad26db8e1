namespace Vantor.Localization.Shaping;

/// <summary>What a character allows at the end of a line. Unknown is what the data leaves out.</summary>
public enum LineBreakClass : byte
{
    Unknown, BK, CR, LF, CM, NL, SG, WJ, ZW, GL, SP, ZWJ, B2, BA, BB, HY, CB, CL, CP, EX, IN, NS, OP, QU, IS, NU, PO, PR, SY, AI,
    AL, CJ, EB, EM, H2, H3, HL, ID, JL, JV, JT, RI, SA, XX, AK, AP, AS, VF, VI, HH,
}

/// <summary>How a character binds to its neighbours in what a reader takes for one letter.</summary>
public enum GraphemeClusterBreak : byte
{
    Other, CR, LF, Control, Extend, ZWJ, Regional_Indicator, Prepend, SpacingMark, L, V, T, LV, LVT,
}

/// <summary>A character's part in a conjunct of consonants.</summary>
public enum IndicConjunctBreak : byte
{
    None, Linker, Consonant, Extend,
}
