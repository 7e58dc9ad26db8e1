using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>The running scene. A scene's content is the template "Scenes/" + its name.</summary>
public static class Scenes
{
    internal static readonly List<Node> RootList = [];

    /// <summary>Raised with its name once a scene's nodes are created and enabled.</summary>
    public static event Action<string>? Loaded;

    public static string ActiveName { get; private set; } = "";

    public static ReadOnlySpan<Node> Roots => CollectionsMarshal.AsSpan(RootList);

    /// <summary>Replaces the scene at once. Nodes that are kept across scenes stay.</summary>
    public static void Load(string name) => Replace(name, ReadScene(name));

    /// <summary>Reads the scene in the background and replaces the running one at the start of a later frame.</summary>
    public static SceneLoad LoadInBackground(string name)
    {
        var load = new SceneLoad();
        Task<Template?> reading = Task.Run(() => ReadScene(name));
        Background.RunAfter(reading, () => MainThread.Post(() =>
        {
            load.IsDone = true;
            Replace(name, reading.GetAwaiter().GetResult());
        }));
        return load;
    }

    /// <summary>Any component of a class or interface. It walks every node: ask rarely.</summary>
    public static T? Find<T>(Search search = Search.ActiveOnly) where T : class
    {
        foreach (Node root in RootList)
            if (root.FindInChildren<T>(search) is { } found) return found;
        return null;
    }

    public static List<T> FindAll<T>(Search search = Search.ActiveOnly) where T : class
    {
        var found = new List<T>();
        foreach (Node root in RootList) root.CollectInChildren(found, search);
        return found;
    }

    internal static void DestroyEverything()
    {
        // Destruction hooks may create nodes of their own.
        while (RootList is [.., var last]) last.DestroyNow();
        ActiveName = "";
    }

    static Template? ReadScene(string name) => Assets.Load<Template>("Scenes/" + name);

    static IEnumerable<Node> KeptIn(Node tree) => tree.SurvivesSceneLoads ? [tree] : tree.Children.ToArray().SelectMany(KeptIn);

    static void Replace(string name, Template? content)
    {
        if (content == null)
        {
            Log.Error($"[Scenes] There is no scene \"{name}\".");
            return;
        }
        foreach (Node kept in RootList.SelectMany(KeptIn).Where(node => node.Parent != null).ToList()) kept.SetParentInPlace(null);
        foreach (Node root in RootList.FindAll(root => !root.SurvivesSceneLoads)) root.DestroyNow();
        ActiveName = name;
        content.Instantiate();
        Loaded.Raise(name);
    }
}

/// <summary>A scene on its way; routines can wait for it.</summary>
public sealed class SceneLoad : IOperation
{
    public bool IsDone { get; internal set; }

    /// <summary>A scene is one file, so this goes from 0 to 1 in one step.</summary>
    public float Progress => IsDone ? 1 : 0;
}
