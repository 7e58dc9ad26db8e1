namespace Vantor.Engine;

public sealed partial class Body
{
    Vector3 position, lastPosition;
    Quaternion rotation, lastRotation;

    // What the node held when the body last wrote it: any difference was made by someone else.
    Vector3? shownPosition;
    Quaternion? shownRotation;

    /// <summary>Where the body is at the latest step. Setting it moves the node too, without a glide.</summary>
    public Vector3 Position
    {
        get
        {
            FollowNode();
            return position;
        }
        set => SetPose(value, Rotation);
    }

    /// <summary>How the body is turned at the latest step. Setting it turns the node too, without a glide.</summary>
    public Quaternion Rotation
    {
        get
        {
            FollowNode();
            return rotation;
        }
        set => SetPose(Position, value);
    }

    public void SetPose(Vector3 newPosition, Quaternion newRotation)
    {
        position = lastPosition = newPosition;
        rotation = lastRotation = newRotation.Normalized();
        WriteNode(position, rotation);
    }

    /// <summary>Is shown where it is, but already on its way. Otherwise whatever has been moved by hand until now would halt for a frame.</summary>
    public void GoOn()
    {
        Vector3 place = Position, step = Velocity * Time.Step;
        (lastPosition, position) = (place - step * Time.StepShare, place + step * (1f - Time.StepShare));
    }

    internal void EndStepAt(Vector3 newPosition, Quaternion newRotation) => (position, rotation) = (newPosition, newRotation);

    /// <summary>Puts the node at a share of the way from the step before to the latest.</summary>
    internal void Show(float share)
    {
        FollowNode();
        if (isKinematic) return;
        if (!interpolate || share >= 1f) WriteNode(position, rotation);
        else WriteNode(lastPosition + (position - lastPosition) * share, Turn.Slerp(lastRotation, rotation, share));
    }

    void WriteNode(Vector3 nodePosition, Quaternion nodeRotation)
    {
        Node.SetPose(nodePosition, nodeRotation);
        (shownPosition, shownRotation) = (Node.Position, Node.Rotation);
    }

    void FollowNode()
    {
        if (shownPosition != Node.Position) shownPosition = position = lastPosition = Node.Position;
        if (shownRotation != Node.Rotation) shownRotation = rotation = lastRotation = Node.Rotation;
    }
}
