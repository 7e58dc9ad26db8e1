/*
 * Finds the steering and slide commit that the corner-speed model would let go fastest, and tells
 * which side of the road ahead is faster. The speed control only marks the state Due or Silent;
 * the first read of an advice property then runs the search, and later reads share its result
 * until the next mark. The search rests on what the last step left in corner, cornerState and
 * CornerSeverity01. LateralLineAdvice stands apart: it is worked out anew at each read, in a
 * corner or not.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// Advice for the driver. Few ever ask, so it is worked out from the last step only when somebody does.
public sealed partial class CarController_V2
{
    enum CoachState { Silent, Due, Ready }

    readonly record struct CoachAdvice(float Steering, float Commit, bool WorthShowing);

    const int coachSteerSamples = 21, coachCommitSamples = 6;
    const float coachWorthShowingMargin = 0.02f, uncontrolledCornerLateralAcceleration = 14f;
    const float coachLineLookAheadSeconds = 1.2f, coachEdgeMargin = 1.1f, coachAdviceGain = 12f;

    CoachState coachState;
    CoachAdvice coachAdvice;
    float coachTurningMultiplier = 1f, coachBrakeRotationBias;

    /// <summary>The input that would allow the highest speed in this corner.</summary>
    public float CoachSteeringInput => Advice.Steering;
    public float CoachSlideCommit => Advice.Commit;
    public bool CoachHasAdvice => Advice.WorthShowing;

    /// <summary>Its sign names the faster side of the road ahead; it grows with the gain and with the way there.</summary>
    public float LateralLineAdvice
    {
        get
        {
            if (!road.IsAlive() || AdaptiveTrackSpeedProfile == null || !HasRoadSample) return 0f;
            float ahead = RoadDistance + Clamp(coachLineLookAheadSeconds * ActualSpeed, 5f, 45f);
            float left = -MathF.Max(road.GetHalfWidthAtDistance(ahead, -1f) - coachEdgeMargin, 0f);
            float right = MathF.Max(road.GetHalfWidthAtDistance(ahead, 1f) - coachEdgeMargin, 0f);
            if (right - left < 0.5f
                || !AdaptiveTrackSpeedProfile.TrySampleAllowedSpeed(road.DriveReversed, ahead, left, out float onTheLeft)
                || !AdaptiveTrackSpeedProfile.TrySampleAllowedSpeed(road.DriveReversed, ahead, right, out float onTheRight)) return 0f;

            // The gap counts as a share of the faster side: 20 on the left and 21 on the right
            // give 1 / 21 * 12 = 0.57, and a gap of one twelfth is already full advice.
            float gain = ClampSigned((onTheRight - onTheLeft) / MathF.Max(MathF.Max(onTheLeft, onTheRight), 1f) * coachAdviceGain);
            // Weighs by the way still to go, 1 at the slower edge and 0 at the faster, so the
            // advice dies away as the car gets there.
            return gain * (gain > 0f ? InverseLerp(right, left, LateralOffset) : InverseLerp(left, right, LateralOffset));
        }
    }

    CoachAdvice Advice
    {
        get
        {
            if (coachState == CoachState.Due) (coachAdvice, coachState) = (SearchBestInput(), CoachState.Ready);
            return coachState == CoachState.Ready ? coachAdvice : default;
        }
    }

    CoachAdvice SearchBestInput()
    {
        (float Speed, float Steering, float Commit) best = (float.NegativeInfinity, corner.Steering, corner.Commit);
        for (int i = 0; i < coachSteerSamples; i++)
        {
            float steering = Lerp(-1f, 1f, i / (coachSteerSamples - 1f));
            float angle = ControlAngleForSteering(steering);
            for (int j = 0; j < coachCommitSamples; j++)
            {
                float commit = j / (coachCommitSamples - 1f);
                float speed = CornerTargetSpeedAt(angle, commit);
                if (speed > best.Speed) best = (speed, steering, commit);
            }
        }
        // The present input goes through the same model, so the two speeds compare like with like;
        // against 20 the best must exceed 20.4 to be worth showing.
        float present = CornerTargetSpeedAt(ControlAngleForSteering(corner.Steering), corner.Commit);
        return new(best.Steering, best.Commit, best.Speed > present * (1f + coachWorthShowingMargin));
    }

    float ControlAngleForSteering(float steering)
    {
        float input = ClampSigned(steering * PerformanceProfile.Steering.steeringSensitivity);
        return ControlAngleFor(ShapeHere(input, corner.Speed).Apply(input));
    }

    float CornerTargetSpeedAt(float controlAngle, float commit)
    {
        // The angle is passed as asked and as held, as if the slide had settled there; tracking
        // still compares it with the real slip.
        var marks = MarkSlide(controlAngle, controlAngle, HeadingInfluenceAt(commit), commit);
        // Speed in a bend goes with the root of lateral acceleration, hence the root below: a
        // usable share of 0.64 keeps 0.8 of the speed.
        float usable = Lerp(uncontrolledCornerLateralAcceleration / controlledCornerLateralAcceleration, 1f, marks.Control);
        float speed = MathF.Min(cornerState.TargetCornerSpeed * MathF.Sqrt(usable), AdaptiveTrackTargetSpeed);
        return MathF.Max(cornerSpeedControlMinimumSpeed, speed * SpeedKept(commit, marks));
    }
}
