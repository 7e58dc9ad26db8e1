using Vantor.AI;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Follows the player against the first rival, and keeps what can explain a defeat. Its figures outlive the run.</summary>
public sealed class RaceFightLog
{
    const float SlowestGapSpeed = 9f, GapResponse = 4f;

    CarController_V2 player;
    Entrant rival;
    WallRub rub;
    bool primed;

    public bool Active { get; private set; }
    public float RunSeconds { get; internal set; }

    /// <summary>Positive while the rival leads.</summary>
    public float GapSeconds { get; private set; }

    /// <summary>Negative where the player gained.</summary>
    public float CornerSecondsLost { get; internal set; }
    public float StraightSecondsLost { get; internal set; }
    public int PlayerWallTouches { get; internal set; }
    public int PlayerNitroUnused { get; internal set; }

    /// <summary>His parts, or those that the race is made for: one stage more than these only makes up for how a player uses his nitro.</summary>
    public int RivalStage { get; internal set; }
    public int PlayerStage { get; internal set; }

    public PlayerDrivingQuality Quality { get; } = new();

    bool RivalIsErring => rival.Bot is { MistakePaceMultiplier: <= 0.999f };
    bool PlayerIsInCorner => CornerAnalyzer.FindCornerAt(rival.Bot?.TrackData?.Corners ?? player.Corners, player.RoadDistance, 0f) >= 0;

    public void Begin(CarController_V2? playerCar, Entrant? firstRival)
    {
        (player, rival, Active) = (playerCar!, firstRival!, playerCar.IsAlive() && firstRival != null);
        RunSeconds = GapSeconds = CornerSecondsLost = StraightSecondsLost = 0f;
        PlayerWallTouches = PlayerNitroUnused = 0;
        (rub, primed) = (default, false);
        PlayerStage = playerCar.OrNull()?.NitroUpgradeStage ?? 0;
        NoteStageOf(firstRival?.Bot);
        Quality.Reset();
    }

    /// <summary>Of a chase nothing else is kept: who got away is known only at its end.</summary>
    public void NoteStageOf(BotDriver? rival) =>
        RivalStage = Math.Min(rival.OrNull()?.Car.OrNull()?.NitroUpgradeStage ?? 0, rival.OrNull()?.Difficulty?.expectedPlayerStage ?? 0);

    public void Step(float dt)
    {
        if (!Active || !player.IsAlive()) return;
        RunSeconds += dt;
        Quality.Step(dt, player, rival.Bot?.TrackData);
        if (rub.Begins(player.IsScraping, dt)) PlayerWallTouches++;
        if (!rival.Car.IsAlive() || player.Road is not { } road) return;

        float speed = MathF.Max(SlowestGapSpeed, (player.ForwardSpeed + rival.Car.ForwardSpeed) / 2f);
        float target = road.SignedDistanceDelta(player.RoadDistance, rival.Car.RoadDistance) / speed;
        float before = primed ? GapSeconds : target;
        (GapSeconds, primed) = (Smooth.Towards(before, target, GapResponse, dt), true);
        if (RivalIsErring) return;
        if (PlayerIsInCorner) CornerSecondsLost += GapSeconds - before;
        else StraightSecondsLost += GapSeconds - before;
    }

    public void End()
    {
        if (!Active) return;
        Active = false;
        PlayerNitroUnused = player.OrNull()?.Nitro.ReadyShots ?? 0;
    }
}
