using Vantor.Track;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Bakes a level text into its path and game assets and completes its track. A text with faults leaves the last bake alone.
/// </summary>
public sealed class LevelRecipe : ContentRecipe
{
    /// <summary>The content folders that levels, and the materials that they name, are made from.</summary>
    public static readonly string[] Ingredients =
        [LevelReader.StyleFolder, "Levels/Furniture", "Levels/Fences", "Levels/Buildings", "Environment/Skies", "Environment/Views", "Foliage"];

    public override string Ending => LevelReader.Ending;

    public override string[] Code =>
        ["bakery/Levels", "game/Environment/Foliage", "bakery/Painting", "game/Environment/Sky",
        "game/Track/Analysis"];

    /// <summary>After the models that stand along the road.</summary>
    public override int Stage => 2;

    /// <summary>How many threads may mesh one level; -1 for all.</summary>
    public int Workers { get; init; } = -1;

    /// <summary>Worth its size only to someone who edits a level again and again; none by default.</summary>
    public LevelCache Cache { get; init; }

    public override void Build(ContentJob job)
    {
        foreach (string folder in Ingredients) job.DependOn(folder);
        job.DependOn("CornerVisualizerSettings.json");    // the speed bake follows it

        var draft = new LevelDraft(job.Name, job.Text, job.ReadText);
        LevelBaker baked = draft.Faults.Length == 0 ? LevelBaker.Bake(draft.Source, draft.Layout, Cache?.Load(job.Name), Workers) : null;
        foreach (LevelFault fault in draft.Faults) job.Fault(fault.Line, fault.Text);
        if (draft.Faults.Length > 0) return;

        Cache?.Store(job.Name, baked.Build);
        job.Write(LevelTrack.GameResource(job.Name), baked.Game);
        job.Write(LevelTrack.PathResource(job.Name), baked.Path);
        if (baked.Jobs != null) job.Write(Story.JobPlaces.LevelResourcePrefix + draft.Source.TrackId, baked.Jobs);
        if (draft.Track != null) job.Write($"{TrackWriter.Folder}/{draft.Source.TrackId}", draft.Track);
    }
}
