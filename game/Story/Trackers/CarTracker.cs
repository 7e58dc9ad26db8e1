using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Something that watches a car during a race and hears of its hits against the walls.</summary>
public abstract class CarTracker : Component
{
    protected CarController_V2 Car { get => field.OrNull()!; private set; }

    protected bool Running { get; private set; }

    public void SetRunning(bool running) => Running = running;

    protected void Bind(CarController_V2? car)
    {
        Car?.WallHit -= OnWallHit;
        Car = car!;
        Car?.WallHit += OnWallHit;
    }

    /// <param name="side">Negative for the car's left.</param>
    protected abstract void OnWallHit(float side, float severity);

    protected override void OnDestroy() => Bind(null);
}
