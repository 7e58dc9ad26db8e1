using Vantor.Race;
using Vantor.Story;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// Behind another car: patience first, then a pass is planned, and once there is a run for it the driver leaves the other's wake.
public sealed partial class BotDriver
{
    /// <summary>On a mountain road a pass is a matter of inches.</summary>
    const float PassingRoom = 0.05f, StartingRoom = 0.25f, OverlapRoom = 0.5f, PassFollowShare = 0.5f;
    const float PassCheckAhead = 18f, PassGivenUpAt = 20f, SharpestPassingBend = 0.008f;
    const float LaneEdge = 0.35f;
    const float LongestRunSeconds = 4f, PullOutSeconds = 1f, WastedShotGap = 12f;

    float blockedTimer;
    CarController_V2 overtakeTarget;
    int overtakeSide;

    /// <summary>Out of the wake, on the way past.</summary>
    bool onRun;

    /// <summary>Close behind another car. Under nitro a car hardly changes lanes, so a shot would be wasted.</summary>
    bool boxedIn;

    bool IsPassing => overtakeSide != 0 && onRun;

    float FollowAndOvertake(CarController_V2 ahead, float clearGap, float dt)
    {
        bool hunting = catchUpAssist01 > 0.05f && ahead == GameManager.Instance?.PlayerCar;
        float urge = hunting ? catchUpAssist01 : 0f;
        float aggression = Lerp(EffectiveAggression, 1f, urge);
        float following = Lerp(6f, 2.2f, aggression) + car.ActualSpeed * Lerp(0.24f, 0.1f, aggression);
        if (ahead == overtakeTarget) following *= PassFollowShare;
        float closing = car.ActualSpeed - ahead.ActualSpeed;
        float room = HalfWidths(ahead) + (ahead == overtakeTarget ? PassingRoom : OverlapRoom);
        bool inLine = clearGap < 0f ? IsSqueezedBy(ahead) : SeparationOnReaching(ahead, clearGap, closing) < room;
        bool heldUp = inLine && clearGap < following * (hunting ? 1f : 2.2f);
        boxedIn = clearGap is > 0f and < WastedShotGap && Separation(ahead) < HalfWidths(ahead) + PassingRoom;

        if (inLine) TrafficSpeedCap = MathF.Max(0.55f * ahead.ActualSpeed, ahead.ActualSpeed + 0.85f * (clearGap - following));
        // Whoever comes up fast, on a car that has erred, is through with waiting at once.
        blockedTimer = MathF.Max(0f, blockedTimer + (heldUp ? dt * (1f + MathF.Max(0f, closing)) : -dt));
        if (hunting && inLine && clearGap < 3f * following) blockedTimer += 3f * dt;

        float patience = Lerp(Lerp(3.4f, 0.65f, aggression), 0.35f, urge);
        if (overtakeSide == 0 && blockedTimer > patience) TryBeginPass(ahead);
        return overtakeSide == 0 ? 0f : Pass(IsRaceCarActive(overtakeTarget) ? overtakeTarget : ahead, aggression);
    }

    /// <summary>Metres between the two cars' lines, at worst, until one has reached the other.</summary>
    float SeparationOnReaching(CarController_V2 other, float clearGap, float closing)
    {
        float now = other.LateralOffset - car.LateralOffset, soon = now + (other.LateralSpeed - car.LateralSpeed) * BrakingSeconds;
        if (now * soon < 0f) return 0f;
        bool outInTime = other == overtakeTarget && clearGap > closing * BrakingSeconds;
        return outInTime ? MathF.Max(MathF.Abs(now), MathF.Abs(soon)) : MathF.Min(MathF.Abs(now), MathF.Abs(soon));
    }

    /// <summary>Level with a car that leaves no lane: whoever is behind gives way.</summary>
    bool IsSqueezedBy(CarController_V2 other) =>
        !LaneFits(other.LateralOffset + HalfWidths(other) * Sign(car.LateralOffset - other.LateralOffset));

    /// <returns>How far to steer off the driver's own line.</returns>
    float Pass(CarController_V2 target, float aggression)
    {
        float gap = GapTo(target), level = HalfLengths(target) + AlongsideLength;
        bool doorShut = !LaneFits(target.LateralOffset + HalfWidths(target) * overtakeSide);
        if (gap > PassGivenUpAt || gap < -level || (gap > 0f && doorShut))
        {
            EndPass();
            blockedTimer = 0f;
            return 0f;
        }

        // The wrong line through a real bend only loses ground: until the nose is in, it is taken in the other's wake.
        float seconds = SecondsToBend();
        bool wasOnRun = onRun;
        onRun = gap <= level || (onRun ? seconds > 0f : GainIn(seconds, target) > gap - level);
        if (onRun && !wasOnRun && gap > 0f && Difficulty.nitro == RivalNitroPolicy.Full) NitroPilot?.RequestAnswer();
        return onRun ? target.LateralOffset + PassWidth(target, aggression) * overtakeSide - ownLine : 0f;
    }

    /// <summary>Metres to be won on a car ahead, with the nitro that there is.</summary>
    float GainIn(float seconds, CarController_V2 target)
    {
        bool boost = car.Nitro.Active || (car.Nitro.ReadyShots > 0 && Difficulty.nitro == RivalNitroPolicy.Full);
        float boosted = boost ? car.Nitro.Thrust / 2f * Square(MathF.Max(0f, seconds - PullOutSeconds)) : 0f;
        return (car.ActualSpeed - target.ActualSpeed) * seconds + boosted;
    }

    float SecondsToBend()
    {
        float speed = MathF.Max(car.ActualSpeed, MinimumRaceSpeed);
        if (geometry == null) return MathF.Abs(car.UpcomingCurvature) > SharpestPassingBend ? 0f : LongestRunSeconds;
        int samples = (int)(LongestRunSeconds * speed / geometry.Step);
        for (int i = 0; i < samples; i += 3)
            if (MathF.Abs(geometry.TurnRate[geometry.Wrap(roadCursor + i)]) > SharpestPassingBend) return i * geometry.Step / speed;
        return LongestRunSeconds;
    }

    float PassWidth(CarController_V2 other, float aggression) => HalfWidths(other) + Lerp(1.1f, 0.55f, aggression);

    /// <summary>On the inside of the next bend if there is room, else round the outside.</summary>
    void TryBeginPass(CarController_V2 ahead)
    {
        blockedTimer = 0f;
        int preferred = (int)(MathF.Abs(car.UpcomingCurvature) > 5e-4f ? Sign(car.UpcomingCurvature) : -Sign(ahead.LateralOffset));
        foreach (int side in (ReadOnlySpan<int>)[preferred, -preferred])
        {
            if (!LaneFits(ahead.LateralOffset + side * (HalfWidths(ahead) + StartingRoom))) continue;
            (overtakeTarget, overtakeSide, onRun) = (ahead, side, false);
            return;
        }
    }

    bool LaneFits(float lane) =>
        MathF.Abs(trackData.ClampLateral(car.RoadDistance + PassCheckAhead, lane, car.BodyHalfWidth + LaneEdge) - lane) <= 0.1f;

    void EndPass() => (overtakeTarget, overtakeSide, onRun) = (null, 0, false);
}
