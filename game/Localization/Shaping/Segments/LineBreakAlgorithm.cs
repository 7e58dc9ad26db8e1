namespace Vantor.Localization.Shaping;

public enum LineBreakType : byte { None, Optional, Mandatory }

/// <summary>Finds where a line may or must end, by UAX #14.</summary>
public sealed class LineBreakAlgorithm(UnicodeDataProvider dataProvider)
{
    readonly UnicodeDataProvider data = dataProvider ?? throw new ArgumentNullException(nameof(dataProvider));

    public LineBreakAlgorithm() : this(UnicodeData.Provider)
    {
    }

    public LineBreakType[] GetBreakOpportunities(ReadOnlySpan<int> codePoints)
    {
        var breaks = new LineBreakType[codePoints.Length + 1];
        GetBreakOpportunities(codePoints, breaks);
        return breaks;
    }

    /// <param name="breaks">The break before each code point, and one more for the end.</param>
    public void GetBreakOpportunities(ReadOnlySpan<int> codePoints, Span<LineBreakType> breaks)
    {
        if (breaks.Length <= codePoints.Length)
            throw new ArgumentException($"breaks array must have length at least {codePoints.Length + 1}");
        breaks[0] = LineBreakType.None;
        for (int i = 1; i < codePoints.Length; i++) breaks[i] = GetBreakType(codePoints, i - 1);
        breaks[codePoints.Length] = LineBreakType.Mandatory;
    }

    /// <summary>The break between a code point and the next.</summary>
    public LineBreakType GetBreakType(ReadOnlySpan<int> codePoints, int index)
    {
        if (index < 0 || index + 1 >= codePoints.Length) throw new ArgumentOutOfRangeException(nameof(index));
        return new LineBoundary(data, codePoints, index).GetBreakTypeCore();
    }

    /// <summary>The break before a code point.</summary>
    public LineBreakType GetBreakTypeAt(ReadOnlySpan<int> codePoints, int index) =>
        index < 1 ? LineBreakType.None : index >= codePoints.Length ? LineBreakType.Mandatory : GetBreakType(codePoints, index - 1);

    public bool CanBreakAt(ReadOnlySpan<int> codePoints, int index) => GetBreakTypeAt(codePoints, index) != LineBreakType.None;
}
