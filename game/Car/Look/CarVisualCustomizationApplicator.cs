using Vantor.Car.Effects;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>Applies a build to a car whose parts are already on it. Applying another leaves nothing of the first.</summary>
public static partial class CarVisualCustomizationApplicator
{
    /// <summary>The order matters: wear lies on the paint, and the stance measures the tyres.</summary>
    public static void ApplyAll(CarController_V2 car, CarVisualCustomization build)
    {
        if (!car.IsAlive()) return;
        ApplyPaint(car, build.PaintPreset, build.PaintColor.Color, build.PaintElements);
        ApplyWear(car, build.Wear);
        ApplyRimFinish(car.Node, build.RimFinish, build.RimColor.Color, build.RimLip);
        TireVisualApplicator.ApplyToCar(car, build.Tires);
        ApplyStance(car, build.Stance);
        ApplyUnderglow(car, build.Underglow);
        ApplyHangers(car, build.Hangers);
        ApplyLightWeave(car, build.LightWeave, freezeAtPreview: false);
        ApplyLicensePlates(car, build.LicensePlate);
    }

    public static void ApplyUnderglow(CarController_V2 car, UnderglowCustomization underglow)
    {
        if (!car.IsAlive()) return;
        var glow = underglow.Preset.Enabled ? car.Node.GetOrAdd<CarUnderglowController>() : car.Node.Get<CarUnderglowController>();
        glow?.Apply(underglow);
    }

    public static void ApplyHangers(CarController_V2 car, CarHangerCustomization hangers)
    {
        if (!car.IsAlive()) return;
        if (car.Node.Get<CarHangerMounts>() != null) car.Node.GetOrAdd<CarHangerController>();
        car.Node.Get<CarHangerController>()?.Apply(hangers);
    }

    /// <param name="freezeAtPreview">Holds each animation at its best moment, for a still picture.</param>
    public static void ApplyLightWeave(CarController_V2? car, LightWeaveCustomization weave, bool freezeAtPreview = false)
    {
        if (car.OrNull()?.Node.FindInChildren<CarLightController>() is not { } lights) return;
        LightWeaveCustomization worn = lights.Node.Get<LightWeaveController>()?.Look ?? LightWeaveCustomization.Stock;
        LightWeaveController.Apply(lights, weave);
        if (!weave.SameAs(worn)) BodySculptApplicator.TakeInNewMaterials(car!.Node);
        if (freezeAtPreview) lights.Node.Get<LightWeaveController>()?.FreezeAtPreview();
    }

    public static void ApplyLicensePlates(CarController_V2 car, LicensePlateCustomization plate)
    {
        if (!car.IsAlive()) return;
        string text = LicensePlateText.Clean(plate.Text, plate.HideKana);
        foreach (var view in car.Node.FindAllInChildren<LicensePlateView>())
        {
            view.Kind = car.AppliedDefinition?.Plate ?? PlateKind.Standard;
            view.ApplyText(text, plate.HideKana);
            view.ApplyPose(IsAtFront(car, view) ? plate.FrontPose : plate.RearPose);
        }
    }

    public static LicensePlateView? FrontPlate(CarController_V2? car) =>
        car.OrNull()?.Node.FindAllInChildren<LicensePlateView>().Find(view => IsAtFront(car!, view));

    /// <summary>The front one, or what a car without one wears at the rear.</summary>
    public static LicensePlateView? AnyPlate(CarController_V2? car) =>
        FrontPlate(car) ?? car.OrNull()?.Node.FindInChildren<LicensePlateView>();

    public static bool HasOnlyRearPlate(CarController_V2? car) => AnyPlate(car) != null && FrontPlate(car) == null;

    // Judged by where the factory put it, since a pose may carry a plate past the middle of the car.
    static bool IsAtFront(CarController_V2 car, LicensePlateView view) =>
        car.Node.PointToLocal(view.Node.Parent!.PointToWorld(view.AuthoredPosition)).Z > 0;
}
