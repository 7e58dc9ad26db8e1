/*
 * Holds each body's probes between the walls sampled for them. LimitWallSpin comes first, as it
 * settles the yaw rate and the overlap granted to the swing. PrepareWalls then turns the room at
 * each probe into speed limits, and SolveWalls, which can be repeated, fits the sideways speed
 * between them. PublishNearestWall reads the same limits back as distances. The arrays per probe
 * are flat, with ProbeCount entries for each body in turn.
 */
using static Vantor.Vehicle.CollisionSettings;

namespace Vantor.Vehicle;

// Keeps the twelve probes of every body between the wall lines.
public sealed partial class CarCollisionSolver
{
    readonly WallSample[] walls = new WallSample[MaxBodies * ProbeCount];

    // For each probe: the greatest speed towards that wall that still ends inside it.
    readonly float[] roomLeft = new float[MaxBodies * ProbeCount], roomRight = new float[MaxBodies * ProbeCount];
    readonly Vector2[] wallAxis = new Vector2[MaxBodies];
    readonly float[] allowedOverlap = new float[MaxBodies], swingOverlap = new float[MaxBodies], roadTurn = new float[MaxBodies];

    Span<WallSample> WallsOf(int index) => walls.AsSpan(index * ProbeCount, ProbeCount);

    /// <summary>
    /// The sum is not normalized; its callers need only the direction.
    /// </summary>
    Vector2 SumOfRoadRights(int index)
    {
        var sum = Vector2.Zero;
        foreach (ref var wall in WallsOf(index)) sum += wall.RoadRight;
        return sum;
    }

    /// <summary>Slows the part of a body's spin that goes beyond following the road, when it would swing too deep into a wall.</summary>
    void LimitWallSpin(int index, float dt)
    {
        ref var body = ref Bodies[index];
        swingOverlap[index] = roadTurn[index] = 0f;
        if (!body.HasWalls) return;

        roadTurn[index] = TurnBetween(body.RoadRightNow, SumOfRoadRights(index));
        // Following a bend is free; only the rest counts as the body's own turn. At 1 rad/s over
        // 0.02 s on a road that turns 0.015 rad, 0.005 rad is left.
        float ownTurn = body.YawRate * dt - roadTurn[index];
        float excess = MathF.Abs(ownTurn);
        if (excess < 1e-5f) return;
        // Too far away for the swing and the travel together to reach a wall. A gap of NaN fails
        // this comparison and so goes on to the full test.
        if (body.StartWallGap > excess * reach[index] + body.Velocity.Length() * dt + EngageMargin) return;

        float overlap = body.StartWallGap < 0f ? -body.StartWallGap : 0f;
        float budget = SwingBudget(overlap, WallRecoveryStiffness, dt);
        float push = MathF.Max(excess / dt * body.PivotBack, SwingPushSpeed) * dt;
        // Intrusion is counted on top of the present overlap, which has already used part of the
        // budget. Budget 0.05, overlap 0.02 and push 0.01 allow 0.04 more.
        float allowed = budget - overlap + push;
        float share = 1f;
        if (WallSpinIntrusion(index, ownTurn, dt) > allowed)
        {
            share = 0f;
            float stride = 0.5f;
            for (int i = 0; i < SpinBisections; i++, stride *= 0.5f)
                if (WallSpinIntrusion(index, ownTurn * (share + stride), dt) <= allowed) share += stride;
            body.YawChanged = true;
            // The road's turn is kept whole and only the own turn shrinks. With the turns 0.015
            // and 0.005, a share of 0.5 gives 0.0175 / 0.02 = 0.875 rad/s.
            body.SolvedYawRate = (roadTurn[index] + share * ownTurn) / dt;
        }
        // The push is left out of what is granted, so SolveWalls has to move the body out by that
        // part.
        swingOverlap[index] = Math.Clamp(overlap + WallSpinIntrusion(index, ownTurn * share, dt), 0f, budget);
    }

    static float TurnBetween(Vector2 from, Vector2 to)
    {
        // A missing or cancelled direction counts as no turn. Otherwise the signed angle does not
        // depend on the lengths, so an unnormalized sum will do.
        if (from.LengthSquared() <= 0.5f || to.LengthSquared() <= 1e-6f) return 0f;
        return MathF.Atan2(from.X * to.Y - from.Y * to.X, Vector2.Dot(from, to));
    }

    /// <summary>How much deeper any probe ends in a wall when the body adds its own turn to the road's.</summary>
    float WallSpinIntrusion(int index, float ownTurn, float dt)
    {
        ref var body = ref Bodies[index];
        // Both hulls get the same travel, so the difference at each probe comes from the own turn
        // alone.
        var following = new Hull(body, roadTurn[index]);
        var spinning = new Hull(body, roadTurn[index] + ownTurn);
        Vector2 travel = body.Velocity * dt;
        var samples = WallsOf(index);
        float intrusion = 0f;
        for (int k = 0; k < ProbeCount; k++)
            intrusion = MathF.Max(intrusion, samples[k].Penetration(spinning[k] + travel) - samples[k].Penetration(following[k] + travel));
        return intrusion;
    }

    void PrepareWalls(int index, float dt)
    {
        ref var body = ref Bodies[index];
        if (!body.HasWalls) return;

        int first = index * ProbeCount;
        Vector2 sum = SumOfRoadRights(index);
        // Road directions that cancel out leave no usable sum; the first probe's direction then
        // serves as the axis.
        wallAxis[index] = sum.LengthSquared() > 1e-6f ? Vector2.Normalize(sum) : walls[first].RoadRight;

        var hull = new Hull(body, body.SolvedYawRate * dt);
        float smallestRoom = float.PositiveInfinity;
        for (int k = first; k < first + ProbeCount; k++)
        {
            float lateral = walls[k].Lateral(hull[k - first]);
            roomRight[k] = walls[k].RightWall - lateral;
            roomLeft[k] = lateral - walls[k].LeftWall;
            smallestRoom = MathF.Min(smallestRoom, MathF.Min(roomLeft[k], roomRight[k]));
        }

        // NaN means that no starting gap is known; the smallest room after the spin takes its
        // place.
        float startGap = float.IsNaN(body.StartWallGap) ? smallestRoom : body.StartWallGap;
        float allowed = allowedOverlap[index] = MathF.Min(EndOverlap(startGap, WallRecoveryStiffness, dt), -swingOverlap[index]);
        for (int k = first; k < first + ProbeCount; k++)
        {
            // Allowed is zero or negative here, so subtracting it widens the limit. Room 0.06,
            // allowed -0.01 and a step of 0.02 s give 3.5 m/s.
            roomRight[k] = (roomRight[k] - allowed) / dt;
            roomLeft[k] = (roomLeft[k] - allowed) / dt;
        }
    }

    /// <summary>Changes only the speed across the road, so a wall steers a car without braking it.</summary>
    bool SolveWalls(int index)
    {
        ref var body = ref Bodies[index];
        if (!body.HasWalls) return false;

        Vector2 axis = wallAxis[index];
        float across = Vector2.Dot(body.SolvedVelocity, axis);
        Vector2 along = body.SolvedVelocity - axis * across;
        float least = float.NegativeInfinity, most = float.PositiveInfinity;
        for (int k = index * ProbeCount; k < (index + 1) * ProbeCount; k++)
        {
            // On a bend, the speed along the body's axis also drifts towards some probes' walls.
            // With a limit of 3.5, a drift of 0.5 and a leverage of 1, 3 m/s is left across.
            float drift = Vector2.Dot(along, walls[k].RoadRight);
            // The floor keeps the division bounded where a probe's road lies more than 60 degrees
            // off the axis.
            float leverage = MathF.Max(0.5f, Vector2.Dot(axis, walls[k].RoadRight));
            least = MathF.Max(least, (-roomLeft[k] - drift) / leverage);
            most = MathF.Min(most, (roomRight[k] - drift) / leverage);
        }

        // Where the limits contradict each other, as in a gap too narrow for the body, the middle
        // shares the error between both walls: least 2 and most -1 give 0.5.
        float solved = least > most ? (least + most) * 0.5f : Math.Clamp(across, least, most);
        if (solved == across) return false;
        body.WallPushed = true;
        body.SolvedVelocity = along + axis * solved;
        return true;
    }

    void PublishNearestWall(int index, float dt)
    {
        ref var body = ref Bodies[index];
        var hull = new Hull(body, body.SolvedYawRate * dt);
        int first = index * ProbeCount;
        for (int k = first; k < first + ProbeCount; k++)
        {
            float across = Vector2.Dot(body.SolvedVelocity, walls[k].RoadRight);
            // Undoes the conversion in PrepareWalls, which must have run for this body. A limit of
            // 3.5, 3 m/s across and allowed -0.01 give 0.5 * 0.02 - 0.01 = 0, the same as 0.06 - 3
            // * 0.02.
            float right = (roomRight[k] - across) * dt + allowedOverlap[index];
            float left = (roomLeft[k] + across) * dt + allowedOverlap[index];
            if (MathF.Min(right, left) >= body.WallGap) continue;
            body.WallGap = MathF.Min(right, left);
            // The normal points away from the nearer wall: more room on the right means that the
            // left wall is the near one.
            body.WallNormal = right > left ? walls[k].RoadRight : -walls[k].RoadRight;
            body.WallPoint = hull[k - first] + body.SolvedVelocity * dt;
        }
        Stats.MinWallGap = MathF.Min(Stats.MinWallGap, body.WallGap);
    }
}
