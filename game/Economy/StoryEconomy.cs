/*
 * Reads the Silver balance from the save; Changed is raised only through
 * NotifyTransactionCommitted.
 */
using Vantor.Story;

namespace Vantor.Economy;

/// <summary>The player's Silver.</summary>
public static class StoryEconomy
{
    public static event Action Changed;

    public static int Cash => StorySave.Data.cash;

    public static void NotifyTransactionCommitted() => Changed?.Invoke();
}
