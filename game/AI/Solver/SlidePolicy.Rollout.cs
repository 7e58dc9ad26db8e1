/*
 * Simulates one candidate plan step by step and sums up what it would cost. In each step Steer
 * moves the hands, Step moves the car, and the new place is measured for clearance, line and slip.
 * SlipAccount collects the steps in which a slide was due, and its averages enter the cost only in
 * Settle, after the loop. Clearance and Violation are kept apart from Cost, so a cheap plan can
 * still be unsafe.
 */
using static Vantor.Engine.Maths;
using static Vantor.Vehicle.CarController_V2;

namespace Vantor.AI;

// Drives a plan in thought, and scores it for safety, line, slide and calm hands.
public sealed partial class SlidePolicy
{
    public RolloutResult Rollout(in SolveContext context, in ManeuverPlan candidate, RolloutState state)
    {
        driver.SlideRecord.Counts.Rollouts++;
        var result = new RolloutResult { Clearance = float.PositiveInfinity };
        var slips = new SlipAccount();
        float dt = context.Dt, clearance = FootprintClearance(state.Car, state.Cursor, context), steeringRate = 0f;
        for (int step = 0; step < context.Steps; step++)
        {
            (PredictionState before, float padBefore) = (state.Car, state.Input.PadSteering);
            Steer(ref state, context, candidate);
            Step(ref state, context, candidate);
            // A state that is no longer finite would spoil the sums, so the rollout ends with an
            // infinite violation and Safe left false.
            if (!FiniteState(state.Car)) return new RolloutResult { Violation = float.PositiveInfinity, Clearance = -1000f };

            int cursor = geometry.Advance(state.Car.Position, state.Cursor);
            float distance = geometry.ProgressAt(state.Car.Position, cursor);
            // The intent comes from the context's schedule, not from the maneuver's current one,
            // which may have been laid out anew since.
            DriftIntent intent = maneuver.IntentAt(context.Schedule, distance);
            if (intent.DemandsSlip) slips.Add(intent, state, context);

            float clearanceAfter = FootprintClearance(state.Car, cursor, context);
            float margin = MathF.Min(clearance, clearanceAfter) - NeededClearance(before, state.Car, context);
            result.Clearance = MathF.Min(result.Clearance, margin);
            // Early trouble weighs more: 2 at the first step, 1.02 at the last of 50. Being 0.2 m
            // short at the first step of 0.02 s adds 0.008.
            result.Violation += MathF.Max(-margin, 0f) * dt * (2f - (float)step / context.Steps);

            float offLine = geometry.Lateral(state.Car.Position, cursor) - TargetLine(distance, context, candidate, out _);
            float error = StepError(offLine, intent, state, context, candidate);
            // The rate before the first step counts as 0, so a sudden start is charged as jerk
            // too. A rate of 2 reached in 0.02 s is a jerk of 100.
            float rate = (state.Input.PadSteering - padBefore) / dt, jerk = (rate - steeringRate) / dt;
            result.BandedError += dt * error;
            result.Cost += dt * (0.00001f * Square(jerk) + 0.015f * Square(rate) + error);
            (clearance, steeringRate) = (clearanceAfter, rate);
        }

        result.Safe = result.Clearance >= 0f;
        slips.Settle(ref result, context);
        return result;
    }

    static float StepError(float offLine, in DriftIntent intent, in RolloutState state, in SolveContext context, in ManeuverPlan candidate)
    {
        // Slip beyond the solution's body target is not asked for here. With 40 degrees preferred
        // and a target of 30, a car at 15 is 15 short, 9 outside the band, and costs 0.7 * 0.09 =
        // 0.063 per second.
        float wantedSlip = intent.Direction * MathF.Min(intent.PreferredSlip, MathF.Abs(state.Solution.BodyTarget));
        float slip = MathF.Max(MathF.Abs(DeltaAngle(wantedSlip, state.Car.BodySlip)) - context.Settings.angleBandDegrees, 0f);
        float line = MathF.Max(MathF.Abs(offLine) - context.Settings.lateralBand, 0f);
        return 3f * Square(0.5f * line) + (candidate.IsRecovery ? 0.05f : 0.7f) * Square(slip / 30f);
    }

    /// <summary>Sums over the steps of a rollout in which a slide was due.</summary>
    struct SlipAccount
    {
        int steps;
        float deficit, reachableDeficit, bodyTarget;

        public void Add(in DriftIntent intent, in RolloutState state, in SolveContext context)
        {
            float slip = intent.Direction * state.Car.BodySlip;
            float offered = MathF.Max(intent.Direction * state.Solution.BodyTarget, 0f) * context.Settings.minimumSlipFraction;
            // With a minimum of 24 degrees and a body target of 30, only 18 are reachable. A slip
            // of 9 then counts as a deficit of 0.625, but as 0.5 of what could be had.
            float reachable = MathF.Min(intent.MinimumSlip, offered);
            steps++;
            deficit += Clamp01(1f - slip / intent.MinimumSlip);
            if (reachable > 0.5f) reachableDeficit += Clamp01(1f - slip / reachable);
            bodyTarget += MathF.Abs(state.Solution.BodyTarget);
        }

        public readonly void Settle(ref RolloutResult result, in SolveContext context)
        {
            // If no slide was due the averages are 0, the maneuver counts as preserved and the
            // cost is unchanged.
            int count = Math.Max(steps, 1);
            result.SlipDeficit = deficit / count;
            result.ReachableDeficit = reachableDeficit / count;
            result.AttainableSlip = bodyTarget / count;
            result.PreservesManeuver = result.ReachableDeficit <= context.Settings.slipDeficitTolerance;
            result.Cost += context.Settings.slipDeficitWeight * result.SlipDeficit - 0.006f * MathF.Min(result.AttainableSlip, 60f);
        }
    }
}
