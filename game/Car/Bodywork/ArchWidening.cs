using Vantor.BodySculpt;
using Vantor.Car.Look;
using Vantor.Vehicle;
using Control = Vantor.BodySculpt.Control;

namespace Vantor.Car;

/// <summary>Pulls a body's arches out over wheels that would stand beside it, as far as its lines allow, and takes sills and flanks along.</summary>
public static class ArchWidening
{
    /// <summary>Stands in place of a stored shape.</summary>
    public const string ShapeName = "wide arches";

    const int SettlingSteps = 24;
    const float Firm = 0.05f, Yielding = 1;

    /// <param name="body">Warm, on a car that is in its stance.</param>
    public static void Apply(Resident body)
    {
        if (body.Node.FindInParents<CarController_V2>() is not { } car || !car.Node.TryGet(out CarVisualStanceState? stance)) return;
        Control[] controls = body.Rig.controls;
        var (shape, mobility) = (new Vector4[RigAsset.Capacity], new float[RigAsset.Capacity]);
        for (int i = 0; i < controls.Length; i++)
        {
            bool isFront = controls[i].name.StartsWith("Front arch"), isArch = isFront || controls[i].name.StartsWith("Rear arch");
            mobility[i] = isArch ? Firm : Yielding;
            if (isArch) shape[i].X = Math.Sign(controls[i].position.X) * Outwards(stance, isFront ? car.FrontRightWheel : car.RearRightWheel);
        }
        Constraints.Project(controls, body.Rig.neighbors, shape, mobility, SettlingSteps, clamp: true);
        body.State.Replace(shape);
        body.Binding.Flush();
    }

    static float Outwards(CarVisualStanceState stance, WheelController wheel) =>
        stance.TryGetWheelPose(wheel, out Vector3 modelled, out _, out _, out _) ? Math.Max(wheel.Anchor.LocalPosition.X - modelled.X, 0) : 0;
}
