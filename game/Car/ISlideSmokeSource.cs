namespace Vantor.Car;

/// <summary>What slide smoke needs of a car that has no physics: a replayed car, a remote one or a ghost.</summary>
public interface ISlideSmokeSource
{
    bool SlideEffectsActive { get; }
    float Speed { get; }
    float WheelRadius { get; }

    /// <summary>The velocity of a point that is fixed to the car.</summary>
    Vector3 GetContactPointVelocity(Vector3 worldPoint);
}
