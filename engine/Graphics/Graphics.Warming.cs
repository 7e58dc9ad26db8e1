namespace Vantor.Engine;

// A driver makes a shader's machine code when it first draws with it, for that very state. So warming means drawing, out of sight.
public static partial class Graphics
{
    // What happens in sight must not show.
    const double FetchingFrameSeconds = 0.002;

    static RenderTexture? offstage;
    static RenderState drawnState;
    static ShaderId? expected;

    /// <summary>The variants that are compiled now, each as its shader's path and its keywords.</summary>
    public static IEnumerable<string[]> CompiledVariants =>
        from shader in Shader.LoadAll()
        from variant in shader.Programs.Keys
        select (string[])[shader.AssetPath!, .. shader.KeywordList.Where((_, bit) => (variant >> bit & 1) != 0).Select(word => word.Name)];

    /// <summary>How many variants the driver holds ready; the others are shelved.</summary>
    public static int HeldVariants => GpuProgram.HeldCount;

    /// <summary>For a warm-up to come: whatever is drawn is noted here, unless it is null.</summary>
    public static HashSet<PipelineState>? StatesDrawn { get; set; }

    static bool IsOnScreen => flat is { } open && open.Target == frameOutput;

    /// <summary>Has a graphics card's driver compile what is to be drawn like this, while the game goes on. Answers whether that is done.</summary>
    public static bool Prepare(PipelineState state)
    {
        if (IsSoftware) return true;
        string[] words = state.Shader.Split(' ');
        if (Assets.Load<Shader>(words[0]) is not { } shader) return true;
        Shader.SetGlobalKeyword(multisampled, true);
        return GpuProgram.Prepare(shader, VariantFor(shader, words));
    }

    /// <summary>Only reads the shader of what is to be drawn like this, which takes about as long as the first draw. False if it was there.</summary>
    public static bool ReadShader(PipelineState state)
    {
        using Display.Hold hold = Display.Take();
        string[] words = state.Shader.Split(' ');
        if (Assets.Load<Shader>(words[0]) is not { } shader) return false;
        Shader.SetGlobalKeyword(multisampled, !IsSoftware && SampleCount > 1);
        uint variant = VariantFor(shader, words);
        if (shader.Programs.ContainsKey(variant)) return false;
        GpuProgram.Of(shader, variant);
        return true;
    }

    /// <summary>Draws once like this, with nothing to be seen.</summary>
    /// <param name="isForLater">A software driver need not hold it ready.</param>
    /// <param name="isAfresh">
    /// What another process has made is only found by a program that has drawn in no other way yet, so the scene's own stands aside.
    /// </param>
    public static void Warm(PipelineState state, bool isForLater = false, bool isAfresh = false)
    {
        using Display.Hold hold = Display.Take();
        string[] words = state.Shader.Split(' ');
        if (Assets.Load<Shader>(words[0]) is not { } shader) return;
        GoOffstage(IsSoftware ? 1 : SampleCount);
        if (state.Ground == PipelineState.Screen) GpuTexture.DrawInto(frameOutput);

        uint variant = VariantFor(shader, words);
        bool isHeld = shader.Programs.GetValueOrDefault(variant) is { IsHeld: true };
        if (GpuProgram.Of(shader, variant) is not { } program) return;
        GpuProgram.SetAside? own = isAfresh && isHeld ? program.StandAside() : null;
        var (mesh, material) = (state.MakeMesh(), state.MakeMaterial(shader));
        double started = GpuProgram.BeginDraw();
        program.Use(new DrawItem(mesh, material, Matrix4x4.Identity));
        Gpu.Apply(material.State);
        GpuMesh bound = GpuMesh.Bind(mesh);
        double drawnFrom = Time.Worked;
        bound.Draw(mesh, 0);
        NoteRehearsed(drawnFrom);
        if (own is { } scenes) program.StepBack(scenes);
        else if (isForLater && !isHeld) program.Shelve();
        else program.NoteDrawn(started, isRehearsal: true);
        mesh.DestroyNow();
    }

    /// <summary>
    /// The engine's own passes, for which a software driver makes machine code too: a copy to a smaller picture, as <see cref="Exposure"/>
    /// makes it, a scene out of focus, one at rest, and the clearing of only a part, as behind a panel.
    /// </summary>
    public static void WarmSmoothing()
    {
        using Display.Hold hold = Display.Take();
        RenderTexture large = new(6, 6), small = new(4, 4);
        GpuTexture.Copy(large, small);
        RenderTexture soft = SoftFocus.Of(large);
        GoOffstage(1);
        Gpu.SetScissor(new Rect(0, 0, 2, 2));
        Gpu.Clear(Color.Black, depth: 0f);
        Gpu.Clear(null);
        GpuTexture.DrawInto(frameOutput);
        ExecutePass(ScreenPass.Showing(soft, null, Smoothing.None));
        if (IsSoftware) SmoothEdges(large);
        large.DestroyNow();
        small.DestroyNow();
    }

    static void SmoothEdges(RenderTexture large)
    {
        // All of them larger than a power of two, as screens are: the driver makes other code where one is not.
        ExecutePass(ScreenPass.ShowingAsOne([(large, default), (large, default), (large, default), (large, default)]));
        // A moving scene with smooth edges, as races draw it and, at full scale, replays.
        RenderTexture full = new(Screen.Size.X, Screen.Size.Y);
        ExecutePass(ScreenPass.Showing(large, null, Smoothing.EdgePass));
        ExecutePass(ScreenPass.Showing(full, null, Smoothing.EdgePass));
        full.DestroyNow();
    }

    static void ExecutePass(in DrawItem pass) => Execute(pass, pass.Material.State with { DepthTest = Compare.Always, DepthWrite = false });

    /// <summary>
    /// Called in the frames before a keyword comes on for all shaders, so that each fetches a few variants of what is in view from the
    /// shelf. All of them at once would hold up a frame.
    /// </summary>
    public static void Expect(ShaderId keyword) => expected = keyword;

    /// <summary>Call it each frame while copies of this program take all processors: the driver then has no time to file what it makes.</summary>
    public static void PutOffFiling() => GpuProgram.PutOffFiling();

    /// <summary>For <see cref="Drawn"/>: what the driver needed for this item, or null for what the engine draws for itself.</summary>
    public static PipelineState? Describe(in DrawItem item)
    {
        if (item.Material?.Shader.AssetPath == null || item.Mesh.VertexCount == 0) return null;
        uint variant = item.Material.Variant();
        return GpuProgram.Of(item.Material.Shader, variant) is { } program ? PipelineState.Of(item, variant, drawnState, program, IsOnScreen) : null;
    }

    static uint VariantFor(Shader shader, string[] words)
    {
        uint variant = 0;
        foreach (var (bit, keyword) in shader.KeywordList.Index())
            if (words.Contains(keyword.Name) || (keyword == multisampled && keyword.IsGlobalKeywordOn)) variant |= 1u << bit;
        return variant;
    }

    static void FetchExpected(int samples)
    {
        (ShaderId? keyword, expected) = (expected, null);
        if (keyword is not { IsGlobalKeywordOn: false }) return;
        double end = Time.Real + FetchingFrameSeconds;
        for (int i = 0; i < drawList.Count && Time.Real < end; i++)
        {
            DrawItem item = drawList.InOrder(i);
            Shader shader = item.Material.Shader;
            int bit = shader.KeywordList.IndexOf(keyword);
            if (bit < 0 || shader.Programs.GetValueOrDefault(item.Material.Variant() | 1u << bit) is not { IsHeld: false }) continue;
            GoOffstage(samples);
            using var on = keyword.TurnOn();
            Execute(item, item.Material.State);
        }
    }

    // What the engine draws for itself has no path, and needs no warm-up.
    static void Note(in DrawItem item, uint variant, in RenderState state, GpuProgram program)
    {
        if (item.Material.Shader.AssetPath == null || item.Mesh.VertexCount == 0) return;
        StatesDrawn!.Add(PipelineState.Of(item, variant, state, program, IsOnScreen));
    }

    static void GoOffstage(int samples)
    {
        var size = new Int2(4, 4);
        Begin(Fit(ref offstage, size, samples), size, Color.Black);
        Shader.SetGlobalKeyword(multisampled, samples > 1);
    }
}
