namespace Vantor.Engine;

// A driver makes a shader's machine code when it first draws with it, for that very state. So warming means drawing, out of sight.
public static partial class Graphics
{
    // A cover that moves should not stand still for longer; what happens in sight must not show.
    const double RehearsalFrameSeconds = 0.05, FetchingFrameSeconds = 0.002;

    static RenderTexture? offstage;
    static RenderState drawnState;
    static ShaderId? expected;
    static Rehearsal? rehearsal;
    static bool isRehearsing;
    static double longestRehearsed;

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
        double started = Time.Real;
        program.Use(new DrawItem(mesh, material, Matrix4x4.Identity));
        Gpu.Apply(material.State);
        GpuMesh bound = GpuMesh.Bind(mesh);
        double drawnFrom = Time.Real;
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
        DrawItem pass = ScreenPass.Showing(soft, null, Smoothing.None);
        Execute(pass, pass.Material.State with { DepthTest = Compare.Always, DepthWrite = false });
        pass = ScreenPass.ShowingAsOne([(large, default), (small, default), (large, default), (small, default)]);
        Execute(pass, pass.Material.State with { DepthTest = Compare.Always, DepthWrite = false });
        large.DestroyNow();
        small.DestroyNow();
    }

    /// <summary>From the next frame on, draws each material of the scene once, in view or not; and again with each of these keywords on.</summary>
    /// <param name="waiting">They are in the scene, but do not run yet.</param>
    /// <param name="extras">What the scene does not hold yet.</param>
    public static Rehearsal Rehearse(
        IEnumerable<Renderer> waiting, IEnumerable<DrawItem> extras, IEnumerable<PipelineState> extraStates, params ShaderId[] laterKeywords)
    {
        rehearsal?.Stop();
        return rehearsal = new Rehearsal(waiting, extras, extraStates, laterKeywords);
    }

    /// <summary>The same for a scene that will be seen as soon as this is over.</summary>
    public static Rehearsal RehearseFirstSight()
    {
        rehearsal?.Stop();
        return rehearsal = new Rehearsal([], [], [], []) { IsSeenNext = true };
    }

    /// <summary>
    /// Called in the frames before a keyword comes on for all shaders, so that each fetches a few variants of what is in view from the
    /// shelf. All of them at once would hold up a frame.
    /// </summary>
    public static void Expect(ShaderId keyword) => expected = keyword;

    /// <summary>Call it each frame while copies of this program take all processors: the driver then has no time to file what it makes.</summary>
    public static void PutOffFiling() => GpuProgram.PutOffFiling();

    internal static IEnumerable<PipelineState> Describe(Rehearsal.Part part)
    {
        if (part.State != null) yield return part.State;
        foreach (DrawItem item in part.Alike)
        {
            if (item.Material.Shader.AssetPath == null || !item.Mesh.IsAlive()) continue;
            part.Keyword?.IsGlobalKeywordOn = true;
            uint variant = item.Material.Variant();
            part.Keyword?.IsGlobalKeywordOn = false;
            if (GpuProgram.Of(item.Material.Shader, variant) is { } program)
                yield return PipelineState.Of(item, variant, item.Material.State, program, onScreen: false);
        }
    }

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
            keyword.IsGlobalKeywordOn = true;
            Execute(item, item.Material.State);
            keyword.IsGlobalKeywordOn = false;
        }
    }

    static void StepRehearsal(int samples)
    {
        if (rehearsal is { IsOver: false } running && Camera.Main is { } camera) Step(running, camera, samples);
    }

    // Apart, since a method that keeps something for a later call allocates it even when it returns at once.
    static void Step(Rehearsal running, Camera camera, int samples)
    {
        if (running.IsNew) Cast(running, camera);
        GoOffstage(samples);
        running.Step(RehearsalFrameSeconds, part => Play(running, part, samples));
        if (running.IsOver) rehearsal = null;
    }

    static void Cast(Rehearsal scene, Camera camera)
    {
        scene.IsNew = false;
        drawList.Begin(camera);
        foreach (Renderer renderer in Renderer.Running.Concat(scene.Waiting))
        {
            renderer.Prepare();
            Submit(renderer, drawList);
        }
        drawList.Sort();
        // The smallest of each kind, but in the scene's order: a driver files what one shader does second as following the first.
        DrawItem[] items = [.. Enumerable.Range(0, drawList.Count).Select(i => drawList.InOrder(i)).GroupBy(KindOf)
            .Select(kind => kind.MinBy(item => item.Mesh.SubMeshes[item.SubMesh].IndexCount))];
        DrawItem[] late = [.. scene.Extras.DistinctBy(KindOf)];
        PipelineState[] states = [.. scene.States];

        Add(items.Concat(late), null);
        foreach (ShaderId keyword in scene.LaterKeywords.Where(keyword => !keyword.IsGlobalKeywordOn)) Add(items.Concat(late), keyword);

        void Add(IEnumerable<DrawItem> played, ShaderId? keyword)
        {
            if (keyword != null) played = played.Where(item => item.Material.Shader.KeywordList.Contains(keyword));
            foreach (var alike in played.GroupBy(item => (item.Material.Shader, item.Material.Variant()))) scene.Add(new([.. alike], null, keyword));
            foreach (PipelineState state in states)
                if (keyword == null || state.Shader.Contains(keyword.Name)) scene.Add(new([], state, keyword));
        }
    }

    // Answers how long the driver drew at most for one thing. Its pictures and the reading of its shader do not count.
    static double Play(Rehearsal scene, Rehearsal.Part part, int samples)
    {
        longestRehearsed = 0;
        isRehearsing = !part.IsToStay;
        part.Keyword?.IsGlobalKeywordOn = true;
        if (part.State != null)
        {
            Warm(part.State, isForLater: true);
            GoOffstage(samples);
        }
        else if (part.IsToStay) Execute(part.Alike);
        else
        {
            RehearseForLater(part.Alike);
            // By the end the driver has filed it, and has it back at once.
            if (part.Keyword == null && (scene.IsSeenNext || GpuProgram.AreKept)) scene.Add(part with { IsToStay = true });
        }
        part.Keyword?.IsGlobalKeywordOn = false;
        isRehearsing = false;
        return longestRehearsed;
    }

    static void NoteRehearsed(double drawnFrom)
    {
        if (isRehearsing) longestRehearsed = Math.Max(longestRehearsed, Time.Real - drawnFrom);
    }

    // Things of one kind have the same machine code and pictures.
    static (Shader, uint, RenderState, int) KindOf(DrawItem item)
    {
        var rest = new HashCode();
        foreach (VertexField field in item.Mesh.Layout.Fields) rest.Add(field);
        item.Material.Properties.AddTexturesTo(ref rest);
        item.Block?.AddTexturesTo(ref rest);
        item.SlotBlock?.AddTexturesTo(ref rest);
        return (item.Material.Shader, item.Material.Variant(), item.Material.State, rest.ToHashCode());
    }

    // Most of these will wait for long, and some for ever, so the driver keeps only what is in view already.
    static void RehearseForLater(DrawItem[] alike)
    {
        (Shader shader, uint variant) = (alike[0].Material.Shader, alike[0].Material.Variant());
        bool isHeld = shader.Programs.GetValueOrDefault(variant) is { IsHeld: true };
        Execute(alike);
        if (!isHeld) GpuProgram.Of(shader, variant)?.Shelve();
    }

    static void Execute(DrawItem[] alike)
    {
        foreach (DrawItem item in alike)
            if (item.Mesh.IsAlive()) Execute(item, item.Material.State);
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
