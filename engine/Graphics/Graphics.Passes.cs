namespace Vantor.Engine;

public static partial class Graphics
{
    const int SampleCount = 4;

    static readonly ShaderId multisampled = "MULTISAMPLED";
    static readonly List<Camera> cameras = [];
    static RenderTexture? scene, resolved;

    // Whether this frame's picture may be shown as one with those before it.
    static bool canStand;
    static bool wasSceneHeld;

    // Where the last frame went; null is the window.
    static RenderTexture? frameOutput;

    // While something is drawn flat: where into, and how large that is.
    static (RenderTexture? Target, Int2 Size)? flat;

    /// <summary>Draws a camera into its target now, whether or not it runs.</summary>
    public static void Render(Camera camera)
    {
        if (!camera.Target.IsAlive()) throw new InvalidOperationException($"{camera} has no target.");
        using Display.Hold hold = Display.Take();
        DrawCamera(camera, camera.Target);
        if (flat is { } outer) BeginFlat(outer.Target, outer.Size);
    }

    /// <summary>As <see cref="Render"/>, with smooth edges. For pictures that are drawn once and kept.</summary>
    public static void RenderSmoothly(Camera camera) => new Exposure(camera, isSmooth: true).Step(double.PositiveInfinity);

    /// <summary>Draws into a target as the overlay draws on the screen, after clearing it if a colour is given.</summary>
    public static void DrawInto(RenderTexture target, Color? clear, Action draw)
    {
        using Display.Hold hold = Display.Take();
        var outer = flat;
        BeginFlat(target, new Int2(target.Width, target.Height));
        Gpu.Clear(clear);
        draw.Raise();
        flat = outer;
        if (outer is { } resumed) BeginFlat(resumed.Target, resumed.Size);
    }

    /// <summary>Draws at once, inside <see cref="Overlay"/> or <see cref="DrawInto"/>.</summary>
    /// <param name="stencil">In place of the material's, so that one material serves inside and outside masks.</param>
    public static void DrawNow(in DrawItem item, Stencil? stencil = null)
    {
        if (flat == null) throw new InvalidOperationException("DrawNow works only inside Overlay and DrawInto.");
        RenderState state = item.Material.State;
        Execute(item, state with { DepthTest = Compare.Always, DepthWrite = false, Stencil = stencil ?? state.Stencil });
    }

    /// <summary>Limits <see cref="DrawNow"/> to a rectangle of pixels; null lifts the limit.</summary>
    public static void SetScissor(Rect? pixels) => Gpu.SetScissor(pixels ?? new Rect(Vector2.Zero, flat!.Value.Size));

    /// <summary>Draws the frame into the output, which has the screen's size; null is the window.</summary>
    internal static void DrawFrame(RenderTexture? output)
    {
        Gpu.DeleteWhatIsDue();
        if (IsSoftware) NativeHeap.GrowByLargePages();
        frameOutput = output;
        DrawCalls = Triangles = 0;
        Gpu.BeginFrame();
        GpuProgram.ShelveIdle();
        GpuTexture.FreeIdle();
        BeforeFrame.Raise();
        Smoothing smoothing = Smoothing != Smoothing.Automatic ? Smoothing : Gpu.IsSoftware ? Smoothing.EdgePass : Smoothing.Multisample;
        RenderTexture? picture = DrawCameras(smoothing);
        int samples = smoothing == Smoothing.Multisample ? SampleCount : 1;
        StepRehearsal(samples);
        if (picture != null && FramesStayed == 0)
        {
            FetchExpected(samples);
            FetchSoonSeen(samples);
        }
        if (picture != null && IsSceneSoft) (picture, smoothing) = (SoftFocus.Of(picture), Smoothing.None);

        Gpu.EndScene();
        BeginFlat(output, Screen.Size);
        Gpu.Clear(picture == null ? Color.Black : null);
        if (picture != null) DrawNow(ScreenPass.Showing(picture, ScreenEffect, smoothing));
        Gpu.HandOver();
        Overlay.Raise();
        Gpu.HandOver();
        SetScissor(null);
        flat = null;
        GpuProgram.ForgetSource();
    }

    /// <summary>Whether the overlay will hide all that the screen's cameras would draw.</summary>
    internal static Func<bool>? IsScreenCovered { get; set; }

    /// <summary>The target at this size, made anew if it has another.</summary>
    internal static RenderTexture Fit(ref RenderTexture? target, Int2 size, int samples = 1, bool holdsDepth = false)
    {
        if (target != null && target.Width == size.X && target.Height == size.Y && target.Samples == samples) return target;
        target?.DestroyNow();
        return target = new RenderTexture(size.X, size.Y) { Samples = samples, HoldsDepth = holdsDepth };
    }

    static RenderTexture? DrawCameras(Smoothing smoothing)
    {
        cameras.Clear();
        cameras.AddRange(Camera.Running);
        // Targets first, since the screen's cameras may show them.
        cameras.Sort(static (a, b) => (a.Target == null, a.depth, a.Id).CompareTo((b.Target == null, b.depth, b.Id)));
        Int2 size = IsSceneSoft ? SoftFocus.PictureSize : Int2.Round(Vector2.Max((Vector2)Screen.Size * RenderScale, Vector2.One));
        RenderTexture? picture = null;
        canStand = JoinsStills && !MovesSwiftly && smoothing == Smoothing.EdgePass && ScreenEffect == null && !IsSceneSoft
            && cameras is [.., { Target: null }] && (cameras.Count == 1 || cameras[^2].Target != null);
        MovesSwiftly = false;
        bool covered = IsSceneHeld || !wasSceneHeld && IsScreenCovered?.Invoke() == true;
        wasSceneHeld = IsSceneHeld;
        double start = Time.Real, end = double.PositiveInfinity;
        if (!covered && CanStay(size))
        {
            if (IsTooLate) return Stay();
            (end, fetchesBefore) = (LatestMoment, Gpu.Fetches);
        }
        foreach (Camera camera in cameras)
        {
            if (camera.Target == null && covered) continue;
            if (camera.Target == null && picture == null)
            {
                picture = Fit(ref scene, size, smoothing == Smoothing.Multisample ? SampleCount : 1);
                if (camera.clear != CameraClear.Color || camera.viewport != new Rect(0, 0, 1, 1)) Begin(picture, size, Color.Black);
            }
            if ((camera.Target ?? picture).OrNull() is not { } target) continue;
            camera.WasLeft = !DrawCamera(camera, target, camera.Target == null || camera.ServesScene ? end : double.PositiveInfinity);
            if (camera.WasLeft) return Stay();
        }
        if (picture is { Samples: 1 } && IsSoftware && IsPaced) NoteShown(picture, start);
        else ForgetShown();
        if (picture != null) StillView.Take(picture, ref scene);
        if (picture is not { Samples: > 1 }) return picture;
        Gpu.SetScissor(new Rect(Vector2.Zero, size));
        GpuTexture.Copy(picture, Fit(ref resolved, size));
        return resolved;
    }

    static void Begin(RenderTexture target, Int2 size, Color color)
    {
        GpuTexture.DrawInto(target);
        Gpu.SetViewport(new Rect(Vector2.Zero, size));
        Gpu.Clear(color);
    }

    static void BeginFlat(RenderTexture? target, Int2 size)
    {
        flat = (target, size);
        GpuTexture.DrawInto(target);
        Gpu.SetViewport(new Rect(Vector2.Zero, size));
        ViewGlobals.PublishFlat(size);
        Shader.SetGlobalKeyword(multisampled, false);
    }
}
