using Vantor.Data;

namespace Vantor.Race;

/// <summary>What a free drive is made of: a stage, a car, and the hour and weather.</summary>
public sealed record DriveSetup(TrackDefinition Track, TrackStageDefinition Stage, CarDefinition Car, TrackConditions Conditions)
{
    const string FirstStage = "vuzezad-s1", FirstCar = "Citizen";

    static readonly TrackTimeOfDay[] Hours = [TrackTimeOfDay.Day, TrackTimeOfDay.Sunset, TrackTimeOfDay.Night];

    /// <summary>The cars that have a body to be seen in.</summary>
    public static CarDefinition[] Cars => Array.FindAll(ContentRegistry.Cars, car => car.HasTemplate);

    static (TrackDefinition Track, TrackStageDefinition Stage)[] Stages =>
        [.. from track in ContentRegistry.Tracks where track.HasWorld from stage in track.Stages select (track, stage)];

    /// <summary>A stage by its id (null: the first), with the options --car, --time and --weather.</summary>
    /// <exception cref="UsageException">It names the choices.</exception>
    public static DriveSetup From(string stageId, Arguments arguments)
    {
        var (track, stage) = Choose(Stages, stageId ?? FirstStage, entry => entry.Stage.Id, "stage");
        CarDefinition car = Choose(Cars, arguments.Get("car", FirstCar), car => car.Id, "car");
        return new DriveSetup(track, stage, car,
            new TrackConditions(arguments.Get("time", TrackTimeOfDay.Day), arguments.Get("weather", TrackWeather.Clear)));
    }

    /// <summary>After a track's last stage comes the next track's first.</summary>
    public DriveSetup WithNextStage()
    {
        var (track, stage) = After(Stages, (Track, Stage));
        return this with { Track = track, Stage = stage };
    }

    /// <summary>The stage that the road itself leads into.</summary>
    public DriveSetup WithFollowingStage() => this with { Stage = After([.. Track.Stages], Stage) };

    public DriveSetup WithNextCar() => this with { Car = After(Cars, Car) };

    public DriveSetup WithNextHour() => this with { Conditions = Conditions with { TimeOfDay = After(Hours, Conditions.TimeOfDay) } };

    public DriveSetup WithOtherWeather() =>
        this with { Conditions = Conditions with { Weather = Conditions.IsRaining ? TrackWeather.Clear : TrackWeather.Rain } };

    static T After<T>(T[] choices, T current) => choices[(Array.IndexOf(choices, current) + 1) % choices.Length];

    static T Choose<T>(T[] choices, string wanted, Func<T, string> idOf, string kind)
    {
        if (choices.Length == 0) throw new UsageException($"No {kind} has been built yet. Run \"./tool content\".");
        int found = Array.FindIndex(choices, choice => idOf(choice).Equals(wanted, StringComparison.OrdinalIgnoreCase));
        return found >= 0
            ? choices[found]
            : throw new UsageException($"There is no {kind} \"{wanted}\". Choose one of {string.Join(", ", choices.Select(idOf))}.");
    }
}
