using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>Marks a car that stands on show, so that the stage round it can mirror it and choose how finely it is drawn.</summary>
public sealed class DisplayCar : Component
{
    /// <summary>The cosine of the steepest angle at which a rim is still looked at.</summary>
    const float Facing = 0.6f;

    static readonly List<DisplayCar> running = [];

    readonly List<Node> wheels = [];

    public static IReadOnlyList<DisplayCar> Running => running;

    public CarDetail Detail { get; private set; }

    /// <summary>The wheel whose rim is seen from there and not further away than that.</summary>
    public Node? WheelFacing(Vector3 eye, float distance)
    {
        for (int i = 0; i < wheels.Count; i++)
        {
            Vector3 way = eye - wheels[i].Position, outwards = wheels[i].Position - Node.Position;
            float along = Vector3.Dot(way, Node.Right) * MathF.Sign(Vector3.Dot(outwards, Node.Right));
            if (way.Length() < distance && along > Facing * way.Length()) return wheels[i];
        }
        return null;
    }

    protected override void OnCreate()
    {
        Detail = Node.Get<CarDetail>()!;
        wheels.AddRange(CarController_V2.WheelPaths.Select(path => Node.Find(path)).OfType<Node>());
    }

    protected override void OnEnable()
    {
        if (Detail != null) running.Add(this);
    }

    protected override void OnDisable() => running.Remove(this);
}
