using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>A set in which the player's car is worked on.</summary>
public interface ICarStage
{
    Node PreviewCarParent { get; }
    Node PreviewCarSpawnPoint { get; }
    float PreviewCarGroundY { get; }
    CarAnchorRig CarAnchors { get; }
    Camera AreaCamera { get; }

    /// <summary>A copy of a car's template at the spawn point. The caller applies its definition and makes it a display car.</summary>
    CarController_V2? CreatePreviewCar(CarController_V2? template);

    internal static CarController_V2? Spawn(CarController_V2? template, Node parent, Node at)
    {
        if (!template.IsAlive()) return null;
        Node car = template.Node.Clone(parent);
        car.SetPose(at.Position, at.Rotation);
        car.LocalScale = at.LocalScale;
        return car.Get<CarController_V2>();
    }
}
