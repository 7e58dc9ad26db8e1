using Vantor.Replay;

namespace Vantor.Server;

/// <summary>
/// The way that a ghost's car took: on which road, from where, how far along it (less than 0 against its direction), and when it passed
/// each mark how far beside the middle.
/// </summary>
/// <param name="Marks">Threes of numbers: the mark, the millimetres beside the middle, and the milliseconds since the start.</param>
public sealed record Trail(string Road, double Start, double Metres, int[] Marks)
{
    /// <summary>No car reaches it, fully built, downhill and on nitro. In metres a second.</summary>
    public const double FastestCar = 115;

    /// <summary>What a car's path takes of its tyres. Only walls press harder, and nobody drives along them for long. In m/s².</summary>
    const float HardestPull = 50;
    const float LongestShareOfPull = 0.2f;

    /// <summary>Games record a frame for each step of their physics, which is always as long.</summary>
    const float FrameSeconds = 0.02f;
    const int Moment = 20;

    const float WidestRoad = 12, MarkMetres = 50;
    const int SameMillimetres = 30, SameMilliseconds = 5;
    const double LeastSameMarks = 0.95;

    /// <summary>Null for a path that no car drives, or that leaves every road.</summary>
    /// <param name="seconds">How long the game would play it.</param>
    public static Trail? Of(GhostRecordingFrame[] frames, double seconds, IReadOnlyDictionary<string, float[]> roads) =>
        Math.Abs(seconds - (frames.Length - 1) * FrameSeconds) < FrameSeconds && IsDriveable(frames)
            ? roads.Select(road => Along(new RoadLine(road.Key, road.Value), frames)).FirstOrDefault(trail => trail != null)
            : null;

    /// <summary>Whether one was made from the other: no two drivers pass nearly every mark in the same place and at the same pace.</summary>
    public static bool AreSame(int[] one, int[] other)
    {
        Dictionary<int, (int Aside, int Time)> known = [];
        foreach (int[] mark in other.Chunk(3)) known[mark[0]] = (mark[1], mark[2]);
        (int same, int compared, int? ahead) = (0, 0, null);
        foreach (int[] mark in one.Chunk(3))
        {
            if (!known.TryGetValue(mark[0], out var there)) continue;
            int now = mark[2] - there.Time;
            if (Math.Abs(mark[1] - there.Aside) <= SameMillimetres && Math.Abs(now - (ahead ?? now)) <= SameMilliseconds) same++;
            ahead = now;
            compared++;
        }
        return compared > 0 && same >= LeastSameMarks * Math.Max(compared, known.Count - 2);
    }

    static bool IsDriveable(GhostRecordingFrame[] frames)
    {
        const float seconds = Moment * FrameSeconds;
        int pulls = 0;
        for (int i = 2 * Moment; i < frames.Length; i++)
        {
            Vector3 before = frames[i - Moment].Position - frames[i - 2 * Moment].Position;
            Vector3 now = frames[i].Position - frames[i - Moment].Position;
            if (now.Length() > FastestCar * seconds) return false;
            if (Vector3.Distance(now, before) > HardestPull * seconds * seconds) pulls++;
        }
        return pulls <= LongestShareOfPull * frames.Length;
    }

    static Trail? Along(RoadLine road, GhostRecordingFrame[] frames)
    {
        List<int> marks = [];
        int piece = -1;
        var (start, wasAside) = road.Nearest(frames[0].Position, ref piece);
        if (road.Step(0, start) is <= 0 and > -MarkMetres and var beforeSeam) start = beforeSeam;
        var (last, metres) = (start, 0f);
        for (int i = 0; i < frames.Length; i++)
        {
            var (along, aside) = road.Nearest(frames[i].Position, ref piece);
            if (!(MathF.Abs(aside) <= WidestRoad)) return null;
            float step = road.Step(last, along), before = along - step;
            int mark = (int)MathF.Floor(MathF.Max(before, along) / MarkMetres);
            if (mark != (int)MathF.Floor(MathF.Min(before, along) / MarkMetres))
            {
                float share = (mark * MarkMetres - before) / step;
                marks.AddRange([mark, (int)(1000 * (wasAside + share * (aside - wasAside))), (int)(1000 * FrameSeconds * (i - 1 + share))]);
            }
            (last, wasAside, metres) = (along, aside, metres + step);
        }
        return new Trail(road.Name, start, metres, [.. marks]);
    }
}
