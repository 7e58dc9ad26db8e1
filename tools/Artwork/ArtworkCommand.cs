namespace Vantor.Tools;

/// <summary>Takes the still artwork anew. It is committed, so that a first start need not draw it.</summary>
public sealed class ArtworkCommand : ICommand
{
    public string Name => "artwork";
    public string Purpose => "Takes the menus' still artwork again.";
    public string Usage => "[PART-OF-PATH...]";

    public int Run(Arguments arguments)
    {
        if (!ContentCommand.BuildStale()) return 1;
        foreach (Shot shot in Shot.ReadAll().Where(shot => arguments.Words.Length == 0 || arguments.Words.Any(shot.Path.Contains)))
        {
            Jpeg.Write(Path.Combine(Folders.Content, shot.Path + ".jpg"), ShotStage.Take(shot));
            Console.WriteLine(shot.Path);
        }
        return 0;
    }
}
