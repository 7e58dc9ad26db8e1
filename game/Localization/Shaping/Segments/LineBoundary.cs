using static Vantor.Localization.Shaping.LineBreakClass;

namespace Vantor.Localization.Shaping;

/// <summary>One place between two code points, and what stands round it. The rules are named as in UAX #14.</summary>
ref partial struct LineBoundary
{
    /// <summary>What a scan finds beyond either end of the text.</summary>
    const LineBreakClass Edge = (LineBreakClass)byte.MaxValue;

    const ulong Marks = 1ul << (int)CM | 1ul << (int)ZWJ, Spaces = 1ul << (int)SP;
    const ulong Separators = 1ul << (int)IS | 1ul << (int)SY, Closers = 1ul << (int)CL | 1ul << (int)CP;
    const ulong LineEnds = 1ul << (int)BK | 1ul << (int)CR | 1ul << (int)LF | 1ul << (int)NL;
    const ulong Figures = 1ul << (int)NU, Openers = 1ul << (int)OP;

    readonly UnicodeDataProvider data;
    readonly ReadOnlySpan<int> text;
    readonly int index;
    readonly LineBreakClass beforeRaw, afterRaw;

    /// <summary>The character that carries the marks before the boundary.</summary>
    int carrier;

    LineBreakClass before, after;

    /// <param name="index">The code point before the boundary.</param>
    public LineBoundary(UnicodeDataProvider data, ReadOnlySpan<int> text, int index)
    {
        this.data = data;
        this.text = text;
        this.index = index;
        (beforeRaw, afterRaw) = (ClassAt(index), ClassAt(index + 1));
    }

    static LineBreakClass ResolveClass(LineBreakClass raw) => raw switch { CM or SG or ZWJ or LineBreakClass.AI or SA or XX => AL, CJ => NS, _ => raw };

    void FindCarrier()
    {
        carrier = index;
        while (carrier > 0 && IsEffectivelyCombining(carrier)) carrier--;
        bool standsAlone = carrier < index && ClassAt(carrier) is BK or CR or LF or NL or ZW or SP;
        (before, after) = (standsAlone ? AL : ResolveClass(ClassAt(carrier)), ResolveClass(afterRaw));
    }

    readonly LineBreakClass ClassAt(int position) => (uint)position < (uint)text.Length ? data.GetLineBreakClass(text[position]) : Edge;

    readonly GeneralCategory CategoryAt(int position) => data.GetGeneralCategory(text[position]);

    readonly bool IsEffectivelyCombining(int position) =>
        ClassAt(position) is var raw && (raw is CM or ZWJ || raw == SA && CategoryAt(position) is GeneralCategory.Mn or GeneralCategory.Mc);

    readonly bool IsEastAsianForLB19a(int position) =>
        (uint)position < (uint)text.Length && data.GetEastAsianWidth(text[position]) is EastAsianWidth.H or EastAsianWidth.W or EastAsianWidth.F;

    /// <summary>The nearest position before another whose class is not passed over; -1 when there is none.</summary>
    readonly int Before(int position, ulong passed = Marks) => Scan(position, -1, passed);

    readonly int After(int position, ulong passed = Marks) => Scan(position, 1, passed);

    readonly int Scan(int position, int step, ulong passed)
    {
        do position += step;
        while (ClassAt(position) is not Edge and var raw && (passed >> (int)raw & 1) != 0);
        return position;
    }
}
