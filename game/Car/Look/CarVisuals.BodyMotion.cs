namespace Vantor.Car.Look;

public sealed partial class CarVisuals
{
    public float rideFirmness01, smoothedLateralAcceleration;

    /// <summary>How the body has moved away from its rest pose, in the world.</summary>
    public bool TryGetBodyPoseDelta(out Matrix4x4 delta)
    {
        delta = Matrix4x4.Identity;
        return false;
    }
}
