using System.Runtime.CompilerServices;
using Vantor.Vehicle;
using static Vantor.Vehicle.DizedezUVehicleCollisionMath;

namespace Vantor.Race;

/// <summary>How much larger than its bodywork a car counts in the race's contact rules.</summary>
public sealed class DizedezUContactTuning
{
    public float collisionLengthScale = 1.03f, collisionWidthScale = 1.03f, collisionCornerRadius = 0.32f;
}

// Nobody is punted off: a car about to run into another is slowed to a touch. In road coordinates, x along and y across.
public sealed partial class RaceSession
{
    const float RamAllowedTouchSpeed = 2.5f, RamHardClosingSpeed = 8f, RamSoftBrakeDecel = 2f, RamMaxBrakeDecel = 16f;
    const float RamLookaheadTime = 0.6f, RamLateralShrink = 0.6f, ContactLogInterval = 0.25f;

    /// <summary>
    /// The player cannot brake. While he burns nitro, which weakens his car's own brake, and behind a car that brakes for a bend, where all
    /// lanes lead to one apex, the rule looks further ahead and to the sides, and brakes as hard as it takes.
    /// </summary>
    const float RushLookaheadTime = 1f, RushLateralShrink = 1f;
    const float NitroLookaheadTime = 1.3f, BrakeLightsLookaheadTime = 2f, RoomPerClosingSpeed = 0.07f;

    /// <summary>The rule's bodies are larger than the cars, which meet only so much further on.</summary>
    const float LastCentimetres = 0.15f;

    float nextContactLogTime;

    /// <summary>Only a development build writes the lines, which would otherwise be a race's only garbage.</summary>
    public static bool ContactLogging { get; set; } = true;

    public DizedezUContactTuning ContactTuning => field ??= new();

    public static bool IsCarActive(CarController_V2 car) => car is { IsRunning: true };

    public static bool CanSolveContact(CarController_V2 car) =>
        IsCarActive(car) && car is { ControlsFrozen: false, Rigidbody.IsKinematic: false };

    public void SetContactPeer(Entrant entrant, bool member) =>
        entrant.Car.OrNull()?.CollisionPeerGroup = member ? RuntimeHelpers.GetHashCode(this) | 1 : 0;

    public RoundedBoxBody GetCollisionBody(CarController_V2 car, float? comparableDistance = null) => new(
        new Vector2(comparableDistance ?? car.RoadDistance, car.LateralOffset), car.RoadRelativeBodyYaw,
        car.BodyHalfLength, car.BodyHalfWidth,
        MathF.Max(1f, ContactTuning.collisionLengthScale), MathF.Max(1f, ContactTuning.collisionWidthScale),
        ContactTuning.collisionCornerRadius);

    static float ProgressDelta(float from, float to) => GameManager.Instance?.Track?.SignedDistanceDelta(from, to) ?? to - from;

    static string CarName(CarController_V2 car) => car.OrNull()?.Node.Name ?? "?";

    void UpdateSlipstream(float dt)
    {
        bool againstTheClock = activeStoryConfig is { IsRanked: true } or { IsDailyRace: true };
        RaceSlipstream.Step(entrants, raceRoad, FinishLineTrigger.IsRunUnderWay && !againstTheClock, dt);
    }

    void ApplyAntiRamBrakes(float dt)
    {
        for (int i = 0; i < entrants.Count; i++)
        {
            if (!CanSolveContact(entrants[i].Car)) continue;
            for (int j = i + 1; j < entrants.Count; j++)
                if (CanSolveContact(entrants[j].Car)) ApplyAntiRamBrake(entrants[i].Car, entrants[j].Car, dt);
        }
    }

    internal void ApplyAntiRamBrake(CarController_V2 a, CarController_V2 b, float dt)
    {
        float apart = ProgressDelta(a.RoadDistance, b.RoadDistance);
        (CarController_V2 rear, CarController_V2 front) = apart >= 0f ? (a, b) : (b, a);
        (Vector2 rearVelocity, Vector2 frontVelocity) = (rear.RoadPlaneVelocity, front.RoadPlaneVelocity);
        float closing = MathF.Max(rearVelocity.X, 0f) - MathF.Max(frontVelocity.X, 0f);
        if (closing <= RamAllowedTouchSpeed) return;

        (RoundedBoxBody rearBody, RoundedBoxBody frontBody) = (GetCollisionBody(rear), GetCollisionBody(front));
        float gap = MathF.Abs(apart) - rearBody.ProjectedExtent(Vector2.UnitX) - frontBody.ProjectedExtent(Vector2.UnitX);
        bool facesBrakeLights = front.IsBraking && !rear.MindsTraffic, rushes = rear.IsRushing || facesBrakeLights;
        if (gap <= (rushes ? -LastCentimetres : 0f)) return;

        float seconds = Maths.Clamp(gap / closing, 0f, RamLookaheadTime), aside = front.LateralOffset - rear.LateralOffset;
        float separation = MathF.Abs(aside + (frontVelocity.Y - rearVelocity.Y) * seconds);
        // Before a bend whoever swings out is soon back.
        if (facesBrakeLights) separation = MathF.Min(separation, MathF.Abs(aside));
        float widths = rearBody.ProjectedExtent(Vector2.UnitY) + frontBody.ProjectedExtent(Vector2.UnitY);
        float notice = front.IsBraking ? BrakeLightsLookaheadTime : NitroLookaheadTime;
        if (rushes && gap < closing * notice && separation < RushLateralShrink * widths + RoomPerClosingSpeed * closing) rear.HoldNitro();

        float threshold = (rushes ? RushLateralShrink : RamLateralShrink) * widths;
        if (gap > closing * (rushes ? RushLookaheadTime : RamLookaheadTime) || separation >= threshold) return;

        float squareness = Maths.Clamp01(2f * (1f - separation / threshold));
        float severity = Maths.InverseLerp(RamAllowedTouchSpeed, RamHardClosingSpeed, closing) * squareness;
        float needed = (closing * closing - RamAllowedTouchSpeed * RamAllowedTouchSpeed) / (2f * MathF.Max(gap, 0.01f));
        float cap = rushes ? RamMaxBrakeDecel : Maths.Lerp(RamSoftBrakeDecel, RamMaxBrakeDecel, severity);
        float brake = MathF.Min(needed, cap);
        // What still drives the two together comes on top.
        float drive = rear.AppliedDriveAcceleration + rear.NitroForwardAcceleration;
        if (rushes) brake += MathF.Max(0f, drive + MathF.Min(-front.LongitudinalAcceleration, RamMaxBrakeDecel));
        float drop = MathF.Min(brake * dt, closing - RamAllowedTouchSpeed);
        rear.ApplyForwardSpeedBrake(drop);

        if (!ContactLogging || !Application.IsDevelopmentBuild || Time.Now < nextContactLogTime) return;
        nextContactLogTime = Time.Now + ContactLogInterval;
        Log.Info($"[CarContact] ANTIRAM {CarName(rear)} closing on {CarName(front)}"
            + $" gap={gap:0.00} closing={closing:0.0} cap={cap:0.0} drop={drop:0.000}/tick");
    }
}
