using Vantor.Environment;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>The turntable on which the player picks a car.</summary>
public sealed class CarSelectArea : MenuArea
{
    [Authored(Optional = true)] Node carPivot, groundPivot;

    public Node CarPivot => carPivot ?? Node;
    public Node PreviewParent => CarPivot.Parent ?? Node;

    /// <summary>The plate, which the screen turns along with the car.</summary>
    public Node GroundPivot => groundPivot;

    public CarController_V2? CreatePreviewCar(CarController_V2? template) => ICarStage.Spawn(template, PreviewParent, CarPivot);
}
