using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.UI.Garage;

/// <summary>A wheel, measured once, to which a pin is held as the wheel steers and settles.</summary>
public readonly struct WheelPinAnchor(Node anchor, Node carRoot, Vector3 centreLocal, float radius, Vector3 outward)
{
    const float UsualRadius = 0.3f;

    public bool Valid => anchor.IsAlive() && carRoot.IsAlive();
    public Vector3 Centre => anchor.PointToWorld(centreLocal);
    public Vector3 Outward => outward;

    public static WheelPinAnchor Measure(CarController_V2? car, WheelController? wheel)
    {
        if (car == null || wheel?.Anchor is not { } hub) return default;
        Bounds[] parts = [.. hub.FindAllInChildren<Renderer>().Where(part => part.IsRunning).Select(part => part.WorldBounds)];
        Bounds whole = parts.Length > 0 ? parts[0] : new Bounds(hub.Position, new Vector3(2f * UsualRadius));
        foreach (Bounds part in parts) whole.Encapsulate(part);

        Vector3 right = car.Node.Right;
        bool left = Vector3.Dot(whole.Center - car.Node.Position, right) < 0f;
        return new WheelPinAnchor(hub, car.Node, hub.PointToLocal(whole.Center), whole.Extents.Y, left ? -right : right);
    }

    /// <summary>A point up and forward of the centre, at a share of the radius.</summary>
    public Vector3 Lip(float share) => Centre + (carRoot.Up + carRoot.Forward).NormalizedOr(Vector3.Zero) * radius * share;

    public bool Faces(Vector3 eye) => Valid && Vector3.Dot(Outward, eye - Centre) > 0f;
}
