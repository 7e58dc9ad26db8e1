namespace Vantor.Engine;

// A driver makes a shader's machine code when it first draws with it, for that very state. So warming means drawing, out of sight.
public static partial class Graphics
{
    static RenderTexture? offstage;
    static (IEnumerable<Material> Extras, ShaderId[] LaterKeywords)? rehearsal;

    /// <summary>The variants that are compiled now, each as its shader's path and its keywords.</summary>
    public static IEnumerable<string[]> CompiledVariants =>
        from shader in Shader.LoadAll()
        from variant in shader.Programs.Keys
        select (string[])[shader.AssetPath!, .. shader.KeywordList.Where((_, bit) => (variant >> bit & 1) != 0).Select(word => word.Name)];

    /// <summary>How many variants the driver holds ready; the others are shelved.</summary>
    public static int HeldVariants => GpuProgram.HeldCount;

    /// <summary>Draws once with exactly these keywords, whichever are on for all shaders.</summary>
    /// <param name="isForLater">A software driver need not hold it ready.</param>
    public static void Warm(Shader shader, string[] keywords, bool isForLater = false)
    {
        using Display.Hold hold = Display.Take();
        uint variant = 0;
        foreach (var (bit, keyword) in shader.KeywordList.Index())
            if (keywords.Contains(keyword.Name)) variant |= 1u << bit;
        if (GpuProgram.Of(shader, variant) is not { } program) return;

        GoOffstage(samples: 1);
        program.Use(new DrawItem(ScreenPass.Triangle, new Material(shader), Matrix4x4.Identity));
        Gpu.Apply(shader.State);
        GpuMesh.Bind(ScreenPass.Triangle).Draw(ScreenPass.Triangle, 0);
        if (isForLater) program.Shelve();
    }

    /// <summary>The next frame first draws each material of the scene once, in view or not; and again with each of these keywords on.</summary>
    /// <param name="extras">Those of things that the scene does not hold yet.</param>
    public static void Rehearse(IEnumerable<Material> extras, params ShaderId[] laterKeywords) => rehearsal = (extras, laterKeywords);

    static void RehearseIfAsked(int samples)
    {
        if (rehearsal is not var (extras, laterKeywords) || Camera.Main is not { } camera) return;
        rehearsal = null;
        drawList.Begin(camera);
        foreach (Renderer renderer in Renderer.Running)
        {
            renderer.Prepare();
            Submit(renderer, drawList);
        }
        drawList.Sort();
        DrawItem[] items = [.. Enumerable.Range(0, drawList.Count).Select(i => drawList.InOrder(i))
            .OrderBy(item => item.Mesh.SubMeshes[item.SubMesh].IndexCount).DistinctBy(KindOf)];
        DrawItem[] late = [.. extras.Select(material => new DrawItem(ScreenPass.Triangle, material, Matrix4x4.Identity))];

        GoOffstage(samples);
        foreach (DrawItem item in items) Execute(item, item.Material.State);
        foreach (DrawItem item in late) RehearseForLater(item);
        foreach (ShaderId keyword in laterKeywords.Where(keyword => !keyword.IsGlobalKeywordOn))
        {
            keyword.IsGlobalKeywordOn = true;
            foreach (DrawItem item in items.Concat(late))
                if (item.Material.Shader.KeywordList.Contains(keyword)) RehearseForLater(item);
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

    // Most of these will wait for long, and some for ever.
    static void RehearseForLater(in DrawItem item)
    {
        bool isNew = !item.Material.Shader.Programs.ContainsKey(item.Material.Variant());
        Execute(item, item.Material.State);
        if (isNew) GpuProgram.Of(item.Material.Shader, item.Material.Variant())?.Shelve();
    }

    static void GoOffstage(int samples)
    {
        var size = new Int2(4, 4);
        Begin(Fit(ref offstage, size, samples), size, Color.Black);
        Shader.SetGlobalKeyword(multisampled, samples > 1);
    }
}
