using static Vantor.Vehicle.CollisionSettings;

namespace Vantor.Vehicle;

/// <summary>
/// Corrects the velocities of all cars so that they end the step apart from each other and between the walls.
/// It never moves a car: an overlap is worked off at a bounded speed, which keeps every push gentle.
/// </summary>
public sealed partial class CarCollisionSolver
{
    public const int ProbeCount = 12;
    const int SpinBisections = 10;

    /// <summary>Points on the body box in half lengths forward and half widths to the left.</summary>
    static readonly Vector2[] WallProbes =
    [
        new(1f, 1f), new(1f, -1f), new(-1f, 1f), new(-1f, -1f),
        new(0.5f, 1f), new(0f, 1f), new(-0.5f, 1f),
        new(0.5f, -1f), new(0f, -1f), new(-0.5f, -1f),
        new(1f, 0f), new(-1f, 0f),
    ];

    public readonly CollisionBody[] Bodies = new CollisionBody[MaxBodies];
    public CollisionStepStats Stats;

    readonly float[] reach = new float[MaxBodies];

    public int BodyCount { get; private set; }

    public void BeginStep() => BodyCount = 0;

    /// <summary>Returns the body's index, or -1 when the solver is full.</summary>
    public int AddBody(in CollisionBody body, WallSample[] bodyWalls)
    {
        if (BodyCount == MaxBodies) return -1;
        int index = BodyCount++;
        Bodies[index] = body;
        Bodies[index].HasWalls = body.HasWalls && bodyWalls != null;
        if (Bodies[index].HasWalls) bodyWalls.AsSpan(0, ProbeCount).CopyTo(WallsOf(index));
        return index;
    }

    public void Solve(float dt)
    {
        Stats = new() { Bodies = BodyCount, MinWallGap = float.PositiveInfinity, MinPairGap = float.PositiveInfinity };
        pairCount = 0;
        if (dt <= 0f) return;

        // Spins come first, so that no nose or tail swings through what the linear pushes cannot clear.
        for (int i = 0; i < BodyCount; i++) ResetBody(i);
        for (int i = 0; i < BodyCount; i++) LimitWallSpin(i, dt);
        FindPairs(dt);
        for (int i = 0; i < BodyCount; i++) PrepareWalls(i, dt);

        for (int iteration = 0; iteration < SolverIterations; iteration++)
        {
            bool moved = false;
            for (int i = 0; i < pairCount; i++) moved |= SolvePair(ref pairs[i]);
            for (int i = 0; i < BodyCount; i++) moved |= SolveWalls(i);
            if (!moved) break;
        }
        Publish(dt);
    }

    public static void Heading(float yaw, out Vector2 forward, out Vector2 left)
    {
        var (sin, cos) = MathF.SinCos(yaw);
        forward = new(cos, sin);
        left = new(-sin, cos);
    }

    /// <summary>Where a probe lies once the body has turned by <paramref name="turn"/> radians.</summary>
    public static Vector2 ProbeAt(in CollisionBody body, int k, float turn) => new Hull(body, turn)[k];

    public static Vector2 Probe(in CollisionBody body, int k, float dt) => ProbeAt(body, k, body.YawRate * dt);

    void ResetBody(int index)
    {
        ref var body = ref Bodies[index];
        body.LinearChanged = body.YawChanged = body.WallPushed = false;
        body.SolvedVelocity = body.InputVelocity = body.Velocity;
        body.SolvedYawRate = body.YawRate;
        body.WallGap = float.PositiveInfinity;
        body.WallNormal = body.ContactNormal = Vector2.Zero;
        body.WallPoint = body.Com;
        body.ContactBody = -1;
        body.ContactImpulse = 0f;
        reach[index] = body.HullOffset.Length() + new Vector2(body.HalfLength, body.HalfWidth).Length();
    }

    void Publish(float dt)
    {
        for (int i = 0; i < BodyCount; i++)
        {
            ref var body = ref Bodies[i];
            body.LinearChanged = Vector2.DistanceSquared(body.SolvedVelocity, body.InputVelocity) > 1e-12f;
            if (body.WallPushed) Stats.WallPushes++;
            if (body.HasWalls) PublishNearestWall(i, dt);
        }
        PublishPairs();
    }

    /// <summary>What is left of an overlap (a negative gap) at the end of the step.</summary>
    static float EndOverlap(float gap, float stiffness, float dt) =>
        gap >= 0f ? 0f : gap + MathF.Min(dt * MaxRecoverySpeed, -gap * stiffness);

    /// <summary>The depth that a swing may reach: the usual budget, or what remains of a deeper overlap that is being worked off.</summary>
    static float SwingBudget(float overlap, float stiffness, float dt) =>
        MathF.Max(SwingOverlapBudget, -EndOverlap(-overlap, stiffness, dt));

    /// <summary>The probes of a body at one heading.</summary>
    internal readonly struct Hull
    {
        readonly Vector2 centre, along, across;

        public Hull(in CollisionBody body, float turn)
        {
            Heading(body.Yaw + turn, out var forward, out var left);
            centre = body.Com + forward * body.HullOffset.X + left * body.HullOffset.Y;
            along = forward * body.HalfLength;
            across = left * body.HalfWidth;
        }

        public Vector2 this[int probe] => centre + along * WallProbes[probe].X + across * WallProbes[probe].Y;
    }
}
