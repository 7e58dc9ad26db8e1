/*
 * Spawns and drives each road in each look, with a memory report after the spawning and another
 * after the driving. Run comes here for --tour, and the reports go through the same Report as
 * those of the menu run. One TestDrive serves all rounds, so what a round leaves behind shows in
 * the next figures.
 */
using Vantor.Race;

namespace Vantor.Tools;

// Driving alone, without menus in between: three roads, each in four looks.
public sealed partial class MemoryBench
{
    static readonly string[] tourStages = ["vuzezad-s1", "dadoruri-s1", "akebi-s1"];

    /// <summary>
    /// --looks takes them from the front, so 1 leaves just the clear day.
    /// </summary>
    static readonly TrackConditions[] tourLooks =
    [
        new(TrackTimeOfDay.Day, TrackWeather.Clear), new(TrackTimeOfDay.Sunset, TrackWeather.Clear),
        new(TrackTimeOfDay.Night, TrackWeather.Clear), new(TrackTimeOfDay.Day, TrackWeather.Rain),
    ];

    void Tour(Arguments arguments)
    {
        TestDrive drive = null;
        foreach (string stage in arguments.Has("stage") ? [arguments.Get("stage", "")] : tourStages)
        {
            foreach (TrackConditions look in tourLooks.Take(arguments.Get("looks", tourLooks.Length)))
            {
                DriveSetup setup = DriveSetup.From(stage, arguments) with { Conditions = look };
                if (drive == null) drive = TestDrive.Open(setup);
                else drive.Start(setup);
                while (drive.Manager.SpawnInProgress)
                {
                    if (drive.Car == null) GameLoop.Advance();
                    else Pictures.DrawFrame();
                }

                Report($"{stage}, {look.TimeOfDay}, {look.Weather}: spawned");
                drive.StartAutopilot(cornerBias: 0f);
                // 500 frames of a thirtieth of a second make about 17 seconds of driving.
                for (int frame = arguments.Get("frames", 500); frame > 0; frame--) Pictures.DrawFrame(TourFrameSeconds);
                Report("  after driving");
            }
        }
    }
}
