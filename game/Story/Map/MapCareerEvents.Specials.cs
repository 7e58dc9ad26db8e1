/*
 * Fills in the runs that need more than a track and opponents. The delivery, ghost, chase and
 * lesson builders change a config that NewRace has begun, often overwriting the stage, time or
 * weather taken from the pin. Workshop jobs take another path: a loaded course goes through
 * BuildJob to JobOn, which makes its own config. Chases, lessons and jobs give null when too few
 * rivals, another event id or an incomplete course leaves nothing to run.
 */
using Vantor.Cutscenes;

namespace Vantor.Story;

// The runs that are no plain race: the ghost, the chase, the lessons, deliveries and the workshop's jobs.
public static partial class MapCareerEvents
{
    const float DeliveryDamageLimit = 3;
    const float DamageLimitPerAssist = 0.5f;
    const int CustomerCarRank = 2;    // counted from the weakest

    static readonly (string Sheet, string Name)[] ChaseRivals =
        [("AnonymousDriver", "ANONYMOUS DRIVER"), ("AnonymousDriver2", "OTHER DRIVER")];

    /// <summary>A modest car, and never the model that the player drives.</summary>
    public static CarDefinition? CustomerModel
    {
        get
        {
            var cars = RaceConfigFactory.CarsByPerformance();
            int start = Math.Min(cars.Count - 1, CustomerCarRank);
            // With cars A, B, C, D the search begins at C and wraps round: a player in C gets D, a
            // player in D gets C. If the list holds just the player's model, that one is used
            // after all, and an empty list gives null.
            return cars.Skip(start).Concat(cars).FirstOrDefault(car => car != CarInventory.ActiveCarDefinition) ?? cars.FirstOrDefault();
        }
    }

    public static RaceConfig? BuildPartsRunCourse(MapEventDefinition pin) => BuildJob(pin, PartsRunCourse.Load(PartsRunCourse.PartsRunPath));

    public static RaceConfig? BuildCollectCourse(MapEventDefinition pin)
    {
        var config = BuildJob(pin, PartsRunCourse.Load(PartsRunCourse.CollectPath));
        config?.PreRaceCutscene = PreRaceCutscene(pin);
        return config;
    }

    public static void BuildSideDelivery(RaceConfig config, string key, float difficulty01, int assistTier) =>
        BuildDelivery(config, key, difficulty01, assistTier);

    static RaceConfig? BuildJob(MapEventDefinition pin, PartsRunCourse? course) => course?.PayloadPrefab == null ? null : JobOn(pin, course);

    /// <summary>
    /// Needs both a track and a loaner car. NewRace is not used here, so this method does not call
    /// PlayerSupport.Grant for a job.
    /// </summary>
    internal static RaceConfig? JobOn(MapEventDefinition pin, PartsRunCourse? course)
    {
        if (course is not { Track: { } track, Loaner: not null }) return null;
        var config = new RaceConfig
        {
            MapEventId = pin.Id,
            Title = pin.Title,
            Track = track,
            Subtitle = track.DisplayName,
            TrackStageId = track.DefaultStage?.Id,
            LoanerCar = course.Loaner,
            ReverseDirection = course.OutboundReversed,
            TimeOfDay = pin.Time,
            Weather = pin.Weather,
        };
        MakeOpenEnded(config);
        return config;
    }

    static void BuildDelivery(RaceConfig config, string key, float difficulty01, int assistTier)
    {
        (config.Mode, config.StartsAtGarage) = (StoryRaceMode.Delivery, true);
        // Each assist tier allows half a point more: tier 2 gives 3 + 0.5 * 2 = 4.
        config.DamageLimit = DeliveryDamageLimit + DamageLimitPerAssist * assistTier;
        if (CustomerModel is not { } model) return;
        config.LoanerLoadout =
            RaceConfigFactory.GeneratedCustomer(key + "/customer", difficulty01, RaceConfigFactory.CustomerCarName, model);
        config.LoanerCar = config.LoanerLoadout?.PreferredCar ?? model;
    }

    /// <summary>
    /// Replaces the pin's stage, direction, time and weather with those of the first run, because
    /// its ghost or best time is what the player races against.
    /// </summary>
    static void BuildGhostChallenge(RaceConfig config, MissionStage firstRun)
    {
        config.Mode = StoryRaceMode.TimeTrial;
        (config.TrackStageId, config.ReverseDirection) = (firstRun.TrackStageId, firstRun.ReverseDirection);
        (config.TimeOfDay, config.Weather, config.StartsAtGarage) = (firstRun.TimeOfDay, firstRun.Weather, firstRun.StartAtGarage);

        // The ghost needs both a positive time and a successful read. Otherwise the clock is set
        // to the saved best time, or to the stage's target time when none is saved.
        if (FirstRunGhostSeconds is > 0 and var ghostSeconds && TryReadFirstRunGhost(out _)) RaceTheGhost(config, ghostSeconds);
        else RaceTheClock(config, StorySave.Data.firstRunBestSeconds is > 0 and var best ? best : firstRun.TargetTime);
    }

    static RaceConfig? BuildChase(RaceConfig config, MapEventDefinition pin)
    {
        (config.TrackStageId, config.FinishAtEndOf, config.StartControlPoint) = (ChaseStageId, ChaseFinishStageId, ChaseStartControlPoint);
        (config.Mode, config.IsChase, config.StartLayout) = (StoryRaceMode.Chase, true, RaceStartLayout.LeadFollow);
        if (pin.Id == TurnoutChaseId && !MeetupReceived) config.PreRaceCutscene = Assets.Load<CutsceneDefinition>(TurnoutCutscenePath);
        config.WinCutscene = WinCutscene(pin);

        for (int slot = 0; slot < ChaseRivals.Length; slot++) AddChaseRival(config, pin, slot);
        // Both rivals have to be there: the target count below is fixed at two, and names are
        // matched to opponents by position.
        if (config.Opponents.Count < ChaseRivals.Length) return null;
        foreach (var (opponent, rival) in config.Opponents.Zip(ChaseRivals))
            (opponent.DisplayName, opponent.StartAhead) = (rival.Name, RaceConfigFactory.DefaultLeadGap);
        (config.ChaseTargetCount, config.ChaseRivalsTogether) = (ChaseRivals.Length, true);
        return config;
    }

    static void AddChaseRival(RaceConfig config, MapEventDefinition pin, int slot)
    {
        string sheet = ChaseRivals[slot].Sheet;
        if (DriverByAssetName(sheet) is not { PreferredCar: not null } driver)
        {
            Log.Error($"[MapEvent] {pin.Id}: driver sheet '{sheet}' is missing or has no car, racing a local instead.");
            // This local still gets the rival's name and lead, which BuildChase assigns
            // afterwards.
            AddLocal(config, PackKey(pin.Id, slot), Maths.Clamp01(pin.Difficulty01));
            return;
        }
        var opponent = RaceConfigFactory.AddMapOpponent(config, driver, driver.PreferredCar);
        if (DriverArtwork.IsAnonymous(driver)) opponent.UnknownFace = DriverArtwork.UnknownFace(pin.Id, slot);
        // Slots count from 0, but the resolver is given 1 and 2.
        opponent.Difficulty = RaceDifficultyResolver.ForChaseRival(config, slot + 1);
    }

    static RaceConfig? BuildLesson(RaceConfig config, MapEventDefinition pin)
    {
        if (pin.Id is not (DriftPracticeId or NitroPracticeId)) return null;
        // The lesson's own track replaces the map track if it is found; otherwise the map track
        // stays.
        if (ContentRegistry.GetTrackById(pin.TrackId) is { } track) (config.Track, config.Subtitle) = (track, track.DisplayName);
        MakeOpenEnded(config);
        config.TrackStageId = pin.RaceStageId.OrIfEmpty(LessonStageId);
        config.DriftSections = [.. pin.DriftSections ?? []];
        // True for the drift lesson only; the nitro lesson shares the open-ended setup without
        // being a drift battle.
        config.IsDriftBattle = pin.Id == DriftPracticeId;
        (config.TimeOfDay, config.Weather) = (TimeOfDayOverride.Day, WeatherOverride.Clear);
        config.PreRaceCutscene = PreRaceCutscene(pin);
        return config;
    }
}
