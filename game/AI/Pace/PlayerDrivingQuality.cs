using Vantor.Vehicle;

namespace Vantor.AI;

/// <summary>How well the player has been driving of late, from -1 to 1: fast clean exits and good shots against walls.</summary>
public sealed class PlayerDrivingQuality
{
    const float CleanCorner = 0.15f, DriftedCorner = 0.05f, GoodShot = 0.2f, WastedShot = -0.1f, WallTouch = -0.45f;
    const float FastExitShare = 0.92f, DriftCornerSeconds = 1f, DriftAngle = 12f, DriftSpeed = 12f;
    const float Decay = 0.03f;    // per second

    int corner = -1;
    float cornerDriftSeconds;
    bool cornerTouchedWall, boostWas;
    WallRub rub;

    public float Value { get; private set; }

    public void Reset()
    {
        Value = cornerDriftSeconds = 0f;
        corner = -1;
        cornerTouchedWall = boostWas = false;
        rub = default;
    }

    public void Step(float dt, CarController_V2 player, RaceTrackData? track)
    {
        if (!player.IsAlive() || track == null) return;
        float value = Value;
        if (rub.Begins(player.IsWallScraping, dt)) value += WallTouch;

        int current = track.CornerIndexAt(player.RoadDistance, 0f);
        if (current != corner)
        {
            if (current < 0) value += ScoreExit(player, track);
            corner = current;
            cornerTouchedWall = false;
            cornerDriftSeconds = 0f;
        }
        cornerTouchedWall |= player.IsWallScraping;
        if (MathF.Abs(player.BodyDriftAngle) > DriftAngle && player.ActualSpeed > DriftSpeed) cornerDriftSeconds += dt;

        if (player.Nitro.Active && !boostWas) value += RivalNitroPilot.OpenRoadAhead(track, player, player.Nitro) ? GoodShot : WastedShot;
        boostWas = player.Nitro.Active;
        Value = Maths.ClampSigned(Maths.MoveTowards(value, 0f, Decay * dt));
    }

    float ScoreExit(CarController_V2 player, RaceTrackData track)
    {
        float allowed = track.AllowedSpeedAt(track.Corners[corner].exitDistance);
        if (cornerTouchedWall || (float.IsFinite(allowed) && player.ActualSpeed < FastExitShare * allowed)) return 0f;
        return CleanCorner + (cornerDriftSeconds >= DriftCornerSeconds ? DriftedCorner : 0f);
    }
}
