namespace Vantor.Engine;

// A driver makes a shader's machine code when it first draws with it, for that very state. So warming means drawing, out of sight.
public static partial class Graphics
{
    static RenderTexture? offstage;
    static (IEnumerable<DrawItem> Extras, IEnumerable<PipelineState> States, ShaderId[] LaterKeywords)? rehearsal;

    /// <summary>The variants that are compiled now, each as its shader's path and its keywords.</summary>
    public static IEnumerable<string[]> CompiledVariants =>
        from shader in Shader.LoadAll()
        from variant in shader.Programs.Keys
        select (string[])[shader.AssetPath!, .. shader.KeywordList.Where((_, bit) => (variant >> bit & 1) != 0).Select(word => word.Name)];

    /// <summary>How many variants the driver holds ready; the others are shelved.</summary>
    public static int HeldVariants => GpuProgram.HeldCount;

    /// <summary>For a warm-up to come: whatever is drawn is noted here, unless it is null.</summary>
    public static HashSet<PipelineState>? StatesDrawn { get; set; }

    /// <summary>Draws once like this, with nothing to be seen.</summary>
    /// <param name="isForLater">A software driver need not hold it ready.</param>
    public static void Warm(PipelineState state, bool isForLater = false)
    {
        using Display.Hold hold = Display.Take();
        string[] words = state.Shader.Split(' ');
        if (Assets.Load<Shader>(words[0]) is not { } shader) return;
        GoOffstage(IsSoftware ? 1 : SampleCount);
        if (state.Ground == PipelineState.Screen) GpuTexture.DrawInto(frameOutput);

        uint variant = 0;
        foreach (var (bit, keyword) in shader.KeywordList.Index())
            if (words.Contains(keyword.Name) || (keyword == multisampled && keyword.IsGlobalKeywordOn)) variant |= 1u << bit;
        bool isHeld = shader.Programs.GetValueOrDefault(variant) is { IsHeld: true };
        if (GpuProgram.Of(shader, variant) is not { } program) return;
        var (mesh, material) = (state.MakeMesh(), state.MakeMaterial(shader));
        double started = Time.Real;
        program.Use(new DrawItem(mesh, material, Matrix4x4.Identity));
        Gpu.Apply(material.State);
        GpuMesh.Bind(mesh).Draw(mesh, 0);
        if (isForLater && !isHeld) program.Shelve();
        else program.NoteDrawn(started);
        mesh.DestroyNow();
    }

    /// <summary>The next frame first draws each material of the scene once, in view or not; and again with each of these keywords on.</summary>
    /// <param name="extras">What the scene does not hold yet. They are asked for in that frame, and once more for each keyword.</param>
    public static void Rehearse(IEnumerable<DrawItem> extras, IEnumerable<PipelineState> extraStates, params ShaderId[] laterKeywords) =>
        rehearsal = (extras, extraStates, laterKeywords);

    static void RehearseIfAsked(int samples)
    {
        if (rehearsal is not var (extras, states, laterKeywords) || Camera.Main is not { } camera) return;
        rehearsal = null;
        GpuTexture.KeepWhatIsDrawn();
        drawList.Begin(camera);
        foreach (Renderer renderer in Renderer.Running)
        {
            renderer.Prepare();
            Submit(renderer, drawList);
        }
        drawList.Sort();
        DrawItem[] items = [.. Enumerable.Range(0, drawList.Count).Select(i => drawList.InOrder(i))
            .OrderBy(item => item.Mesh.SubMeshes[item.SubMesh].IndexCount).DistinctBy(KindOf)];
        DrawItem[] late = [.. extras.DistinctBy(KindOf)];

        GoOffstage(samples);
        RehearseForLater([.. items, .. late]);
        foreach (PipelineState state in states) Warm(state, isForLater: true);
        foreach (ShaderId keyword in laterKeywords.Where(keyword => !keyword.IsGlobalKeywordOn))
        {
            keyword.IsGlobalKeywordOn = true;
            GoOffstage(samples);
            RehearseForLater(items.Concat(late).Where(item => item.Material.Shader.KeywordList.Contains(keyword)));
            foreach (PipelineState state in states.Where(state => state.Shader.Contains(keyword.Name))) Warm(state, isForLater: true);
            keyword.IsGlobalKeywordOn = false;
        }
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
    static void RehearseForLater(IEnumerable<DrawItem> items)
    {
        foreach (var alike in items.GroupBy(item => (item.Material.Shader, Variant: item.Material.Variant())))
        {
            bool isHeld = alike.Key.Shader.Programs.GetValueOrDefault(alike.Key.Variant) is { IsHeld: true };
            foreach (DrawItem item in alike) Execute(item, item.Material.State);
            if (!isHeld) GpuProgram.Of(alike.Key.Shader, alike.Key.Variant)?.Shelve();
        }
    }

    // What the engine draws for itself has no path, and needs no warm-up.
    static void Note(in DrawItem item, uint variant, in RenderState state, GpuProgram program)
    {
        if (item.Material.Shader.AssetPath == null || item.Mesh.VertexCount == 0) return;
        bool onScreen = flat is { } open && open.Target == frameOutput;
        StatesDrawn!.Add(PipelineState.Of(item, variant, state, program, onScreen));
    }

    static void GoOffstage(int samples)
    {
        var size = new Int2(4, 4);
        Begin(Fit(ref offstage, size, samples), size, Color.Black);
        Shader.SetGlobalKeyword(multisampled, samples > 1);
    }
}
