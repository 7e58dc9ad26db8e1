/*
 * Works out a bank in percent for each road sample from its smoothed curvature, then writes it in
 * degrees to the nodes that have none. The steps build on one array: the raw bank is averaged over
 * the run-off, held down in tunnels and junctions, and last limited in how fast it may change.
 * Limiting the twist comes last so that it also evens out the steps made by the zones.
 */
namespace Vantor.LevelBuild;

/// <summary>Tilts the road into its bends by the level's <see cref="BankSettings"/>.</summary>
public static class Banking
{
    /// <summary>Sets the bank of every node that has none from its author.</summary>
    public static void Apply(LevelLayout layout)
    {
        BankSettings rules = layout.Data.drive.bank;
        float[] percent =
            Eased(layout.Geometry, [.. layout.Context.smooth.Select(curvature => PercentFor(curvature, rules))], rules.runoff);
        foreach (var (start, end, limit) in FlatZones(layout, rules)) Limit(percent, layout, start, end, limit, rules);
        LimitTwist(percent, layout.Geometry, rules.fastTwistPercentPerMetre);

        List<RoadNode> nodes = layout.Data.nodes;
        for (int n = 0; n < nodes.Count; n++)
        {
            // A bank of exactly zero counts as not set. The percentage is a slope, so 100 becomes
            // 45 degrees and 5 about 2.9.
            if (nodes[n].bank == 0f) nodes[n] = nodes[n] with { bank = MathF.Atan(percent[layout.SampleOfNode(n)] / 100f) * Maths.Rad2Deg };
        }
    }

    /// <summary>Positive in a right-hand bend. The least bank is reached at half the widest banked radius.</summary>
    static float PercentFor(float curvature, BankSettings rules)
    {
        // With noRadius 1000 the bank starts at a curvature of 0.001, and the least bank reaches
        // normalPercent at 0.002, a radius of 500 m. The larger of the two ramps wins, up to
        // maxBankPercent. Radii below 1 count as 1, which keeps the divisions finite.
        float bend = MathF.Abs(curvature), gentlest = 1f / MathF.Max(rules.noRadius, 1f);
        float least = Maths.Remap(bend, gentlest, 2f * gentlest, 0f, rules.normalPercent);
        float full = Maths.Remap(bend, gentlest, 1f / MathF.Max(rules.fullRadius, 1f), 0f, rules.maxSuperPercent);
        return MathF.CopySign(MathF.Min(MathF.Max(least, full), rules.maxBankPercent), curvature);
    }

    /// <summary>The mean over the run-off's length of road around each sample.</summary>
    static float[] Eased(LevelGeometry g, float[] values, float runoff) => [.. values.Select((value, i) =>
    {
        float sum = 0f, length = 0f;
        // Each pair of neighbouring samples adds its mean times the metres between them, so
        // closely spaced samples don't weigh more. Values 0 and 4 at 2 m apart add 4 to the sum
        // and 2 to the length. Wrap carries the window over the start of the lap, and a window of
        // no length gives the sample's own value.
        for (int k = -g.SamplesWithin(i, -1, runoff / 2f), ahead = g.SamplesWithin(i, 1, runoff / 2f); k < ahead; k++)
        {
            int from = g.Wrap(i + k), to = g.Wrap(i + k + 1);
            sum += (values[from] + values[to]) / 2f * g.Step(from, to);
            length += g.Step(from, to);
        }
        return length > 0f ? sum / length : value;
    })];

    static IEnumerable<(float start, float end, float limit)> FlatZones(LevelLayout layout, BankSettings rules)
    {
        foreach (RoadStructure tunnel in layout.Data.structures.Where(structure => structure.kind == StructureKind.Tunnel))
        {
            var (start, end) = layout.Range(tunnel.startNode, tunnel.startOffset, tunnel.endNode, tunnel.endOffset);
            yield return (start, end, rules.tunnelMaxBankPercent);
        }
        foreach (RoadJunction junction in layout.Data.junctions)
        {
            JunctionSpans.Opening opening = JunctionSpans.OpeningOf(SpanPlanning.SpanOf(layout, junction));
            yield return (opening.start, opening.end, junction.padDepth > 0f && rules.levelOverPads ? 0f : rules.junctionMaxBankPercent);
        }
    }

    static void Limit(float[] percent, LevelLayout layout, float start, float end, float limit, BankSettings rules)
    {
        for (int i = 0; i < percent.Length; i++)
        {
            // The sample is first moved to the lap nearest the zone's middle, so a zone across the
            // start line works. For a zone from 100 to 120 with a blend of 20, a sample at 130 has
            // a freedom of 0.5: a bank of 8 under a limit of 2 becomes 5.
            float along = Laps.Near(layout.Context.along[i], (start + end) / 2f, layout.Lap);
            float freedom = Maths.SmoothStep(MathF.Max(start - along, along - end) / MathF.Max(rules.zoneBlend, 0.01f));
            percent[i] = Maths.Lerp(Maths.ClampSigned(percent[i], limit), percent[i], freedom);
        }
    }

    static void LimitTwist(float[] percent, LevelGeometry g, float percentPerMetre)
    {
        // Each sample is compared with the one before it, already limited, so a jump is spread
        // forwards. At 0.5 percent per metre and 2 m steps, 0, 4, 4 becomes 0, 1, 2.
        for (int i = 1; i < percent.Length; i++)
            percent[i] = Maths.MoveTowards(percent[i - 1], percent[i], percentPerMetre * g.Step(i - 1));
    }
}
