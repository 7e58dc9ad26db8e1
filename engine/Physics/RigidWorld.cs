using Jitter2;
using Jitter2.Collision.Shapes;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Vantor.Engine;

/// <summary>
/// A small closed world in which the bodies below this node really collide: with each other, and with the box colliders that belong
/// to no body. It holds what stands there when it is enabled. A body's origin is its centre of mass.
/// </summary>
public sealed class RigidWorld : Component
{
    const int SolverIterations = 10, RelaxationIterations = 4;

    [Authored] float friction = 0.5f;
    [Authored] float bounce;

    readonly List<Piece> pieces = [];
    World? world;

    // The solver works around zero, where floats are finest, wherever the node stands.
    Vector3 origin;

    protected override void OnEnable()
    {
        origin = Node.Position;
        world =
            new World { Gravity = JVector.Zero, AllowDeactivation = false, SolverIterations = (SolverIterations, RelaxationIterations) };
        List<BoxCollider> boxes = Node.FindAllInChildren<BoxCollider>();
        foreach (IGrouping<Body?, BoxCollider> group in boxes.GroupBy(box => box.Body)) Add(world.CreateRigidBody(), group.Key, group);
        Physics.Worlds.Add(this);
    }

    protected override void OnDisable()
    {
        Physics.Worlds.Remove(this);
        foreach (Piece piece in pieces) piece.Body.IsInRigidWorld = false;
        pieces.Clear();
        world?.Dispose();
        world = null;
    }

    /// <summary>The bodies have taken their forces into their velocities by now.</summary>
    internal void Step(float dt)
    {
        bool moving = false;
        foreach (Piece piece in pieces) moving |= HandOver(piece);
        if (!moving) return;

        world!.Step(dt, multiThread: false);
        foreach (Piece piece in pieces) TakeBack(piece);
    }

    void Add(RigidBody solid, Body? body, IEnumerable<BoxCollider> boxes)
    {
        Vector3 position = body?.Position ?? origin;
        Quaternion toBody = (body?.Rotation ?? Quaternion.Identity).Inverted();
        foreach (BoxCollider box in boxes)
        {
            OrientedBox bulk = box.Bulk;
            var turn = JMatrix.CreateFromQuaternion(toBody * bulk.Rotation);
            solid.AddShape(new TransformedShape(new BoxShape(bulk.Extents * 2f), toBody * (bulk.Center - position), turn));
        }
        (solid.Friction, solid.Restitution, solid.Damping) = (friction, bounce, (0f, 0f));
        if (body != null)
        {
            solid.SetMassInertia(body.Mass);
            body.IsInRigidWorld = true;
            pieces.Add(new Piece(body, solid));
        }
        solid.MotionType = MotionType.Static;
    }

    bool HandOver(Piece piece)
    {
        (Body body, RigidBody solid) = (piece.Body, piece.Solid);
        if (piece.Pose != (body.Position, body.Rotation))
        {
            piece.Pose = (body.Position, body.Rotation);
            (solid.Position, solid.Orientation) = (body.Position - origin, body.Rotation);
            solid.ClearContactCache();
        }
        MotionType motion = body.IsKinematic ? MotionType.Static : MotionType.Dynamic;
        if (solid.MotionType != motion) solid.MotionType = motion;
        if (body.IsKinematic) return false;
        (solid.Velocity, solid.AngularVelocity) = (body.Velocity, body.AngularVelocity);
        return true;
    }

    void TakeBack(Piece piece)
    {
        (Body body, RigidBody solid) = (piece.Body, piece.Solid);
        if (body.IsKinematic) return;
        (body.Velocity, body.AngularVelocity) = (solid.Velocity, solid.AngularVelocity);
        piece.Pose = (origin + (Vector3)solid.Position, solid.Orientation);
        body.EndStepAt(piece.Pose.Position, piece.Pose.Rotation);
    }

    sealed record Piece(Body Body, RigidBody Solid)
    {
        /// <summary>As the solver last knew it: any difference was made by someone else.</summary>
        public (Vector3 Position, Quaternion Rotation) Pose;
    }
}
