using Vantor.Replay;
using Vantor.Vehicle;

namespace Vantor.Race;

public enum StageRole { You, Rival, Ghost }

/// <summary>One member of the cast that stands behind the results. The first is the player.</summary>
public sealed class StagedCar
{
    public CarController_V2 Car;

    /// <summary>The member is the ghost's playback, not a live car.</summary>
    public bool IsPlayback;
    public StageRole Role;
    public bool Lit, Caught, Wrecked;
    public string? Name, Value;

    public Node? Root => IsPlayback ? GhostCar.Instance?.StageTransform : Car.OrNull()?.Node;
}

/// <summary>Where on the road a member of the cast is parked.</summary>
public readonly record struct StageMark(int CastIndex, float Distance, float Lateral);

public readonly record struct StagePose(Vector3 Position, Quaternion Rotation);
