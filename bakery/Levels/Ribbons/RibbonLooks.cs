using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>Makes the forest's edge follow the mix that grows before it: in its ribbon style, and taller where its giants stand.</summary>
public sealed class RibbonLooks
{
    readonly LevelLayout layout;
    readonly LevelGeometry g;
    readonly FoliageMix[] mixes;
    readonly Dictionary<RibbonStyle, uint> hashes;

    /// <summary>The looks of one side of a level that has a ribbon style.</summary>
    public RibbonLooks(LevelLayout layout, int side)
    {
        (this.layout, g) = (layout, layout.Geometry);
        mixes = [.. Enumerable.Range(0, g.SampleCount).Select(sample => layout.MixAt(sample, side))];
        hashes = Enumerable.Range(0, g.SampleCount).Select(StyleAt).Distinct().ToDictionary(style => style, RibbonMesher.StyleHash);
    }

    /// <summary>One look for each of a sector's samples.</summary>
    public RibbonLook[] OfSector(int sector)
    {
        g.SectorSamples(sector, out int first, out int count);
        return [.. Enumerable.Range(first, count).Select(sample => At(g.Wrap(sample)))];
    }

    RibbonStyle StyleAt(int sample) => mixes[sample]?.ribbon ?? layout.Data.ribbonStyle;

    RibbonLook At(int sample)
    {
        var (behind, ahead) = (NextStyle(sample, -1), NextStyle(sample, 1));
        var (from, to, t) = behind.share < ahead.share
            ? (behind.style, StyleAt(sample), 0.5f + behind.share / 2f)
            : (StyleAt(sample), ahead.style, 0.5f - ahead.share / 2f);
        return new RibbonLook
        {
            from = from,
            to = to,
            t = t,
            fromHash = hashes[from],
            toHash = hashes[to],
            stands = mixes[sample]?.Giants ?? default,
        };
    }

    /// <summary>The first other style in a direction and its distance as a share of half the blend; else the sample's own, and 1.</summary>
    (RibbonStyle style, float share) NextStyle(int sample, int direction)
    {
        float reach = g.Settings.ribbonZoneBlend / 2f, walked = 0f;
        for (int at = sample, left = g.SamplesWithin(sample, direction, reach); left > 0; left--)
        {
            int next = g.Wrap(at + direction);
            if (StyleAt(next) != StyleAt(sample)) return (StyleAt(next), MathF.Min(1f, (walked + g.Step(at, next) / 2f) / reach));
            walked += g.Step(at, next);
            at = next;
        }
        return (StyleAt(sample), 1f);
    }
}
