using Vantor.Car;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Race;

/// <summary>
/// One car's pass through the zones of a stretch. Its tail is tested in the outer ones and its nose in the inner ones, and each zone is
/// graded when it is left: 0 a miss, 1 close, 2 good, 3 great.
/// </summary>
public sealed class DriftBattleZones(DriftBattleZoneLayout layout)
{
    const float MinDriftAngle = 15f, HoldShare = 0.3f, GoodMultiplier = 1.5f, GreatMultiplier = 2f;
    const float ApproachMetres = 8f, LongestStep = 5f, FrontShare = 0.6f;

    /// <summary>By grade.</summary>
    public static readonly int[] Bonus = [0, 100, 300, 500];

    /// <summary>By grade.</summary>
    public static readonly Color32[] GradeColours =
        [new(255, 255, 255, 255), new(255, 82, 72, 255), new(255, 150, 40, 255), new(80, 235, 120, 255)];

    readonly int[] grades = new int[layout?.Count ?? 0];
    readonly float[] leaveTimes = new float[layout?.Count ?? 0];

    /// <summary>By grade: the metres held in the current zone at that grade or better.</summary>
    readonly float[] heldAtLeast = new float[4];

    float clock;
    float? lastRefDistance;
    bool armed;

    public DriftBattleZoneLayout Layout => layout;

    /// <summary>From the car's middle to the points that are tested.</summary>
    public float RearOffset { get; private set; } = -2.2f;
    public float FrontOffset { get; private set; } = 1.3f;

    /// <summary>The zones that were left so far.</summary>
    public int Completed { get; private set; }

    /// <summary>Those among them that were good or great.</summary>
    public int Hits { get; private set; }

    /// <summary>Rises with every zone left, and is never reset.</summary>
    public int LeaveSerial { get; private set; }
    public int LastGrade { get; private set; }
    public int LastZone { get; private set; } = -1;

    /// <summary>The zone that the tested point is in now, or -1.</summary>
    public int LiveZone { get; private set; } = -1;
    public int LiveGrade { get; private set; }

    public static float MultiplierFor(int grade) => grade >= 3 ? GreatMultiplier : grade == 2 ? GoodMultiplier : 1f;

    public void ConfigureCar(CarController_V2 car)
    {
        if (!car.IsAlive()) return;
        float halfLength = MathF.Max(1f, car.BodyHalfLength), sum = 0f;
        int ahead = 0;
        foreach (WheelController wheel in car.Wheels)
        {
            float along = car.Node.PointToLocal(wheel.Node.Position).Z * car.Node.Scale.Z;
            if (along <= 0f) continue;
            sum += along;
            ahead++;
        }
        (RearOffset, FrontOffset) = (-halfLength, ahead > 0 ? sum / ahead : FrontShare * halfLength);
    }

    public void Reset()
    {
        (armed, clock) = (false, 0f);
        Completed = Hits = LastGrade = LiveGrade = 0;
        LastZone = LiveZone = -1;
        ForgetHeld();
    }

    /// <summary>-1 for a zone that was not left yet.</summary>
    public int GradeOf(int zone) => zone >= 0 && zone < Completed ? grades[zone] : -1;

    public float LeaveTimeOf(int zone) => zone >= 0 && zone < Completed ? leaveTimes[zone] : float.MaxValue;

    /// <param name="yaw">The car's, relative to the road.</param>
    /// <param name="points">Take the bonuses and the multiplier.</param>
    /// <returns>The last zone left in this step, or -1.</returns>
    public int Tick(DriftBattleRunState state, bool scoring, float distance, float lateral, float yaw, float driftAngle, float dt,
        DriftBattlePoints? points)
    {
        (LiveZone, LiveGrade) = (-1, 0);
        int left = -1;
        if (state != DriftBattleRunState.Waiting && layout != null)
        {
            clock = armed ? clock + dt : 0f;
            armed = true;
            if (state == DriftBattleRunState.Running) left = Pass(scoring, distance, lateral, yaw * Deg2Rad, driftAngle, points);
        }
        points?.Multiplier = MultiplierFor(LiveGrade);
        return left;
    }

    int Pass(bool scoring, float distance, float lateral, float yaw, float driftAngle, DriftBattlePoints? points)
    {
        int left = -1;
        if (Completed >= layout.Count || distance < layout[Completed].Start - ApproachMetres) return left;
        while (Completed < layout.Count && distance + MathF.Cos(yaw) * Offset > layout[Completed].End) left = Leave(points);
        if (Completed >= layout.Count) return left;

        float along = distance + MathF.Cos(yaw) * Offset;
        if (along >= layout[Completed].Start)
        {
            bool sliding = scoring && MathF.Abs(driftAngle) >= MinDriftAngle;
            (LiveZone, LiveGrade) = (Completed, sliding ? layout.GradeAt(Completed, lateral + MathF.Sin(yaw) * Offset) : 0);
            float metres = lastRefDistance is { } last ? Clamp(along - last, 0f, LongestStep) : 0f;
            for (int grade = 1; grade <= LiveGrade; grade++) heldAtLeast[grade] += metres;
        }
        lastRefDistance = along;
        return left;
    }

    float Offset => layout[Completed].Inner ? FrontOffset : RearOffset;

    int Leave(DriftBattlePoints? points)
    {
        int zone = Completed, grade = 3;
        while (grade > 0 && heldAtLeast[grade] < HoldShare * layout[zone].Length) grade--;
        grades[zone] = grade;
        leaveTimes[zone] = clock;
        LastGrade = grade;
        LastZone = zone;
        if (grade >= 2) Hits++;
        points?.AddBonus(Bonus[grade]);
        LeaveSerial++;
        Completed++;
        ForgetHeld();
        return zone;
    }

    void ForgetHeld()
    {
        Array.Clear(heldAtLeast);
        lastRefDistance = null;
    }
}
