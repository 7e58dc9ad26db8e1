/*
 * Groups neighbouring curvature samples that turn the same way into sections, and grades each by
 * its total turn, its peak and its length. DetectSections expects Samples and
 * curvatureWindowSamples to be filled for the current route, and leaves its result in the shared
 * Sections list, which the next build overwrites. Bends that are split by a short straight are
 * joined at the end.
 */
namespace Vantor.UI.Hud;

// Cuts the sampled road into straights and bends.
public static partial class RouteRibbonBuilder
{
    static readonly List<RibbonSection> Sections = new(64);

    public static void LogDebug(float length, IReadOnlyList<RibbonSection> sections)
    {
        IEnumerable<string> lines = sections.Select((section, index) =>
            $"{index} {section.Type} {section.Direction switch { < 0 => "Left ", > 0 => "Right ", _ => "" }}"
            + $"{section.SourceStartProgress:0.000}-{section.SourceEndProgress:0.000}\n");
        Log.Info($"Route Ribbon:\nLength: {length:0}m\nSections:\n{string.Concat(lines)}");
    }

    /// <summary>
    /// Arms are tried from top to bottom, so a turn of 105 degrees or more that fails the hairpin
    /// test falls through to Sharp. With a peak of 50, 110 degrees over 60 m is 1.83 a metre and a
    /// Hairpin, while over 100 m it is 1.1 and Sharp.
    /// </summary>
    internal static RibbonCornerType Classify(float heading, float peak, float length) => heading switch
    {
        < 30f => RibbonCornerType.Light,
        < 60f => RibbonCornerType.Medium,
        >= 105f when peak >= 90f || heading / MathF.Max(length, 1f) >= 1.5f => RibbonCornerType.Hairpin,
        _ => RibbonCornerType.Sharp,
    };

    static void DetectSections(float totalLength, RouteRibbonConfig config)
    {
        Sections.Clear();
        for (int first = 0, i = 0; i < Samples.Count; i++)
        {
            // A run closes at the last sample, or where the next sample has another direction.
            if (i + 1 < Samples.Count && DirectionAt(i + 1, config) == DirectionAt(i, config)) continue;
            AddSection(first, i, totalLength, config);
            first = i + 1;
        }
        MergeShortSections(config.CornerMergeDistance);
    }

    static int DirectionAt(int sample, RouteRibbonConfig config) =>
        MathF.Abs(Samples[sample].Curvature) < config.MinimumCornerHeading ? 0 : MathF.Sign(Samples[sample].Curvature);

    static void AddSection(int first, int last, float totalLength, RouteRibbonConfig config)
    {
        // The end is taken from the sample after the run, so that sections meet without gaps:
        // samples 10 to 19 at 1.5 m apart run from 15 to 30 m.
        float start = Samples[first].Distance, end = Samples[Math.Min(last + 1, Samples.Count - 1)].Distance;
        float heading = 0f, peak = 0f, length = end - start;
        for (int i = first; i <= last; i++)
        {
            // A sample's curvature covers the whole window, so neighbours count the same turn
            // repeatedly. Dividing by the window's steps undoes that: 12 samples of 20 degrees
            // with a window of 10 make a heading of 24.
            heading += MathF.Abs(Samples[i].Curvature) / curvatureWindowSamples;
            peak = MathF.Max(peak, MathF.Abs(Samples[i].Curvature));
        }
        // A bend that is too short is stored as a straight, which also lets the merge below absorb
        // it between two bends of one direction.
        int direction = length < config.MinimumCornerLength ? 0 : DirectionAt(first, config);
        RibbonCornerType type = direction == 0 ? RibbonCornerType.Straight : Classify(heading, peak, length);
        Sections.Add(new(type, direction, start / totalLength, end / totalLength, Maths.InverseLerp(12f, 160f, heading), length));
    }

    static void MergeShortSections(float longestGap)
    {
        // Going backwards lets a merged bend join the one before it in turn. A merge removes two
        // entries, so the next index may have no successor left, which the first check catches.
        for (int k = Sections.Count - 2; k >= 1; k--)
        {
            if (k + 1 >= Sections.Count) continue;
            (RibbonSection before, RibbonSection gap, RibbonSection after) = (Sections[k - 1], Sections[k], Sections[k + 1]);
            bool sameWay = before.Direction != 0 && before.Direction == after.Direction;
            if (!sameWay || gap.Type != RibbonCornerType.Straight || gap.WorldLength > longestGap) continue;
            Sections[k - 1] = before with
            {
                Type = before.Type > after.Type ? before.Type : after.Type,
                SourceEndProgress = after.SourceEndProgress,
                Severity = MathF.Max(before.Severity, after.Severity),
                WorldLength = before.WorldLength + gap.WorldLength + after.WorldLength,
            };
            Sections.RemoveRange(k, 2);
        }
    }
}
