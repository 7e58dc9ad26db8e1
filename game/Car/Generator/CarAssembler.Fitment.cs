using Vantor.Car.Look;
using Vantor.Data;

namespace Vantor.Car.Generator;

// What lets the body sway, and parts from the shop fit.
public sealed partial class CarAssembler
{
    void AddFitment()
    {
        float largest = (float)Body.WheelRadius / StanceTuning.StockWheelScale, arch = (float)Body.WheelRadius + largest;
        root.Add(new CarWheelFitment { frontMaxRadius = largest, rearMaxRadius = largest, frontArchHeight = arch, rearArchHeight = arch });
        root.Get<CarVisuals>().bodyController = bodyNode.Get<BodyController>();
    }
}
