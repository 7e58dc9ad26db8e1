namespace Vantor.Bakery.Levels;

/// <summary>A road written like pace notes: legs that run straight or turn, between anchors that pin it to the map.</summary>
public sealed class RoadCourse
{
    const float LongestNodeGap = 25f, SharpestNodeTurn = 20f;

    /// <summary>
    /// In and around a bend nodes stand close and evenly, or the spline through them would snake; on straights they spread.
    /// </summary>
    const float BendNodeGap = 7.2f, NodeGapGrowth = 0.8f;

    /// <summary>A forced node replaces any other that is nearer than this.</summary>
    const float ShortestNodeGap = 3f;

    /// <summary>Length in plan metres, turn in degrees to the right, grade in percent.</summary>
    public sealed record Leg(int Line, string Name, float Start, float Length, float Turn, float Grade)
    {
        public float End => Start + Length;
    }

    public sealed record Anchor(int Line, float Start, Vector3 Position, float Heading);

    public List<Leg> Legs { get; } = [];
    public List<Anchor> Anchors { get; } = [];

    /// <summary>Where the text wants a node, whatever the legs need.</summary>
    public List<float> ForcedNodes { get; } = [];

    /// <summary>For each node that was laid, how far along the legs it stands.</summary>
    public List<float> NodeMetres { get; } = [];

    public float Length => Legs.Count == 0 ? 0f : Legs[^1].End;

    public Leg LegAt(float metres) => Legs.FindLast(leg => leg.Start <= metres) ?? Legs[0];

    /// <summary>A distance as the text would name it, such as "hairpin+12".</summary>
    public string NameOf(float metres)
    {
        if (metres >= Length) return "end";
        float past = MathF.Round(metres - LegAt(metres).Start, 1);
        return past == 0f ? LegAt(metres).Name : $"{LegAt(metres).Name}+{past}";
    }

    /// <summary>Fills the level's nodes with their ids and positions, and reports legs that miss their anchor.</summary>
    public void Lay(LevelSource source)
    {
        Anchor[] ends = [.. Anchors.Skip(1), source.Data.closedLoop ? Anchors[0] with { Start = Length } : null];
        List<LegRun> runs = [.. Anchors.Zip(ends, (from, to) => new LegRun(this, from, to))];
        foreach (LegRun run in runs.Where(run => run.Miss != null && source.RoadIsSound)) source.Faults.Add(run.Miss.Value);
        source.RoadIsSound &= runs.All(run => run.Miss == null);
        runs.RemoveAll(run => run.Length <= 0f);

        HashSet<int> ids = [];
        foreach (Leg leg in Legs)
        {
            bool endsRoad = leg == Legs[^1] && !source.Data.closedLoop;
            foreach (var (index, metres) in NodesOf(leg).Concat(endsRoad ? [Length] : []).Index())
            {
                // Ids follow the leg's name, so that inserting a leg renames no other leg's sectors.
                int id = (int)(BuildHash.Text($"{leg.Name}#{index}") >> 2);
                while (!ids.Add(id)) id++;
                NodeMetres.Add(metres);
                source.Data.nodes.Add(new RoadNode { id = id, position = runs.Last(run => run.Start <= leg.Start).PositionAt(metres) });
            }
        }
        source.Data.nextNodeId = ids.Max() + 1;
    }

    IEnumerable<float> NodesOf(Leg leg)
    {
        float[] forced = [.. ForcedNodes.Where(at => at > leg.Start + ShortestNodeGap && at < leg.End - ShortestNodeGap).Distinct()];
        return SpacedNodes(leg).Where(at => forced.All(other => MathF.Abs(other - at) >= ShortestNodeGap)).Concat(forced).Order();
    }

    /// <summary>Counts up, step by step, how many nodes the leg needs, and sets one down at each equal share of the sum.</summary>
    static IEnumerable<float> SpacedNodes(Leg leg)
    {
        int steps = Maths.CeilToInt(leg.Length * 4f);
        float step = leg.Length / steps;
        float[] needed = [.. Enumerable.Range(0, steps).Select(k => step / GapAt(leg, (k + 0.5f) * step))];
        float total = needed.Sum(), counted = 0f;
        int count = Math.Max(1, Maths.RoundToInt(total));
        for (int k = 0, placed = 0; k < steps && placed < count; counted += needed[k++])
        {
            if (counted < total * placed / count) continue;
            placed++;
            yield return leg.Start + k * step;
        }
    }

    static float GapAt(Leg leg, float metres)
    {
        if (leg.Turn != 0f) return MathF.Min(BendNodeGap, leg.Length * SharpestNodeTurn / MathF.Abs(leg.Turn));
        float pastEasing = MathF.Max(0f, MathF.Min(metres, leg.Length - metres) - LegRun.BendEase / 2f - BendNodeGap);
        return MathF.Min(LongestNodeGap, BendNodeGap + NodeGapGrowth * pastEasing);
    }
}
