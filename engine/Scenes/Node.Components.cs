using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>Whether a search also looks at inactive nodes.</summary>
public enum Search { All, ActiveOnly }

public sealed partial class Node
{
    [Stored] readonly List<Component> components = [];

    public ReadOnlySpan<Component> Components => CollectionsMarshal.AsSpan(components);

    /// <summary>Adds a component. On an active node its creation and enabled hooks run before this returns.</summary>
    public T Add<T>() where T : Component, new() => Add(new T());

    /// <summary>Adds a component that the caller has made and filled, so that its creation hook sees the values.</summary>
    public T Add<T>(T component) where T : Component
    {
        component.AttachTo(this);
        components.Add(component);
        component.CreateIfDue();
        component.RefreshRunning();
        return component;
    }

    public Component Add(Type type) => Add((Component)Authoring.Create(type));

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of a class or interface on this node, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (Component component in components)
            if (component is T match) return match;
        return null;
    }

    public Component? Get(Type type) => components.Find(type.IsInstanceOfType);

    public bool TryGet<T>([NotNullWhen(true)] out T? component) where T : class => (component = Get<T>()) != null;

    /// <summary>The nearest component on this node or above it.</summary>
    public T? FindInParents<T>(Search search = Search.All) where T : class =>
        (IsSearched(search) ? Get<T>() : null) ?? parent?.FindInParents<T>(search);

    /// <summary>The first component on this node or below it, depth first.</summary>
    public T? FindInChildren<T>(Search search = Search.All) where T : class
    {
        if (!IsSearched(search)) return null;
        if (Get<T>() is { } own) return own;
        foreach (Node child in children)
            if (child.FindInChildren<T>(search) is { } found) return found;
        return null;
    }

    /// <summary>Every component on this node and below it, depth first.</summary>
    public List<T> FindAllInChildren<T>(Search search = Search.All) where T : class
    {
        var found = new List<T>();
        CollectInChildren(found, search);
        return found;
    }

    /// <summary>As <see cref="FindAllInChildren"/>, but appends to the caller's list.</summary>
    public void CollectInChildren<T>(List<T> found, Search search = Search.All) where T : class
    {
        if (!IsSearched(search)) return;
        foreach (Component component in components)
            if (component is T match) found.Add(match);
        foreach (Node child in children) child.CollectInChildren(found, search);
    }

    /// <summary>The child of this name, or the node at a path such as "Car/Wheels/FrontLeft"; null when there is none.</summary>
    public Node? Find(ReadOnlySpan<char> path)
    {
        int slash = path.IndexOf('/');
        ReadOnlySpan<char> first = slash < 0 ? path : path[..slash];
        foreach (Node child in children)
        {
            if (!first.SequenceEqual(child.name)) continue;
            if ((slash < 0 ? child : child.Find(path[(slash + 1)..])) is { } found) return found;
        }
        return null;
    }

    /// <summary>The first node of this name anywhere below, depth first.</summary>
    public Node? FindDescendant(string wanted)
    {
        foreach (Node child in children)
            if ((child.name == wanted ? child : child.FindDescendant(wanted)) is { } found) return found;
        return null;
    }

    /// <summary>This node and all below it, depth first.</summary>
    public IEnumerable<Node> Tree() => children.SelectMany(child => child.Tree()).Prepend(this);

    /// <summary>
    /// Copies this node with all below it into the scene. Authored fields are copied and references within the tree
    /// point into the copy; run-time state stays behind.
    /// </summary>
    public Node Clone(Node? newParent = null)
    {
        Node copy = CloneDormant();
        copy.SetParent(newParent);
        return copy;
    }

    /// <summary>A copy in which nothing has run yet: set it up, then wake it with <see cref="SetParent"/>.</summary>
    public Node CloneDormant() => Cloner.CopyTree(this);

    internal void Detach(Component component) => components.Remove(component);

    bool IsSearched(Search search) => search == Search.All || IsActiveInTree;
}
