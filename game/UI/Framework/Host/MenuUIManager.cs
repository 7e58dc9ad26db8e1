using Vantor.App;
using Vantor.Race;
using Vantor.UI.Popups;
using Vantor.UI.Race;

namespace Vantor.UI.Framework;

/// <summary>Builds each screen on first use, keeps one current and ticks those in sight. The navigator says which comes next.</summary>
public sealed partial class MenuUIManager : Component
{
    const string PopupHostPath = "UI/Menu/Popups/PopupHost";

    readonly Dictionary<Type, ScreenController> views = [];
    readonly List<ScreenController> visible = [];
    readonly List<Canvas> hiddenNested = [];
    Canvas nativeCanvas;
    Node nativeHost;
    bool built, buildAttempted;

    public static event Action<Type> ScreenShown;

    public Type CurrentScreen { get; private set; }

    // Battles and jobs show their results while the run itself is still on.
    bool IsDriving => GameManager.Instance is { CurrentState: GameState.Racing, FinishPresentationActive: false } && CurrentScreen == MenuNavigator.RacingHud;

    /// <summary>Hides the menus, with every canvas within them, and brings back exactly what it hid.</summary>
    public bool MenuCanvasVisible
    {
        get => nativeCanvas is { Enabled: true };
        set
        {
            if (nativeCanvas == null) return;
            nativeCanvas.Enabled = value;
            if (!value) hiddenNested.AddRange(nativeCanvas.Node.FindAllInChildren<Canvas>(Search.ActiveOnly).Where(inner => inner.Enabled));
            foreach (Canvas nested in hiddenNested) nested.OrNull()?.Enabled = value;
            if (value) hiddenNested.Clear();
        }
    }

    public bool CanShow(Type id) => id != null && TryBuild() && EnsureView(id);

    /// <summary>Answers without building it.</summary>
    public bool HasTemplate(Type id) => TryBuild() && (views.ContainsKey(id) || Assets.Exists(ScreenPrefabs.PathFor(id)));

    /// <summary>Builds the screen if need be.</summary>
    public T? GetView<T>() where T : ScreenController => CanShow(typeof(T)) ? (T)views[typeof(T)] : null;

    public ScreenController? GetViewByType(Type? id) => id == null ? null : views.GetValueOrDefault(id);

    public bool EnsureView(Type id)
    {
        if (id == null) return false;
        if (views.ContainsKey(id)) return true;
        if (Assets.Load<Template>(ScreenPrefabs.PathFor(id)) is not { } template)
        {
            Log.Error($"[MenuUIManager] The screen template {ScreenPrefabs.NameFor(id)} is missing.");
            return false;
        }
        Node tree = template.InstantiateDormant();
        (tree.Name, tree.Active) = (id.Name + "Tree", false);
        tree.Rect().Fill();
        tree.SetParent(nativeHost);
        if (!TryBind(tree, id))
        {
            tree.DestroyNow();
            return false;
        }
        Log.Info($"[MenuUIManager] Built {id.Name} on demand.");
        BootMemoryTrace.Mark("built screen " + id.Name);
        return true;
    }

    public void SetPostRaceTime(float seconds) => GetView<PostRaceScreenView>()?.SetTime(seconds);

    /// <summary>There is one attempt: a host without its wipe or its popups shows nothing.</summary>
    public bool TryBuild()
    {
        if (buildAttempted || nativeCanvas == null) return built;
        buildAttempted = true;
        BuildFadeOverlay();
        ditheredMenuTransition = AddLayer<DitheredMenuTransition>(OverlayFolder + "DitheredMenuTransition", Node);
        PopupService? popups = AddLayer<PopupService>(PopupHostPath, nativeCanvas.Node);
        BuildEyecatch();
        AddLayer<KeyCursorFrame>(OverlayFolder + "KeyCursorFrame", Node);
        AddLayer<LetterKeys>(OverlayFolder + "LetterKeys", Node);
        built = ditheredMenuTransition != null && popups != null;
        if (built) Log.Info("[MenuUIManager] Ready; screens build on demand.");
        BootMemoryTrace.Mark("menu UI host ready");
        BootMemoryTrace.Breakdown("after Main activated");
        return built;
    }

    protected override void OnCreate()
    {
        nativeCanvas = new Node("NativeMenuCanvas", Node).Add(new Canvas { SortingOrder = CanvasOrder.Menu });
        nativeHost = new Node("RuntimeScreenHost", nativeCanvas.Node);
        nativeHost.Rect().Fill();
        screensGroup = nativeHost.Add(new OpacityGroup());
        BuildStageShade();
        BuildSharedChrome();
        Graphics.MayStay = () => !HidesAll && !IsDriving;
    }

    protected override void OnFirstFrame() => TryBuild();

    protected override void OnFrame()
    {
        // By index, since a tick may switch screens.
        for (int i = 0; i < visible.Count; i++) visible[i].Tick();
        FadeForSpeech();
    }

    protected override void OnDestroy()
    {
        foreach (ScreenController view in views.Values.ToArray()) view.Unbind();
    }

    /// <summary>Puts a template over the whole of its parent. If it or its root's component is missing, that is reported.</summary>
    static T? AddLayer<T>(string path, Node parent) where T : Component
    {
        if (Assets.Load<Template>(path) is not { } template || template.Root.Get<T>() == null)
        {
            Log.Error($"[MenuUIManager] The template {path} is missing, or has no {typeof(T).Name} on its root.");
            return null;
        }
        Node layer = template.InstantiateDormant();
        layer.Name = Path.GetFileName(path);
        if (layer.Get<Canvas>() == null) layer.Rect().Fill();
        layer.SetParent(parent);
        return layer.Get<T>();
    }

    bool TryBind(Node tree, Type id)
    {
        if (tree.Get(id) is not ScreenController view)
        {
            Log.Error($"[MenuUIManager] The template {ScreenPrefabs.NameFor(id)} is missing its {id.Name} component on the root.");
            return false;
        }
        try
        {
            view.Bind(this);
            views[id] = view;
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"binding {id.Name}");
            return false;
        }
    }

    // A screen's hooks are raised like events: one that throws is logged, and the player is not left before an empty window.
    void ShowView(ScreenController view, float alpha)
    {
        view.SetAlpha(alpha);
        view.Node.Active = true;
        Events.Raise(view.Show);
        if (!visible.Contains(view)) visible.Add(view);
        ScreenShown.Raise(view.GetType());
        if (alpha >= 1f) TellTutorials(view);
    }

    // Once the screen stands there whole, so that no note lies over the one before it.
    static void TellTutorials(ScreenController opened) =>
        TutorialEventBus.Publish(TutorialSignals.ScreenOpened(opened.GetType()), opened.GetType());

    void HideView(ScreenController? view)
    {
        if (view == null) return;
        Events.Raise(view.Hide);
        view.Node.Active = false;
        visible.Remove(view);
    }
}
