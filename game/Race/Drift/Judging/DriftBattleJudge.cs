using Vantor.AI;
using Vantor.Track;
using static Vantor.Engine.Maths;

namespace Vantor.Race;

/// <summary>
/// The referee of one car's run through one stretch: when it begins, ends or is void, how its slides are linked, and what it is worth
/// out of 100. The points that decide a battle are not made here.
/// </summary>
public sealed partial class DriftBattleJudge
{
    const float StoppedSpeed = 2f, StoppedSeconds = 4f, WrongWayMetres = 25f, MaxCreditStep = 8f;
    const float MinSlideSpeed = 7f, HoldAngle = 9f, LinkMinSpeedRatio = 0.55f, LinkReferenceCap = 25f, PaceReferenceCap = 45f;
    const float CornerCore = 0.2f;
    const int MostEvents = 12;

    /// <summary>The middle of a corner, where the slide must point into it.</summary>
    readonly record struct Core(float Start, float End, int Direction);

    readonly List<Core> cores = [];
    readonly List<DriftBattleEvent> events = new(MostEvents);
    RaceTrackData trackData;
    float halfWidth, lastDistance, lastAngle, stoppedTime;

    public DriftBattleRunState State { get; private set; }
    public bool Active => State == DriftBattleRunState.Running;

    /// <summary>Why the run is void; empty while it is not.</summary>
    public string InvalidReason { get; private set; } = "";

    public float JudgedStart { get; private set; }
    public float JudgedEnd { get; private set; }
    public float Length => MathF.Max(1f, JudgedEnd - JudgedStart);
    public float Distance { get; private set; }
    public float Clock { get; private set; }
    public float Progress01 => Clamp01((Distance - JudgedStart) / Length);

    /// <summary>The newest calls, the oldest first.</summary>
    public IReadOnlyList<DriftBattleEvent> Events => events;
    public DriftBattleEvent LastEvent => events.Count > 0 ? events[^1] : default;

    /// <summary>Rises with every call.</summary>
    public int EventSerial { get; private set; }

    public float LiveSignedAngle { get; private set; }
    public float LiveSpeedRatio { get; private set; }
    public float LiveLateral { get; private set; }

    public void Configure(
        DriftBattleSectionDefinition section, IReadOnlyList<CornerAnalyzer.CornerInfo> corners, RaceTrackData data, float roadHalfWidth)
    {
        trackData = data;
        halfWidth = roadHalfWidth;
        JudgedStart = section.judgedStart;
        JudgedEnd = section.judgedEnd;
        cores.Clear();
        int end = Math.Min(corners.Count, section.firstCornerIndex + section.cornerCount);
        for (int i = section.firstCornerIndex; i < end; i++)
        {
            float trim = CornerCore * (corners[i].exitDistance - corners[i].entryDistance);
            cores.Add(new Core(corners[i].entryDistance + trim, corners[i].exitDistance - trim, corners[i].direction < 0 ? -1 : 1));
        }
        trace = new float[CeilToInt(Length / TraceStep) + 2];
        Reset();
    }

    public void Reset()
    {
        events.Clear();
        InvalidReason = "";
        EventSerial = 0;
        State = DriftBattleRunState.Waiting;
        LiveSignedAngle = LiveSpeedRatio = LiveLateral = 0f;
        Clock = stoppedTime = 0f;
        ResetLink();
        ResetFaults();
        ResetQuality();
    }

    public void Tick(in DriftBattleFrame frame)
    {
        Distance = frame.Distance;
        Clock += frame.Dt;
        if (State is DriftBattleRunState.Finished or DriftBattleRunState.Invalid || cores.Count == 0) return;
        if (State == DriftBattleRunState.Waiting)
        {
            lastDistance = frame.Distance;
            if (frame.Distance < JudgedStart) return;
            State = DriftBattleRunState.Running;
            lastDistance = JudgedStart;
            lastAngle = frame.BodyAngle;
        }

        Credit(MathF.Min(frame.Distance, JudgedEnd), frame);
        if (frame.Distance >= JudgedEnd)
        {
            EndSequence();
            FillTrace(Length);
            State = DriftBattleRunState.Finished;
            return;
        }
        stoppedTime = frame.SpeedMs < StoppedSpeed ? stoppedTime + frame.Dt : 0f;
        if (stoppedTime > StoppedSeconds) Void("STOPPED");
        else if (frame.Distance < lastDistance - WrongWayMetres) Void("WRONG WAY");
    }

    void Void(string reason) => (State, InvalidReason) = (DriftBattleRunState.Invalid, reason);

    void Credit(float distance, in DriftBattleFrame frame)
    {
        float metres = Clamp(distance - lastDistance, 0f, MaxCreditStep);
        lastDistance = MathF.Max(lastDistance, distance);
        float angleRate = frame.Dt > 0f ? MathF.Abs(frame.BodyAngle - lastAngle) / frame.Dt : 0f;
        lastAngle = frame.BodyAngle;

        float allowed = trackData?.AllowedSpeedAt(distance) ?? PaceReferenceCap;
        float paceRatio = frame.SpeedMs / Clamp(allowed, 1f, PaceReferenceCap);
        float linkRatio = frame.SpeedMs / Clamp(allowed, 1f, LinkReferenceCap);
        var step = new Step(metres, frame.Dt, angleRate, MathF.Abs(frame.BodyAngle), frame.BodyAngle >= 0f ? 1 : -1,
            frame.SpeedMs, Usable: frame.SpeedMs >= MinSlideSpeed && linkRatio >= LinkMinSpeedRatio, CoreAt(distance));

        CreditQuality(step, linkRatio, paceRatio);
        StepLink(step);
        WatchFaults(step, frame);
        LiveSignedAngle = frame.BodyAngle;
        LiveSpeedRatio = paceRatio;
        LiveLateral = frame.Lateral;
        FillTrace(Clamp(distance - JudgedStart, 0f, Length));
    }

    /// <returns>The direction of the corner whose core a distance lies in, or 0.</returns>
    int CoreAt(float distance)
    {
        foreach (Core core in cores)
            if (distance >= core.Start && distance <= core.End) return core.Direction;
        return 0;
    }

    /// <summary>It names no figure: the 100 are shown nowhere, and beside the points that decide a battle it would read as one of those.</summary>
    void Call(string text)
    {
        if (events.Count == MostEvents) events.RemoveAt(0);
        events.Add(new DriftBattleEvent(text, Clock));
        EventSerial++;
    }

    /// <param name="Metres">Of road credited.</param>
    /// <param name="AngleRate">Degrees a second by which the body turned against its path.</param>
    /// <param name="Usable">Fast enough for a slide to count.</param>
    /// <param name="Core">The direction of the corner whose core this is, or 0.</param>
    readonly record struct Step(float Metres, float Dt, float AngleRate, float Angle, int Direction, float Speed, bool Usable, int Core)
    {
        public bool Holding => Usable && Angle is >= HoldAngle and < SpinAngle && (Core == 0 || Core == Direction);
    }
}
