namespace Vantor.Engine.UI;

/// <summary>Brings all canvases up to date once a frame, finds what lies under a point, and draws them in order.</summary>
public static class Canvases
{
    static readonly List<Canvas> running = [];
    static readonly CanvasWalk walk = new();
    static bool updating;

    static Canvases()
    {
        GameLoop.FrameStarting += FitToScreen;
        GameLoop.FrameStarting += KeyCursor.ReadInput;
        GameLoop.FrameStarting += Pointers.ReadInput;
        GameLoop.AfterUpdates += FinishFrame;
        Graphics.Overlay += Draw;
        Graphics.IsScreenCovered = static () => TopmostCover() >= 0;
    }

    /// <summary>Once a frame, after the layouts are final and before meshes are rebuilt.</summary>
    public static event Action? BeforeDraw;

    public static IReadOnlyList<Canvas> Running => running;

    /// <summary>The draw calls that all canvases take as they were last updated.</summary>
    public static int DrawCalls
    {
        get
        {
            int calls = 0;
            foreach (var canvas in walk.Shown)
                calls += canvas.Content.Batches().Count;
            return calls;
        }
    }

    /// <summary>Makes every layout and mesh final before the call returns.</summary>
    public static void UpdateNow()
    {
        FitToScreen();
        Layouts.Flush();
        Gather();
    }

    /// <summary>The same, also for what is transparent: under a cover, for parts that will appear in a frame with much else to do.</summary>
    public static void BuildHidden()
    {
        walk.BuildsHidden = true;
        UpdateNow();
        walk.BuildsHidden = false;
    }

    /// <summary>Fills the list with every touchable graphic under a screen point, the topmost first.</summary>
    public static void Raycast(Vector2 pixel, List<Graphic> hits)
    {
        hits.Clear();
        UpdateNow();
        for (int i = walk.Shown.Count - 1; i >= 0; i--)
            walk.Shown[i].Content.Raycast(pixel, hits);
    }

    /// <summary>Fills the list with every touchable graphic that is in sight, in the order of drawing, and the part of the screen that it takes.</summary>
    public static void FindTouchable(List<(Graphic Graphic, Rect Seen)> found)
    {
        found.Clear();
        UpdateNow();
        for (int i = 0; i < walk.Shown.Count; i++)
            walk.Shown[i].Content.FindTouchable(found);
    }

    internal static void Add(Canvas canvas)
    {
        running.Add(canvas);
        canvas.FitToScreen();
    }

    internal static void Remove(Canvas canvas) => running.Remove(canvas);

    static void FitToScreen()
    {
        for (int i = 0; i < running.Count; i++)
            running[i].FitToScreen();
    }

    static void FinishFrame()
    {
        FitToScreen();
        Layouts.Flush();
        BeforeDraw.Raise();
        Layouts.Flush();
        Gather();
    }

    static void Gather()
    {
        // A graphic may ask for an update while its own mesh is being built.
        if (updating) return;
        updating = true;
        try
        {
            walk.Run(running);
        }
        finally
        {
            updating = false;
        }
    }

    static int TopmostCover()
    {
        int index = walk.Shown.Count - 1;
        while (index >= 0 && walk.Shown[index] is not { CoversScreen: true, IsRunning: true }) index--;
        return index;
    }

    static void Draw()
    {
        for (int i = Math.Max(0, TopmostCover()); i < walk.Shown.Count; i++)
        {
            if (walk.Shown[i].IsRunning) walk.Shown[i].Content.Batches().Draw();
        }
    }
}
