using Vantor.Car.Preview;
using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>The pose that a car was spawned in. Every stance starts from it, so that stances never add up.</summary>
public sealed class CarVisualStanceState : Component
{
    struct WheelPose
    {
        public WheelController Wheel;
        public Vector3 LocalPosition;
        public Quaternion LocalRotation;

        /// <summary>The node that shows the rim.</summary>
        public Node? VisualTransform;
        public Vector3 VisualLocalScale;
    }

    // All of it is kept with a clone, which is made of a car that is in its stance already.
    [Authored(Optional = true)] Node? bodyTransform;
    [Authored] Vector3 bodyLocalPosition;
    [Authored] Quaternion bodyLocalRotation;
    [Authored] WheelPose[] wheelPoses = [];
    [Authored] float restGroundClearance, noseLength, noseClearance = float.PositiveInfinity;
    [Authored] bool hasGroundClearance, initialized;

    /// <summary>The metres that the body reaches beyond the front axle.</summary>
    public float NoseLength => noseLength;

    /// <summary>The metres between that part of it and the road.</summary>
    public float NoseClearance => noseClearance;

    /// <summary>The metres by which tall wheels raise the body.</summary>
    public float BodyLift => bodyTransform.IsAlive() ? Math.Max(bodyTransform.LocalPosition.Y - bodyLocalPosition.Y, 0) : 0;

    /// <summary>Only the first call counts.</summary>
    public void Capture(CarController_V2 car)
    {
        if (initialized || car == null) return;
        bodyTransform = car.Node.FindInChildren<BodyController>()?.Node ?? car.Node.Find("Body");
        if (bodyTransform != null) (bodyLocalPosition, bodyLocalRotation) = (bodyTransform.LocalPosition, bodyTransform.LocalRotation);
        wheelPoses = [.. car.Wheels.Select(PoseOf)];
        float? clearance = MeasureGroundClearance(car);
        (restGroundClearance, hasGroundClearance, initialized) = (clearance ?? 0, clearance != null, true);
    }

    public bool TryGetBodyPose([NotNullWhen(true)] out Node? body, out Vector3 localPosition, out Quaternion localRotation)
    {
        (body, localPosition, localRotation) = (bodyTransform, bodyLocalPosition, bodyLocalRotation);
        return body != null;
    }

    public bool TryGetWheelPose(
        WheelController wheel, out Vector3 localPosition, out Quaternion localRotation,
        [NotNullWhen(true)] out Node? visualTransform, out Vector3 visualLocalScale)
    {
        WheelPose found = Array.Find(wheelPoses, pose => pose.Wheel == wheel);
        (localPosition, localRotation) = (found.LocalPosition, found.LocalRotation);
        (visualTransform, visualLocalScale) = (found.VisualTransform, found.VisualLocalScale);
        return found.Wheel != null;
    }

    public bool TryGetRestGroundClearance(out float clearance)
    {
        clearance = restGroundClearance;
        return hasGroundClearance;
    }

    /// <summary>The height of a wheel's top or bottom as if it were neither steered, cambered nor rolled.</summary>
    public float MeasureWheelArtNeutral(WheelController? wheel, Vector3 up, bool visibleOnly, bool highest)
    {
        if (wheel == null) return float.NegativeInfinity;
        Quaternion current = wheel.Anchor.LocalRotation;
        try
        {
            if (TryGetWheelPose(wheel, out _, out Quaternion rest, out _, out _)) wheel.Anchor.LocalRotation = rest;
            return WheelController.MeasureArtExtreme(wheel.Anchor, up, visibleOnly, highest);
        }
        finally
        {
            wheel.Anchor.LocalRotation = current;
        }
    }

    static WheelPose PoseOf(WheelController wheel)
    {
        Node? visual = WheelVisualApplicator.FindVisualTarget(wheel.Anchor);
        Quaternion turn = wheel.Anchor.LocalRotation;

        // A car on show may have been steered already.
        if (wheel.Node.FindInParents<DisplaySteerPose>()?.TryGetUnsteeredRotation(wheel, out Quaternion straight) == true) turn = straight;
        return new WheelPose
        {
            Wheel = wheel,
            LocalPosition = wheel.Anchor.LocalPosition,
            LocalRotation = turn,
            VisualTransform = visual,
            VisualLocalScale = visual.LocalScale,
        };
    }

    float? MeasureGroundClearance(CarController_V2 car)
    {
        if (bodyTransform == null || car.FrontLeftWheel is not { } wheel) return null;
        Vector3 up = car.Node.Up, ahead = car.Node.Forward;
        float road = Vector3.Dot(up, wheel.Anchor.Position) - CarWheelFitment.ModelledRadius(car, wheel);
        float axle = Vector3.Dot(ahead, wheel.Anchor.Position), lowest = float.PositiveInfinity;

        // Not the exhaust: a car must stand the same whichever it happened to be wearing first.
        foreach (var art in bodyTransform.FindAllInChildren<MeshRenderer>()
            .Where(art => art.Enabled && art.Mesh?.VertexCount > 0 && art.Node.Parent!.Name != ExhaustVisualApplicator.InstanceName)
            .Where(art => art.Node.Active && art.Node.Parent!.Active))
        {
            art.VisitVertices(point =>
            {
                float clearance = Vector3.Dot(up, point) - road, beyond = Vector3.Dot(ahead, point) - axle;
                lowest = Math.Min(lowest, clearance);
                if (beyond > 0) (noseLength, noseClearance) = (Math.Max(noseLength, beyond), Math.Min(noseClearance, clearance));
            });
        }
        return float.IsFinite(lowest) ? Math.Max(0, lowest) : null;
    }
}
