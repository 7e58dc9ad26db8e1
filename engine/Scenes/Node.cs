using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>A named place in the scene tree that carries components.</summary>
public sealed partial class Node : Entity
{
    [Stored] readonly List<Node> children = [];
    [Stored] Node? parent;
    [Stored] string name = "";
    [Stored] int layer;
    [Stored] bool active = true;

    bool isSceneRoot, destroying;

    /// <summary>A new node at the top of the running scene.</summary>
    public Node(string name) : this(name, null)
    {
    }

    /// <summary>A new node at the origin of its parent and on its layer; without a parent, at the top of the running scene.</summary>
    public Node(string name, Node? parent)
    {
        this.name = name;
        layer = parent?.layer ?? 0;
        Link(parent);
        IsActiveInTree = ShouldBeActive;
        parent?.TellChildrenChanged();
    }

    Node()
    {
    }

    /// <summary>
    /// A root outside every scene. Nothing below it runs, so templates are built on it, on any thread.
    /// It comes to life when it is given a parent in a scene, or none.
    /// </summary>
    public static Node Dormant(string name) => new() { name = name };

    public string Name { get => name; set => name = value; }

    /// <summary>0 to 31; cameras and queries select by it.</summary>
    public int Layer { get => layer; set => layer = value; }

    public Node? Parent => parent;
    public Node Root => parent?.Root ?? this;
    public ReadOnlySpan<Node> Children => CollectionsMarshal.AsSpan(children);
    public int ChildCount => children.Count;

    /// <summary>The names from the root down to this node, for messages.</summary>
    public string Path => parent == null ? name : $"{parent.Path}/{name}";

    /// <summary>The node's own switch.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value || IsDestroyed) return;
            active = value;
            RefreshActivity();
        }
    }

    /// <summary>True while this node and all above it are active in a scene.</summary>
    public bool IsActiveInTree { get; private set; }

    /// <summary>The place among the parent's children; on a canvas later ones draw on top. Values are clamped.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;
            value = Math.Clamp(value, 0, siblings.Count - 1);
            if (siblings[value] == this) return;
            siblings.Remove(this);
            siblings.Insert(value, this);
            parent?.TellChildrenChanged();
        }
    }

    internal bool SurvivesSceneLoads { get; private set; }

    List<Node>? Siblings => parent?.children ?? (isSceneRoot ? Scenes.RootList : null);
    bool ShouldBeActive => active && !destroying && (parent?.IsActiveInTree ?? isSceneRoot);

    public Node Child(int index) => children[index];

    /// <summary>True for this node itself and for everything below <paramref name="ancestor"/>.</summary>
    public bool IsWithin(Node? ancestor) => this == ancestor || (parent != null && parent.IsWithin(ancestor));

    /// <summary>Moves the node below another (null: the top of the scene) and keeps its local pose.</summary>
    public void SetParent(Node? newParent)
    {
        if (IsDestroyed || (newParent == parent && (parent != null || isSceneRoot))) return;
        if (newParent != null && newParent.IsWithin(this)) throw new ArgumentException($"{Path} cannot stand below itself.");
        Node? oldParent = parent;
        Unlink();
        Link(newParent);
        InvalidatePose();
        RefreshActivity();
        TellParentChanged();
        oldParent?.TellChildrenChanged();
        newParent?.TellChildrenChanged();
    }

    /// <summary>Moves the node below another and leaves it where it is in the world.</summary>
    public void SetParentInPlace(Node? newParent)
    {
        (Vector3 position, Quaternion rotation, Vector3 scale) = (Position, Rotation, Scale);
        SetParent(newParent);
        SetPose(position, rotation);
        LocalScale = Divide(scale, newParent?.Scale ?? Vector3.One);
    }

    public void SetLayerOfTree(int newLayer)
    {
        layer = newLayer;
        foreach (Node child in children) child.SetLayerOfTree(newLayer);
    }

    /// <summary>Lets this node and all below it outlive scene loads; if what is above it goes, it moves to the top.</summary>
    public void KeepAcrossScenes() => SurvivesSceneLoads = true;

    public override void DestroyNow()
    {
        if (IsDestroyed || destroying) return;
        destroying = true;
        RefreshActivity();
        Node? oldParent = parent;
        foreach (Component component in components.ToArray()) component.DestroyNow();
        // A destruction hook may have moved a child to safety.
        foreach (Node child in children.ToArray())
            if (child.parent == this) child.DestroyNow();
        Unlink();
        IsDestroyed = true;
        oldParent?.TellChildrenChanged();
    }

    public override string ToString() => Path;

    void Link(Node? newParent)
    {
        parent = newParent;
        isSceneRoot = newParent == null;
        Siblings!.Add(this);
    }

    void Unlink()
    {
        Siblings?.Remove(this);
        parent = null;
        isSceneRoot = false;
    }

    // All creation hooks of a tree run before its first enabled hook, so every service exists before anyone subscribes to it.
    void RefreshActivity()
    {
        if (IsActiveInTree == ShouldBeActive) return;
        List<Component> touched = ListPool<Component>.Take();
        SpreadActivity(touched);
        foreach (Component component in touched) component.CreateIfDue();
        foreach (Component component in touched) component.RefreshRunning();
        ListPool<Component>.Return(touched);
    }

    void SpreadActivity(List<Component> touched)
    {
        if (IsActiveInTree == ShouldBeActive) return;
        IsActiveInTree = !IsActiveInTree;
        touched.AddRange(components);
        foreach (Node child in children) child.SpreadActivity(touched);
    }

    void TellParentChanged()
    {
        if (!IsActiveInTree) return;
        for (int i = 0; i < components.Count; i++) components[i].Call(Hook.ParentChanged);
        for (int i = 0; i < children.Count; i++) children[i].TellParentChanged();
    }

    void TellChildrenChanged()
    {
        if (!IsActiveInTree) return;
        for (int i = 0; i < components.Count; i++) components[i].Call(Hook.ChildrenChanged);
    }
}
