namespace Vantor.Places;

/// <summary>Rocks a camera slowly to and fro round a target.</summary>
public sealed class SplashCameraOrbit : Component
{
    [Authored(Optional = true)] public Node orbitTarget;
    [Authored] public float swingDegrees = 10f, period = 8f;
    [Authored] public bool lookAtTarget = true;

    Vector3? _baseOffset;

    public Node OrbitTarget => orbitTarget;
    public float SwingDegrees => swingDegrees;

    protected override int Order => HookOrder.Cameras;

    // The middle of the swing is noted only once: noted at every return, it would wander round the target.
    protected override void OnLateFrame()
    {
        if (!orbitTarget.IsAlive()) return;
        _baseOffset ??= Node.Position - orbitTarget.Position;
        float degrees = swingDegrees / 2f * MathF.Sin(Maths.Tau * Time.UnscaledNow / MathF.Max(period, 0.01f));
        Node.Position = orbitTarget.Position + Turn.AboutUp(degrees) * _baseOffset.Value;
        if (lookAtTarget) Node.Rotation = Turn.Look(orbitTarget.Position - Node.Position);
    }
}
