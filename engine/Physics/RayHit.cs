namespace Vantor.Engine;

/// <summary>Where a ray or a moving sphere met a collider.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    /// <summary>The body that the collider belongs to, or null.</summary>
    public Body? Body => Collider?.Body;
}
