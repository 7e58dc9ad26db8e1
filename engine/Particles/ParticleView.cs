namespace Vantor.Engine;

/// <summary>What particles need to know of the camera that they turn to.</summary>
readonly struct ParticleView(Camera camera)
{
    public readonly Vector3 Eye = camera.Node.Position, Right = camera.Node.Right, Up = camera.Node.Up;

    readonly Vector3 forward = camera.Node.Forward;
    readonly float? fixedHeight = camera.orthographic ? camera.orthographicSize * 2f : null;
    readonly float heightPerMetre = 2f * MathF.Tan(camera.fieldOfView * 0.5f * Maths.Deg2Rad);

    /// <summary>The metres that the view spans from bottom to top at a point; 0 behind the camera.</summary>
    public float HeightAt(Vector3 point) => fixedHeight ?? MathF.Max(Vector3.Dot(point - Eye, forward), 0f) * heightPerMetre;

    public Vector3 SightTo(Vector3 point) => fixedHeight == null ? (point - Eye).NormalizedOr(forward) : forward;
}
