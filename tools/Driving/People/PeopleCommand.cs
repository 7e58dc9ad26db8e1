/*
 * Measures how a simulated beginner copes with the stages, by driving each combination of stage,
 * device, car and weather and printing a table. Run spawns one stage at a time, and each PersonRun
 * does its whole drive inside its constructor. The results are grouped without the stage, so a row
 * of the final table sums up all stages driven.
 */
using Vantor.App;
using Vantor.Track;

namespace Vantor.Tools;

public sealed class PeopleCommand : ICommand
{
    static readonly (string Id, int Build)[] Cars = [("Citizen", 0), ("Gazelle", 2), ("GT4R", 4)];

    public string Name => "people";
    public string Purpose => "Has a beginner drive the stages with keys, stick and finger, and tells how he fared.";
    public string Usage => "[STAGE]... [--device pointer|keys|gamepad] [--slides] [--late 220] [--car CAR [--build 0..4]] [--dry|--wet] [--each]";

    public int Run(Arguments arguments)
    {
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        Log.ConsoleLevel = LogLevel.Warning;
        GameStartup.Stages.Run(() => { });
        // With no stage named, it takes the stages of those tracks that have a world.
        string[] stages = arguments.Words is { Length: > 0 } words
            ? words
            : [.. ContentRegistry.Tracks.Where(track => track.HasWorld).SelectMany(track => track.Stages).Select(stage => stage.Id)];
        InputDevice[] devices = arguments.OneOrAll<InputDevice>("device");
        (string Id, int Build)[] cars = arguments.Has("car") ? [(arguments.Get("car", ""), arguments.Get("build", 0))] : Cars;
        // Dry wins if both options are given, and with neither each car drives in both weathers.
        bool[] weathers = arguments.Has("dry") ? [false] : arguments.Has("wet") ? [true] : [false, true];
        float late = arguments.Get("late", 220f) / 1000f;
        bool slides = arguments.Has("slides");

        var runs = new Dictionary<(InputDevice, string, bool), List<PersonRun>>();
        PrintHead();
        foreach (string stage in stages)
        {
            LevelTrack road = RoadView.SpawnStage(stage) ?? throw new UsageException($"There is no stage \"{stage}\".");
            foreach (var (device, (id, build), wet) in from device in devices from car in cars from wet in weathers select (device, car, wet))
            {
                // The person is made through a callback because he needs the seat, which exists
                // only once the run has begun.
                var run = new PersonRun(road, HandlingSubject.CarNamed(id), build, wet, seat => new Person(seat, device, late, slides));
                var key = (device, $"{id} {build}", wet);
                runs.TryAdd(key, []);
                runs[key].Add(run);
                if (arguments.Has("each")) Print($"{stage} {device} {id} {build} {(wet ? "wet" : "dry")}", [run]);
            }
            // The road is shared by the runs on this stage, so it goes only after the last of them
            // and before the next stage is spawned.
            road.Node.DestroyNow();
        }
        // Sorts by device, then car, then weather, with dry first since false comes before true.
        foreach (var ((device, car, wet), group) in runs.OrderBy(group => group.Key))
            Print($"{device} {car} {(wet ? "wet" : "dry")}", group);
        return 0;
    }

    /// <summary>
    /// The column widths must match those in Print, or the headings drift off their numbers.
    /// </summary>
    static void PrintHead() => Console.WriteLine($"{"",-36}{"km/h",6}{"hits/km",9}{"wide",6}{"hardest",9}{"at wall",9}"
        + $"{"stops",7}{"resets",8}{"slip",6}{"blind",7}{"swings/km",11}");

    static void Print(string what, List<PersonRun> runs)
    {
        // Rates come from totals, so long runs weigh more. 1 km in 40 s and 3 km in 80 s make 4 km
        // in 120 s, or 120 km/h, where averaging the two speeds would give 112.5. The hardest hit
        // and the slip are the worst of any run instead.
        float km = runs.Sum(run => run.Metres) / 1000f, seconds = runs.Sum(run => run.Seconds);
        Console.WriteLine($"{what,-36}{km / seconds * 3600f,6:0}{runs.Sum(run => run.Hits) / km,9:0.0}"
            + $"{runs.Sum(run => run.WideHits) / km,6:0.0}{runs.Max(run => run.HardestHit),9:0.00}"
            + $"{runs.Sum(run => run.WallSeconds) / seconds,9:0.0%}{runs.Sum(run => run.Stops),7}{runs.Sum(run => run.Resets),8}"
            + $"{runs.Max(run => run.WorstSlip),6:0}{runs.Sum(run => run.BlindSeconds) / seconds,7:0%}{runs.Sum(run => run.Swings) / km,11:0.0}");
    }
}
