/*
 * Decides on every tick what the fixed array of leaf slots holds: first the wind's leaves, then
 * those of up to three lying piles, then those of one burst. Tick retires leaves that are done,
 * may launch a gust, clears the pile slots and lays the piles near the car again, or bursts one
 * that was driven through. Only then does it store the car's position and upload, because the
 * burst test needs the position of the tick before.
 */
namespace Vantor.Environment;

// Which leaves fly and which lie. Distances are raw, along the road as it was built.
public sealed partial class LeafWindController
{
    const float PilePitch = 100f, PileReach = 55f, PileRadius = 1.15f, PileRest = 0.008f;
    const float BurstGravity = 1.7f, BurstCooldown = 0.5f, BurstHeight = 0.12f, SlowestBurst = 2f, LongestStride = 30f;
    const float FarthestLeaf = 70f, Forever = float.MaxValue;
    const int LeavesAGust = 5;

    /// <summary>
    /// The downward part must stay negative, since Gust divides by it to find when a leaf lands.
    /// </summary>
    static readonly Vector3 WindVelocity = new(0.8f, -0.55f, 0.2f);

    /// <summary>Each stretch of 100 metres has one pile, until it has burst.</summary>
    bool[] consumed = [];

    int leafSeed;
    uint random = 6201635;
    float windTimer, cooldown, simTime;
    /// <summary>
    /// The car's position at the last tick; none when the way from there must not count as driven.
    /// </summary>
    Vector3? previous;

    public void Tick(float dt, Vector3 car, float distance, float speed, float effectDensity)
    {
        if (!dry || field == null || mesh == null) return;
        float density = Maths.Clamp01(effectDensity);
        draw.Enabled = density > 0f;
        if (density <= 0f)
        {
            previous = null;
            return;
        }
        windTimer -= dt;
        cooldown = Math.Max(0f, cooldown - dt);
        simTime += dt;

        foreach (ref var leaf in leaves.AsSpan())
        {
            float age = simTime - leaf.start;
            if (leaf.moving && (age >= leaf.end || Vector3.Distance(PositionAt(leaf, age), car) > FarthestLeaf)) leaf = default;
        }
        int flying = Math.Max(1, Maths.RoundToInt(WindCount * density));
        if (windTimer <= 0f) Gust(distance, flying, density);
        // Clears the wind slots beyond the density's share and all pile slots, but not the
        // burst's: at a density of 0.5, slots 30 to 83. It must precede LayPiles, which fills the
        // pile slots anew; a consumed pile disappears because it is not laid again.
        leaves.AsSpan(flying, BurstStart - flying).Clear();
        LayPiles(car, distance, speed);
        previous = car;
        Upload(car);
    }

    float Rand() => ScatterMeshBuilder.Rand01(ref random);

    void Gust(float distance, int slots, float density)
    {
        // At full density 0.5 to 1.4 seconds pass between gusts; the floor of 0.25 limits the wait
        // to 5.6.
        windTimer = (0.5f + 0.9f * Rand()) / Math.Max(density, 0.25f);
        float direction = road.DriveReversed ? -1f : 1f;
        int left = LeavesAGust;
        for (int slot = 0; slot < slots && left > 0; slot++)
        {
            if (leaves[slot].end > 0f) continue;
            // Between 8 and 35 ahead in the driving direction, wrapped at the road's end. If no
            // leaves blow there, the slot stays free and the next one tries another spot.
            if (!field.TryFrame(Maths.Repeat(distance + direction * (8f + 27f * Rand()), field.Length), out var frame)) continue;
            float lateral = Maths.Clamp(10f * Rand() - 5f, -frame.halfLeft, frame.halfRight);
            float ground = frame.SurfaceY(lateral), height = ground + 2f + 3f * Rand();
            // From 2 above the road the fall takes 1.98 / 0.55 = 3.6 seconds, so a leaf ends
            // before it sinks into the asphalt.
            float lifetime = Math.Min(2.5f + 1.5f * Rand(), (height - ground - 0.02f) / -WindVelocity.Y);
            leaves[slot] = new Leaf
            {
                position = (frame.centre + frame.right * lateral) with { Y = height },
                velocity = WindVelocity,
                start = simTime,
                end = lifetime,
                phase = Maths.Tau * Rand(),
                moving = true,
            };
            left--;
        }
    }

    void LayPiles(Vector3 car, float distance, float speed)
    {
        // Three cells are enough, as piles lie 25 to 75 into their cell: at distance 230 cells 0
        // to 2 are tried, and cell 3 begins its piles at 325, out of reach.
        int first = Maths.FloorToInt((distance - 1.5f * PilePitch) / PilePitch);
        for (int site = 0; site < PileSites; site++)
        {
            int cell = first + site;
            if (cell < 0 || cell >= consumed.Length || consumed[cell]) continue;
            // Seeded by the cell, so that each tick finds the same station, side and leaves.
            // Changing the order of the draws moves the piles.
            uint chance = ScatterMeshBuilder.Hash((uint)leafSeed, (uint)cell);
            float station = PilePitch * cell + 25f + 50f * ScatterMeshBuilder.Rand01(ref chance);
            if (Math.Abs(station - distance) > PileReach || station >= field.Length || !field.TryFrame(station, out var frame)) continue;

            float lateral = ScatterMeshBuilder.Rand01(ref chance) < 0.5f ? -frame.halfLeft / 2f : frame.halfRight / 2f;
            var pile = (frame.centre + frame.right * lateral) with { Y = frame.SurfaceY(lateral) + PileRest };
            if (DrivenThrough(pile, car, speed)) Burst(cell, pile, car, speed);
            else LayPile(WindCount + PileLeaves * site, pile, frame, ref chance);
        }
    }

    /// <summary>
    /// Tests the whole way since the last tick, as a car that covers 6 in a tick could skip a
    /// radius of 1.15. Longer strides than 30 are taken for jumps.
    /// </summary>
    bool DrivenThrough(Vector3 pile, Vector3 car, float speed) =>
        previous is { } before && Vector3.Distance(before, car) < LongestStride && speed > SlowestBurst && cooldown <= 0f
            && SegmentDistance(pile, before, car) < PileRadius;

    /// <summary>Seen from above.</summary>
    static float SegmentDistance(Vector3 point, Vector3 a, Vector3 b)
    {
        Vector2 run = (b - a).XZ, offset = (point - a).XZ;
        // A car that hardly moved is measured from a, which avoids a division by zero.
        float along = run.LengthSquared() > 0.001f ? Maths.Clamp01(Vector2.Dot(offset, run) / run.LengthSquared()) : 0f;
        return (offset - run * along).Length();
    }

    void LayPile(int slot, Vector3 pile, in LeafWindFrame frame, ref uint chance)
    {
        for (int leaf = 0; leaf < PileLeaves; leaf++)
        {
            float x = 0.6f * (ScatterMeshBuilder.Rand01(ref chance) - 0.5f), z = 0.6f * (ScatterMeshBuilder.Rand01(ref chance) - 0.5f);
            // The small step per leaf keeps the quads out of one plane; the rest follows the cross
            // slope.
            float rise = 0.001f * leaf + frame.crossSlope * (x * frame.right.X + z * frame.right.Z);
            leaves[slot + leaf] = new Leaf { position = pile + new Vector3(x, rise, z), end = Forever, phase = leaf };
        }
    }

    void Burst(int cell, Vector3 pile, Vector3 car, float speed)
    {
        consumed[cell] = true;
        Bursts++;
        cooldown = BurstCooldown;
        var push = (car - previous!.Value).Flat.Normalized() * (Math.Min(speed, 40f) * 0.25f);
        for (int leaf = BurstStart; leaf < Count; leaf++)
        {
            var velocity = push + new Vector3(3.6f * Rand() - 1.8f, 1.2f + 1.4f * Rand(), 3.6f * Rand() - 1.8f);
            // The time until the leaf has fallen back to the pile's height; an upward speed of 1.2
            // gives about 1.5 seconds.
            float fall = (velocity.Y + MathF.Sqrt(velocity.Y * velocity.Y + 2f * BurstGravity * BurstHeight)) / BurstGravity;
            leaves[leaf] = new Leaf
            {
                position = pile + Vector3.Up * BurstHeight,
                velocity = velocity,
                start = simTime,
                end = Math.Min(0.8f + 0.6f * Rand(), fall),
                phase = Maths.Tau * Rand(),
                gravity = BurstGravity,
                moving = true,
            };
        }
    }
}
