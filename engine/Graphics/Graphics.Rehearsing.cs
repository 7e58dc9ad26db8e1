namespace Vantor.Engine;

// Under a cover, draws what a scene is going to show, so that nothing of it is new when the cover goes.
public static partial class Graphics
{
    // A cover that moves should not stand still for longer.
    const double RehearsalFrameSeconds = 0.05;

    static Rehearsal? rehearsal;
    static bool isRehearsing;
    static double longestRehearsed;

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
    public static Rehearsal RehearseFirstSight(IEnumerable<DrawItem> extras)
    {
        rehearsal?.Stop();
        return rehearsal = new Rehearsal([], extras, [], []) { IsSeenNext = true };
    }

    internal static IEnumerable<PipelineState> Describe(Rehearsal.Part part)
    {
        if (part.State != null) yield return part.State;
        foreach (DrawItem item in part.Alike)
        {
            if (item.Material.Shader.AssetPath == null || !item.Mesh.IsAlive()) continue;
            uint variant;
            using (part.Keyword?.TurnOn()) variant = item.Material.Variant();
            if (GpuProgram.Of(item.Material.Shader, variant) is { } program)
                yield return PipelineState.Of(item, variant, item.Material.State, program, onScreen: false);
        }
    }

    static void StepRehearsal(int samples)
    {
        // A menu's stage has no main camera, only its own.
        if (rehearsal is { IsOver: false } running && (Camera.Main ?? Camera.OnScreen) is { } camera) Step(running, camera, samples);
    }

    // Apart, since a method that keeps something for a later call allocates it even when it returns at once.
    static void Step(Rehearsal running, Camera camera, int samples)
    {
        GoOffstage(samples);
        if (running.IsNew) Cast(running, camera);
        running.Step(RehearsalFrameSeconds, Prepare, part => Play(running, part, samples));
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
        scene.PrepareAll(Prepare);

        void Add(IEnumerable<DrawItem> played, ShaderId? keyword)
        {
            if (keyword != null) played = played.Where(item => item.Material.Shader.KeywordList.Contains(keyword));
            foreach (var alike in played.GroupBy(item => (item.Material.Shader, item.Material.Variant()))) scene.Add(new([.. alike], null, keyword));
            foreach (PipelineState state in states)
                if (keyword == null || state.Shader.Contains(keyword.Name)) scene.Add(new([], state, keyword));
        }
    }

    static bool Prepare(Rehearsal.Part part)
    {
        if (IsSoftware) return true;
        using var on = part.Keyword?.TurnOn();
        return part.State != null ? Prepare(part.State) : GpuProgram.Prepare(part.Alike[0].Material.Shader, part.Alike[0].Material.Variant());
    }

    // Answers how long the driver worked at most on one thing. Its pictures and the reading of its shader do not count.
    static double Play(Rehearsal scene, Rehearsal.Part part, int samples)
    {
        longestRehearsed = 0;
        isRehearsing = !part.IsToStay;
        using var on = part.Keyword?.TurnOn();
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
        isRehearsing = false;
        return longestRehearsed;
    }

    static void NoteRehearsed(double drawnFrom)
    {
        if (isRehearsing) longestRehearsed = Math.Max(longestRehearsed, Time.Worked - drawnFrom);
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
}
