using Vantor.Vehicle;

namespace Vantor.Car.Look;

/// <summary>The pose that a car was spawned in. Every stance starts from it, so that stances never add up.</summary>
public sealed class CarVisualStanceState : Component
{
    /// <param name="VisualTransform">The node that shows the rim.</param>
    readonly record struct WheelPose(
        WheelController Wheel, Vector3 LocalPosition, Quaternion LocalRotation, Node VisualTransform, Vector3 VisualLocalScale);

    Node bodyTransform;
    Vector3 bodyLocalPosition;
    Quaternion bodyLocalRotation;
    WheelPose[] wheelPoses = [];
    float? restGroundClearance;
    bool initialized;

    /// <summary>Only the first call counts.</summary>
    public void Capture(CarController_V2 car)
    {
        if (initialized || car == null) return;
        bodyTransform = car.Node.FindInChildren<BodyController>()?.Node ?? car.Node.Find("Body");
        if (bodyTransform != null) (bodyLocalPosition, bodyLocalRotation) = (bodyTransform.LocalPosition, bodyTransform.LocalRotation);
        wheelPoses = [.. car.Wheels.Select(PoseOf)];
        restGroundClearance = MeasureGroundClearance(car);
        initialized = true;
    }

    public bool TryGetBodyPose(out Node body, out Vector3 localPosition, out Quaternion localRotation)
    {
        (body, localPosition, localRotation) = (bodyTransform, bodyLocalPosition, bodyLocalRotation);
        return body != null;
    }

    public bool TryGetWheelPose(
        WheelController wheel, out Vector3 localPosition, out Quaternion localRotation,
        out Node visualTransform, out Vector3 visualLocalScale)
    {
        (var found, localPosition, localRotation, visualTransform, visualLocalScale) = Array.Find(wheelPoses, pose => pose.Wheel == wheel);
        return found != null;
    }

    public bool TryGetRestGroundClearance(out float clearance)
    {
        clearance = restGroundClearance ?? 0;
        return restGroundClearance != null;
    }

    /// <summary>The height of a wheel's top or bottom as if it were neither steered, cambered nor rolled.</summary>
    public float MeasureWheelArtNeutral(WheelController wheel, Vector3 up, bool visibleOnly, bool highest)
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
        Node visual = WheelVisualApplicator.FindVisualTarget(wheel.Anchor);
        return new WheelPose(wheel, wheel.Anchor.LocalPosition, wheel.Anchor.LocalRotation, visual, visual.LocalScale);
    }

    float? MeasureGroundClearance(CarController_V2 car)
    {
        if (bodyTransform == null || car.FrontLeftWheel is not { } wheel) return null;
        Vector3 up = car.Node.Up;
        float? lowest = bodyTransform.FindAllInChildren<MeshRenderer>()
            .Where(art => art.Enabled && art.Node.IsActiveInTree && art.Mesh?.VertexCount > 0)
            .Min(art => (float?)art.Mesh.ReadPositions().Min(vertex => Vector3.Dot(up, art.Node.PointToWorld(vertex))));
        return lowest == null ? null : Math.Max(0, lowest.Value - (Vector3.Dot(up, wheel.Anchor.Position) - wheel.Radius));
    }
}
