using Vantor.Vehicle;
using static Vantor.Vehicle.CarController_V2;

namespace Vantor.AI;

public enum PlanKind : byte { Nominal, MoreAngle, LessAngle, Recovery }

/// <summary>How a driver departs from the intended line, commitment and speed for the next second.</summary>
public readonly record struct ManeuverPlan(float LineBias, float CommitBias, float SpeedScale, PlanKind Kind, bool SkipFeint)
{
    public static ManeuverPlan Neutral => new(0f, 0f, 1f, PlanKind.Nominal, false);

    public bool IsRecovery => Kind == PlanKind.Recovery;
}

/// <summary>Whatever holds still while a plan is rolled out.</summary>
public struct SolveContext
{
    public PredictionParameters Parameters;
    public SteerInputProfile Profile;
    public PredictiveDriftProfile Settings;
    public DriftSchedule Schedule;
    public float PadRate, PadSmoothing, Dt;
    public int Steps;
    public float HalfWidth, HalfLength;

    /// <summary>The target line is the racing line, scaled, plus the bias, and keeps the margin from the edges.</summary>
    public float LineScale, LineBias, LineMargin;

    /// <summary>Metres by which traffic and mistakes move that line. On a straight they may take it nearer to the edges.</summary>
    public float Detour, StraightMargin;

    /// <summary>Where other cars leave room, in metres right of the centre.</summary>
    public float LaneFrom, LaneTo;

    /// <summary>Beside another car there is no room to slide.</summary>
    public bool KeepsLane;

    /// <summary>By choice: beside another car, or out of its way.</summary>
    public bool IsShortOfRoom;

    /// <summary>As the story wants it.</summary>
    public bool ScrapesOnPurpose;

    /// <summary>How eagerly he is drawn to his lane there, in rad/s.</summary>
    public float LaneFrequency;
    public float HandRate, TransitionHandRate, Pace, LookAheadScale;

    /// <summary>Metres of road over which the bend ahead is read.</summary>
    public float FarWindow, NearWindow;
}

/// <summary>A car and its driver at one moment, real or predicted.</summary>
public struct RolloutState
{
    public PredictionState Car;
    public BotInputResponse Input;
    public HeadingFilter Heading;
    public BotControlSolution Solution;
    public int Cursor;
    public float SmoothedDemand, TargetLine;
}

/// <summary>What came of driving a plan in thought.</summary>
public struct RolloutResult
{
    /// <summary>The least margin to the edges in metres, and the time spent beyond it, weighted by depth.</summary>
    public float Clearance, Violation;
    public float Cost, BandedError;

    /// <summary>The share of slip that was missing: of what was asked, and of what the car could have given.</summary>
    public float SlipDeficit, ReachableDeficit;
    public float AttainableSlip;
    public bool Safe, PreservesManeuver;
}
