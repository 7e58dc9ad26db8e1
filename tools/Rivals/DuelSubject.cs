using Vantor.Race;

namespace Vantor.Tools;

/// <summary>
/// A race of "rivals people" as its player sees it, from so many seconds after GO on. Options: those of that command, and --strip FRAMES
/// --every SECONDS --columns N.
/// </summary>
public sealed class DuelSubject : IPictureSubject
{
    public string Name => "duel";
    public string Example => "s1.rival.reina_race+40s [--device keys] [--skill novice] [--strip 8 --every 0.5]";

    public Texture Draw(string what, Arguments arguments)
    {
        string[] parts = what.Split('+');
        if (!float.TryParse(parts.ElementAtOrDefault(1)?.TrimEnd('s') ?? "0", out float seconds)
            || StoryMargins.Named([parts[0]], arguments).FirstOrDefault() is not { } config)
            throw new UsageException($"Expected a race and seconds, as in duel:{Example}.");
        DriveSetup setup = DriveSetup.From(null, arguments);
        TrialRace race = StoryPeople.SetOff(TestDrive.Open(setup), setup, config,
            arguments.Get("device", InputDevice.Pointer), arguments.Get("skill", PlayerSkill.Regular), attempt: 0, losses: 0, arguments);
        int frames = arguments.Get("strip", 1);
        var pictures = new List<Texture>();
        for (; pictures.Count < frames; seconds += arguments.Get("every", 0.5f))
        {
            race.DriveTo(seconds);
            pictures.Add(Pictures.Capture());
        }
        return Pictures.Sheet(pictures, arguments.Get("columns", frames));
    }
}
