using Vantor.Cutscenes;
using Vantor.Rendering;
using Vantor.Story;

namespace Vantor.Race;

// From the spawn to GO: a scene, the mode's own departure or the roll-in, and the countdown.
public sealed partial class GameManager
{
    const float ChaseRollingStartSpeed = 16f, RollOffAcceleration = 9f;

    [Authored] public int countdownSeconds = 3;

    RaceCutsceneWorld? preRaceWorld;

    /// <summary>While either is set, cars that are held on the grid blip their engines.</summary>
    public bool CountdownActive { get; set; }
    public bool IntroRevsActive { get; set; }

    /// <summary>Set by the navigator: true while its loading fade still covers the screen.</summary>
    public Func<bool>? PreRaceRevealHold { get; set; }
    public bool HeldForReveal => PreRaceRevealHold?.Invoke() ?? false;

    /// <summary>For races that time their own start.</summary>
    public void PresentExternalCountdown(int remaining)
    {
        CountdownActive = remaining > 0;
        CountdownTick.Raise(Math.Max(remaining, 0));
    }

    public void BeginExternallyScheduledRace()
    {
        CountdownActive = false;
        BeginRace();
    }

    /// <summary>Cuts the roll-in and the countdown short, for the makers' tools.</summary>
    public void StartAtOnce()
    {
        if (beginRaceRoutine == null || SpawnInProgress || CurrentState != GameState.Loading) return;
        StopRoutine(beginRaceRoutine);
        beginRaceRoutine = null;
        if (IntroCinematicActive) SnapToGrid(IntroEntries());
        // A hunt's departure may have begun, and a car that a script still drives stays in first gear.
        PlayerCar?.ClearCinematicDrive();
        Go();
    }

    IEnumerator StartSequence()
    {
        RaceConfig? config = StoryRaceContext.Active;
        CutsceneDefinition? scene = PreRaceScene(config);
        preRaceWorld = null;
        bool sceneStarted = scene != null && PlayPreRaceScene(config!, scene);
        MapCareerEvents.ReadRunPictures(config?.MapEventId);
        yield return null;

        // By now the camera is at the car, so that the headlights shine on the road, and a frame later its reflectors answer.
        yield return null;
        // On a road that stayed, all this has just been drawn.
        if (roadIsNew) yield return ShaderWarmup.RehearseRace(PlayerCar.Node);
        Graphics.IsSceneHeld = false;
        RaceSession.Instance.ReadyCars();
        yield return null;
        if (roadIsNew) Assets.TidyUp();
        else Assets.SweepUp(makesRoom: true);
        SpawnInProgress = false;
        if (replayWorldOnly || IsTwoPlayerRace)
        {
            ClearStartFlags();
            // Whoever waits for the other player's road does so in the countdown's picture.
            CountdownActive = !replayWorldOnly;
            yield break;
        }
        while (sceneStarted && IsCutscenePlaying) yield return null;

        bool elsewhere = BeginsElsewhere(config);
        bool ownDeparture = elsewhere || StagesItsStart(config) || CarDeliveryEnds.Instance is { Active: true };
        bool showsGrid = rollsIn && !ownDeparture && ShouldPlayIntroCinematic && !(sceneStarted && scene!.ReplacesArrival);
        bool talks = rollsIn && MapCareerEvents.HasTrigger(config?.MapEventId, MapCareerEvents.Trigger.RunStart);

        if (showsGrid) yield return PlayIntro();
        else if (IsHunt(config) && !elsewhere && !talks && HeldForReveal) yield return Roll(config!, ChaseRollingStartSpeed);
        else if (!elsewhere)
        {
            // The cover already opens on the countdown's picture.
            CountdownActive = !ownDeparture;
            yield return HoldForReveal();
        }
        if (talks) yield return MapCareerEvents.PlayTriggerAndWait(config!.MapEventId, MapCareerEvents.Trigger.RunStart);
        yield return ownDeparture ? Depart(config!, talks) : CountDown();
    }

    // These set up at another place on the road while the cover still hides this one.
    static bool BeginsElsewhere(RaceConfig? config) => config is { IsDriftBattle: true } || DrivingTutorialDirector.Instance is { GoesOn: true };

    static bool StagesItsStart(RaceConfig? config) => config is { IsWorkshopJob: true } or { IsChase: true } or { IsDriftBattle: true };

    static bool IsHunt(RaceConfig? config) => config is { IsChase: true, IsWorkshopJob: false };

    internal static bool IsCutscenePlaying => CutsceneRunner.IsActive;

    CutsceneDefinition? PreRaceScene(RaceConfig? config)
    {
        if (config == null || config.PreRaceCutsceneSeen || replayWorldOnly || IsTwoPlayerRace) return null;
        return config.PreRaceCutscene ?? (config.IsChase ? null : garageDepartureScene);
    }

    bool PlayPreRaceScene(RaceConfig config, CutsceneDefinition scene)
    {
        config.PreRaceCutsceneSeen = true;
        if (Track == null || PlayerCar == null) return false;
        var world = new RaceCutsceneWorld(Track, PlayerCar, scene);
        if (CutsceneRunner.Play(scene, null, world, () => SpawnInProgress || HeldForReveal)) preRaceWorld = world;
        else world.End();
        return preRaceWorld != null;
    }

    IEnumerator HoldForReveal()
    {
        while (HeldForReveal) yield return null;
    }

    IEnumerator Depart(RaceConfig config, bool hasTalked)
    {
        if (config.IsWorkshopJob) yield return PartsRunDirector.Instance?.RunDeparture();
        else if (CarDeliveryEnds.Instance is { Active: true } delivery) yield return delivery.RunDeparture();
        else if (config.IsChase && hasTalked) yield return Roll(config, speed: 0f);
        BeginRace();
        if (IsHunt(config)) StartRolling(config);
    }

    /// <summary>A hunt's cover opens on a car that rolls already. Whoever has been seen waiting through a talk gathers speed first.</summary>
    IEnumerator Roll(RaceConfig config, float speed)
    {
        // The car's own distance is that of its middle, a hand ahead of the root that is placed.
        Track.GetNearestSplinePointNear(PlayerCar.Node.Position, PlayerCar.RoadDistance, out _, out _, out _, out float distance);
        while (speed < ChaseRollingStartSpeed || HeldForReveal)
        {
            distance = Track.AdvanceRaceDistance(distance, speed * Time.Frame);
            PlayerCar.CinematicPlaceOnRoad(distance, config.PlayerLateralOffset, speed, throttle01: 1f);
            yield return null;
            speed = MathF.Min(speed + RollOffAcceleration * Time.Frame, ChaseRollingStartSpeed);
        }
        // The car itself knows only now how far it has come, and the hunt begins there.
        distance = Track.AdvanceRaceDistance(distance, ChaseRollingStartSpeed * Time.Frame);
        PlayerCar.GoOnAt(distance, ChaseRollingStartSpeed, config.PlayerLateralOffset);
    }

    void StartRolling(RaceConfig config)
    {
        if (preRaceWorld != null && preRaceWorld.TryGetHandoff(out float distance, out float lateral, out float speed))
            PlayerCar?.TeleportToDistance(distance, speed, lateral);
        else if (PlayerCar is { ActualSpeed: < 0.9f * ChaseRollingStartSpeed } car)
            car.TeleportToDistance(car.RoadDistance, ChaseRollingStartSpeed, config.PlayerLateralOffset);
    }

    IEnumerator CountDown()
    {
        ClearStartFlags();
        CountdownActive = true;
        for (int remaining = countdownSeconds; remaining > 0; remaining--)
        {
            CountdownTick.Raise(remaining);
            yield return Wait.Seconds(1f);
        }
        Go();
    }

    void Go()
    {
        ClearStartFlags();
        BeginRace();
        CountdownTick.Raise(0);
    }

    void ClearStartFlags() => CountdownActive = IntroCinematicActive = IntroRevsActive = false;
}
