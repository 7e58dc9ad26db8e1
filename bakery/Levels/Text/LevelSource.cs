namespace Vantor.Bakery.Levels;

/// <summary>Something wrong with a level text, and how to mend it.</summary>
public readonly record struct LevelFault(int Line, string Problem, string Remedy)
{
    public string Text => $"{Problem}; {Remedy}";
}

/// <summary>A point of the road: metres past a node, and metres from the start as the text's legs count them.</summary>
public readonly record struct RoadPlace(int Node, float Offset, float Metres);

/// <summary>A level text as read: the level itself, what only the tool needs to know about it, and the text's faults.</summary>
public sealed class LevelSource
{
    public sealed record Stage(int Line, string Id, RoadPlace Start, RoadPlace End);

    /// <summary>A building that waits for the ground to stand on. It faces the road and is set back from the asphalt's edge.</summary>
    /// <param name="Lift">Its height above the asphalt's edge, whatever the ground does; with none it stands on the ground.</param>
    /// <param name="FairWeather">It is put away while it rains.</param>
    public sealed record House(int Line, string Name, Template Template, int Side, RoadPlace Place, float Back, float Turn, float? Lift, bool FairWeather)
    {
        public Quaternion Facing(in RoadSample road) => Engine.Turn.AboutUp(Engine.Turn.Heading(road.right * -Side) + Turn);
    }

    /// <summary>Where a job's car stands: so far back from the asphalt's edge, or up the side road that leaves there.</summary>
    /// <param name="Eye">Where its camera stands: metres across the road and ahead, from the car. With none it has the usual place.</param>
    public sealed record Job(int Line, string Id, string Label, Story.JobMouth Mouth, int Side, RoadPlace Place, float Back, Vector2? Eye);

    /// <summary>A house at which a delivery may end.</summary>
    public sealed record Drop(int Line, string Id, string House, Vector2? Eye);

    /// <summary>Water that waits for the road to be measured: its near shore, its width, and how far below the road it lies.</summary>
    public sealed record Water(string Name, int Kind, int Side, List<StripPoint> Shore, float Width, float Below);

    /// <summary>A railway as its line names it; the metres are those of its points along the road's legs.</summary>
    public sealed record Rail(int Line, string Name, List<float> Metres);

    /// <summary>Far scenery. The view's floor lies so far below the road at its eye, and its wall rises so high above that.</summary>
    public sealed record View(LevelView Data, RoadPlace Eye, List<Vector2> Far, float Height, float Below, int? Water, List<ViewLayer> Layers);

    public string Key { get; set; } = "";
    /// <summary>Unless the text sets another, a straight is sampled every 4 m: all that lines the road has a row for each sample.</summary>
    public LevelData Data { get; } = new() { settings = { maxSampleStep = 4f } };
    public RoadCourse Course { get; } = new();

    /// <summary>The track that is raced on the level; none for a level that is only scenery.</summary>
    public string TrackId { get; set; }
    public int TrackLine { get; set; }
    public RoadPlace? Garage { get; set; }
    public List<Stage> Stages { get; } = [];
    public List<House> Houses { get; } = [];

    public List<Job> Jobs { get; } = [];

    public List<Drop> Drops { get; } = [];

    public List<Water> Waters { get; } = [];

    /// <summary>One for each railway of the level, in the same order.</summary>
    public List<Rail> Rails { get; } = [];

    public List<View> Views { get; } = [];

    public List<LevelFault> Faults { get; } = [];

    /// <summary>The road has legs, and none of them is a guess in place of a faulty line.</summary>
    public bool RoadIsSound { get; set; }

    /// <summary>The furthest that an end of a side line had to move to meet a node, and that line.</summary>
    public (float Metres, int Line) WorstSnap { get; set; }

    /// <summary>So many metres along the legs.</summary>
    public RoadPlace PlaceAt(float metres)
    {
        int node = Math.Max(0, Course.NodeMetres.FindLastIndex(at => at <= metres));
        return new RoadPlace(Data.nodes[node].id, metres - Course.NodeMetres[node], metres);
    }

    public void Fault(int line, string problem, string remedy) => Faults.Add(new LevelFault(line, problem, remedy));
}
