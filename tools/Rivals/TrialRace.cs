using Vantor.AI;
using Vantor.Data;
using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>A real race against real opponents, with the simple driver in the player's place and every car watched.</summary>
public sealed class TrialRace : Component
{
    /// <summary>Few frames, since nothing is drawn; the physics steps are the same.</summary>
    const float FrameSeconds = 0.3f;
    const float LongestRace = 600f;

    /// <summary>A duel from behind begins once both are up to speed.</summary>
    const float RollingSeconds = 8f;

    PlayerSkill skill;
    RoomForRivals room;
    float readySeconds;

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
        while (drive.Manager.SpawnInProgress) GameLoop.Advance();
        RaceSession session = RaceSession.Instance;
        drive.Car.ApplyUpgrades(CarUpgradePlan.For(setup.Car).InstalledAt(session.Bots[0].Difficulty.expectedPlayerStage));
        drive.StartAutopilot(cornerBias: 0f);
        skill.Teach(drive.Car.Node.Get<SimpleDriver>());
        if (behind != 0f) PutBehind(drive, session.Bots[0], behind);
        Entrant player = session.Entrants.First(entrant => entrant.IsPlayer);
        var room = drive.Car.Node.Add(new RoomForRivals(player, [.. session.Entrants.Where(entrant => !entrant.IsPlayer)]));
        return drive.Car.Node.Add(new TrialRace { skill = skill, room = room, Cars = [.. session.Entrants.Select(entrant => new Conduct(entrant))] });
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
        while (FinishLineTrigger.IsRunUnderWay && FinishLineTrigger.Instance.RunElapsed < LongestRace) GameLoop.Advance(FrameSeconds);
        return this;
    }

    protected override void OnPhysicsStep()
    {
        if (!FinishLineTrigger.IsRunUnderWay) return;
        foreach (Conduct conduct in Cars) conduct.Step(Cars[0].Entrant);
        CarController_V2 car = Cars[0].Entrant.Car;
        readySeconds = car.Nitro is { Active: false, ReadyShots: > 0 } ? readySeconds + Time.Step : 0f;
        room.WantsShot = readySeconds > 0f && skill.Fires(car, RaceSession.Instance.TrackData, readySeconds);
        if (room.WantsShot && room.HasRoomForNitro) car.TryActivateNitro();
    }
}
