/*
 * Times grapheme, line break, script and bidirectional analysis of one text together. Segmenting
 * prepares the text, the engines and the result arrays once and returns an action that only runs
 * them, so Run's median leaves the preparation out.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Tools;

/// <summary>A paragraph of mixed directions, segmented in every way and put in order.</summary>
public sealed class UnicodeBench : IBench
{
    const int Length = 1000;

    public string Name => "unicode";

    public static Action Segmenting()
    {
        // One sentence has 61 characters, so 20 of them give 1,220, enough to cut 1,000 from.
        int[] text = [.. string.Concat(Enumerable.Repeat("The car (TR86) passed שלום עולם at 120.5 km/h, السلام عليكم! ", 20)).Take(Length)];
        var (graphemes, lines) = (new GraphemeBreaker(UnicodeData.Provider), new LineBreakAlgorithm());
        var (scripts, bidi) = (new ScriptAnalyzer(), new BidiEngine());
        // Breaks lie between characters and at both ends, hence one more than Length.
        var (clusters, breaks, runs, order) = (new bool[Length + 1], new LineBreakType[Length + 1], new UnicodeScript[Length], new int[Length]);
        return () =>
        {
            graphemes.GetBreakOpportunities(text, clusters);
            lines.GetBreakOpportunities(text, breaks);
            scripts.Analyze(text, runs);
            BidiEngine.ReorderLine(bidi.Process(text, BidiParagraphDirection.Auto).levels, 0, Length - 1, order);
        };
    }

    public void Run(Arguments arguments) => Bench.Report("unicode: 1,000 characters", Bench.Measure(500, Segmenting()).Median, "ms");
}
