/*
 * Measures the scrolling of a record board filled with made-up rows. Run boots a scripted player
 * on the board's screen, opens the list with the rows that Row makes, and moves its content down
 * and up again while drawing. The same scroll action first runs until the car previews are no
 * longer busy and is then timed, so the making of pictures stays out of the figures.
 */
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.Replay;
using Vantor.UI.Online;

namespace Vantor.Tools;

/// <summary>A record board of 100 drivers while it scrolls, once its cars have been pictured.</summary>
public sealed class BoardBench : IBench
{
    /// <summary>
    /// Frames is the length of one way, so a full trip down and back takes twice as many.
    /// </summary>
    const int Drivers = 100, Frames = 240;

    public string Name => "boards";

    public void Run(Arguments arguments)
    {
        Log.ConsoleLevel = LogLevel.Warning;
        Screen.Size = arguments.Get("size", new Int2(540, 1080));
        ScriptedPlayer player = ScriptedPlayer.Boot(new Arguments(["--screen", "RecordsModeSelection", "--save", "mid"]));
        RecordsBoardList list = player.View<RecordsModeSelectionScreenView>().Node.FindInChildren<RecordsBoardList>();
        list.Open(new BoardPage(Enumerable.Range(1, Drivers).Select(Row)), isDrift: false, "Vuzezad.s1", null, "global", null);
        UiRect content = list.Node.FindInChildren<ScrollView>().Content;
        player.Picture();

        int frame = 0;
        // One counter serves the warm-up and the measurement, so the movement carries on without a
        // jump between them.
        Action scroll = () =>
        {
            // Rises from 0 to 2 and starts over. Frame 120 gives 0.5, frame 240 gives 1, the
            // bottom, and frame 360 gives 1.5, which the next line folds back to 0.5.
            float share = frame++ % (Frames * 2) / (float)Frames;
            content.Position = content.Position.WithY((share < 1f ? share : 2f - share) * (content.Height - Screen.Size.Y));
            Pictures.DrawFrame();
        };
        while (frame < Frames || RuntimeCarPreviewService.IsBusy) scroll();
        // A whole trip is timed, so every position of the cycle is met once, wherever the warm-up
        // left the counter.
        Timings frames = Bench.Measure(Frames * 2, scroll);
        Bench.Report("boards.scroll", frames.Median, "ms");
        Bench.Report("boards.scroll_95", frames.Percentile(95), "ms");
        Bench.Report("boards.scroll_allocates", frames.BytesEach, "bytes");
    }

    /// <summary>
    /// Places start at 1. Cars repeat in the order of the registry, and times rise by 137 ms a
    /// place: 90,137 for the first and 103,700 for the hundredth.
    /// </summary>
    static LeaderboardRow Row(int place)
    {
        CarDefinition car = ContentRegistry.Cars[place % ContentRegistry.Cars.Length];
        return new LeaderboardRow
        {
            rank = place,
            pos = place,
            total = Drivers,
            username = $"Driver{place}#{place:0000}",
            car_id = car.Id,
            time_ms = 90_000 + place * 137,
            level = place % 50 + 1,
            car_snapshot = GhostRecorder.CaptureVisualSnapshotJson(car),
        };
    }
}
