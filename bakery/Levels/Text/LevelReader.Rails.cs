/*
 * Turns a rail line into a RailLine with anchors and spans, and a train line into the train of a
 * railway that stands above it. ReadRail adds the railway to Data.rails and its points' road
 * metres to source.Rails together, so an index into one list serves the other, and ReadTrain
 * relies on that. OnRail finds the anchor and offset of a place for both. Places are named by legs
 * of the road, so those must have been read before.
 */
namespace Vantor.Bakery.Levels;

// The lines of railways and their trains.
public sealed partial class LevelReader
{
    const float RailAboveRoad = 0.45f;

    void ReadRail(LineWords words)
    {
        string name = words.Word("the name");
        int? kind = Styled(words, words.Word("the kind"), "rail", Data.railStyle?.kinds.Select(known => known.name));
        int side = words.Side();
        // Road metres of the points, index for index with line.anchors; a rejected point enters
        // neither list.
        List<float> metres = [];
        var line = new RailLine { id = (int)(BuildHash.Text(name ?? "") >> 1), name = name, kind = kind ?? 0 };
        // The point a+10:5:2 lies 10 m past the start of leg a, 5 m out on the line's side and 2 m
        // over the road. Without via the list is empty, which the check for two points catches.
        foreach (string[] parts in (words.Option("via")?.Split(',') ?? []).Select(point => point.Split(':')))
        {
            if (parts.Length is < 2 or > 3)
            {
                words.Fault($"\"{string.Join(':', parts)}\" is not a point of a railway",
                    "write a place, a colon and the metres from the centre line, and perhaps another colon and the height over the road");
                continue;
            }
            metres.Add(Metres(words, parts[0]));
            RoadPlace at = PlaceAt(metres[^1]);
            line.anchors.Add(new RailAnchor
            {
                onRoad = true,
                node = at.Node,
                offset = at.Offset,
                lateral = side * (words.AsNumber(parts[1], "a lateral", -60f, 60f) ?? 0f),
                height = words.AsNumber(parts.ElementAtOrDefault(2), "a height", -20f, 40f) ?? RailAboveRoad,
            });
        }
        // A rejected point has faulted already, so the low count it leaves is not reported on top
        // of it.
        if (line.anchors.Count < 2 && !words.Faulty) words.Fault("a railway needs two points or more", $"write it like: {words.Example}");
        foreach (RailSpanKind marked in Enum.GetValues<RailSpanKind>())
        {
            if (words.Option(marked.ToString().ToLowerInvariant()) is not { } range) continue;
            if (range.Split("..") is not [var from, var to])
            {
                words.Fault($"\"{range}\" is not a range", "write two places with two dots between them");
                continue;
            }
            // A railway may run against the road, hence the absolute distances: with points at
            // 300, 200 and 100 m, 250..150 gives anchor 0, offset 50 and length 100.
            var (anchor, offset) = OnRail(words, metres, from);
            float length = MathF.Abs(Metres(words, to) - Metres(words, from));
            line.spans.Add(new RailSpan { kind = marked, anchor = anchor, offset = offset, length = length });
        }
        if (words.Faulty) return;
        Data.rails.Add(line);
        source.Rails.Add(new LevelSource.Rail(words.Line, name, metres));
    }

    void ReadTrain(LineWords words)
    {
        string name = words.Word("the railway's name");
        int record = source.Rails.FindIndex(rail => rail.Name == name);
        if (record < 0 && name != null)
            words.Fault($"there is no railway \"{name}\" above this line", LineWords.Suggest(name, source.Rails.Select(rail => rail.Name)));
        string kind = words.Word("the kind of train");
        words.AsChoice(kind, "the train", [.. (Data.placementStyle?.catalog?.kinds ?? [])
            .Where(known => known.draw == PlacementDraw.Prefab).Select(known => known.id)]);
        List<float> metres = record < 0 ? [0f, 1f] : source.Rails[record].Metres;
        var (startAnchor, startOffset) = OnRail(words, metres, words.Option("from"));
        var (stationAnchor, stationOffset) = OnRail(words, metres, words.Option("station"));
        // A missing trigger is no fault here, unlike a missing from or station: Metres gives 0,
        // the start of the road.
        RoadPlace trigger = PlaceAt(Metres(words, words.Option("trigger")));
        var train = new RailTrain
        {
            on = true,
            kind = kind,
            cars = (int)words.Number("cars", 1f, 6f, 1f),
            startAnchor = startAnchor,
            startOffset = startOffset,
            stationAnchor = stationAnchor,
            stationOffset = stationOffset,
            triggerNode = trigger.Node,
            triggerOffset = trigger.Offset,
            triggerWindow = words.Number("window", 10f, 2000f, 300f),
            cruise = words.Number("cruise", 1f, 60f, 16.7f),
            acceleration = words.Number("acceleration", 0.1f, 5f, 0.8f),
        };
        // An unknown name has faulted above, which keeps an index of -1 from being used here. A
        // second train line for the same railway replaces the first.
        if (!words.Faulty) Data.rails[record].train = train;
    }

    /// <summary>The anchor that a place beside the road lies past, on a railway that runs either way.</summary>
    (int Anchor, float Offset) OnRail(LineWords words, List<float> metres, string place)
    {
        if (place == null)
        {
            words.Fault("a place on the railway is missing", $"write it like: {words.Example}");
            return default;
        }
        float at = Metres(words, place);
        // An inner point belongs to two stretches and the last one is taken: with points at 100,
        // 200 and 300 m, 200 gives anchor 1 and offset 0, while 300 gives anchor 1 and offset 100.
        int anchor = Enumerable.Range(0, Math.Max(0, metres.Count - 1))
            .LastOrDefault(i => at >= MathF.Min(metres[i], metres[i + 1]) && at <= MathF.Max(metres[i], metres[i + 1]), -1);
        if (anchor >= 0) return (anchor, MathF.Abs(at - metres[anchor]));
        words.Fault($"the railway does not pass {place}", "choose a place between its points, or give it more points");
        return default;
    }
}
