using Vantor.Data;
using Vantor.Rendering;

namespace Vantor.Tools;

/// <summary>The memory of the process on a tour of every road in every look, which must level off.</summary>
public sealed class MemoryBench : IBench
{
    const float MetresBetweenViews = 400f;

    static readonly TrackConditions[] Looks =
    [
        new(TrackTimeOfDay.Day, TrackWeather.Clear), new(TrackTimeOfDay.Sunset, TrackWeather.Clear),
        new(TrackTimeOfDay.Night, TrackWeather.Clear), new(TrackTimeOfDay.Day, TrackWeather.Rain),
    ];

    public string Name => "memory";

    public void Run(Arguments arguments)
    {
        LightingGlobals.Install();
        int visits = 0;
        foreach (string key in RoadView.LevelKeys.ToArray())
        {
            foreach (TrackConditions look in Looks)
            {
                Visit(key, look, ContentRegistry.Cars.Where(car => car.HasTemplate).ElementAtOrDefault(visits++));
                GameLoop.Advance();
                Assets.UnloadUnused();
            }
        }
    }

    static void Visit(string key, TrackConditions look, CarDefinition car)
    {
        var road = new RoadView(key);
        road.Show(look);
        Node model = car?.Model.Instantiate();
        for (float metres = 0f; metres < road.Track.SplineLength; metres += MetresBetweenViews)
        {
            road.MoveTo(metres, Viewpoint.Chase);
            model?.Position = road.Camera.Node.Position + road.Camera.Node.Forward * 6f;
            Pictures.DrawFrame();
        }
        Bench.Report($"memory: {key}, {look.TimeOfDay}, {look.Weather}", System.Environment.WorkingSet / 1e6, "MB");
        model?.DestroyNow();
        road.Destroy();
    }
}
