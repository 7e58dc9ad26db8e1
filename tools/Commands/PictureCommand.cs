/*
 * Turns subject words into textures and writes them to one PNG. Run checks the words, rebuilds
 * stale content unless told not to, seeds chance and calls Draw for each subject in turn. Draw
 * resets the game loop before it runs the startup stages, so each subject begins from a new start.
 * Errors in the log capture make the exit code 1, though the PNG is written all the same.
 */
using Vantor.App;

namespace Vantor.Tools;

/// <summary>Draws subjects without a display. Several subjects of one size come out as one sheet.</summary>
public sealed class PictureCommand : ICommand
{
    public string Name => "picture";
    public string Purpose => "Draws a car, a road, a screen and much else, without a display.";

    public string Usage =>
        "SUBJECT... OUT.png [--size 1080x2160] [--time ...] [--weather ...] [--columns N] [--smoothing multisample] [--lowest] [--render-scale 0.5] [--card] [--stale]"
        + string.Concat(Catalog.All<IPictureSubject>().Select(subject => $"\n    {subject.Name}:{subject.Example}"));

    /// <summary>One subject, such as "car:Citizen@30", drawn in a fresh engine.</summary>
    public static Texture Draw(string subject, Arguments arguments)
    {
        // Only the first colon splits, so the rest may hold more: "car:Citizen@30" gives "car" and
        // "Citizen@30", and a bare "car" hands the subject an empty string.
        string[] parts = subject.Split(':', 2);
        IPictureSubject kind = Catalog.Named<IPictureSubject>(parts[0])[0];
        GameLoop.Reset();
        Screen.Size = arguments.Get("size", kind.Size);
        GameStartup.Stages.Run(() => { });
        GraphicsOptions.Apply(arguments);
        Graphics.Smoothing = arguments.Get("smoothing", Smoothing.Automatic);
        return kind.Draw(parts.ElementAtOrDefault(1) ?? "", arguments);
    }

    public int Run(Arguments arguments)
    {
        // Needs two words at least: the last is the file, those before it are subjects.
        if (arguments.Words is not [_, .., var file] || !file.EndsWith(".png")) throw new UsageException("./tool picture " + Usage);
        if (!arguments.Has("stale")) ContentCommand.BuildStale();
        // So that two pictures differ only by what was changed in between.
        Chance.Seed(1);
        using var log = new LogCapture();
        List<Texture> pictures = [.. arguments.Words[..^1].Select(subject => Draw(subject, arguments))];
        if (pictures.Exists(picture => picture.SizeOf(0) != pictures[0].SizeOf(0))) throw new UsageException("Give the sheet one --size.");
        // Two pictures make two columns, and six make four unless --columns says otherwise.
        Png.Write(file, Pictures.Sheet(pictures, Math.Min(pictures.Count, arguments.Get("columns", 4))));
        Console.WriteLine($"{file}: {Graphics.Triangles} triangles in {Graphics.DrawCalls} draws");
        return log.Errors.Count == 0 ? 0 : 1;
    }
}
