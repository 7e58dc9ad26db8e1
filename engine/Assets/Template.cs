namespace Vantor.Engine;

/// <summary>A tree of nodes to make copies of, written as XML or made by a generator.</summary>
public sealed class Template : Asset
{
    [Stored] readonly Node root;

    /// <param name="root">A tree begun with <see cref="Node.Dormant"/>.</param>
    public Template(Node root)
    {
        this.root = root;
        Name = root.Name;
    }

    Template() => root = null!;

    /// <summary>The dormant original, to be read and not changed.</summary>
    public Node Root => root;

    /// <summary>A live copy; below an inactive parent nothing in it runs yet.</summary>
    public Node Instantiate(Node? parent = null) => root.Clone(parent);

    /// <summary>A live copy that stands at this pose in the world before any of its hooks run.</summary>
    public Node Instantiate(Vector3 position, Quaternion rotation, Node? parent = null)
    {
        Node copy = InstantiateDormant();
        if (parent == null) copy.SetLocalPose(position, rotation);
        else copy.SetLocalPose(parent.PointToLocal(position), Quaternion.Conjugate(parent.Rotation) * rotation);
        copy.SetParent(parent);
        return copy;
    }

    /// <summary>A live copy, given as the component that its root is sure to have.</summary>
    public T Instantiate<T>(Node? parent = null) where T : class => Instantiate(parent).Get<T>()!;

    /// <summary>A copy in which nothing has run yet: set it up, then wake it with <see cref="Node.SetParent"/>.</summary>
    public Node InstantiateDormant() => root.CloneDormant();
}
