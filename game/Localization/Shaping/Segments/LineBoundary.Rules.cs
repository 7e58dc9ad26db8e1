/*
 * Decides whether a line must, may or may not end at one boundary. GetBreakTypeCore first settles
 * what the raw classes alone can tell, then has FindCarrier set the carrier and the resolved
 * classes that the other methods read. Line ends, spaces and zero width spaces come next, and
 * Holds then asks the remaining rules in turn. A rule that holds forbids the break; if none does,
 * the break is optional.
 */
using static Vantor.Localization.Shaping.LineBreakClass;
using static Vantor.Localization.Shaping.LineBreakType;

namespace Vantor.Localization.Shaping;

ref partial struct LineBoundary
{
    public LineBreakType GetBreakTypeCore()
    {
        // The pair and number rules would give the same answer for these four pairs; ordinary
        // words are spared the scan for the carrier.
        if (beforeRaw is NU or AL && afterRaw is NU or AL) return None;
        // A mark stays with what it follows. After a line end or a space it has nothing to sit on,
        // so it goes on to the rules below as AL.
        if (IsEffectivelyCombining(index + 1) && beforeRaw is not (BK or CR or LF or NL or ZW or SP)) return None;    // LB9
        if (beforeRaw == ZWJ) return None;    // LB8a

        // Until this call before, after and carrier are unset, so no rule that reads them may move
        // above it.
        FindCarrier();
        // CR followed by LF falls through to the next test, which keeps the two together.
        if (before is BK or LF or NL || before == CR && after != LF) return Mandatory;    // LB4, LB5
        if (after is BK or CR or LF or NL or ZW or SP) return None;    // LB6, LB7
        // For ZW, SP, SP the scan passes over the spaces and finds ZW, so a break is allowed after
        // the last space.
        if (before == ZW || before == SP && ClassAt(Before(index, Spaces)) == ZW) return Optional;    // LB8
        return Holds() ? None : Optional;
    }

    /// <summary>
    /// The order carries meaning: a rule that returns early, such as the false for CB, overrules
    /// all those below it.
    /// </summary>
    readonly bool Holds()
    {
        if (after == WJ || before is WJ or GL) return true;    // LB11, LB12
        if (after == GL && before is not (SP or BA or HY or HH)) return true;    // LB12a
        if (after is CL or CP or EX or SY || before == OP) return true;    // LB13, LB14
        // Past this line before is never SP, so the pair rules cannot tie two words together
        // across a space.
        if (before == SP) return HoldsAfterSpaces();
        if (after == IS || after == NS && before is CL or CP) return true;    // LB15d, LB16
        if (after == B2 && (before == B2 || before == AL && ClassAt(Before(carrier, Spaces | Marks)) == B2)) return true;    // LB17
        if (after == QU && !IsEastAsianQuote(index + 1, GeneralCategory.Pi, carrier, After(index + 1))) return true;    // LB19
        if (before == QU && !IsEastAsianQuote(carrier, GeneralCategory.Pf, Before(carrier), index + 1)) return true;
        if (before == CB || after == CB) return false;    // LB20
        return HoldsAtHyphen() || HoldsByPair() || HoldsInNumber() || HoldsInSyllable() || HoldsInEmoji();
    }

    readonly bool HoldsAfterSpaces()
    {
        // The last character before the spaces, or -1 if the text starts with them. ClassAt then
        // gives Edge, so the later tests on this position fail before its category is read.
        int word = Before(index, Spaces | Marks);
        LineBreakClass earlier = ClassAt(word), next = ResolveClass(ClassAt(After(index + 1)));
        if (earlier == OP) return true;    // LB14
        // In " .5" the point starts a number, so a line may begin with it; without a figure after
        // it, it stays on the line.
        if (after == IS) return next != NU;    // LB15c, LB15d
        if (after == B2 && earlier == B2 || after == NS && earlier is CL or CP) return true;    // LB17, LB16
        if (after == QU && CategoryAt(index + 1) == GeneralCategory.Pf
            && next is Edge or BK or CR or LF or NL or WJ or ZW or GL or SP or CL or CP or EX or QU or IS or SY) return true;    // LB15b
        return earlier == QU && CategoryAt(word) == GeneralCategory.Pi    // LB15a
            && (word == 0 || ClassAt(Before(word)) is BK or CR or LF or NL or GL or SP or OP or QU or ZW or CB);
    }

    /// <summary>
    /// True where a quote may be parted from its neighbour, which takes the right kind of quote and
    /// East Asian characters on both sides. A position outside the text does not count as East
    /// Asian, so a quote at either end of the text holds.
    /// </summary>
    readonly bool IsEastAsianQuote(int quote, GeneralCategory side, int left, int right) =>
        CategoryAt(quote) == side && IsEastAsianForLB19a(left) && IsEastAsianForLB19a(right);

    readonly bool HoldsAtHyphen()
    {
        if (after is BA or HY or NS or HH || before == BB) return true;    // LB21
        if (before is not (HY or HH)) return false;
        // A hyphen that starts a word, as in "-abc" at the start of the text, keeps the word with
        // it. The test reads the position directly before the hyphen and skips no marks.
        return after is AL or HL && ClassAt(carrier - 1) is Edge or BK or CR or LF or NL or SP or ZW or GL or CB    // LB20a
            || after != HL && ClassAt(Before(carrier)) == HL;    // LB21a
    }

    readonly bool HoldsByPair() => (before, after) switch
    {
        (_, IN) or (SY, HL) => true,    // LB22, LB21b
        (AL or HL, NU or PO or PR) or (NU or PO or PR, AL or HL) or (ID or EB or EM, PO) or (PR, ID or EB or EM) => true,    // LB23, LB24
        (JL, JL or JV or H2 or H3) or (JV or H2, JV or JT) or (H3 or JT, JT) => true,    // LB26
        (JL or JV or JT or H2 or H3, PO) or (PR, JL or JV or JT or H2 or H3) => true,    // LB27
        (AL or HL or IS, AL or HL) or (CP, AL or HL or NU) => true,    // LB28 to LB30
        (AL or HL or NU, OP) => data.GetEastAsianWidth(text[index + 1]) is not (EastAsianWidth.F or EastAsianWidth.W),
        _ => false,
    };

    // LB25
    readonly bool HoldsInNumber() => (before, after) switch
    {
        (NU, NU or SY or IS or PO or PR) or (PO or PR or HY or IS, NU) => true,
        (SY, NU) => ClassAt(Before(carrier, Marks | Separators)) == NU,
        (CL or CP, PO or PR) => ClassAt(Before(carrier, ~(LineEnds | Spaces | Openers | Figures))) == NU,
        (_, PO or PR) => ClassAt(Before(carrier + 1, Marks | Closers | Separators)) == NU,
        (PO or PR, OP) => ClassAt(After(index + 1, ~(LineEnds | Closers | Figures))) == NU,
        _ => false,
    };

    // LB28a
    readonly bool HoldsInSyllable()
    {
        if (before == AP && (after is AK or AS || data.IsDottedCircle(text[index + 1]))) return true;
        if (after is VF or VI && (before is AK or AS || data.IsDottedCircle(text[carrier]))) return true;
        if (before == VI && after is AK or AS && ClassAt(Before(carrier)) is AK or AS or VI) return true;
        if (beforeRaw == VI && Before(index) is >= 0 and var letter && (ClassAt(letter) is AK or AS || data.IsDottedCircle(text[letter])))
            return true;

        bool markedLetters = beforeRaw == CM && before is AK or AS && after is AK or AS && data.IsBrahmicForLB28a(text[index]);
        // The mark ties the two letters together only if a VF or VI follows the second.
        if (!markedLetters || ClassAt(After(index + 1)) is not (VF or VI)) return false;
        int earlier = Before(carrier);
        return earlier == carrier - 1 || ClassAt(earlier) is not (VF or VI);
    }

    // LB30a, LB30b
    readonly bool HoldsInEmoji()
    {
        if (after == EM) return before == EB || data.IsExtendedPictographic(text[carrier]) && CategoryAt(carrier) == GeneralCategory.Cn;
        if (after != RI) return false;
        bool halfAFlag = false;
        // Each indicator back from the carrier flips the flag. After one or three indicators the
        // next completes a pair and holds; after two it starts a new flag and may be parted.
        for (int position = carrier; ClassAt(position) == RI; position = Before(position)) halfAFlag = !halfAFlag;
        return halfAFlag;
    }
}
