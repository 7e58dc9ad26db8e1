using Vantor.AI;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>A real race against real opponents, with the simple driver in the player's place and every car watched.</summary>
public sealed class TrialRace : Component
{
    /// <summary>Few frames, since nothing is drawn; the physics steps are the same.</summary>
    const float FrameSeconds = 0.3f;
    const float LongestRace = 600f, StraightCurvature = 0.006f;

    /// <summary>A duel from behind begins once both are up to speed.</summary>
    const float RollingSeconds = 8f;

    PlayerSkill skill;
    RoomForRivals room;
    Person person;
    float readySeconds;

    /// <summary>With a seed, one build drives the same race to the same end every time.</summary>
    public static int? Seed { private get; set; }

    /// <summary>The player's comes first.</summary>
    public Conduct[] Cars { get; private init; }
    public IEnumerable<Conduct> Rivals => Cars.Skip(1);
    public bool Won => RaceSession.Instance.Results is [{ IsPlayer: true }, ..];

    /// <summary>Metres to the best rival.</summary>
    public float Margin => Cars[0].Entrant.Progress - Rivals.Max(rival => rival.Entrant.Progress);

    protected override int Order => HookOrder.Last;

    /// <summary>Spawns the race and sets it off, with the player's car built as its first rival expects.</summary>
    /// <param name="behind">If not 0, the first rival is put so many metres behind the player's bumper once they are rolling, or before it.</param>
    public static TrialRace Start(
        TestDrive drive, DriveSetup setup, PlayerSkill skill, Action<RaceConfig> change = null, float behind = 0f)
    {
        drive.Start(setup, change);
        return SetOff(drive, setup, skill, behind);
    }

    /// <summary>Sets off the race that is being spawned.</summary>
    public static TrialRace SetOff(TestDrive drive, DriveSetup setup, PlayerSkill skill, float behind = 0f)
    {
        AwaitCars(drive, setup);
        drive.StartAutopilot(cornerBias: 0f);
        skill.Teach(drive.Car.Node.Get<SimpleDriver>());
        if (behind != 0f) PutBehind(drive, RaceSession.Instance.Bots[0], behind);
        return Watch(drive, skill);
    }

    /// <summary>Sets off the race that is being spawned, with somebody at the player's own controls. He fires nitro as the skill does.</summary>
    /// <param name="parts">The upgrade stage of his car; null for what his first rival expects.</param>
    public static TrialRace SetOff(TestDrive drive, DriveSetup setup, PlayerSkill skill, Func<Person> sitDown, int? parts = null)
    {
        AwaitCars(drive, setup, parts);
        drive.Manager.StartAtOnce();
        return Watch(drive, skill, sitDown());
    }

    static void AwaitCars(TestDrive drive, DriveSetup setup, int? parts = null)
    {
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        int stage = parts ?? RaceSession.Instance.Bots[0].Difficulty.expectedPlayerStage;
        drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(stage));
        // Loading takes more or fewer frames, and each may draw.
        if (Seed != null) Chance.Seed(Seed);
    }

    static TrialRace Watch(TestDrive drive, PlayerSkill skill, Person person = null)
    {
        Entrant[] entrants = [.. RaceSession.Instance.Entrants.OrderByDescending(entrant => entrant.IsPlayer)];
        var room = drive.Car.Node.Add(new RoomForRivals(entrants[0], entrants[1..]));
        return drive.Car.Node.Add(new TrialRace
        {
            skill = skill,
            room = room,
            person = person,
            Cars = [.. entrants.Select(entrant => new Conduct(entrant))],
        });
    }

    static void PutBehind(TestDrive drive, BotDriver rival, float gap)
    {
        GameLoop.AdvanceFor(RollingSeconds, FrameSeconds);
        float metres = gap + MathF.CopySign(drive.Car.BodyHalfLength + rival.Car.BodyHalfLength, gap);
        float distance = drive.Road.AdvanceRaceDistance(drive.Car.RoadDistance, -metres);
        rival.Car.TeleportToDistance(distance, drive.Car.ActualSpeed, drive.Car.LateralOffset);
        rival.ResetPathFilters();
    }

    public TrialRace Finish()
    {
        DriveTo(LongestRace);
        Input.ReleaseAll();
        return this;
    }

    /// <summary>Up to so many seconds after GO, or to the finish.</summary>
    public void DriveTo(float seconds)
    {
        while (FinishLineTrigger.IsRunUnderWay && FinishLineTrigger.Instance.RunElapsed < seconds)
        {
            person?.Act(Time.Step);
            GameLoop.Advance(person != null ? Time.Step : FrameSeconds);
        }
    }

    protected override void OnPhysicsStep()
    {
        if (!FinishLineTrigger.IsRunUnderWay) return;
        foreach (Conduct conduct in Cars) conduct.Step(Cars[0].Entrant);
        CarController_V2 car = Cars[0].Entrant.Car;
        readySeconds = car.Nitro is { Active: false, ReadyShots: > 0 } ? readySeconds + Time.Step : 0f;
        // Somebody who looks at the road takes any straight for a shot.
        room.WantsShot = readySeconds > 0f && (person != null && skill != PlayerSkill.Novice
            ? MathF.Abs(car.UpcomingCurvature) < StraightCurvature
            : skill.Fires(car, RaceSession.Instance.TrackData, readySeconds));
        if (room.WantsShot && room.HasRoomForNitro) car.TryActivateNitro();
    }
}
