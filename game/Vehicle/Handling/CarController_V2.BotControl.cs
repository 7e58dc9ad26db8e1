/*
 * Finds the steering and commitment that make a bot's car turn with a wanted lateral acceleration.
 * AllocateBotControl leads: BotTurnModel condenses the state and parameters into one response,
 * ChooseCommitment settles how much slide the corner leaves room for, and the steering follows
 * from BotInverseShape or, when countersteering, from FindCounterSteer. The search works with
 * sizes, and the side is put back in the returned solution. The formulas mirror the forward
 * handling through shared helpers such as CornerStrength and CounterSteerGrip, so a change to the
 * forward model must be carried over here.
 */
using static Vantor.Engine.Maths;

namespace Vantor.Vehicle;

// The handling run backwards: the steering and commitment that give the lateral acceleration a bot needs.
public sealed partial class CarController_V2
{
    /// <summary>How the car turns at one speed, in one corner, to one side.</summary>
    public struct BotTurnResponse
    {
        public float Speed, Turn, Handling, Rotation, BodyGain, Sign, Slip;

        /// <summary>Degrees of control angle for each unit of shaped input, and of body angle for each degree of that.</summary>
        public float AngleScale, BodyScale;

        /// <summary>The heading influence without commitment, and the share of it that full commitment takes.</summary>
        public float Influence, Reduction;
        /// <summary>
        /// Acceleration is this scale times the sine of influence times control angle; the limit
        /// caps it separately.
        /// </summary>
        public float AccelerationScale, AccelerationLimit;
        public InputShape Shape;
        public float Limit, Sensitivity, InputCap, MaxControl, BodyCap;
    }

    /// <summary><c>AuthorityLimited</c> tells that the car cannot give what was asked in the way it was asked.</summary>
    public readonly record struct BotControlSolution(
        float Steering, float Commitment, float ControlAngle, float BodyTarget,
        float RequestedAcceleration, float AvailableAcceleration, bool AuthorityLimited);

    const float SmallestDivisor = 0.001f;

    public static bool IsBotFinite(float value) => float.IsFinite(value);

    /// <summary>
    /// The response holds for one side only, because the sign picks the limit and the input shape.
    /// Build it again when the demand changes side.
    /// </summary>
    public static BotTurnResponse BotTurnModel(in PredictionState state, in PredictionParameters p, float sign, float inputCap)
    {
        float speed = state.Velocity.Length();
        float strength = CornerStrength(state.Curvature, LookAhead(speed));
        float limit = MathF.Max(sign < 0f ? state.LeftLimit : state.RightLimit, SmallestDivisor);
        float turn = TurnOf(state, p);
        float handling = turn * p.Handling * p.Surface;
        float angleScale = MathF.Max(0.0001f, limit * AnglePerLimit(state, p));
        var shape = ShapeFor(sign, strength, speed, state.Curvature, LookAhead(speed), limit);
        return new()
        {
            Speed = speed, Sign = sign, Slip = state.BodySlip,
            Turn = turn, Handling = handling, Rotation = p.Rotation, BodyGain = p.BodyGain,
            AngleScale = angleScale,
            BodyScale = p.BodyGain * Lerp(1f, p.AngleGain, state.Drift),
            Influence = turn * controlHeadingInfluence * p.Rotation,
            Reduction = HeadingReduction(strength),
            AccelerationScale = speed * controlHeadingResponse * handling,
            AccelerationLimit = PredictedAccelerationLimit(speed, state.Curvature, handling),
            Shape = shape, Limit = limit, InputCap = inputCap,
            Sensitivity = MathF.Max(p.Sensitivity, SmallestDivisor),
            MaxControl = MathF.Min(p.MaxAngle, angleScale * shape.Apply(Clamp01(Clamp01(inputCap) * p.Sensitivity))),
            BodyCap = bodyAngleHeadroom * CornerCeiling(state.Curvature),
        };
    }

    public static float BotInfluence(in BotTurnResponse m, float commitment) =>
        Clamp(m.Influence * (1f - m.Reduction * commitment), minimumHeadingInfluence, 1f);

    /// <summary>
    /// Dividing by the body gain turns the body slip back into a control angle before the grip is
    /// looked up.
    /// </summary>
    public static float BotCounterGrip(in BotTurnResponse m, float steer, float commitment) =>
        CounterSteerGrip(m.Slip / MathF.Max(m.BodyGain * CommitBodyGain(commitment), 0.1f), steer);

    /// <summary>
    /// Dropping the sign lets the inverse search work on sizes for either side.
    /// </summary>
    public static float BotShape(float x, in BotTurnResponse m) => MathF.Abs(m.Shape.Apply(x));

    /// <summary>The input whose shaped value is the target, by Newton's method kept inside a bracket.</summary>
    public static float BotInverseShape(float target, in BotTurnResponse m)
    {
        const int Rounds = 6;
        // The bracket is in units of input times sensitivity, which is why the results are divided
        // by the sensitivity.
        float low = 0f, high = Clamp01(m.InputCap * m.Sensitivity), top = BotShape(high, m);
        if (target <= 1e-6f || high <= 1e-6f) return 0f;
        // A target out of reach gets the largest allowed input, not a failure.
        if (target >= top) return high / m.Sensitivity;

        // The first guess treats the curve as a straight line up to its top.
        float input = high * target / top;
        for (int round = 0; round < Rounds; round++)
        {
            input = Clamp(input, 1e-7f, high);
            float error = BotShape(input, m) - target;
            if (MathF.Abs(error) <= 1e-5f) break;
            // This relies on the shape rising with the input: too much output means the answer
            // lies lower.
            if (error > 0f) high = input;
            else low = input;
            float next = input - error / MathF.Max(ShapeSlope(input, m.Shape), 0.0001f);
            // A Newton step that leaves the bracket is replaced by its middle. With a bracket from
            // 0.2 to 0.6, a step to 0.7 becomes 0.4.
            input = next > low && next < high ? next : (low + high) * 0.5f;
        }
        return Clamp(input / m.Sensitivity, 0f, m.InputCap);
    }

    static float ShapeSlope(float input, InputShape shape)
    {
        float pivot = shape.Pivot;
        float precise = input + fullCornerPrecisionSoftness * input * (1f - input) * (pivot - input);
        // The derivative of the line above, term by term. It must change together with that
        // formula, or the Newton steps will mislead.
        float slope = 1f + fullCornerPrecisionSoftness * (3f * input * input + pivot - 2f * (pivot + 1f) * input);
        // Past the pivot a power curve is laid over the first one, so the chain rule multiplies
        // its slope in. A pivot near 1 is left out because 1 - pivot divides.
        if (pivot < 0.999f && precise > pivot)
        {
            float beyond = MathF.Pow(InverseLerp(pivot, 1f, precise), fullCornerOvershootExponent - 1f);
            slope *= fullCornerOvershootExponent * beyond * (shape.Maximum - pivot) / (1f - pivot);
        }
        return Lerp(lightSteeringExponent * MathF.Pow(input, lightSteeringExponent - 1f), slope, shape.Blend);
    }

    public static BotControlSolution AllocateBotControl(
        in PredictionState state, in PredictionParameters p, in BotInputResponse input, float accelerationDemand,
        float preferredCommitment, float preferredBodySlip, float inputCap, float padRate, float padSmoothing, float dt)
    {
        // Adding the values tests them together, since one NaN or infinity makes the sum
        // non-finite.
        bool sound = dt > 0f && IsBotFinite(dt + accelerationDemand + preferredCommitment + preferredBodySlip);
        // The bound is a squared speed, so 0.25 means 0.5 m/s. The solution returned here is
        // neutral and does not report limited authority.
        if (!sound || !p.Grounded || state.Velocity.LengthSquared() < 0.25f) return new() { RequestedAcceleration = accelerationDemand };

        float side = Sign(accelerationDemand), demand = MathF.Abs(accelerationDemand);
        var m = BotTurnModel(state, p, side, inputCap);
        float sine = MathF.Min(demand, m.AccelerationLimit) / MathF.Max(m.AccelerationScale, SmallestDivisor);
        // The cap of 0.999 holds the heading angle to about 87 degrees, short of the point where
        // the sine turns flat.
        float headingAngle = MathF.Asin(Clamp(sine, 0f, 0.999f)) * Rad2Deg;
        float commitment = ChooseCommitment(m, headingAngle, Clamp01(preferredCommitment), preferredBodySlip, out bool gaveUpSlide);

        // The steering must suit the commitment that the pad will really have reached, not the one asked for.
        var pad = input;
        // The struct is copied, so this looks one step ahead without advancing the caller's pad.
        pad.StepCommitment(commitment, padRate, padSmoothing, dt);
        float influence = BotInfluence(m, pad.Commitment);
        // A heading of 30 degrees at an influence of 0.6 needs 50 degrees of control angle, if the
        // input can reach that.
        float angle = MathF.Min(m.MaxControl, headingAngle / influence);
        bool counterSteers = demand > 0.0001f && side * state.BodySlip < -counterSteerSlipStartDegrees;
        // When the car already slips against the wanted side, grip itself depends on the steering,
        // so the direct inverse no longer holds and a search is used.
        float steering = counterSteers ? FindCounterSteer(m, demand, pad.Commitment) : BotInverseShape(angle / m.AngleScale, m);
        if (counterSteers) angle = BotControlAngle(m, steering);

        float body = MathF.Min(p.MaxAngle, MathF.Min(m.BodyCap, m.BodyScale * angle) * CommitBodyGain(pad.Commitment));
        float available = m.AccelerationScale * MathF.Sin(m.MaxControl * influence * Deg2Rad);
        // A shortfall of up to 0.05 m/s² is not reported as a limit.
        bool limited = gaveUpSlide || MathF.Min(m.AccelerationLimit, available) + 0.05f < demand;
        return new(side * MathF.Min(steering, m.InputCap), commitment, side * angle, side * body, accelerationDemand, available, limited);
    }

    /// <summary>Making the corner comes first, then the slide that the bot likes to show.</summary>
    static float ChooseCommitment(in BotTurnResponse m, float headingAngle, float commitment, float bodySlip, out bool gaveUpSlide)
    {
        float neededInfluence = headingAngle / MathF.Max(m.MaxControl, SmallestDivisor);
        gaveUpSlide = neededInfluence > BotInfluence(m, commitment);
        // Solves influence * (1 - reduction * commitment) = needed. An influence of 1, a reduction
        // of 0.5 and a need of 0.6 leave a commitment of 0.8; the clamp only ever lowers the wish.
        if (gaveUpSlide) commitment = Clamp((1f - neededInfluence / MathF.Max(m.Influence, SmallestDivisor)) / m.Reduction, 0f, commitment);

        float shown = m.BodyScale * headingAngle;
        bool tooWide = bodySlip > 0.01f && bodySlip < shown / BotInfluence(m, commitment) * CommitBodyGain(commitment);
        // The formula below assumes an influence that is not clamped, so outside that range the
        // commitment stays as it is.
        if (!tooWide || m.Influence > 1f || m.Influence * (1f - commitment * m.Reduction) < minimumHeadingInfluence) return commitment;

        float wanted = m.Influence * bodySlip;
        // Finds where the body angle equals the wanted slip, with body gain growing in line with
        // commitment. For wanted 30, shown 20, a reduction of 0.5 and a full gain of 1.2 it gives
        // 10 / 19 = 0.53.
        return Clamp(
            (wanted - shown) / MathF.Max(wanted * m.Reduction + (fullCommitBodyAngleGain - 1f) * shown, SmallestDivisor), 0f, commitment);
    }

    static float BotControlAngle(in BotTurnResponse m, float steering) =>
        MathF.Min(m.MaxControl, m.AngleScale * BotShape(steering * m.Sensitivity, m));

    static float FindCounterSteer(in BotTurnResponse m, float demand, float commitment)
    {
        const int Bisections = 7;
        // Starting at half the cap with halving strides, seven rounds end within 1/256 of the cap
        // from the answer and stay inside the range. An unreachable demand ends just below the
        // cap.
        float steering = m.InputCap * 0.5f, stride = steering * 0.5f;
        for (int i = 0; i < Bisections; i++, stride *= 0.5f)
        {
            float sine = MathF.Sin(BotInfluence(m, commitment) * BotControlAngle(m, steering) * Deg2Rad);
            // More steering is taken to mean more acceleration, with the counter-steer grip worked
            // out afresh for the steering being tried.
            steering += m.AccelerationScale * BotCounterGrip(m, m.Sign * steering, commitment) * sine < demand ? stride : -stride;
        }
        return steering;
    }
}
