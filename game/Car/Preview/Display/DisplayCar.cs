using Vantor.Car.Look;

namespace Vantor.Car.Preview;

/// <summary>Marks a car that stands on show, so that the stage round it can mirror it and choose how finely it is drawn.</summary>
public sealed class DisplayCar : Component
{
    static readonly List<DisplayCar> running = [];

    public static IReadOnlyList<DisplayCar> Running => running;

    public CarDetail Detail { get; private set; }

    protected override void OnCreate() => Detail = Node.Get<CarDetail>();

    protected override void OnEnable()
    {
        if (Detail != null) running.Add(this);
    }

    protected override void OnDisable() => running.Remove(this);
}
