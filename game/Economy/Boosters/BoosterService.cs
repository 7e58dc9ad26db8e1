using Vantor.Story;

namespace Vantor.Economy;

/// <summary>Runs the player's boosters.</summary>
public static class BoosterService
{
    /// <summary>Stores how far a running booster has come, before the game stops.</summary>
    public static void PersistClockBoundary()
    {
        if (StorySave.Data.boosters is { silverExpiresAtUnixSeconds: > 0 }) StorySave.Save();
    }
}
