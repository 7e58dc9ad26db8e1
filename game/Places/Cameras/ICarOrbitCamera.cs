namespace Vantor.Places;

/// <summary>A camera that the player swings round a car. Pixels count from the lower left, as the pointer's do.</summary>
public interface ICarOrbitCamera
{
    void SetOrbitTarget(Vector3 pivot, Bounds visibleBounds);

    void SetOrbitEnabled(bool enabled);

    void Orbit(Vector2 screenDelta);

    /// <summary>The small look round that is left while orbiting is off.</summary>
    void Sway(Vector2 dragDeltaScreenFraction);

    void ReleaseSway();

    void ZoomAt(Vector2 screenPoint, float pinchDelta, Vector2 panDelta, Camera? camera);

    void FocusOn(Vector3 worldPoint);

    void ReleaseFocus();

    /// <summary>Keeps the camera on the side of the car that a direction points to; one straight up lifts the lock.</summary>
    void LockOrbitToSide(Vector3 worldDirection);
}
