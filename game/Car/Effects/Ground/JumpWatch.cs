namespace Vantor.Car.Effects;

/// <summary>Notices when a car was put somewhere else, where nothing that it leaves behind may draw a line to.</summary>
struct JumpWatch
{
    /// <summary>Metres, and metres a second: no car drives both farther and faster, not even in a replay at double speed.</summary>
    const float LeastJump = 3f, JumpSpeed = 200f;

    Vector3 lastPosition;

    /// <summary>Call it once a frame.</summary>
    public bool HasJumped(Vector3 position)
    {
        float metres = Vector3.Distance(lastPosition, position);
        lastPosition = position;
        return metres > MathF.Max(LeastJump, JumpSpeed * Time.Frame);
    }
}
