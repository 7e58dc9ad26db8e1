using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>
/// Plays the season as a new player, with a picture of every scene, card and screen on the way, and sheets of them.
/// "--film 2" adds one for every two seconds of what happens in between, "--lines" one for every line that is spoken.
/// "--tape" films every frame, from the first sight of a screen if "--at" names one, and notes the frame beside each name.
/// "--sound" records all that is heard on the way, and lists the clips that began, by the recording's time.
/// </summary>
public sealed class PlaythroughCommand : ICommand
{
    const int SheetColumns = 6, PicturesASheet = 12;

    public string Name => "playthrough";
    public string Purpose => "Plays the season as a new player, with a picture of everything on the way.";
    public string Usage => "FOLDER [--from STEP] [--steps N] [--device pointer|keys|gamepad] [--starter Citizen] [--size 486x972] [--film SECONDS] [--lines] [--beginner] [--blind] [--sound] [--tape FILM.mkv [--at SCREEN]] [--card]";

    public int Run(Arguments arguments)
    {
        if (arguments.Words is not [var folder]) throw new UsageException("./tool playthrough " + Usage);
        if (!ContentCommand.BuildStale()) return 1;
        Directory.CreateDirectory(folder);
        (Screen.Size, Log.ConsoleLevel) = (arguments.Get("size", new Int2(486, 972)), LogLevel.Warning);
        using var log = new LogCapture();
        using var season = new Playthrough(
            arguments.Get<string>("from", null), arguments.Get("device", InputDevice.Pointer), arguments.Get("starter", Playthrough.UsualStarter));
        Type filmed = arguments.Has("at") ? MenuClasses.FindScreen(arguments.Get("at", "")) : null;
        List<Texture> pictures = []; // those of the sheet that is being filled
        int taken = 0;
        List<string> heard = [];
        using var recording = arguments.Has("sound") ? new AudioRecording() : null;
        AudioSystem.Started += Hear;
        season.Newcomer.Meeting += Note;
        season.Newcomer.IsAttentive = arguments.Has("lines");
        season.Newcomer.IsABeginner = arguments.Has("beginner");
        using var diary = new RaceDiary(season.Newcomer, text => Console.WriteLine($"{Time.UnscaledNow,6:0} s    {text}"));
        float film = arguments.Get("film", float.PositiveInfinity), filmedAt = 0f;
        season.Newcomer.Moving += () =>
        {
            ScriptedPlayer player = season.Newcomer.Player;
            if (arguments.Has("tape") && player.Tape == null && (filmed == null || player.CurrentScreen == filmed)) player.Film(arguments.Get("tape", ""));
            if (Time.UnscaledNow - filmedAt >= film) Note("film");
        };
        try
        {
            season.Enter();
            for (int left = arguments.Get("steps", int.MaxValue); left > 0 && season.CanGoOn; left--) season.PlayNextStep();
            Console.WriteLine(season.NextStep == null ? "The season is over." : $"Stopped before \"{season.NextStep}\".");
        }
        catch (PlayException stuck)
        {
            Log.Error(stuck.Message);
            Note("stuck");
        }
        if (pictures.Count > 0) WriteSheet();
        AudioSystem.Started -= Hear;
        if (recording != null)
        {
            SoundCommand.WriteWave(Path.Combine(folder, "heard.wav"), recording.Channels());
            File.WriteAllLines(Path.Combine(folder, "heard.txt"), heard);
        }
        return log.Errors.Count == 0 ? 0 : 1;

        void Hear(AudioSource source, AudioClip clip) => heard.Add($"{recording?.Seconds,7:0.00}  {source.Node.Name}  {clip.Name}");

        void Note(string name)
        {
            heard.Add($"{recording?.Seconds,7:0.00}  -- {name}");
            filmedAt = Time.UnscaledNow;
            Console.WriteLine($"{Time.UnscaledNow,6:0} s  {name}  {season.Newcomer.Player.Tape?.Frames}");
            if (arguments.Has("blind")) return;
            pictures.Add(season.Newcomer.Player.Picture());
            string file = string.Concat(name.Select(letter => char.IsAsciiLetterOrDigit(letter) ? letter : '-'));
            Png.Write(Path.Combine(folder, $"{++taken:000}-{file}.png"), pictures[^1]);
            if (pictures.Count == PicturesASheet) WriteSheet();
        }

        void WriteSheet()
        {
            Png.Write(Path.Combine(folder, $"sheet-{(taken - 1) / PicturesASheet:00}.png"), Pictures.Sheet([.. pictures], SheetColumns));
            pictures.Clear();
        }
    }
}
