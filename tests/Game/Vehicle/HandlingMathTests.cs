/*
 * Pins down the formulas behind the handling, the bots and the driving assists by calling them
 * directly with numbers, without a scene or a car. Most tests are tables whose rows mark the ends
 * of a curve or the point where a limit starts. The bot tests start from Rolling, a car at 25 m/s,
 * and Neutral, a tuning that scales nothing, and feed the output of one function into its
 * counterpart to see whether the two agree.
 */
using Vantor.Vehicle;
using static Vantor.Vehicle.ArcadeHandlingMath;

namespace Vantor.Tests.Vehicle;

public sealed class HandlingMathTests
{
    /// <summary>
    /// The last row goes beyond the second in both arguments and still gives 69, so the ceiling has
    /// a top.
    /// </summary>
    [Theory]
    [InlineData(0f, 60f, 24.7f)]
    [InlineData(1f, 80f, 69f)]
    [InlineData(0f, 40f, 22.75f)]
    [InlineData(2f, 90f, 69f)]
    public void TheBuildSetsTheDriftCeiling(float build, float authored, float ceiling) =>
        Assert.Equal(ceiling, DriftCeiling(build, authored), 3);

    [Theory]
    [InlineData(0f, 0.08f, 0.76f)]
    [InlineData(1f, 1f, 0.925f)]
    [InlineData(0f, -1f, 0.71f)]
    public void BuildAndThumbSetThePlannedLoad(float build, float bias, float load) =>
        Assert.Equal(load, PlannedLoad(build, GripIntent(bias), SlideIntent(bias)), 4);

    [Theory]
    [InlineData(0f, 0f, 0f)]
    [InlineData(1.08f, 0f, 0.67f)]
    [InlineData(1.28f, 1f, 1f)]
    public void AnOverloadedCornerUndersteersAndThenBrakes(float load, float safetyBrake, float understeer)
    {
        // The curvature is chosen so that speed² × curvature / 30 equals the row's load: 400 ×
        // load × 30 / 400 / 30. At 1.08 the car already understeers but does not brake yet. A
        // straight has no target speed, which is expressed as infinity.
        var state = EvaluateCornerLoad(20f, -load * 30f / 400f, 0f, 30f, 0f, 0f, 0f, 0f);
        Assert.Equal(safetyBrake, state.SafetyBrake01, 3);
        Assert.Equal(understeer, state.Understeer01, 2);
        Assert.Equal(load == 0f, float.IsInfinity(state.TargetCornerSpeed));
    }

    /// <summary>
    /// The load is 0.5 throughout. Steering to the same side transfers nothing however quick it is;
    /// against it, a full snap gives three times what a slow movement does.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 1f, 0f)]
    [InlineData(-0.5f, 0f, 0.225f)]
    [InlineData(-0.5f, 1f, 0.675f)]
    public void OnlyAFlickAgainstTheLoadTransfersWeight(float steering, float snap, float transfer) =>
        Assert.Equal(transfer, TransferTarget(0.5f, steering, snap), 4);

    /// <summary>
    /// The first row opens the gate, with stick and curvature both negative and so to the same
    /// side. The others change one argument each, and that alone must shut it.
    /// </summary>
    [Theory]
    [InlineData(-1f, 0f, 0f, true, 1f)]
    [InlineData(1f, 0f, 0f, true, 0f)]
    [InlineData(-1f, 30f, 0f, true, 0f)]
    [InlineData(-1f, 0f, 0.85f, true, 0f)]
    [InlineData(-1f, 0f, 0f, false, 0f)]
    public void TheRescueOpensOnlyForAClearSteerIntoACorner(float stick, float excess, float inside, bool grounded, float gate) =>
        Assert.Equal(gate, CornerRescueGate01(stick, -0.05f, -10f, 20f, excess, inside, grounded), 4);

    /// <summary>
    /// On a straight the limit falls from 16° at rest to 11° at 45 m/s. A positive curvature is a
    /// right-hand corner: the right limit opens to 35° and the left one closes to 1°.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, 16f, 16f)]
    [InlineData(45f, 0f, 11f, 11f)]
    [InlineData(25f, 0.05f, 1f, 35f)]
    [InlineData(25f, -0.05f, 35f, 1f)]
    public void LimitsOpenTowardsACornerAndCloseAgainstIt(float speed, float curvature, float left, float right)
    {
        var limits = CurvatureSlideSteering.Evaluate(speed, curvature, 12f, 0f, 16f, 11f, 45f, 1f, 35f, 3.6f, 1.55f, 0.3f, 11f);
        Assert.Equal(left, limits.LeftLimitDegrees, 3);
        Assert.Equal(right, limits.RightLimitDegrees, 3);
    }

    [Theory]
    [InlineData(0f)]
    [InlineData(0.01f)]
    [InlineData(0.06f)]
    public void ShapingNeverTurnsBackAndBotsCanInvertIt(float curvature)
    {
        var model = CarController_V2.BotTurnModel(Rolling(curvature), Neutral, 1f, 1f);
        float before = 0f;
        for (float input = 0.05f; input <= 1f; input += 0.05f)
        {
            float shaped = CarController_V2.BotShape(input, model);
            // The output has to rise strictly, because a flat or falling stretch would leave the
            // inverse below with more than one answer.
            Assert.True(shaped > before);
            Assert.Equal(shaped, CarController_V2.BotShape(CarController_V2.BotInverseShape(shaped, model), model), 0.002f);
            before = shaped;
        }
    }

    [Theory]
    [InlineData(0f, 0f, 0f)]
    [InlineData(9f, 0.6f, 0f)]
    [InlineData(-6f, 0f, 0f)]
    [InlineData(8f, 0f, -12f)]
    public void AnAllocatedSteeringGivesTheDemandedAcceleration(float demand, float commitment, float slip)
    {
        var state = Rolling(0f) with { BodySlip = slip, Yaw = slip };
        var pad = new BotInputResponse { Commitment = commitment, SlewCommitment = commitment };
        var plan = CarController_V2.AllocateBotControl(state, Neutral, pad, demand, commitment, 0f, 1f, 10.5f, 45f, 0.02f);
        var next = CarController_V2.PredictStep(state, pad with { Steering = plan.Steering }, Neutral, 0f, 25f, 0f, 0.02f);
        Assert.False(plan.AuthorityLimited);
        // The state starts without sideways velocity, so the X reached after one step, divided by
        // the step, is the acceleration that the steering produced.
        Assert.Equal(demand, next.Velocity.X / 0.02f, 0.4f);
    }

    /// <summary>
    /// 60 is far more than a right limit of 6° can give, so the steering stays at full and the plan
    /// says that it was limited. A demand that is not a number gives no steering and is not
    /// reported as limited.
    /// </summary>
    [Theory]
    [InlineData(60f, true, 1f)]
    [InlineData(float.NaN, false, 0f)]
    public void ADemandThatCannotBeMetIsReported(float demand, bool limited, float steering)
    {
        var plan = CarController_V2.AllocateBotControl(
            Rolling(0f) with { RightLimit = 6f }, Neutral, default, demand, 1f, 0f, 1f, 10.5f, 45f, 0.02f);
        Assert.Equal((limited, steering, 0f), (plan.AuthorityLimited, plan.Steering, plan.Commitment));
    }

    /// <summary>
    /// From 0.06 to 0.07 the force grows by 2600, and a NaN limit with 0.01 of compression also
    /// gives 2600, just as a limit of 0 would. A metre of compression shows the cap at 30000.
    /// </summary>
    [Theory]
    [InlineData(0.02f, 0.06f, 0f)]
    [InlineData(0.06f, 0.06f, 4900f)]
    [InlineData(0.07f, 0.06f, 7500f)]
    [InlineData(0.01f, float.NaN, 2600f)]
    [InlineData(1f, 0.2f, 30000f)]
    public void TheBumpStopStiffensTowardsItsLimit(float compression, float limit, float force) =>
        Assert.Equal(force, SuspensionTravelMath.CalculateBumpStopForce(compression, limit, 0f), 0.5f);

    [Fact]
    public void AWallThreatensOnlyACarThatHeadsForIt()
    {
        static AdaptiveDrivingAssistMath.WallAvoidanceResult At(float lateral, float drift) =>
            AdaptiveDrivingAssistMath.EvaluateWallAvoidance(
                lateral, drift, 0f, 20f, -3f, 3f, 0.35f, 0.95f, 42f, 1.4f, 0.045f, 0.22f, 0.4f, 0.9f);
        // Lateral 2 is no threat by itself, but drifting at 3 towards the wall at 3 calls for the
        // full correction of 0.9 the other way. At -2.8, only 0.2 from the wall, the car is
        // steered off even without drift.
        Assert.Equal(0f, At(2f, 0f).Threat01);
        Assert.Equal(-0.9f, At(2f, 3f).Correction, 3);
        Assert.Equal(0.45f, At(-2.8f, 0f).Correction, 3);
    }

    [Fact]
    public void TheIdealThumbGoesIntoTheCornerAndDownWhenTheSlideRunsAway()
    {
        var held = new ArcadeHandlingTarget.Sample(0.03f, 0.8f, 20f, 40f, 0f, 12f, 20f, 0f, 22f, 20f, default, false, DrivetrainLayout.RWD);
        var result = ArcadeHandlingTarget.Evaluate(held);
        Assert.True(result.IdealInput is { X: > 0.6f, Y: > 0f });
        Assert.Equal(-result.IdealInput.X, result.DirectionError);
        // Only the slip angle changes, so the downward thumb comes from the larger slide and not
        // from the corner.
        Assert.Equal(-0.9f, ArcadeHandlingTarget.Evaluate(held with { SlipAngleDeg = 45f }).IdealInput.Y, 3);
    }

    /// <summary>
    /// On a straight both limits are those of the table above at 25 m/s: 16 - 5 × 25 / 45 = 13.22.
    /// In a right-hand corner only the right one is widened.
    /// </summary>
    static CarController_V2.PredictionState Rolling(float curvature) =>
        new() { Velocity = new(0f, 0f, 25f), Curvature = curvature, LeftLimit = 13.22f, RightLimit = curvature > 0f ? 30f : 13.22f };

    static readonly CarController_V2.PredictionParameters Neutral = new()
    {
        Sensitivity = 1f, GripTurn = 1f, DriftTurn = 1f, Rotation = 1f, Handling = 1f, Surface = 1f, MaxAngle = 60f, AngleGain = 1f,
        BodyGain = 1.2f, EntryThreshold = 0.45f, EntryResponse = 1f, ExitResponse = 1f, SteeringResponse = 1f, GripStability = 1f,
        DriftStability = 1f, SpeedLimit = 50f, YawResponseMultiplier = 1f, Grounded = true,
    };
}
