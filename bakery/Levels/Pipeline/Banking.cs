namespace Vantor.Bakery.Levels;

/// <summary>Tilts the road into its bends by the level's <see cref="BankSettings"/>.</summary>
public static class Banking
{
    /// <summary>At a variation of 1, how far a bank may differ from the rule, and the metres over which that drifts.</summary>
    const float VariationShare = 0.25f, VariationPatch = 160f;

    /// <summary>Sets the bank of every node that has none from its author.</summary>
    public static void Apply(LevelLayout layout)
    {
        BankSettings rules = layout.Data.drive.bank;
        float[] wanted = [.. layout.Context.smooth.Select((curvature, i) => PercentFor(curvature, layout.Geometry.Sample(i).Plan, rules))];
        float[] percent = Eased(layout.Geometry, wanted, rules.runoff);
        foreach (var (start, end, limit) in FlatZones(layout, rules)) Limit(percent, layout, start, end, limit, rules);
        LimitTwist(percent, layout.Geometry, rules.fastTwistPercentPerMetre);

        List<RoadNode> nodes = layout.Data.nodes;
        for (int n = 0; n < nodes.Count; n++)
        {
            if (nodes[n].bank == 0f) nodes[n] = nodes[n] with { bank = MathF.Atan(percent[layout.SampleOfNode(n)] / 100f) * Maths.Rad2Deg };
        }
    }

    /// <summary>Positive in a right-hand bend. The least bank is reached at half the widest banked radius.</summary>
    static float PercentFor(float curvature, Vector2 place, BankSettings rules)
    {
        float bend = MathF.Abs(curvature), gentlest = 1f / MathF.Max(rules.noRadius, 1f);
        float least = Maths.Remap(bend, gentlest, 2f * gentlest, 0f, rules.normalPercent);
        float full = Maths.Remap(bend, gentlest, 1f / MathF.Max(rules.fullRadius, 1f), 0f, rules.maxSuperPercent);
        return MathF.CopySign(MathF.Min(MathF.Max(least, full * Variation(place, rules)), rules.maxBankPercent), curvature);
    }

    /// <summary>No two bends of a real road are banked alike. It goes by the map, so an edit elsewhere changes nothing here.</summary>
    static float Variation(Vector2 place, BankSettings rules) =>
        1f + rules.variation * VariationShare * (2f * RibbonMesher.Noise(place, VariationPatch, seed: 0) - 1f);

    /// <summary>The mean over the run-off's length of road around each sample.</summary>
    static float[] Eased(LevelGeometry g, float[] values, float runoff) => [.. values.Select((value, i) =>
    {
        float sum = 0f, length = 0f;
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
            float along = Laps.Near(layout.Context.along[i], (start + end) / 2f, layout.Lap);
            float freedom = Maths.SmoothStep(MathF.Max(start - along, along - end) / MathF.Max(rules.zoneBlend, 0.01f));
            percent[i] = Maths.Lerp(Maths.ClampSigned(percent[i], limit), percent[i], freedom);
        }
    }

    static void LimitTwist(float[] percent, LevelGeometry g, float percentPerMetre)
    {
        // A second lap carries the limit over the seam of a loop.
        for (int k = 1; k < percent.Length * (g.Loop ? 2 : 1); k++)
        {
            int before = g.Wrap(k - 1), i = g.Wrap(k);
            percent[i] = Maths.MoveTowards(percent[before], percent[i], percentPerMetre * g.Step(before));
        }
    }
}
