/*
 * Brings the running game to a chosen moment of a race and leaves it there, for the caller to
 * draw. Open looks the name up in a table of actions and hands the chosen one a setup made from
 * the arguments. Most scenes go through Drive, which opens the race, gives the car to the
 * autopilot and lets time pass; some then move cars or set the HUD by hand. They reach the race
 * through the game's shared instances, so these steps have to follow Drive.
 */
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Hud;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>A real race of each kind, driven to a moment at which its HUD has most to show.</summary>
public static class HudScenes
{
    const float UsualSeconds = 14f;

    /// <summary>
    /// Within this class the name Scenes means this table, not the engine's class that other tools
    /// load scenes with.
    /// </summary>
    static readonly Dictionary<string, Action<DriveSetup>> Scenes = new()
    {
        ["solo"] = setup => Drive(setup, cornerBias: 1f),
        ["sprint"] = setup => Drive(setup with { Rivals = 3 }),
        ["lead"] = Lead,
        ["battle"] = Battle,
        ["chase"] = setup => Drive(setup with { Rivals = 3, Chase = true }, seconds: 30f),
        ["drift"] = setup => Drive(setup, race => (race.Mode, race.TargetScore) = (StoryRaceMode.DriftTrial, 15000), cornerBias: 1f),
        ["records"] = setup =>
        {
            TestDrive.OpenRecords(setup, GameMode.Drift).StartAutopilot(1f);
            GameLoop.AdvanceFor(UsualSeconds);
        },
        ["delivery"] = Delivery,
        ["ranked"] = Ranked,
        ["endless"] = setup => Drive(setup, race => race.IsEndless = race.UseFullLoop = true, seconds: 55f),
        ["lesson"] = Lesson,
        ["countdown"] = setup => Begin(setup, null, () => GameManager.Instance.PresentExternalCountdown(3)),
        ["ending"] = setup => Begin(setup, null, () => FinishLineTrigger.Instance.FinishEarly(RaceEndCause.ChaseGoalReached)),
        ["pause"] = setup => Begin(setup, race => race.MapEventId = MapCareerEvents.NitroPracticeId, () => Input.SendKey(Key.Escape, true)),
    };

    public static IEnumerable<string> Names => Scenes.Keys;

    static CarController_V2 Car => GameManager.Instance.PlayerCar;

    /// <exception cref="UsageException">There is no such scene.</exception>
    public static void Open(string name, Arguments arguments)
    {
        // Names are matched with their case, and an unknown one is refused before any race is
        // opened.
        if (!Scenes.TryGetValue(name, out Action<DriveSetup> scene)) throw new UsageException($"Choose one of {string.Join(", ", Names)}.");
        scene(DriveSetup.From(arguments.Get<string>("stage", null), arguments));
    }

    static void Drive(DriveSetup setup, Action<RaceConfig> change = null, float seconds = UsualSeconds, float cornerBias = 0f)
    {
        TestDrive.Open(setup, change).StartAutopilot(cornerBias);
        GameLoop.AdvanceFor(seconds);
    }

    /// <summary>
    /// Drives for 4 s first, so that the action meets a race under way, then gives the HUD 0.3 s to
    /// show what came of it.
    /// </summary>
    static void Begin(DriveSetup setup, Action<RaceConfig> change, Action then)
    {
        Drive(setup, change, seconds: 4f);
        then();
        GameLoop.AdvanceFor(0.3f);
    }

    static void Lead(DriveSetup setup)
    {
        Drive(setup with { Rivals = 2 }, seconds: 6f);
        // Puts the player 45 m further along the road at the speed he had, so that he does not
        // start again from a standstill.
        Car.TeleportToDistance(Car.Road.AdvanceRaceDistance(Car.RoadDistance, 45f), Car.ActualSpeed);
        GameLoop.AdvanceFor(1.5f);
    }

    static void Battle(DriveSetup setup)
    {
        Drive(setup with { Rivals = 1, Laps = 3 }, race => race.BattleWinGap = 60f, seconds: 5f);
        CarController_V2 rival = RaceSession.Instance.Entrants.First(entrant => !entrant.IsPlayer).Car;
        // At 75 m the rival is 15 m beyond the winning gap of 60 m set above, and with the
        // player's own speed he does not lose that lead at once.
        rival.TeleportToDistance(Car.Road.AdvanceRaceDistance(Car.RoadDistance, 75f), Car.ActualSpeed);
        GameLoop.AdvanceFor(1.6f);
    }

    static void Delivery(DriveSetup setup)
    {
        Drive(setup, race => (race.TargetTime, race.DamageLimit, race.MapEventId) = (24f, 2f, MapCareerEvents.NitroPracticeId), seconds: 8f);
        // The autopilot is switched off so that the full steering lock stays in force and takes
        // the car off its line. The loop ends at a damage of 0.2 or after 300 steps, so a car that
        // hits nothing cannot hold it up.
        Car.Node.Get<SimpleDriver>().Enabled = false;
        Car.SetSteeringInput(1f);
        for (int step = 0; step < 300 && CarDamageTracker.Active.Damage01 < 0.2f; step++) GameLoop.Advance(Time.Step);
        GameLoop.AdvanceFor(0.2f);
    }

    static void Ranked(DriveSetup setup)
    {
        // The opponent is set before the race is opened, so that he is known from its start. His
        // 95 s lie far beyond the 14 s driven here.
        RankedContext.Begin(new() { elo_stake = 18, opponent_name = "Midnight Gazelle", opponent_finish_time_ms = 95000 });
        Drive(setup, race => race.IsRanked = true);
    }

    static void Lesson(DriveSetup setup)
    {
        Drive(setup, race => race.IsDrivingTutorial = true, seconds: 8f);
        RacingHudScreenView hud = RacingHudScreenView.Current;
        hud.SetTutorialLessons(cleared: 2, total: 5);
        hud.ShowTutorialChase("VUROV", gap: 24f, closingRate: 1f, rival: null);
        // The goal is told again before each of the 20 steps, while the lessons and the chase are
        // told once.
        for (int step = 0; step < 20; step++)
        {
            hud.ShowTutorialGoal(points: 320, goal: 500, scoring: true);
            GameLoop.Advance(Time.Step);
        }
    }
}
