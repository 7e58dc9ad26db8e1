using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>Follows the player against the first rival, and keeps what can explain a defeat. Its figures outlive the run.</summary>
public sealed class RaceFightLog
{
    const float SlowestGapSpeed = 9f, GapResponse = 4f;

    /// <summary>A car that rubs along a wall touches it only every other step.</summary>
    const float WallReleaseSeconds = 0.1f;

    CarController_V2 player;
    Entrant rival;
    float offWallSeconds;
    bool playerWallWas, primed;

    public bool Active { get; private set; }
    public float RunSeconds { get; internal set; }

    /// <summary>Positive while the rival leads.</summary>
    public float GapSeconds { get; private set; }

    /// <summary>Negative where the player gained.</summary>
    public float CornerSecondsLost { get; internal set; }
    public float StraightSecondsLost { get; internal set; }
    public int PlayerWallTouches { get; internal set; }
    public int PlayerNitroUnused { get; internal set; }
    public int RivalStage { get; internal set; }
    public int PlayerStage { get; internal set; }

    // Awaits PlayerDrivingQuality: a public Quality, reset in Begin and stepped first in Step with the rival bot's TrackData.

    // Awaits BotDriver: true while rival.Bot's mistakePaceMultiplier is at most 0.999.
    static bool RivalIsErring => false;

    public void Begin(CarController_V2 playerCar, Entrant firstRival)
    {
        (player, rival, Active) = (playerCar, firstRival, playerCar.IsAlive() && firstRival != null);
        RunSeconds = GapSeconds = CornerSecondsLost = StraightSecondsLost = 0f;
        PlayerWallTouches = PlayerNitroUnused = RivalStage = 0;
        playerWallWas = primed = false;
        PlayerStage = playerCar.OrNull()?.NitroUpgradeStage ?? 0;
        // Awaits BotDriver: RivalStage = the rivalStage of firstRival.Bot's Difficulty.
    }

    public void Step(float dt)
    {
        if (!Active || !player.IsAlive()) return;
        RunSeconds += dt;
        CountWallTouch(dt);
        if (!rival.Car.IsAlive() || player.Road is not { } road) return;

        float speed = MathF.Max(SlowestGapSpeed, (player.ForwardSpeed + rival.Car.ForwardSpeed) / 2f);
        float target = road.SignedDistanceDelta(player.RoadDistance, rival.Car.RoadDistance) / speed;
        float before = primed ? GapSeconds : target;
        (GapSeconds, primed) = (Smooth.Towards(before, target, GapResponse, dt), true);
        if (RivalIsErring) return;
        if (PlayerIsInCorner()) CornerSecondsLost += GapSeconds - before;
        else StraightSecondsLost += GapSeconds - before;
    }

    public void End()
    {
        if (!Active) return;
        Active = false;
        PlayerNitroUnused = player.OrNull()?.Nitro.ReadyShots ?? 0;
    }

    void CountWallTouch(float dt)
    {
        if (player.IsScraping && !playerWallWas) PlayerWallTouches++;
        offWallSeconds = player.IsScraping ? 0f : offWallSeconds + dt;
        playerWallWas = player.IsScraping || (playerWallWas && offWallSeconds <= WallReleaseSeconds);
    }

    // Awaits RaceTrackData: its CornerIndexAt(player.RoadDistance, 0) >= 0 says the same.
    bool PlayerIsInCorner()
    {
        for (int i = 0; i < player.Corners.Count; i++)
            if (player.RoadDistance >= player.Corners[i].entryDistance && player.RoadDistance <= player.Corners[i].exitDistance)
                return true;
        return false;
    }
}
