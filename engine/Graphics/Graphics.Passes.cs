namespace Vantor.Engine;

public static partial class Graphics
{
    const int SampleCount = 4;
    const float SoftwareOversize = 1.5f, LastPictureSeconds = 10f;

    static readonly ShaderId multisampled = "MULTISAMPLED", depthTexture = "uDepthTexture", lightLayers = "uLightLayers";
    static readonly DrawList drawList = new();
    static readonly List<Camera> cameras = [];
    static RenderTexture? scene, resolved, opaqueDepth, smoothed;
    static float smoothedAt;

    // Whether this frame's picture may be shown as one with those before it, and from where in its pixels it looks then.
    static bool canStand;
    static Vector2 lookingFrom;

    // While a camera draws without a graphics card.
    static View? softwareView;

    readonly struct View(Camera camera)
    {
        readonly Vector3 eye = camera.Node.Position;
        readonly Matrix4x4 worldToClip = camera.WorldToClip;
        readonly Frustum roundEye = camera.FrustumRoundEye;

        public bool Pick(SeenTriangles triangles, in DrawItem item, bool isRoundEye, bool oneSided, out int indexCount)
        {
            if (isRoundEye)
            {
                indexCount = triangles.Pick(Vector3.Zero, roundEye, oneSided);
                return true;
            }
            indexCount = 0;
            if (!Matrix4x4.Invert(item.ToWorld, out Matrix4x4 toObject)) return false;
            indexCount = triangles.Pick(Vector3.Transform(eye, toObject), new Frustum(item.ToWorld * worldToClip), oneSided);
            return true;
        }
    }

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
        if (smoothed != null && Time.UnscaledNow - smoothedAt > LastPictureSeconds)
        {
            smoothed.DestroyNow();
            smoothed = null;
        }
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
        SetScissor(null);
        flat = null;
        GpuProgram.ForgetSource();
    }

    /// <summary>Whether the overlay will hide all that the screen's cameras would draw.</summary>
    internal static Func<bool>? IsScreenCovered { get; set; }

    static bool wasSceneHeld;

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
        canStand = JoinsStills && smoothing == Smoothing.EdgePass && ScreenEffect == null && !IsSceneSoft
            && cameras is [.., { Target: null }] && (cameras.Count == 1 || cameras[^2].Target != null);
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

    /// <summary>False if it came to the end of its time before all was drawn.</summary>
    static bool DrawCamera(Camera camera, RenderTexture target, double end = double.PositiveInfinity)
    {
        BeforeCamera.Raise(camera);
        Gather(camera, drawList);
        lookingFrom = canStand && camera.Target == null ? StillView.Look(drawList, target.SizeOf(0)) : default;
        bool isWhole = DrawOn(drawList, target, 0, end) == drawList.Count;
        lookingFrom = default;
        return isWhole;
    }

    /// <summary>Draws what a camera gathered, from one item on, until so late in real time. Answers the item to go on with.</summary>
    static int DrawOn(DrawList list, RenderTexture target, int next, double end)
    {
        Camera camera = list.Camera;
        var size = new Int2(target.Width, target.Height);
        var pixels = new Rect(camera.viewport.Min * size, camera.viewport.Size * size);
        RenderTexture? depth = camera.keepsDepth ? Fit(ref opaqueDepth, size, holdsDepth: true) : null;
        GpuTexture.DrawInto(target);
        Gpu.SetViewport(pixels);
        if (next == 0) Gpu.Clear(camera.clear == CameraClear.Color ? camera.background : null);
        if (next == 0 && camera.HiddenPart is { } hidden)
        {
            Gpu.SetScissor(new Rect(pixels.PointAt(hidden.Min), pixels.Size * hidden.Size));
            Gpu.Clear(camera.background, depth: 0f);
            Gpu.SetScissor(pixels);
        }
        if (camera.SeenPart is { } seen) Gpu.SetScissor(new Rect(pixels.PointAt(seen.Min), pixels.Size * seen.Size));
        ViewGlobals.Publish(camera, pixels.Size, lookingFrom);
        Shader.SetGlobalKeyword(multisampled, target.Samples > 1);
        Shader.Globals.Set(depthTexture, Texture.White);
        softwareView = IsSoftware && !camera.orthographic ? new View(camera) : null;
        while (next < list.Count)
        {
            ref readonly DrawItem item = ref list.InOrder(next++);
            if (depth != null && item.Material.Queue > RenderQueue.LastOpaque)
            {
                GpuTexture.Copy(target, depth);
                Shader.Globals.Set(depthTexture, depth);
                depth = null;
            }
            if (!Execute(item, item.Material.State, end))
            {
                next--;
                break;
            }
            if (Time.Real > end && (list != drawList || HasFetched)) break;
        }
        softwareView = null;
        return next;
    }

    static void BeginFlat(RenderTexture? target, Int2 size)
    {
        flat = (target, size);
        GpuTexture.DrawInto(target);
        Gpu.SetViewport(new Rect(Vector2.Zero, size));
        ViewGlobals.PublishFlat(size);
        Shader.SetGlobalKeyword(multisampled, false);
    }

    /// <summary>False if it is not drawn, since handing over its textures took until so late in real time, and there are more.</summary>
    static bool Execute(in DrawItem item, RenderState state, double end = double.PositiveInfinity)
    {
        uint variant = item.Material.Variant();
        GpuMesh mesh = GpuMesh.Bind(item.Mesh);
        int picked = 0;
        bool inPart = false;
        if (softwareView is { } view && item.Material.Shader is var shader && shader.IsRoundEye(variant) is var isRoundEye
            && (isRoundEye || shader.KeepsShape(variant)) && mesh.SidesOf(item.Mesh, item.SubMesh) is { } sides)
        {
            inPart = view.Pick(sides, item, isRoundEye, state.Cull == CullMode.Back, out picked);
            if (inPart && picked == 0) return true;
            inPart &= sides.IsWorthParting;
        }

        GpuProgram program = GpuProgram.Of(item.Material.Shader, variant) ?? GpuProgram.Of(StandIn.Shader, 0)!;
        if (end < double.PositiveInfinity && !program.HandOverTextures(item, end)) return false;
        double started = Time.Real;
        if (Shader.Globals.GetFloat(lightLayers) != item.LightLayers) Shader.Globals.Set(lightLayers, item.LightLayers);
        program.Use(item);
        Gpu.Apply(state);
        Gpu.SetMirrored(item.ToWorld.GetDeterminant() < 0);
        if (StatesDrawn != null) Note(item, variant, state, program);
        if (Drawn != null) drawnState = state;
        double drawnFrom = isRehearsing ? Time.Real : 0;
        for (int i = item.Material.Shader == DrawnAgain ? TimesDrawnAgain : 0; i >= 0; i--)
        {
            int triangles = inPart ? mesh.DrawPicked(item.Mesh, item.SubMesh, picked) : mesh.Draw(item.Mesh, item.SubMesh);
            Gpu.NoteDrawn(triangles);
            Triangles += triangles;
            DrawCalls++;
            Drawn?.Invoke(item, triangles);
        }
        NoteRehearsed(drawnFrom);
        program.NoteDrawn(started, isRehearsing);
        return true;
    }
}
