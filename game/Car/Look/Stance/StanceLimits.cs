/*
 * Holds the outcome of a stance calculation for both ends of a car, and derives the figures for
 * the whole car by taking the tighter end.
 */
namespace Vantor.Car.Look;

/// <summary>How many metres each end of a car can be lowered, and the room that a stance leaves under arches and floor.</summary>
public readonly record struct StanceLimits(
    float FrontMaxBodyDrop, float RearMaxBodyDrop, float FrontSafeBodyDrop, float RearSafeBodyDrop,
    float FrontArchClearance, float RearArchClearance, float GroundClearance, bool Measured)
{
    /// <summary>
    /// Trimmed when constructed, so that the safe drop does not exceed the greatest one. A later
    /// "with" on the maximum does not trim it again.
    /// </summary>
    public float FrontSafeBodyDrop { get; } = Math.Min(FrontSafeBodyDrop, FrontMaxBodyDrop);
    public float RearSafeBodyDrop { get; } = Math.Min(RearSafeBodyDrop, RearMaxBodyDrop);

    public float MaxBodyDrop => Math.Min(FrontMaxBodyDrop, RearMaxBodyDrop);
    public float ArchClearance => Math.Min(FrontArchClearance, RearArchClearance);
    /// <summary>
    /// With 0.03 under the arch and 0.05 above the road this is 0.03, and the arch is the tighter;
    /// a tie also counts as the arch.
    /// </summary>
    public float Headroom => Math.Max(0, Math.Min(ArchClearance, GroundClearance));
    public bool ArchIsTighter => GroundClearance >= ArchClearance;

    public float MaxBodyDropFor(bool front) => front ? FrontMaxBodyDrop : RearMaxBodyDrop;

    public float SafeBodyDropFor(bool front) => front ? FrontSafeBodyDrop : RearSafeBodyDrop;

    public float ArchClearanceFor(bool front) => front ? FrontArchClearance : RearArchClearance;

    public float HeadroomFor(bool front) => Math.Max(0, Math.Min(ArchClearanceFor(front), GroundClearance));

    public bool ArchIsTighterFor(bool front) => GroundClearance >= ArchClearanceFor(front);
}
