using Vantor.Car.Look;
using Vantor.Car.Preview;
using Vantor.Environment;
using Vantor.UI.Stores;
using Vantor.Vehicle;

namespace Vantor.Places;

/// <summary>Where a car for sale is looked over: the dealer's hall, or the lot in which a used one stands.</summary>
public sealed class CarVisitArea : MenuArea
{
    [Authored(Optional = true)] Node dealerSet, dealerCarSocket, usedStageLighting, usedCarSocket;
    [Authored(Optional = true)] UsedCarStage usedStage;
    [Authored(Optional = true)] CarVisitOrbitCamera orbit;
    [Authored] float reflectionIntensity = 1f;

    CarController_V2? car;

    public CarVisitOrbitCamera Orbit => orbit;
    public bool HasCar => car.IsAlive();

    /// <summary>False, and no car, if the visit's car or its lot cannot be shown.</summary>
    public bool Stage(CarVisitContext context)
    {
        ReleaseCar();
        if (context is not { Appearance.IsValid: true }) return false;
        bool used = context.Source == CarVisitSource.Marketplace;
        if (used && usedStage?.Apply(context.Stage) != true) return false;
        ShowSet(used);
        if ((used ? usedCarSocket : dealerCarSocket) is not { } socket) return false;

        if (used) socket.LocalRotation = Turn.AboutUp(context.Stage.YawDegrees);
        car = DisplayCarDresser.Show(context.Appearance, socket, socket.Position.Y, "DISPLAY_CarVisit_");
        if (used) StageReflections.Bind(context.Stage, reflectionIntensity);
        else StageReflections.BindDealer(reflectionIntensity);

        // Measured along the car, so that it is framed alike however it is parked.
        Bounds box = PreviewBoundsUtility.VisibleBounds(car.Node, socket.WorldToLocal) ?? default;
        orbit?.Frame(socket.PointToWorld(box.Center), box.Extents.XZ.Length(), Turn.Heading(socket.Forward));
        return true;
    }

    public void ReleaseCar()
    {
        if (!HasCar) return;
        car!.Node.Retire();
        car = null;
        StageReflections.Clear();
    }

    protected override void OnDeactivated() => ReleaseCar();

    void ShowSet(bool used)
    {
        dealerSet?.Active = !used;
        usedStage?.Node.Active = used;
        usedStageLighting?.Active = used;
        AreaCamera?.Node.Get<FloorMirror>()?.Enabled = !used;
    }
}
