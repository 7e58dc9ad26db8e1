/*
 * Keeps a node's local pose and derives its world matrix and rotation from it on demand. A change
 * only marks the node and its descendants stale; the next read of a world value recomputes the
 * node and whatever is stale above it. World setters convert through the parent and store a local
 * pose. Code that changes the local fields or the parent must call InvalidatePose, or cached
 * values stay outdated.
 */
namespace Vantor.Engine;

public sealed partial class Node
{
    [Stored] Vector3 localPosition;
    [Stored] Quaternion localRotation = Quaternion.Identity;
    [Stored] Vector3 localScale = Vector3.One;

    Matrix4x4 localToWorld;
    Quaternion worldRotation;
    bool poseStale = true;
    int poseVersion;

    public Vector3 LocalPosition
    {
        get => localPosition;
        set => SetLocalPose(value, localRotation);
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set => SetLocalPose(localPosition, value);
    }

    public Vector3 LocalScale
    {
        get => localScale;
        set
        {
            if (localScale == value) return;
            localScale = value;
            InvalidatePose();
        }
    }

    public Vector3 Position
    {
        get => LocalToWorld.Translation;
        // With an unturned parent at x = 10 and scale 2, a world x of 12 is stored as (12 - 10) /
        // 2 = 1.
        set => LocalPosition = parent?.PointToLocal(value) ?? value;
    }

    public Quaternion Rotation
    {
        get
        {
            RefreshPose();
            return worldRotation;
        }
        // World rotation is parent times local, so the parent's is undone on the left. The
        // conjugate equals the inverse only for unit quaternions, hence the normalizing.
        set => LocalRotation = Quaternion.Normalize(parent == null ? value : Quaternion.Conjugate(parent.Rotation) * value);
    }

    /// <summary>The scales from the root down, multiplied; exact unless a turned node stands below an unevenly scaled one.</summary>
    public Vector3 Scale => parent == null ? localScale : parent.Scale * localScale;

    public Vector3 Right => DirectionToWorld(Vector3.UnitX);
    public Vector3 Up => DirectionToWorld(Vector3.UnitY);
    public Vector3 Forward => DirectionToWorld(Vector3.UnitZ);

    public Matrix4x4 LocalToParent
    {
        get
        {
            var matrix = Matrix4x4.CreateFromQuaternion(localRotation);
            // Vectors multiply from the left, so scaling the rows applies scale before rotation.
            matrix.X *= localScale.X;
            matrix.Y *= localScale.Y;
            matrix.Z *= localScale.Z;
            matrix.Translation = localPosition;
            return matrix;
        }
    }

    /// <summary>
    /// The reference points at the cache itself, so a later refresh changes what it shows; copy the
    /// matrix to keep a value.
    /// </summary>
    public ref readonly Matrix4x4 LocalToWorld
    {
        get
        {
            RefreshPose();
            return ref localToWorld;
        }
    }

    /// <summary>
    /// A matrix without an inverse, as when a scale is zero, gives identity.
    /// </summary>
    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out Matrix4x4 inverse) ? inverse : Matrix4x4.Identity;

    /// <summary>Changes whenever the pose in the world may have; caches compare it.</summary>
    public int PoseVersion
    {
        get
        {
            // Refreshing first makes pending changes count: several moves with no world read
            // between them raise the version by one.
            RefreshPose();
            return poseVersion;
        }
    }

    public void SetLocalPose(Vector3 position, Quaternion rotation)
    {
        if (localPosition == position && localRotation == rotation) return;
        localPosition = position;
        localRotation = rotation;
        InvalidatePose();
    }

    public void SetPose(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    public Vector3 PointToWorld(Vector3 point) => Vector3.Transform(point, LocalToWorld);
    public Vector3 PointToLocal(Vector3 point) => VectorToLocal(point - Position);

    /// <summary>Turned and scaled, not moved.</summary>
    public Vector3 VectorToWorld(Vector3 vector) => Vector3.TransformNormal(vector, LocalToWorld);

    // Undone step by step: an inverted matrix loses millimetres a few kilometres from the origin.
    public Vector3 VectorToLocal(Vector3 vector) =>
        Divide(Vector3.Transform(parent?.VectorToLocal(vector) ?? vector, Quaternion.Conjugate(localRotation)), localScale);

    /// <summary>Turned only.</summary>
    public Vector3 DirectionToWorld(Vector3 direction) => Vector3.Transform(direction, Rotation);
    public Vector3 DirectionToLocal(Vector3 direction) => Vector3.Transform(direction, Quaternion.Conjugate(Rotation));

    /// <summary>
    /// An axis scaled to zero gives 0 instead of infinity or NaN, so (6, 4, 2) by (2, 0, 1) is (3,
    /// 0, 2).
    /// </summary>
    static Vector3 Divide(Vector3 a, Vector3 b) => new(b.X == 0 ? 0 : a.X / b.X, b.Y == 0 ? 0 : a.Y / b.Y, b.Z == 0 ? 0 : a.Z / b.Z);

    void InvalidatePose()
    {
        // A stale node has only stale descendants, because refreshing a node refreshes its parents
        // first. The walk can therefore stop here.
        if (poseStale) return;
        poseStale = true;
        foreach (Node child in children) child.InvalidatePose();
    }

    void RefreshPose()
    {
        if (!poseStale) return;
        // Reading the parent's matrix through its property refreshes the parent, which the next
        // line relies on when it reads the worldRotation field directly.
        localToWorld = parent == null ? LocalToParent : LocalToParent * parent.LocalToWorld;
        worldRotation = parent == null ? localRotation : parent.worldRotation * localRotation;
        poseVersion++;
        poseStale = false;
    }
}
