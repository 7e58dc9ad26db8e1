using Vantor.Track;

namespace Vantor.LevelBuild;

/// <summary>Bakes a level text into its path and game assets and completes its track. A text with faults leaves the last bake alone.</summary>
public sealed class LevelRecipe : ContentRecipe
{
    public override string Ending => LevelReader.Ending;

    public override string[] Code => ["game/LevelBuild", "game/Track/Analysis", "game/Track/Render/LevelRenderer.Merge.cs", "engine/Graphics/Meshes"];

    /// <summary>After the models that stand along the road.</summary>
    public override int Stage => 2;

    /// <summary>How many threads may mesh one level; -1 for all.</summary>
    public int Workers { get; init; } = -1;

    /// <summary>Takes nothing over from the last bake.</summary>
    public bool FromNothing { get; init; }

    public override void Build(ContentJob job)
    {
        job.DependOn(LevelReader.StyleFolder);
        job.DependOn("Levels/Furniture");
        job.DependOn("Environment/Skies");

        var draft = new LevelDraft(job.Name, job.Text, job.ReadText);
        LevelBaker baked = draft.Faults.Length == 0 ? LevelBaker.Bake(draft.Source, draft.Layout, workers: Workers) : null;
        foreach (LevelFault fault in draft.Faults) job.Fault(fault.Line, fault.Text);
        if (draft.Faults.Length > 0) return;

        job.Write(LevelTrack.GameResource(job.Name), baked.Game);
        job.Write(LevelTrack.PathResource(job.Name), baked.Path);
    }
}
