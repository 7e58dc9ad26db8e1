/*
 * Passes signals from the code that drives a rival to whoever shows them, without either knowing
 * the other. The events are static and would outlive a race with their listeners, so Clear empties
 * them when the game loop resets and when RaceSession clears its field. Listeners sign up anew for
 * each race.
 */
using Vantor.AI;

namespace Vantor.Race;

/// <summary>Cues about what a rival is about to do or has just done. Listeners are dropped with each new race.</summary>
public static class RivalTells
{
    /// <summary>
    /// Runs before the first use of the class, so the reset is hooked up before anyone can listen.
    /// </summary>
    static RivalTells() => GameLoop.Resetting += Clear;

    public static event Action<BotDriver>? NitroWindUpStarted, NitroFired, MistakeTellStarted;
    public static event Action<BotDriver>? OpeningForced, CounterattackStarted, TiringStarted, Spent;

    /// <summary>
    /// An event can be raised only from inside its own class, hence a method for each.
    /// </summary>
    public static void RaiseNitroWindUpStarted(BotDriver bot) => NitroWindUpStarted.Raise(bot);

    public static void RaiseNitroFired(BotDriver bot) => NitroFired.Raise(bot);

    public static void RaiseMistakeTellStarted(BotDriver bot) => MistakeTellStarted.Raise(bot);

    public static void RaiseOpeningForced(BotDriver bot) => OpeningForced.Raise(bot);

    public static void RaiseCounterattackStarted(BotDriver bot) => CounterattackStarted.Raise(bot);

    public static void RaiseTiringStarted(BotDriver bot) => TiringStarted.Raise(bot);

    public static void RaiseSpent(BotDriver bot) => Spent.Raise(bot);

    public static void Clear() =>
        NitroWindUpStarted = NitroFired = MistakeTellStarted = OpeningForced = CounterattackStarted = TiringStarted = Spent = null;
}
