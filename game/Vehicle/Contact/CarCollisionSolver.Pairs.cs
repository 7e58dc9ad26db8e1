/*
 * Finds the pairs of cars that could meet within a step and pushes them apart along one normal per
 * pair. FindPairs first slows spins that would swing two outlines too deep into each other, then
 * turns the remaining gap into a least parting speed. SolvePair corrects the solved velocities
 * towards that speed and can be repeated, since each pair remembers its push so far. PublishPairs
 * then reports the strongest push on each body. FindPairs appends at pairCount, so the count must
 * be 0 before it starts.
 */
using static Vantor.Vehicle.CollisionSettings;

namespace Vantor.Vehicle;

// Keeps cars apart. All weigh the same here, so no car can bully another by its mass.
public sealed partial class CarCollisionSolver
{
    struct PairContact
    {
        public int I, J;
        public Vector2 Normal;  // from I towards J
        public float Target;    // the least speed at which the two must part
        public float Lambda;    // the push so far, m/s
    }

    const float StillYawRate = 1e-4f;

    /// <summary>
    /// Room for each pair once: n bodies make n * (n - 1) / 2 pairs.
    /// </summary>
    readonly PairContact[] pairs = new PairContact[MaxBodies * (MaxBodies - 1) / 2];
    int pairCount;

    /// <summary>
    /// Group 0 touches nobody, and the height window keeps cars on different levels apart.
    /// </summary>
    static bool CanTouch(in CollisionBody a, in CollisionBody b) =>
        a.PeerGroup != 0 && a.PeerGroup == b.PeerGroup && MathF.Abs(a.Height - b.Height) <= PairHeightWindow;

    void FindPairs(float dt)
    {
        // A push can hand any closing speed of the pack on to any pair.
        float fastestClosing = 0f;
        for (int i = 0; i < BodyCount; i++)
            for (int j = i + 1; j < BodyCount; j++)
                if (CanTouch(Bodies[i], Bodies[j]))
                    fastestClosing = MathF.Max(fastestClosing, Vector2.Distance(Bodies[i].Velocity, Bodies[j].Velocity));

        // A second pass, because the margin of even the first pair needs the fastest closing speed
        // of all.
        for (int i = 0; i < BodyCount; i++)
            for (int j = i + 1; j < BodyCount; j++)
                if (CanTouch(Bodies[i], Bodies[j])) TryPair(i, j, fastestClosing, dt);
        Stats.Pairs = pairCount;
    }

    void TryPair(int i, int j, float fastestClosing, float dt)
    {
        ref CollisionBody a = ref Bodies[i], b = ref Bodies[j];
        // With a fastest closing of 10 m/s, an own difference of 2 m/s and a step of 0.02 s, this
        // is 0.24 m plus EngageMargin.
        float margin = (fastestClosing + Vector2.Distance(a.Velocity, b.Velocity)) * dt + EngageMargin;
        float swing = (reach[i] * MathF.Abs(a.YawRate) + reach[j] * MathF.Abs(b.YawRate)) * dt;
        if (Vector2.Distance(a.Com, b.Com) - reach[i] - reach[j] - swing > margin) return;

        // The order matters: the present gap sets the spin budget, and the gap after the turn must
        // be taken with the spins already slowed.
        float gapNow = GapAfterSpin(a, b, 0f, out _);
        float granted = LimitPairSpin(ref a, ref b, gapNow, dt);
        float gap = GapAfterSpin(a, b, dt, out var direction) - CarSlop;
        Stats.MinPairGap = MathF.Min(Stats.MinPairGap, gapNow);
        if (gap > margin) return;

        // Allowed is a signed end gap, negative for an overlap. With allowed 0, a gap of 0.1 m and
        // a step of 0.02 s the target is -5, so the two may still close at 5 m/s.
        float allowed = MathF.Min(EndOverlap(gapNow - CarSlop, CarRecoveryStiffness, dt), -granted);
        pairs[pairCount++] = new() { I = i, J = j, Normal = PairNormal(direction, b.Com - a.Com), Target = (allowed - gap) / dt };
    }

    static Vector2 PairNormal(Vector2 gapDirection, Vector2 betweenCentres)
    {
        // Where the cores cross, the gap has no direction. The centres then decide, and a fixed
        // axis if these coincide too, so the normal always has length 1.
        if (gapDirection.LengthSquared() > 1e-8f) return Vector2.Normalize(gapDirection);
        return betweenCentres.LengthSquared() > 1e-8f ? Vector2.Normalize(betweenCentres) : Vector2.UnitX;
    }

    static float GapAfterSpin(in CollisionBody a, in CollisionBody b, float seconds, out Vector2 direction) =>
        new Capsule(a, a.SolvedYawRate * seconds).GapTo(new Capsule(b, b.SolvedYawRate * seconds), out direction);

    static float OverlapAfterSpin(in CollisionBody a, in CollisionBody b, float seconds) =>
        MathF.Max(0f, CarSlop - GapAfterSpin(a, b, seconds, out _));

    /// <summary>Slows both spins until they fit the overlap budget, and returns the overlap granted to them.</summary>
    static float LimitPairSpin(ref CollisionBody a, ref CollisionBody b, float gapNow, float dt)
    {
        if (MathF.Abs(a.SolvedYawRate) < StillYawRate && MathF.Abs(b.SolvedYawRate) < StillYawRate) return 0f;

        float budget = SwingBudget(MathF.Max(0f, CarSlop - gapNow), CarRecoveryStiffness, dt);
        float allowed = budget + SwingPushSpeed * dt;
        float overlap = OverlapAfterSpin(a, b, dt);
        // Only the budget is granted. Overlap beyond it, up to SwingPushSpeed * dt, is left for
        // the target speed to push out.
        if (overlap <= allowed) return MathF.Min(budget, overlap);

        float share = 0f, stride = 0.5f;
        // Bisects for the share of spin to keep and adds only strides that passed the test. If 0.6
        // were the limit, 0.5 passes, 0.75 and 0.625 fail, and 0.5625 passes.
        for (int i = 0; i < SpinBisections; i++, stride *= 0.5f)
            if (OverlapAfterSpin(a, b, (share + stride) * dt) <= allowed) share += stride;
        SlowSpin(ref a, share);
        SlowSpin(ref b, share);
        return MathF.Min(budget, OverlapAfterSpin(a, b, dt));
    }

    static void SlowSpin(ref CollisionBody body, float share)
    {
        if (body.SolvedYawRate == 0f) return;
        body.SolvedYawRate *= share;
        body.YawChanged = true;
    }

    bool SolvePair(ref PairContact pair)
    {
        ref CollisionBody a = ref Bodies[pair.I], b = ref Bodies[pair.J];
        float parting = Vector2.Dot(b.SolvedVelocity - a.SolvedVelocity, pair.Normal);
        // The total push is clamped, not the single correction, so a later round can take back an
        // earlier push but never pull. With target 1, parting -3 and no push yet, lambda is 4;
        // each car changes by 2 and they part at 1.
        float lambda = MathF.Max(0f, pair.Lambda + pair.Target - parting);
        if (lambda == pair.Lambda) return false;

        Vector2 push = pair.Normal * ((lambda - pair.Lambda) * 0.5f);
        pair.Lambda = lambda;
        a.SolvedVelocity -= push;
        b.SolvedVelocity += push;
        return true;
    }

    void PublishPairs()
    {
        foreach (ref var pair in pairs.AsSpan(0, pairCount))
        {
            if (pair.Lambda <= 0f) continue;
            Stats.PairContacts++;
            // Each normal points the way that body was pushed, and half of lambda is its own
            // change of speed.
            KeepStrongest(ref Bodies[pair.I], pair.J, -pair.Normal, pair.Lambda * 0.5f);
            KeepStrongest(ref Bodies[pair.J], pair.I, pair.Normal, pair.Lambda * 0.5f);
        }
    }

    static void KeepStrongest(ref CollisionBody body, int other, Vector2 normal, float push)
    {
        if (push <= body.ContactImpulse) return;
        body.ContactBody = other;
        body.ContactNormal = normal;
        body.ContactImpulse = push;
    }
}
