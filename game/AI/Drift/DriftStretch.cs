namespace Vantor.AI;

/// <summary>One stretch of a drift battle, in road distances, with the zones that the rival is to pass through.</summary>
public sealed record DriftStretch(float ApproachStart, float JudgedStart, float JudgedEnd)
{
    /// <param name="Lateral">The car's line through the zone.</param>
    /// <param name="Side">-1 left, 1 right.</param>
    /// <param name="Inner">It is clipped with the nose; an outer zone is swept with the tail.</param>
    public readonly record struct Zone(float Start, float End, float Lateral, float Side, bool Inner);

    public IReadOnlyList<Zone> Zones { get; init; } = [];

    /// <summary>From the car's middle to the points of it that the zones test.</summary>
    public float RearOffset { get; init; }
    public float FrontOffset { get; init; }

    /// <summary>How far from the centre line a zone's line may lie.</summary>
    public float ZoneLimit { get; init; }
}
