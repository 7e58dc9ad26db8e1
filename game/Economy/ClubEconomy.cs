/*
 * Reads Gold from the save on each access, and lets NotifyReplaced alert Changed's listeners.
 */
using Vantor.Save;

namespace Vantor.Economy;

/// <summary>The player's Gold.</summary>
public static class ClubEconomy
{
    public static event Action Changed;

    public static int Gold => SaveCoordinator.Data.club.gold;

    public static void NotifyReplaced() => Changed?.Invoke();
}
