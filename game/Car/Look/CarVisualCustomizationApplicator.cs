using Vantor.Data;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Applies a build to a car whose parts are already on it. Applying another leaves nothing of the first.</summary>
public static partial class CarVisualCustomizationApplicator
{
    public static void ApplyAll(CarController_V2 car, CarVisualCustomization build)
    {
        if (!car.IsAlive()) return;
        ApplyPaint(car, build.PaintPreset, build.PaintColor.Color, build.PaintElements);
        ApplyRimFinish(car.Node, build.RimFinish, build.RimColor.Color, build.RimLip);
        TireVisualApplicator.ApplyToCar(car, build.Tires);
        MeasureWheelTravel(car);
    }

    public static CarVisualStanceState GetOrCreateStanceState(CarController_V2 car)
    {
        var state = car.Node.GetOrAdd<CarVisualStanceState>();
        state.Capture(car);
        return state;
    }

    /// <summary>Which of a rim node's own axes runs along the axle.</summary>
    public static int ResolveWidthAxis(Node visual, Node anchor)
    {
        if (visual == null || anchor == null) return 0;
        Vector3 axle = Vector3.Abs(visual.DirectionToLocal(anchor.Right));
        return axle.Y > axle.X && axle.Y >= axle.Z ? 1 : axle.Z > axle.Y && axle.Z > axle.X ? 2 : 0;
    }

    /// <summary>Other tyres leave other room under the arches.</summary>
    static void MeasureWheelTravel(CarController_V2 car)
    {
        var visuals = car.Node.Get<CarVisuals>();
        visuals?.SnapToRest();
        GetOrCreateStanceState(car);
        visuals?.ConfigureWheelArchTravel();
    }
}
