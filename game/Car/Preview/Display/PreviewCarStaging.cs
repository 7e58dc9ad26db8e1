using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Rendering;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>Turns a car that could race into one that stands on show: still, resting on a floor, its wheels turned and lamps set.</summary>
public static partial class PreviewCarStaging
{
    public const float DisplayHeadlightIntensityScale = 0.1f, DisplaySteerDegrees = 14f, MaxWheelSettleMetres = 0.06f;

    const float RoomyWheelScale = 0.97f, TightestWheelScale = 1.06f;

    /// <summary>A node whose name begins with this only helps whoever builds the car.</summary>
    public const string EditorOnlyTag = "EditorOnly";

    const float RestingGap = 0.001f;

    /// <summary>A still car of a model, at its parent's origin and in its factory look.</summary>
    public static CarController_V2 Spawn(CarDefinition definition, Node parent)
    {
        var car = definition.Model!.Instantiate<CarController_V2>(parent)!;
        car.ApplyDefinition(definition);
        MakeStaticDisplay(car);
        return car;
    }

    public static void MakeStaticDisplay(Component car)
    {
        if (!car.IsAlive()) return;
        StripAuthoringOnlyObjects(car);
        BuildTextMeshes(car);
        foreach (var component in car.Node.FindAllInChildren<Component>().Where(StopsOnShow)) component.Enabled = false;
        foreach (var body in car.Node.FindAllInChildren<Body>())
            (body.IsKinematic, body.DetectCollisions, body.Interpolate) = (true, false, false);
        SyncFrozenBodies(car);

        var shadow = car.Node.FindInChildren<CarGroundShadowController>() ?? car.Node.Add<CarGroundShadowController>();
        shadow.SetFlatGroundMode();
        shadow.Enabled = true;

        var steer = GetOrAddSteer(car)!;
        (steer.Side, steer.Enabled) = (SteerSide.FaceCamera, true);
        car.Node.GetOrAdd<DisplayCar>();
    }

    public static void StripAuthoringOnlyObjects(Component car)
    {
        if (!car.IsAlive()) return;
        foreach (Node node in car.Node.Tree().Where(node => node != car.Node && node.Name.StartsWith(EditorOnlyTag)).ToList())
            node.Retire();
    }

    /// <summary>Has lettering on the car ready now, for a picture that is taken before the frame ends.</summary>
    public static void BuildTextMeshes(Component car)
    {
        if (car.IsAlive()) car.Node.FindAllInChildren<Engine.UI.WorldText>().ForEach(text => text.Rebuild());
    }

    public static DisplaySteerPose? GetOrAddSteer(Component car) => !car.IsAlive()
        ? null
        : car.Node.Get<DisplaySteerPose>() ?? car.Node.Add(new DisplaySteerPose { Magnitude = DisplaySteerDegrees });

    public static void SetDisplaySteerSide(Component car, SteerSide side)
    {
        GetOrAddSteer(car)?.Side = side;
        ApplyDisplaySteer(car);
    }

    /// <summary>Wheels that fill their arches stand straight: turned, they would reach through the bumper.</summary>
    public static void FitDisplaySteer(Component car, float wheelScale) =>
        GetOrAddSteer(car)?.Magnitude = DisplaySteerDegrees * Maths.InverseLerp(TightestWheelScale, RoomyWheelScale, wheelScale);

    public static void FaceRimToCamera(Component car, Camera camera)
    {
        if (!camera.IsAlive()) return;
        GetOrAddSteer(car)?.FaceRimTo(camera.Node.Position);
        ApplyDisplaySteer(car);
    }

    public static void ApplyDisplaySteer(Component car) => GetOrAddSteer(car)?.Apply();

    /// <summary>The world height of the lowest tyre, or minus infinity if no wheel can be measured.</summary>
    public static float MeasureWheelContactY(CarController_V2 car, bool visibleOnly) => !car.IsAlive()
        ? float.NegativeInfinity
        : car.Wheels.Select(wheel => BottomOf(car, wheel, visibleOnly)).Where(float.IsFinite).DefaultIfEmpty(float.NegativeInfinity).Min();

    public static void RestOnGround(CarController_V2 car, float groundY)
    {
        float contact = MeasureWheelContactY(car, visibleOnly: true);
        if (!float.IsFinite(contact)) return;
        car.Node.Position += Vector3.Up * (groundY - contact);
        SettleWheelsOnGround(car, groundY);
        car.Node.Get<CarUnderglowController>()?.FitProjection();
        SyncFrozenBodies(car);
    }

    /// <summary>Lowers wheels that hang in the air, as smaller front ones would.</summary>
    public static void SettleWheelsOnGround(CarController_V2 car, float groundY)
    {
        if (!car.IsAlive()) return;
        foreach (var wheel in car.Wheels)
        {
            float gap = BottomOf(car, wheel, visibleOnly: true) - groundY;
            if (gap > RestingGap) wheel.Anchor.Position += Vector3.Down * MathF.Min(gap, MaxWheelSettleMetres);
        }
    }

    /// <summary>Call it after moving a frozen car by its node.</summary>
    public static void SyncFrozenBodies(Component car)
    {
        if (!car.IsAlive()) return;
        List<Body> bodies = ListPool<Body>.Take();
        car.Node.CollectInChildren(bodies);
        foreach (var body in bodies) body.SetPose(body.Node.Position, body.Node.Rotation);
        ListPool<Body>.Return(bodies);
    }

    // The engine's own components draw, collide and sound only as the game's tell them to.
    static bool StopsOnShow(Component component) => component.GetType().Assembly != typeof(Component).Assembly
        && component is not (VehicleLightFlareEmitter or VantorHeadlightEmitter or PopUpHeadlamps or DisplayCar
            or CarUnderglowController or LightWeaveController or CarHangerController or ProceduralHangerSwing);

    static float BottomOf(CarController_V2 car, WheelController wheel, bool visibleOnly)
    {
        if (!wheel.IsAlive()) return float.NegativeInfinity;
        return car.Node.Get<CarVisualStanceState>()?.MeasureWheelArtNeutral(wheel, Vector3.Up, visibleOnly, highest: false)
            ?? WheelController.MeasureArtBottom(wheel.Anchor, Vector3.Up, visibleOnly);
    }
}
