using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>Beside a <see cref="MenuCarStage"/>: has the last word on each car that it has dressed and posed.</summary>
public interface IMenuCarStageHook
{
    void OnCarStaged(CarController_V2 car);
}
