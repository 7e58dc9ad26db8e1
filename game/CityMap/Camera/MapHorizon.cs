namespace Vantor.CityMap;

/// <summary>
/// The far land rolls away to a horizon. These are the numbers of Shaders/Map/Map.glsl, for whatever is pinned to the land.
/// </summary>
public static class MapHorizon
{
    // In heights of the camera, along the ground.
    const float RollStart = 1.52f, Skyline = 2.5f;

    public static Vector3 Rolled(Node eye, Vector3 point)
    {
        float beyond = MathF.Max(AheadOf(eye, point) - RollStart, 0f);
        return point - Vector3.Up * (eye.Position.Y * beyond * beyond * (0.21f + 0.05f * beyond));
    }

    public static bool IsBeyond(Node eye, Vector3 point) => AheadOf(eye, point) > Skyline;

    static float AheadOf(Node eye, Vector3 point) =>
        Vector2.Dot((point - eye.Position).XZ, new Vector2(-eye.Right.Z, eye.Right.X)) / eye.Position.Y;
}
