using System.Reflection;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelReader
{
    /// <summary>A word of a side line and the node field that it sets; a field with a left and a right twin is named by its stem.</summary>
    /// <param name="Blend">The metres of road over which it changes from one value to the next.</param>
    sealed record SideField(string Key, string Field, float Min, float Max, string[] Choices = null, float Blend = 0f)
    {
        public SideField(string key, string field, params string[] choices) : this(key, field, 0f, 0f, choices) { }

        public FieldInfo On(int side) =>
            typeof(RoadNode).GetField(Field + (side < 0 ? "Left" : "Right")) ?? typeof(RoadNode).GetField(Field);

        public bool Paired => typeof(RoadNode).GetField(Field) == null;
    }

    static readonly SideField[] SideFields =
    [
        new("half", "width", 2f, 15f, Blend: 44f),
        new("outer", "outer", 3f, 200f, Blend: 30f),
        new("clear", "clear", 0f, 200f, Blend: 24f),
        new("edge", "edge", "open", "rail", "railonly", "wall", "cut", "fence"),
        new("wall", "wall", 0f, 20f, Blend: 24f),
        new("wallstyle", "wallStyle", 0f, 3f),
        new("drop", "drop", 0f, 30f),
        new("apron", "apron", 0f, 1f),
        new("ground", "ground", "auto", "level", "bank", "drop"),
        new("rise", "rise", 0f, 60f, Blend: 24f),
        new("face", "face", 0f, 32f),
        new("faceheight", "faceHeight", 0f, 30f),
        new("lanes", "lane", 0f, 1f),
        new("view", "ribbonShrink", 0f, 1f, Blend: 30f),
        new("gather", "ribbonGather", 0f, 1f),
        new("wear", "paintWear", -1f, 3f),
        new("patches", "patches", -1f, 10f),
        new("centre", "centerLine", "auto", "dashed", "solid", "none"),
        new("antiskid", "antiSkid", "auto", "on", "off"),
        new("bars", "decelBars", "auto", "on", "off"),
        new("guides", "guides", "auto", "on", "off"),
        new("dots", "approachDots", "auto", "on", "off"),
        new("delineators", "delineators", "auto", "on", "off"),
        new("bank", "bank", -10f, 10f),
        new("grip", "bankGrip", "auto", "slow", "normal", "fast"),
    ];

    readonly Dictionary<string, List<(SideField field, float value)>> profiles = [];

    void ReadProfile(LineWords words)
    {
        string name = words.Word("the profile's name") ?? "";
        if (!profiles.TryAdd(name, ReadSideValues(words)))
            words.Fault($"there already is a profile \"{name}\"", "give this one another name");
    }

    void ReadSide(LineWords words)
    {
        int[] sides = SidesOf(words);
        var (start, end) = Range(words);
        List<(SideField field, float value)> values = ReadSideValues(words);
        foreach (var (field, _) in values.Where(entry => !entry.field.Paired && sides.Length == 1))
            words.Fault($"{field.Key}= holds for the whole width of the road", "set it on a line for LR");
        if (words.Faulty) return;

        foreach (int n in NodesBetween(start.Metres, end.Metres, words))
        {
            object node = Data.nodes[n];
            foreach (var (field, value) in values)
            {
                foreach (FieldInfo target in sides.Select(field.On)) target.SetValue(node, Convert.ChangeType(value, target.FieldType));
            }
            Data.nodes[n] = (RoadNode)node;
        }
    }

    /// <summary>The values of the profiles that a line names, then its own; later ones win.</summary>
    List<(SideField field, float value)> ReadSideValues(LineWords words)
    {
        List<(SideField, float)> values = [];
        while (words.HasWord && words.Word("a profile") is var name)
        {
            if (profiles.TryGetValue(name, out var profile)) values.AddRange(profile);
            else words.Fault($"there is no profile \"{name}\"", LineWords.Suggest(name, profiles.Keys));
        }
        foreach (SideField field in SideFields)
        {
            string word = words.Option(field.Key);
            float? value = field.Choices == null
                ? words.AsNumber(word, field.Key, field.Min, field.Max)
                : words.AsChoice(word, field.Key, field.Choices);
            if (value != null) values.Add((field, value.Value));
        }
        return values;
    }

    /// <summary>The nodes from the one nearest to the start up to, but without, the one nearest to the end.</summary>
    IEnumerable<int> NodesBetween(float start, float end, LineWords words)
    {
        int count = Data.nodes.Count, first = Snap(start, words.Line), last = end >= Course.Length ? count : Snap(end, words.Line);
        if (end < start) last += count;
        if (last <= first && source.RoadIsSound) words.Fault("no node lies in this range", "widen it, or force a node with a node line");
        return Enumerable.Range(first, Math.Max(0, last - first)).Select(n => n % count);
    }

    /// <summary>Turns the steps between side lines into ramps: a road that narrowed from one node to the next would catch cars.</summary>
    void BlendSides()
    {
        object[] nodes = [.. Data.nodes.Cast<object>()];
        foreach (SideField field in SideFields.Where(field => field.Blend > 0f))
        {
            foreach (FieldInfo target in (FieldInfo[])[field.On(Sides.Left), field.On(Sides.Right)])
            {
                float[] steps = [.. nodes.Select(node => (float)target.GetValue(node))];
                for (int n = 0; n < nodes.Length; n++) target.SetValue(nodes[n], MeanAround(n, steps, field.Blend));
            }
        }
        Data.nodes = [.. nodes.Cast<RoadNode>()];
    }

    /// <summary>
    /// The mean, over some metres around a node, of values that each hold up to the next node. Even stretches stay exact.
    /// </summary>
    float MeanAround(int node, float[] steps, float metres)
    {
        int count = steps.Length;
        float From(int n) =>
            Course.NodeMetres[Maths.Wrap(n, count)] + MathF.Floor((float)n / count) * Course.Length - Course.NodeMetres[node];

        float sum = 0f;
        foreach (int direction in Sides.Both)
        {
            for (int n = direction < 0 ? node - 1 : node; Data.closedLoop || (n >= 0 && n < count); n += direction)
            {
                float shared = MathF.Min(From(n + 1), metres / 2f) - MathF.Max(From(n), -metres / 2f);
                if (shared <= 0f) break;
                sum += (steps[Maths.Wrap(n, count)] - steps[node]) * shared;
            }
        }
        return steps[node] + sum / metres;
    }

    /// <summary>Walls and cuttings rise out of the verge and sink back into it, instead of ending in a blunt face.</summary>
    void TaperWalls()
    {
        const float endHeight = 0.7f;
        for (int n = Data.closedLoop ? 0 : 1; n < Data.nodes.Count; n++)
        {
            RoadNode before = Data.nodes[Maths.Wrap(n - 1, Data.nodes.Count)], node = Data.nodes[n];
            if (WallEnds(before.edgeLeft, node.edgeLeft)) node.wallLeft = endHeight;
            if (WallEnds(before.edgeRight, node.edgeRight)) node.wallRight = endHeight;
            Data.nodes[n] = node;
        }
    }

    static bool WallEnds(int before, int after) => before != after && (EdgeSpans.IsCutting(before) || EdgeSpans.IsCutting(after));

    int Snap(float metres, int line)
    {
        var (node, at) = Course.NodeMetres.Append(Course.Length).Index().MinBy(entry => MathF.Abs(entry.Item - metres));
        if (MathF.Abs(at - metres) > source.WorstSnap.Metres) source.WorstSnap = (MathF.Abs(at - metres), line);
        return node;
    }
}
