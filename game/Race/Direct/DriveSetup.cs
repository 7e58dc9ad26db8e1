using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>A race that is asked for on the command line: a stage, a car, and the hour and weather.</summary>
public sealed record DriveSetup(TrackDefinition Track, TrackStageDefinition Stage, CarDefinition Car, TrackConditions Conditions)
{
    /// <summary>The scene in which tools and tests race without menus.</summary>
    public const string SceneName = "Drive";

    const string FirstStage = "vuzezad-s1", FirstCar = "Citizen";

    const float GridRow = 7f;
    const int TierCount = 10;

    /// <summary>One more, and a car would drive through walls and others.</summary>
    const int MostRivals = CollisionSettings.MaxBodies - 1;

    static DriveSetup() => GameLoop.Resetting += LetGo;

    /// <summary>The one under way.</summary>
    public static DriveSetup? Current { get; private set; }

    public int Rivals { get; init; }

    /// <summary>How good the rivals are, from 1 to 10.</summary>
    public int Tier { get; init; } = 3;
    public bool Reversed { get; init; }

    /// <summary>Above 0, that many laps of the whole track in place of the stage.</summary>
    public int Laps { get; init; }

    /// <summary>The rivals are hunted one by one; without any, the chase is endless.</summary>
    public bool Chase { get; init; }

    /// <summary>The cars that have a body to be seen in.</summary>
    public static CarDefinition[] Cars => Array.FindAll(ContentRegistry.Cars, car => car.HasTemplate);

    static (TrackDefinition Track, TrackStageDefinition Stage)[] Stages =>
        [.. from track in ContentRegistry.Tracks where track.HasWorld from stage in track.Stages select (track, stage)];

    /// <summary>A stage by its id (null: the first), with --car, --time, --weather, --rivals, --tier, --reverse, --laps, --chase.</summary>
    /// <exception cref="UsageException">It names the choices.</exception>
    public static DriveSetup From(string? stageId, Arguments arguments)
    {
        var (track, stage) = Choose(Stages, stageId ?? FirstStage, entry => entry.Stage.Id, "stage");
        CarDefinition car = Choose(Cars, arguments.Get("car", FirstCar), car => car.Id, "car");
        var conditions = new TrackConditions(arguments.Get("time", TrackTimeOfDay.Day), arguments.Get("weather", TrackWeather.Clear));
        return new DriveSetup(track, stage, car, conditions)
        {
            Rivals = Math.Clamp(arguments.Get("rivals", 0), 0, MostRivals),
            Tier = arguments.Get("tier", 3),
            Reversed = arguments.Has("reverse"),
            Laps = arguments.Get("laps", 0),
            Chase = arguments.Has("chase"),
        };
    }

    /// <summary>Spawns the race in the running scene.</summary>
    /// <param name="race">A changed <see cref="ToRace"/>.</param>
    public void Begin(RaceConfig? race = null)
    {
        Choose(race);
        GameManager.Instance.SpawnAndBeginRace();
    }

    /// <summary>Makes it the race that is spawned next, and its hour and weather those of every race until <see cref="LetGo"/>.</summary>
    public void Choose(RaceConfig? race = null)
    {
        Current = this;
        (SelectionState.SelectedTrack, SelectionState.SelectedStage) = (Track, Stage);
        StoryRaceContext.Begin(race ?? ToRace());
        StoryRaceContext.DebugConditions = Conditions;
        GameManager.Instance.ContentSpawned -= GiveStreetTune;
        GameManager.Instance.ContentSpawned += GiveStreetTune;
    }

    /// <summary>The player goes on to races of his own.</summary>
    public static void LetGo() => (Current, StoryRaceContext.DebugConditions) = (null, null);

    /// <summary>A race that pays nothing, in a lent car, so that the player's own selection stays as it is.</summary>
    public RaceConfig ToRace() => new()
    {
        Mode = Chase ? StoryRaceMode.Chase : Laps > 0 ? StoryRaceMode.Battle : Rivals > 0 ? StoryRaceMode.Sprint : StoryRaceMode.TimeTrial,
        Track = Track,
        TrackStageId = Stage.Id,
        ReverseDirection = Reversed,
        LoanerCar = Car,
        IsCustomRace = true,
        CareerTier = Tier,
        BattleLapCount = Laps,
        UseFullLoop = Chase,
        IsChase = Chase,
        ChaseTargetCount = Chase ? Rivals : 0,
        PlayerLateralOffset = -1.4f,
        Opponents = [.. Enumerable.Range(1, Rivals).Select(Rival)],
    };

    // Two abreast, with the player on the left of the last row.
    RaceOpponent Rival(int slot)
    {
        var driver = new BotDriverDefinition();
        float difficulty = RivalGenerator.CareerDifficulty01(Tier, TierCount);
        driver.ConfigureGeneratedRuntime(RivalGenerator.CreateFromSeed(slot, difficulty)! with { DisplayName = $"LOCAL {slot:00}" });
        (float ahead, float side) = (slot / 2 * GridRow, slot % 2 == 0 ? -1f : 1f);
        return new RaceOpponent { Driver = driver, Car = driver.PreferredCar, StartAhead = ahead, LateralOffset = side };
    }

    /// <summary>After a track's last stage comes the next track's first. Laps and chases have the whole track, and so leave it.</summary>
    public DriveSetup WithNextStage()
    {
        bool wholeTrack = Laps > 0 || Chase;
        var roads = wholeTrack ? [.. Stages.DistinctBy(road => road.Track)] : Stages;
        int here = Array.FindIndex(roads, road => road.Track == Track && (wholeTrack || road.Stage == Stage));
        var (track, stage) = roads[(here + 1) % roads.Length];
        return this with { Track = track, Stage = stage };
    }

    // It stays subscribed for the retries, and so also hears of the player's own races afterwards.
    static void GiveStreetTune()
    {
        if (DailyMissionRuntime.IsToolRun && GameManager.Instance.PlayerCar is { AppliedDefinition: { } model } car)
            car.ApplyCompetitiveUpgrades(CarUpgradePlan.For(model).InstalledAt(PlayerEntry.StreetTuneStage), []);
    }

    static T Choose<T>(T[] choices, string wanted, Func<T, string> idOf, string kind)
    {
        if (choices.Length == 0) throw new UsageException($"No {kind} has been built yet. Run \"./tool content\".");
        int found = Array.FindIndex(choices, choice => idOf(choice).Equals(wanted, StringComparison.OrdinalIgnoreCase));
        return found >= 0
            ? choices[found]
            : throw new UsageException($"There is no {kind} \"{wanted}\". Choose one of {string.Join(", ", choices.Select(idOf))}.");
    }
}
