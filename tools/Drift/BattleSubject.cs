/*
 * Draws a drift battle at a named moment as one picture or a strip of them. Draw reads the
 * section, moment and delay from the subject's text, opens a test battle, and runs it until the
 * moment's condition holds. It then lets the delay pass, prints what the screen check finds, and
 * captures.
 */
using Vantor.Race;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

/// <summary>
/// A drift battle at one of its moments, and some seconds on. Options: --rival ID, --stretches N, --strip FRAMES --every SECONDS, and those
/// of a drive.
/// </summary>
public sealed class BattleSubject : IPictureSubject
{
    /// <summary>
    /// The keys are the words accepted after "@", and Example lists them from here. A condition may
    /// combine a phase with a running countdown or judge, since a phase alone can begin earlier
    /// than the moment meant.
    /// </summary>
    static readonly Dictionary<string, Func<DriftBattlePrototypeController, bool>> Moments = new()
    {
        ["grid"] = battle => battle.Phase == BattlePhase.RivalGrid && GameManager.Instance.CountdownActive,
        ["watch"] = battle => battle.Phase == BattlePhase.RivalRun,
        ["judged"] = battle => battle.Phase == BattlePhase.RivalRun && battle.RivalTargetJudge.Active,
        ["turn"] = battle => battle.Phase == BattlePhase.AttemptGrid && GameManager.Instance.CountdownActive,
        ["drive"] = battle => battle.Phase == BattlePhase.Attempt && battle.PlayerJudge.Active,
        ["land"] = battle => battle.Phase == BattlePhase.AttemptLanding,
        ["verdict"] = battle => battle.Phase == BattlePhase.Verdict,
    };

    public string Name => "battle";
    public string Example => $"AkebiDeroduLesson@{string.Join('|', Moments.Keys)}+2 [--rival Tuva] [--strip 8 --every 0.5]";

    public Texture Draw(string what, Arguments arguments)
    {
        // "AkebiDeroduLesson@drive+2" gives the section, the moment "drive" and 2 seconds.
        string[] parts = what.Split('@', '+');
        if (parts.Length < 2 || !Moments.TryGetValue(parts[1], out var moment)) throw new UsageException($"./tool picture {Name}:{Example}");
        Log.ConsoleLevel = LogLevel.Warning;
        DriftBattleSectionDefinition section = TestBattle.Section(parts[0]);
        BotDriverDefinition rival = Assets.Load<BotDriverDefinition>("BotDrivers/" + arguments.Get("rival", "Derodu"));
        // Without --stretches, a section that has no rival driver of its own counts as one stretch
        // and any other as 0. The array still holds the section once then.
        int stretches = arguments.Get("stretches", section.rivalDriver == null ? 1 : 0);
        var sections = Enumerable.Repeat(section, Math.Max(1, stretches)).ToArray();
        TestBattle test = TestBattle.Open(DriveSetup.From(section.stageId, arguments), rival, stretches, sections);
        test.Until(moment, TestBattle.Style.Slides);
        // A missing or unreadable delay counts as zero.
        float wait = parts.Length > 2 && float.TryParse(parts[2], out float seconds) ? seconds : 0f;
        GameLoop.AdvanceFor(wait);
        for (int i = 0; i < 3; i++) Pictures.DrawFrame();
        foreach (string fault in ScreenCheck.Run()) Console.WriteLine($"{what}: {fault}");
        if (!arguments.Has("strip")) return Pictures.Capture();
        List<Texture> frames = [];
        for (int frame = 0; frame < arguments.Get("strip", 8); frame++)
        {
            // Captures before advancing: with the defaults the eight frames show 0 to 3.5 seconds
            // after the delay.
            frames.Add(Pictures.Capture());
            GameLoop.AdvanceFor(arguments.Get("every", 0.5f));
        }
        // As many columns as frames, so the strip is a single row.
        return Pictures.Sheet(frames, frames.Count);
    }
}
