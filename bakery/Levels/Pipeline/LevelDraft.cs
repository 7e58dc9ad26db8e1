namespace Vantor.Bakery.Levels;

/// <summary>A level text that has been read, laid out and checked: everything short of meshing it.</summary>
public sealed class LevelDraft
{
    public const string Folder = "Levels";

    /// <param name="readContent">Gives the text of another content file, or none when it is missing.</param>
    public LevelDraft(string key, string text, Func<string, string> readContent)
    {
        Source = LevelReader.Read(key, text);
        if (Source.RoadIsSound)
        {
            Layout = new LevelLayout(Source.Data);
            Source.Data.waters.AddRange(Source.Waters.Select(water => WaterOutline.Of(Layout, water)));
            foreach (LevelSource.View view in Source.Views) ViewLayout.Add(Layout, view);
            RoadChecks.Run(Source, Layout);
            RailChecks.Run(Source, Layout);
        }
        if (Source.TrackId != null) Track = TrackWriter.Write(Source, Layout, readContent(TrackWriter.FileOf(Source)));
        else if (Source is { Stages: [var stage, ..], TrackLine: 0 })
            Source.Fault(stage.Line, "the stage belongs to no track", "add a track line");
        else if (Source is { Jobs: [var job, ..], TrackLine: 0 }) Source.Fault(job.Line, "the job belongs to no track", "add a track line");
    }

    public LevelSource Source { get; }

    /// <summary>None when the road could not be laid.</summary>
    public LevelLayout Layout { get; }

    /// <summary>None when the text names no track or has faults.</summary>
    public TrackDefinition Track { get; }

    /// <summary>In the order of their lines.</summary>
    public LevelFault[] Faults => [.. Source.Faults.OrderBy(fault => fault.Line)];

    /// <summary>The keys of the game's levels.</summary>
    public static string[] Keys =>
        [.. Directory.EnumerateFiles(Path.Combine(Folders.Content, Folder), "*" + LevelReader.Ending)
            .Select(Path.GetFileNameWithoutExtension).Order()];

    /// <summary>A level's text, named as below the content folder.</summary>
    public static string FileOf(string key) => $"{Folder}/{key}{LevelReader.Ending}";

    /// <summary>One of the game's levels.</summary>
    public static LevelDraft Of(string key) => new(key, ReadContent(FileOf(key)), ReadContent);

    public static string ReadContent(string file) => Assets.Locate(file) is { } found ? File.ReadAllText(found) : null;
}
