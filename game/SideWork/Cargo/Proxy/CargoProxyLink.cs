namespace Vantor.Story;

/// <summary>Keeps one piece of cargo on the truck where its hidden body is on the hidden deck.</summary>
public sealed class CargoProxyLink
{
    Node proxyFrame, visibleFrame;
    Vector3 restPosition, storedLinear, storedAngular;
    Quaternion restRotation;

    public Body Proxy { get; init; }
    public Node Visible { get; init; }
    public bool Ready { get; private set; }
    public bool Running { get; private set; }

    public bool Bind(Node stationaryProxyFrame, Node truckVisualFrame)
    {
        Ready = false;
        if (Visible == null || truckVisualFrame == null || truckVisualFrame == stationaryProxyFrame) return false;
        if (Proxy is not { IsKinematic: true } || stationaryProxyFrame == null || !Proxy.Node.IsWithin(stationaryProxyFrame)) return false;
        (proxyFrame, visibleFrame) = (stationaryProxyFrame, truckVisualFrame);
        TryOnDeck(Proxy.Position, Proxy.Rotation, out restPosition, out restRotation);
        storedLinear = storedAngular = Vector3.Zero;
        (Proxy.UseGravity, Proxy.Interpolate, Running) = (false, true, false);
        return Ready = true;
    }

    public bool ResetAtLoad()
    {
        if (!Ready) return false;
        SetRunning(false);
        storedLinear = storedAngular = Vector3.Zero;
        Proxy.SetPose(proxyFrame.PointToWorld(restPosition), proxyFrame.Rotation * restRotation);
        Draw();
        return true;
    }

    /// <summary>A piece that is stopped goes on later with the motion that it had.</summary>
    public void SetRunning(bool value)
    {
        if (!Ready || value == Running) return;
        if (!value) (storedLinear, storedAngular) = (Proxy.Velocity, Proxy.AngularVelocity);
        (Proxy.IsKinematic, Running) = (!value, value);
        if (value) (Proxy.Velocity, Proxy.AngularVelocity) = (storedLinear, storedAngular);
    }

    public void Draw()
    {
        if (!Ready || !Proxy.IsAlive() || !Visible.IsAlive()) return;
        if (!TryOnDeck(Proxy.Node.Position, Proxy.Node.Rotation, out Vector3 position, out Quaternion rotation)) return;

        // Kilometres from the origin, the way through the world would make it tremble.
        if (Visible.Parent == visibleFrame) Visible.SetLocalPose(position, rotation);
        else Visible.SetPose(visibleFrame.PointToWorld(position), visibleFrame.Rotation * rotation);
    }

    /// <summary>Where the piece is on the deck at the latest step.</summary>
    public bool TryPhysicsPose(out Vector3 center, out Quaternion rotation)
    {
        (center, rotation) = (Vector3.Zero, Quaternion.Identity);
        return Ready && TryOnDeck(Proxy.Position, Proxy.Rotation, out center, out rotation);
    }

    bool TryOnDeck(Vector3 worldPosition, Quaternion worldRotation, out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (proxyFrame.PointToLocal(worldPosition), proxyFrame.Rotation.Inverted() * worldRotation);
        return position.IsFinite() && CargoMath.ValidRotation(rotation);
    }
}
