/*
 * Lets an outside node and camera supply the shown pose in place of the directed one.
 * SetPoseSource and ClearPoseSource change the source, and ShowDirectedPose chooses between the
 * two and moves the camera.
 */
namespace Vantor.Replay;

/// <summary>A camera rig that wants to know where the director would have stood.</summary>
public interface IReplayCameraAnchor
{
    void AnchorTo(Vector3 position, Quaternion rotation, float fieldOfView);
}

// Another camera may take the view over.
public sealed partial class ReplayCameraController
{
    Node poseSource;
    Camera? poseSourceCamera;
    IReplayCameraAnchor? anchor;

    /// <summary>
    /// Depends on the node being alive, so a destroyed source gives the view back without a call to
    /// ClearPoseSource.
    /// </summary>
    public bool PoseOverridden => poseSource.IsAlive();

    public void SetPoseSource(Node source, Camera sourceCamera, IReplayCameraAnchor sourceAnchor)
    {
        if (source == null) ClearPoseSource();
        else (poseSource, poseSourceCamera, anchor) = (source, sourceCamera, sourceAnchor);
    }

    public void ClearPoseSource()
    {
        (poseSource, poseSourceCamera, anchor) = (null!, null, null);
        Cut();
    }

    void ShowDirectedPose()
    {
        // A copy: the directed pose stays untouched, because the shots blend on from it.
        Pose shown = directed;
        if (PoseOverridden)
        {
            // Comes before the source's pose is read, so a rig that moves in response is shown
            // where it has moved to.
            anchor?.AnchorTo(directed.Position, directed.Rotation, directed.Fov);
            shown = new(poseSource.Position, poseSource.Rotation, (poseSourceCamera.OrNull() ?? cameraComponent).fieldOfView);
        }
        Node.SetPose(shown.Position, shown.Rotation);
        cameraComponent.fieldOfView = shown.Fov;
    }
}
