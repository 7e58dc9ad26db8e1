/*
 * Carries out career steps on the current save by handing made-up, winning results to the same
 * settlement code that real runs use. SeasonWalk strings the public methods together, and Shopper
 * calls WinSideWork when it needs silver or levels. Missions, map events and side work all end in
 * Win, which opens an attempt, settles it, clears the context and books the statistics. Require
 * guards the steps and throws InvalidOperationException, so a step played out of order stops the
 * walk instead of leaving a career that the rules would not allow.
 */
using Vantor.App;
using Vantor.Race;
using Vantor.UI.Rewards;

namespace Vantor.Story;

/// <summary>Does what a player would, through the rules alone: no road, no screens. Throws where the rules would stop them.</summary>
public static class SeasonPlayer
{
    public const string DriverName = "Eru_Navo";

    /// <summary>
    /// Used only where a race has no target time: 1900 m then takes 100 s.
    /// </summary>
    const float Speed = 19;    // m/s
    /// <summary>
    /// Must not be 0, which OpenMap takes to mean that no seed has been set.
    /// </summary>
    const int BoardSeed = 400;

    /// <summary>
    /// The mission must be the pending one, so missions can only be played in story order. The
    /// starter car matters only to a mission with a SelectStarterCar stage.
    /// </summary>
    public static void PlayMission(string missionId, string? starterCarId)
    {
        var mission = PrologueProgress.PendingMission;
        Require(mission?.Id == missionId, $"{missionId} is not the pending mission");
        // The index is taken before the filter, so it stays the stage's place in mission.Stages,
        // which Fund and WinMissionRace rely on.
        foreach (var (index, stage) in mission.Stages.Index().Where(entry => entry.Item.IsGameplay))
        {
            MissionTasks.Fund(mission, index);
            if (stage.Type == MissionStageType.Race) WinMissionRace(mission, index);
            else DoTask(stage.Type, starterCarId);
        }
        StoryMissions.Complete(mission);
    }

    public static void SeeGarage()
    {
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.GarageLandmarkSeen);
        EarlyCareerReceipts.RecordReceipt(EarlyCareerReceipts.MaintenanceBriefingSeen);
    }

    public static void FinishOpening()
    {
        foreach (string receipt in EarlyCareerReceipts.StoryOrder) EarlyCareerReceipts.RecordReceipt(receipt);
        // TrySetDisplayName runs before its error text is read, so a refused name ends up in the
        // exception. Onboarding hears of the name only once it has been accepted.
        Require(LocalPlayerProfile.TrySetDisplayName(DriverName, out string error), error);
        OnboardingStateMachine.NotifyDriverNameSubmitted();
    }

    /// <summary>Watches the reveals, and looks at the board.</summary>
    public static void OpenMap()
    {
        List<string> revealed = [];
        MapCareerEvents.UnseenOpenRegions(revealed);
        MapCareerEvents.MarkRegionsSeen(revealed);
        SeeLevelUps();

        // The same board every time, so that pictures of these saves can be compared.
        if (SideWork.Seed == 0) SideWork.Data.sideSeed = BoardSeed;
        SideWork.Refresh();
    }

    public static void SeeLevelUps()
    {
        LevelUpPopup.Acknowledge(LevelUpRequest.FromEconomy(1, StoryEconomy.Level));
        LevelUpPopup.HideAll();
    }

    /// <summary>
    /// The block and region checks are made on the pin that was asked for, before any swap to
    /// another pin.
    /// </summary>
    public static void WinEvent(string id)
    {
        OpenMap();
        var pin = MapCareerEvents.Find(id)!;
        Require(MapCareerEvents.BlockReason(pin) == null, $"{id} reads \"{MapCareerEvents.BlockReason(pin)}\"");
        Require(MapCareerEvents.RegionOpen(pin.PinRegion), $"{id} stands on a closed road");
        // The Lower Turnout is won by way of its chase, whose pin takes over from here.
        if (id == MapCareerEvents.LowerTurnoutId) pin = MapCareerEvents.Find(MapCareerEvents.TurnoutChaseId)!;
        if (pin.NoRace) MapCareerEvents.CompleteStandIn(pin);
        else Win(ConfigOf(pin));
    }

    /// <summary>Takes the oldest race on the board. Hot offers come by the hour, so they are left alone.</summary>
    public static void WinSideWork()
    {
        OpenMap();
        // False sorts before true, so races come before jobs, and the stable sort keeps the
        // board's order within each group.
        var offers = SideWork.Data.offers.Where(offer => !offer.hot).OrderBy(offer => offer.IsJob);
        var races = offers.Select(offer => MapCareerEvents.BuildConfig(MapCareerEvents.Find(offer.id)));
        // Configs are built one at a time until one is not null. If none is, Win throws.
        var config = races.FirstOrDefault(race => race != null);
        Win(config);
    }

    /// <summary>
    /// The order matters: the context and the attempt must be open before a settlement reads them,
    /// and the context is cleared only afterwards. Null is refused with an exception.
    /// </summary>
    public static void Win(RaceConfig? config)
    {
        Require(config != null, "there is no race to be driven");
        float metres = RaceCycle.RouteMetres(config.Track, config.TrackStageId, config.FinishAtEndOf);
        // The whole course stands in when no route length is known.
        if (metres <= 0) metres = RaceCycle.CourseMetres(config.Track);
        // Driving exactly the target time counts as a win, since IsOverTime asks for more than the
        // target.
        float seconds = config.TargetTime > 0 ? config.TargetTime : MathF.Round(metres / Speed);

        StoryRaceContext.Begin(config);
        MapCareerEvents.BeginAttempt(config, null);
        MapCareerEvents.NoteRunStarted(config);
        // One of one kept and no impacts make a perfect delivery: both the kept and the clean
        // share come to 1.
        if (config.IsCareerJob) WorkshopJobSettlement.SettleCareerAttempt(config, new() { Delivered = true, Retained = 1, Total = 1 });
        else if (config.IsEndless) MapCareerEvents.CompleteLesson(config, won: true, config.IsDriftBattle ? "pass" : "nitro");
        else StoryRaceSettlement.Settle(config, new() { Seconds = seconds, BeatRivals = true, Clean01 = 0 });
        StoryRaceContext.Clear();
        ClosingScenes.Forget();

        // Null for a loaner, so that its distance is not booked to the player's own car.
        string? driven = config.LoanerCar == null ? CarInventory.ActiveCar?.instanceId : null;
        PlayerStats.Apply(new()
        {
            DistanceMeters = (long)metres,
            DriveSeconds = (long)seconds,
            Started = 1,
            Finished = 1,
            Wins = 1,
            Podiums = config.HasOpponents ? 1 : 0,
            ModeId = StatsRecorder.ModeId(config),
            TrackId = config.Track.Id,
            CarInstanceId = driven,
        });
    }

    /// <summary>
    /// The attribute tells the compiler that the condition holds after the call, which is why
    /// mission and config need no further null checks.
    /// </summary>
    internal static void Require([DoesNotReturnIf(false)] bool holds, string otherwise)
    {
        if (!holds) throw new InvalidOperationException($"The season cannot be played on: {otherwise}.");
    }

    // No cargo is carried here, so a job needs only its course.
    static RaceConfig? ConfigOf(MapEventDefinition pin) => pin.Kind switch
    {
        MapEventKind.Collect => MapCareerEvents.JobOn(pin, PartsRunCourse.Load(PartsRunCourse.CollectPath)),
        MapEventKind.PartsRun => MapCareerEvents.JobOn(pin, PartsRunCourse.Load(PartsRunCourse.PartsRunPath)),
        _ => MapCareerEvents.BuildConfig(pin),
    };

    static void WinMissionRace(StoryMissionDefinition mission, int stageIndex)
    {
        Require(mission.Id != PrologueProgress.VurovMissionId || PrologueProgress.VurovReady, "Vurov is not ready");
        Win(RaceConfigFactory.FromMissionStage(mission, mission.Stages[stageIndex], stageIndex));
        OnboardingStateMachine.NotifyFirstDriveCompleted();
    }

    /// <summary>
    /// The results of the single calls are not looked at; the check at the end decides. A task
    /// without a case passes only if it is already done.
    /// </summary>
    static void DoTask(MissionStageType task, string? starterCarId)
    {
        // Read before the switch, so it may be null while the starter car is still to be bought.
        // That case does not use it.
        var car = CarInventory.ActiveCarDefinition;
        switch (task)
        {
            case MissionStageType.SelectStarterCar: StoryStarterCars.BuyFromMarketplace(StoryStarterCars.FindOffer(starterCarId)); break;
            case MissionStageType.CarCare: CarCare.TryDetail(car!); break;
            case MissionStageType.InstallUpgrade: Shopper.BuyPart(CarUpgradePlan.For(car).Maintenance!); break;
            case MissionStageType.FitRims: RimInventory.Fit(EarlyCareerReceipts.GrantOpeningRims()!, CarInventory.ActiveCar!); break;
        }
        Require(MissionTasks.IsDone(task), $"the task {task} could not be done");
    }
}
