/*
 * Moves the drawn body on five damped springs: lean, pitch, heave, impact offset and impact tilt.
 * StepBodySprings pulls them towards targets taken from the measured accelerations, while
 * OnWallHit and UpdateDitchPose kick their rates directly. PoseBody then lays the spring values
 * and the ditch depth over the rest pose, so a spring must be stepped and limited before it to
 * show in the same frame. Ride height scales travel and stiffness through two shared factors.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Car.Look;

// The body on its springs: lean, pitch, heave, the jolt of a wall and the slump into a ditch. Angles are degrees.
public sealed partial class CarVisuals
{
    /// <summary>
    /// Applied only when posing, so spring values are larger than what is seen: a lean of 9.5
    /// degrees shows as 9.5 * 0.8 = 7.6.
    /// </summary>
    const float bodyMotionScale = 0.425f, bodyRollMotionScale = 0.8f;
    const float PitchOvershoot = 1.35f, HeaveUndershoot = 1.5f;
    const float LightestImpactKick = 6, HardestImpactKick = 18, DitchKick = 5;    // per second

    [Authored] float maxBodyRollAngle = 9.5f, lateralAccelerationForRoll = 40, maximumBodyLeanSpeed = 60;
    [Authored] float bodyLeanStiffness = 110, bodyLeanDampingRatio = 0.75f;
    [Authored] float maxAccelerationPitchAngle = 1.75f, maxBrakeDiveAngle = 3.1f;
    [Authored] float accelerationForFullPitch = 9.81f, brakingForFullPitch = 9.81f;
    [Authored] float bodyPitchStiffness = 160, bodyPitchDampingRatio = 0.55f;
    [Authored] float maxSuspensionHeave = 0.015f, bodyHeaveStiffness = 160, bodyHeaveDamping = 25.3f;
    [Authored] float stockTravelScale = 1.2f, slammedTravelScale = 0.5f, stockRateScale = 0.85f, slammedRateScale = 1.8f;
    [Authored] float impactSpringStiffness = 220, impactSpringDamping = 18, maxImpactOffset = 0.12f, maxImpactTilt = 6;
    [Authored] float ditchMaxRollAngle = 4, ditchMaxSink = 0.06f, ditchMaxWheelDrop = 0.16f, ditchResponse = 9;

    BodySpring bodyLean, bodyPitch, bodyHeave, impactOffset, impactTilt;
    float rideTravelScale = 1, rideRateScale = 1;
    float smoothedDitchDepth, prevDitchDepth, ditchVisualSide = 1;

    /// <summary>0 at stock height, 1 fully lowered.</summary>
    public float RideFirmness01 { get; private set; }

    /// <summary>A lowered car moves less and settles sooner.</summary>
    public void SetStanceRideHeight(float dropMetres, float maxDropMetres)
    {
        // A maximum near zero counts as stock height, which avoids the division. Half the drop
        // gives firmness 0.5, hence travel 0.85 and rate 1.325 with the values above.
        RideFirmness01 = maxDropMetres > 0.0001f ? Clamp01(Math.Abs(dropMetres) / maxDropMetres) : 0;
        rideTravelScale = Lerp(stockTravelScale, slammedTravelScale, RideFirmness01);
        rideRateScale = Math.Max(Lerp(stockRateScale, slammedRateScale, RideFirmness01), 0.05f);
    }

    /// <summary>Maps a world point that is fixed to the body at rest to where the body has carried it.</summary>
    public bool TryGetBodyPoseDelta(out Matrix4x4 delta)
    {
        delta = Matrix4x4.Identity;
        if (BodyTransform is not { } body) return false;

        Vector3 restPosition = body.Parent?.PointToWorld(bodyRestLocalPosition) ?? bodyRestLocalPosition;
        Quaternion restRotation = (body.Parent?.Rotation ?? Quaternion.Identity) * bodyRestLocalRotation;
        Quaternion turn = body.Rotation * restRotation.Inverted();
        // Chosen so that the rest position lands exactly on the body: turn * rest + (position -
        // turn * rest).
        delta = Matrix4x4.CreateFromQuaternion(turn) with { Translation = body.Position - turn * restPosition };
        return true;
    }

    public void ReplayImpact(float side, float severity) => OnWallHit(side, severity);

    void OnWallHit(float side, float severity)
    {
        float kick = Lerp(LightestImpactKick, HardestImpactKick, severity) * side;
        impactOffset.Rate -= kick * maxImpactOffset;
        impactTilt.Rate -= kick * maxImpactTilt;
        FlashHazards();
    }

    void UpdateDitchPose(float dt)
    {
        float depth = car.DitchDepth01;
        // A side of 0 keeps the last one, so the body rises on the side where it sank while the
        // smoothed depth fades.
        if (car.DitchSide != 0) ditchVisualSide = car.DitchSide;
        smoothedDitchDepth = Smooth.Towards(smoothedDitchDepth, depth, ditchResponse, dt);
        // Kicks once, when the raw depth leaves 0. The smoothed depth lags behind and could not
        // mark that edge.
        if (depth > 0 && prevDitchDepth <= 0) impactTilt.Rate -= ditchVisualSide * maxImpactTilt * DitchKick;
        prevDitchDepth = depth;
    }

    /// <param name="wallSide">1 while the right side scrapes, -1 for the left, else 0.</param>
    void StepBodySprings(float wallSide, float dt)
    {
        impactOffset.Step(-wallSide * maxImpactOffset, impactSpringStiffness, impactSpringDamping, dt);
        impactTilt.Step(-wallSide * maxImpactTilt, impactSpringStiffness, impactSpringDamping, dt);

        // Tanh flattens hard cornering: at 40 m/s² the lean is 0.76 of the maximum, about 7.2
        // degrees, and more load only creeps towards 9.5.
        float roll = maxBodyRollAngle * MathF.Tanh(bodyLateralAcceleration / Math.Max(lateralAccelerationForRoll, 0.01f));
        float leanRate = bodyLeanStiffness * rideRateScale, leanDamping = BodySpring.Damping(leanRate, bodyLeanDampingRatio);
        bodyLean.StepLimited(roll * rideTravelScale, leanRate, leanDamping, maximumBodyLeanSpeed, dt);

        // Squat and dive read opposite signs of one acceleration, so at most one is above 0.
        // Braking at 4.905 m/s² gives dive 0.5 and a pitch of 1.55 before the travel scale.
        float squat = Clamp01(bodyForwardAcceleration / Math.Max(accelerationForFullPitch, 0.01f));
        float dive = Clamp01(-bodyForwardAcceleration / Math.Max(brakingForFullPitch, 0.01f));
        float pitch = dive * maxBrakeDiveAngle - squat * maxAccelerationPitchAngle, pitchRate = bodyPitchStiffness * rideRateScale;
        bodyPitch.Step(pitch * rideTravelScale, pitchRate, BodySpring.Damping(pitchRate, bodyPitchDampingRatio), dt);

        StepHeave(Math.Max(squat, dive), dt);
    }

    void StepHeave(float load, float dt)
    {
        // Critical damping grows with the square root of stiffness, so the root of the rate scale
        // keeps the heave from starting to bounce on a stiffer car.
        float damping = MathF.Sqrt(rideRateScale) * Math.Max(bodyHeaveDamping, BodySpring.Damping(bodyHeaveStiffness, ratio: 1));
        bodyHeave.Step(-load * maxSuspensionHeave * rideTravelScale, bodyHeaveStiffness * rideRateScale, damping, dt);

        // PoseBody multiplies heave by bodyMotionScale, so the room is divided by it here: 0.017 m
        // of room allows a spring value of -0.04. At the floor only the downward rate is dropped,
        // which leaves the body free to rise.
        float floor = -RoomAboveRoad / bodyMotionScale;
        if (bodyHeave.Value < floor) (bodyHeave.Value, bodyHeave.Rate) = (floor, Math.Max(bodyHeave.Rate, 0));
    }

    void LimitPitchAndHeave()
    {
        // Leaves the springs some overshoot: at travel scale 1, pitch stays within 4.185 degrees
        // either way and heave between -0.0225 and 0.015 m.
        float pitch = rideTravelScale * Math.Max(maxAccelerationPitchAngle, maxBrakeDiveAngle) * PitchOvershoot;
        float heave = rideTravelScale * maxSuspensionHeave;
        bodyPitch.Confine(-pitch, pitch);
        bodyHeave.Confine(-HeaveUndershoot * heave, heave);
    }

    void PoseBody(float ditchDepth, float dt)
    {
        if (BodyTransform is not { } body) return;
        var shift = new Vector3(impactOffset.Value, bodyHeave.Value - ditchDepth * ditchMaxSink, 0) * bodyMotionScale;
        float lean = bodyLean.Value - ditchDepth * ditchMaxRollAngle * ditchVisualSide;
        var sway = Turn.Euler(bodyPitch.Value * bodyMotionScale, 0, impactTilt.Value * bodyMotionScale + lean * bodyRollMotionScale);
        // A value that is not finite would stay in its spring from frame to frame, so the motion
        // state is cleared instead of posed.
        if (shift.IsFinite() && sway.IsFinite()) PoseClearOfArches(body, bodyRestLocalPosition + shift, bodyRestLocalRotation * sway, dt);
        else ResetBodyMotion(body);
    }

    void ResetBodyMotion(Node body)
    {
        // The previous velocity goes too, so the next measurement starts from zero acceleration
        // and not from a stale difference.
        bodyLean = bodyPitch = bodyHeave = impactOffset = impactTilt = default;
        (bodyPoseLift, previousTravelVelocity) = (default, null);
        (smoothedBodyAcceleration, bodyLateralAcceleration, bodyForwardAcceleration) = (Vector3.Zero, 0, 0);
        body.SetLocalPose(bodyRestLocalPosition, bodyRestLocalRotation);
    }
}
