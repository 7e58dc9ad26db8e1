/*
 * Reads tunnels, galleries and bridges into Data.structures and fences into Data.fences, and
 * checks that structures keep clear of one another and of junctions. The three structure readers
 * take their own words and then hand over to AddStructure, which reads the range, checks it and
 * stores the result. It also notes line and metres in a private list, from which CheckStructures
 * works; that check sees the junctions read so far, so it belongs after the last of them.
 * FenceSideRoad is called by ReadJunction for the side road just added.
 */
namespace Vantor.Bakery.Levels;

// The lines of what the road passes through, over and under.
public sealed partial class LevelReader
{
    const float ShortestTunnel = 20f, ShortestBridge = 6f, ShortestGallery = 20f;

    /// <summary>Between two structures: room for a portal and for the walls to change.</summary>
    const float StructureGap = 12f;

    /// <summary>
    /// Start and End are metres along the road. End is counted on past the seam of a loop, so it
    /// can exceed the course's length but does not lie before Start.
    /// </summary>
    readonly List<(int Line, RoadStructure Structure, float Start, float End)> structures = [];

    void ReadTunnel(LineWords words)
    {
        string name = words.Word("the name");
        AddStructure(words, ShortestTunnel, new RoadStructure { name = name, kind = StructureKind.Tunnel, lamps = DarkOf(words) });
    }

    void ReadGallery(LineWords words)
    {
        var (name, side) = (words.Word("the name"), words.Side());
        // The plate is written as 1 to 4 and stored as 0 to 3.
        AddStructure(words, ShortestGallery, new RoadStructure
        {
            name = name,
            kind = StructureKind.Gallery,
            side = side,
            nameplate = (int)words.Number("plate", 1f, 4f, 1f) - 1,
            lamps = DarkOf(words),
        });
    }

    void ReadBridge(LineWords words)
    {
        string name = words.Word("the name");
        float depth = words.Number("depth", 2f, 60f), river = words.Number("river", 0f, 60f, 0f);
        AddStructure(words, ShortestBridge, new RoadStructure
        {
            name = name,
            kind = StructureKind.Bridge,
            depth = depth,
            girderDepth = words.Number("girder", 0.3f, 4f, 1f),
            piers = (int)words.Number("piers", 0f, 12f, 0f),
            riverBed = river,
            riverBank = words.Number("bank", 2f, 40f, 6f),
            riverDepth = words.Number("bed", 0.3f, 6f, 1.4f),
            riverWater = words.Number("water", 0.1f, 5f, 0.7f),
            riverAngle = words.Number("turn", -60f, 60f, 0f),
            riverOffset = words.Number("shift", -60f, 60f, 0f),
        });
    }

    static int DarkOf(LineWords words) => words.Flag("dark") ? StructureMesher.NoLamps : 0;

    void ReadFence(LineWords words)
    {
        string kit = words.Word("the kind");
        // Called for its fault alone: the fence keeps the kit's id as text, not its index.
        words.AsChoice(kit, "the kind", FenceKits);
        int[] sides = SidesOf(words);
        var (start, end) = Range(words);
        float back = words.Number("back", -1f, 30f, 0f);
        bool beyond = words.Flag("beyond");
        // One fence for each side, over the same range. A junction of -1 marks a fence along the
        // road itself, where FenceSideRoad stores the index of a side road.
        Data.fences.AddRange(sides.Select(side => new RoadFence
        {
            kit = kit,
            side = side,
            startNode = start.Node,
            startOffset = start.Offset,
            endNode = end.Node,
            endOffset = end.Offset,
            offset = back,
            beyondStructure = beyond,
            junction = -1,
        }));
    }

    /// <summary>
    /// Without an edge style the list is empty, so no kit's name can match.
    /// </summary>
    string[] FenceKits => [.. (Data.edgeStyle?.fenceKits ?? []).Select(known => known.id)];

    /// <summary>Both edges of the side road that was read last, from its flare to its end.</summary>
    void FenceSideRoad(LineWords words)
    {
        if (words.Option("fence") is not { } kit || words.AsChoice(kit, "the fence", FenceKits) == null) return;
        // The last junction in the list is taken for the owner, so this must run after the side
        // road is added and before another one is.
        Data.fences.AddRange(Sides.Both.ToArray().Select(edge =>
            new RoadFence { kit = kit, side = edge, endOffset = float.MaxValue, offset = 0.3f, junction = Data.junctions.Count - 1 }));
    }

    void AddStructure(LineWords words, float shortest, RoadStructure structure)
    {
        var (start, end) = Range(words);
        if (Data.structureStyle == null) words.Fault("the level has no structure style", "add structure=Pass to its style line");
        // Over the seam of a 1000 m loop, 980..30 gets the end 1030 and so a length of 50 m;
        // unadjusted it would be -950 and count as too short.
        float to = end.Metres < start.Metres ? end.Metres + Course.Length : end.Metres;
        if (to - start.Metres < shortest) words.Fault($"a {words.Keyword} of {to - start.Metres:0.#} m is too short", $"give it {shortest} m or more");
        // Comes after the checks so that one pass reports them together; a faulty line stores
        // nothing in either list.
        if (words.Faulty) return;

        structure.startNode = start.Node;
        structure.startOffset = start.Offset;
        structure.endNode = end.Node;
        structure.endOffset = end.Offset;
        Data.structures.Add(structure);
        structures.Add((words.Line, structure, start.Metres, to));
    }

    /// <summary>Structures need the road's edges for themselves: no two may meet, and no lay-by, town or side road may open into one.</summary>
    void CheckStructures()
    {
        float lap = Data.closedLoop ? Course.Length : 0f;
        foreach (var (index, (line, structure, start, end)) in structures.Index())
        {
            // Comparing with earlier entries alone meets each pair once and puts the fault on the
            // later line.
            foreach (var other in structures.Take(index))
            {
                if (Meets(other.Start, other.End, StructureGap))
                    source.Fault(line, $"\"{structure.name}\" meets \"{other.Structure.name}\" (line {other.Line})", $"keep {StructureGap} m between them");
            }
            foreach (RoadJunction junction in Data.junctions)
            {
                // A side road 6 m wide with a flare of 2 m takes up 5 m to either side of its
                // place. ReadJunction gives both flares the same value, so flareAhead serves for
                // both directions.
                float from = MetresOf(junction.node, junction.offset), half = junction.width / 2f + junction.flareAhead;
                // A mouth stretches between two places, whereas a side road has just the one.
                float to = junction.kind == JunctionKind.Mouth ? MetresOf(junction.endNode, junction.endOffset) : from;
                if (Meets(from - half, to + half, 0f))
                    source.Fault(line, $"\"{junction.name}\" opens into \"{structure.name}\"", "let the one end before the other begins");
            }

            bool Meets(float from, float to, float gap)
            {
                // A structure over the seam may be held as 980 to 1030 while a junction lies at
                // 10, so the lap's length goes in before the two are compared.
                var (a, b) = Laps.Beside(from, to, start, end, lap);
                // Strict comparisons let ranges stand exactly the gap apart: after an end at 200
                // m, a structure at 205 meets it and one at 212 does not.
                return a < end + gap && b > start - gap;
            }
        }
    }

    /// <summary>
    /// The node of a place is an id and has to be looked up before it can index NodeMetres.
    /// </summary>
    float MetresOf(int node, float offset) => Course.NodeMetres[Data.IndexOfNode(node)] + offset;
}
