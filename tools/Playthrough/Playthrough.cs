using Vantor.Story;
using Vantor.UI.Framework;

namespace Vantor.Tools;

/// <summary>Plays the season through the real screens and races, by taps and by driving, and checks what each step must leave.</summary>
public sealed partial class Playthrough : IDisposable
{
    public const string UsualStarter = "Citizen";

    readonly Queue<SeasonWalk.Step> steps;
    readonly string starter;
    int restarts;

    /// <summary>Starts the game in the present data folder, and plays on from what is done there already.</summary>
    /// <param name="from">The step to begin with. Those before it are played by the rules alone.</param>
    public Playthrough(string from = null, InputDevice device = InputDevice.Pointer, string starter = UsualStarter)
    {
        (steps, this.starter) = (new(SeasonWalk.Steps(starter)), starter);
        if (from != null && !steps.Any(step => step.Name == from))
            throw new UsageException($"\"{from}\" is none of: {string.Join(", ", steps.Select(step => step.Name))}.");
        Newcomer = new Newcomer(ScriptedPlayer.Begin(new Arguments()), device);
        Player.Device = device;
        SaveCoordinator.Transact(SaveReason.Debug, () => SkipTo(from));
        while (NextStep != null && IsDone(NextStep)) steps.Dequeue();
    }

    public static (int Silver, int Gold, int Points, int Xp, int Stars) Purse =>
        (StoryEconomy.Cash, ClubEconomy.Gold, WorkshopPoints.Balance, StoryEconomy.Xp, CareerStars.Total);

    public Newcomer Newcomer { get; }
    public string NextStep => steps.TryPeek(out var step) ? step.Name : null;
    public bool CanGoOn => NextStep != null && WayThrough(NextStep) != null;

    ScriptedPlayer Player => Newcomer.Player;

    public void PlayOn(string upTo = null)
    {
        while (CanGoOn && NextStep != upTo) PlayNextStep();
    }

    public void PlayNextStep()
    {
        string name = steps.Dequeue().Name;
        WayThrough(name)();
        var mark = SeasonPath.Marks.Single(mark => mark.Step == name);

        // The figures are those of the usual starter; the others cost more or less.
        Require(starter == UsualStarter ? mark.Reached == mark : mark.Reached.Stars == mark.Stars, $"Wanted {mark}, but has {mark.Reached}");
    }

    /// <summary>Closes the game where it stands and opens it again, which must neither lose nor pay anything.</summary>
    public void Restart()
    {
        var before = Purse;
        restarts++;
        Newcomer.Hands.LetGo();
        Player.Restart();
        Require(before == Purse, $"A restart turned {before} into {Purse}");
        Enter();
    }

    /// <summary>From the title into the game.</summary>
    public Playthrough Enter()
    {
        Player.WaitFor(MenuNavigator.Splash);
        Newcomer.Read("title").Hands.Confirm();
        Newcomer.CarryOn(() => Player.CurrentScreen != MenuNavigator.Splash, "the game");
        if (Player.Settle().CurrentScreen == MenuNavigator.MainMenu) OpenTheMapFromTheMenu();
        return this;
    }

    public void Dispose() => BoosterClock.Restart(TimeProvider.System);

    void SkipTo(string from)
    {
        if (from == null) return;
        while (NextStep != from) steps.Dequeue().Play();
        SeasonPlayer.OpenMap();
        ContextualTutorialService.InvalidateCache();
        if (CareerStars.Total > 0) ContextualTutorialService.MarkCompleted("first_map");
    }

    void Require(bool holds, string otherwise)
    {
        if (!holds) throw Player.Failure(otherwise);
    }
}
