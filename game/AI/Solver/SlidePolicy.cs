using Vantor.Vehicle;
using static Vantor.Engine.Maths;
using static Vantor.Vehicle.CarController_V2;

namespace Vantor.AI;

/// <summary>One step of driving by a plan. The real car and every rollout go through the very same code.</summary>
public sealed partial class SlidePolicy(BotDriver driver, BotRoadGeometry geometry, SlideManeuver maneuver)
{
    const int CurvatureSlots = 128;
    const float LaneReactionSeconds = 0.06f, LaneDamping = 0.9f, WidestLaneError = 1.5f;
    const float GentleBend = 0.001f, SlidingBend = 0.012f;    // radians a metre

    readonly (float Value, int Index, int Epoch)[] curvatureCache = new (float, int, int)[CurvatureSlots];
    float cachedNearWindow = -1f, cachedFarWindow = -1f;
    int epoch;

    /// <summary>Several plans are about to be tried on the road as it is now.</summary>
    public void BeginSolve()
    {
        epoch++;
        driver.SlideRecord.Counts.Solves++;
    }

    /// <summary>Moves the state's thumb by one step.</summary>
    /// <returns>Where the thumb is headed: steering in x, commitment in y.</returns>
    public Vector2 Steer(ref RolloutState state, in SolveContext context, in ManeuverPlan candidate)
    {
        Vector2 command = PolicyCommand(ref state, context, candidate);
        state.Input.Step(command, context.Profile, context.PadRate, context.PadSmoothing, context.Dt);
        return command;
    }

    Vector2 PolicyCommand(ref RolloutState state, in SolveContext context, in ManeuverPlan candidate)
    {
        state.Cursor = geometry.Advance(state.Car.Position, state.Cursor);
        float distance = geometry.ProgressAt(state.Car.Position, state.Cursor), speed = state.Car.Velocity.Length();
        DriftIntent intent = maneuver.IntentAt(context.Schedule, distance);
        bool slides = intent.Requested && !candidate.IsRecovery && !context.KeepsLane;
        float commitment = slides ? Clamp01(intent.Commitment + candidate.CommitBias) : 0f;

        float aim = distance + PredictedLookAhead(speed, context, state.Input.Commitment);
        state.TargetLine = TargetLine(aim, context, candidate, out BotRoadGeometry.Frame frame);
        Vector3 toTarget = frame.Centre + frame.Right * state.TargetLine - state.Car.Position;
        (float error, float reach) = state.Heading.Aim(state.Car.Velocity, state.Car.Yaw, toTarget, context.Dt);
        // Added after the lead: bends open in steps, and led by each of them the tail would wag on the way out.
        Vector3 bend = (1f - context.Settings.cornerCut) * geometry.ChordCorrection(distance, frame.Centre);
        error += DeltaAngle(Turn.Heading(toTarget), Turn.Heading(toTarget + bend));

        float hands = Clamp((intent.Phase == DriftPhase.Transition ? context.TransitionHandRate : context.HandRate) / 100f, 0.65f, 1.35f);
        float slew = MathF.Max(context.Settings.turnDemandSlew, 10f) * hands * context.Dt;
        float demand = context.KeepsLane
            ? LaneDemand(state, distance, speed, context.LaneFrequency)
            : BotDriver.PursuitAcceleration(speed, error, reach);
        state.SmoothedDemand = MoveTowards(state.SmoothedDemand, demand, slew);
        float inputCap = 1f - Clamp(context.Settings.steeringReserve, 0f, 0.25f);
        state.Solution = AllocateBotControl(state.Car, context.Parameters, state.Input, state.SmoothedDemand, commitment,
            intent.PreferredSlip, inputCap, context.PadRate, context.PadSmoothing, context.Dt);
        return new Vector2(RawFromEffective(state.Solution.Steering, context.Profile), state.Solution.Commitment);
    }

    /// <summary>
    /// Whoever aims at a point ahead strays by half a metre as a bend begins. Beside another car a driver follows the road's own bend,
    /// and is drawn to his lane as if by a spring.
    /// </summary>
    float LaneDemand(in RolloutState state, float distance, float speed, float frequency)
    {
        BotRoadGeometry.Frame here = geometry.FrameAtDistance(distance);
        float lateral = Vector3.Dot(state.Car.Position - here.Centre, here.Right), sideways = Vector3.Dot(state.Car.Velocity, here.Right);
        float bend = geometry.BendAt(distance + LaneReactionSeconds * speed, out _, out _);
        return Square(speed) * bend / MathF.Max(0.5f, 1f - bend * lateral)
            + Square(frequency) * ClampSigned(state.TargetLine - lateral, WidestLaneError) - 2f * LaneDamping * frequency * sideways;
    }

    static float RawFromEffective(float steering, SteerInputProfile profile) =>
        MathF.Abs(steering) < 0.00001f ? 0f : profile.InvertCurve(steering);

    static float PredictedLookAhead(float speed, in SolveContext context, float commitment) =>
        Clamp((1f + 0.18f * commitment) * BotDriver.PlainLookAhead(speed) * context.LookAheadScale,
            BotDriver.ShortestLookAhead, BotDriver.LongestLookAhead);

    float TargetLine(float distance, in SolveContext context, in ManeuverPlan candidate, out BotRoadGeometry.Frame frame)
    {
        float line = Clamp(OwnLine(distance, context, candidate, out frame) + context.Detour, context.LaneFrom, context.LaneTo);
        // Only without a slide does the body stay narrow enough to be taken near the edge.
        float sliding = context.KeepsLane ? 0f : InverseLerp(GentleBend, SlidingBend, MathF.Abs(frame.TurnRate));
        float margin = Lerp(context.StraightMargin, context.LineMargin, sliding);
        return Clamp(line, MathF.Min(margin - frame.HalfLeft, 0f), MathF.Max(frame.HalfRight - margin, 0f));
    }

    /// <summary>The line on an empty road. It leaves room for the body at any angle.</summary>
    public float OwnLine(float distance, in SolveContext context, in ManeuverPlan candidate, out BotRoadGeometry.Frame frame)
    {
        frame = geometry.FrameAtDistance(distance);
        float left = MathF.Max(frame.HalfLeft - context.LineMargin, 0f), right = MathF.Max(frame.HalfRight - context.LineMargin, 0f);
        float line = frame.RacingLine * context.LineScale + context.LineBias + candidate.LineBias;
        if (candidate.IsRecovery) return Clamp(0.15f * line, -left, right);

        if (!candidate.SkipFeint) line += context.Schedule.SampleFeintOffset(geometry.Ahead(context.Schedule.Anchor, distance));
        line = maneuver.Weave(context.Schedule, distance, line, MathF.Min(left, right));
        return Clamp(driver.ApplyDriftZonePull(distance, line), -left, right);
    }

    public void Step(ref RolloutState state, in SolveContext context, in ManeuverPlan candidate)
    {
        PredictionParameters parameters = context.Parameters;
        parameters.SpeedLimit *= candidate.SpeedScale;
        float roadSpeed = driver.TrackData.AllowedSpeedAt(geometry.DistanceAt(state.Cursor)) * context.Pace;
        float curvature = SampleCurvature(state.Cursor, context.NearWindow, context.FarWindow);
        state.Car = PredictStep(state.Car, state.Input, parameters, curvature, roadSpeed, geometry.Slope[state.Cursor], context.Dt);
        driver.SlideRecord.Counts.PredictorSteps++;
    }

    float SampleCurvature(int index, float nearWindow, float farWindow)
    {
        if (MathF.Abs(nearWindow - cachedNearWindow) > 0.001f || MathF.Abs(farWindow - cachedFarWindow) > 0.001f)
        {
            cachedNearWindow = nearWindow;
            cachedFarWindow = farWindow;
            epoch++;
        }
        ref var slot = ref curvatureCache[index % CurvatureSlots];
        if (slot.Epoch == epoch && slot.Index == index) return slot.Value;

        (float near, float far) = (geometry.CurvatureWindow(index, nearWindow), geometry.CurvatureWindow(index, farWindow));
        slot = (MathF.Abs(far) > MathF.Abs(near) ? far : near, index, epoch);
        return slot.Value;
    }

    /// <summary>From the body's worst corner to the edge of the lane.</summary>
    float FootprintClearance(in PredictionState state, int cursor, in SolveContext context)
    {
        driver.SlideRecord.Counts.Footprints++;
        (float sin, float cos) = MathF.SinCos(state.Yaw * Deg2Rad);
        Vector3 along = new Vector3(sin, 0f, cos) * context.HalfLength, across = new Vector3(cos, 0f, -sin) * context.HalfWidth;
        float least = float.MaxValue;
        foreach (Vector3 offset in (ReadOnlySpan<Vector3>)[along + across, along - across, across - along, -along - across])
        {
            Vector3 corner = state.Position + offset;
            least = MathF.Min(least, geometry.Room(corner, geometry.Advance(corner, cursor)));
        }
        return least;
    }

    /// <summary>
    /// The clearance that a step needs: the fixed margins, and what the body may sweep between its two ends. A car that keeps its
    /// lane beside another sweeps only what it moves across the road.
    /// </summary>
    static float NeededClearance(in PredictionState from, in PredictionState to, in SolveContext context)
    {
        float moved = Vector3.Distance(from.Position, to.Position);
        if (context.KeepsLane) moved *= MathF.Abs(MathF.Sin(from.BodySlip * Deg2Rad));
        return context.Settings.clearanceMargin + context.Settings.modelErrorBudget
            + 0.5f * (moved + context.HalfLength * MathF.Abs(DeltaAngle(from.Yaw, to.Yaw)) * Deg2Rad);
    }

    static bool FiniteState(in PredictionState state) =>
        state.Position.IsFinite() && state.Velocity.IsFinite() && float.IsFinite(state.Yaw + state.YawRate + state.BodySlip);

    /// <returns>Whether the very next step of a car comes too near an edge.</returns>
    public bool IsAtRisk(in RolloutState live, in SolveContext context, in ManeuverPlan plan)
    {
        RolloutState next = live;
        Step(ref next, context, plan);
        if (!FiniteState(next.Car)) return true;
        float clearance = MathF.Min(FootprintClearance(live.Car, live.Cursor, context), FootprintClearance(next.Car, live.Cursor, context));
        return clearance < NeededClearance(live.Car, next.Car, context);
    }
}
