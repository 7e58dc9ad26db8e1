/*
 * Works out silver, XP and workshop points from the length of the track's default stage, grants
 * them in one transaction and leaves the amounts in StoryRaceContext.
 */
namespace Vantor.Story;

/// <summary>Pays an online race against a friend, which is driven on the first stage of its track.</summary>
static class FriendRacePay
{
    public static int Settle(TrackDefinition track, bool won, double raceStart)
    {
        // The value of raceStart identifies the race: a second call with the one paid last returns
        // 0. Just that one value is remembered.
        if (track == null || !StorySave.HasProfile || StorySave.Data.paidFriendRaceStart == raceStart) return 0;
        float minutes = RaceCycle.Minutes(new RaceConfig { Track = track, TrackStageId = track.DefaultStage?.Id });
        int silver = EconomyFormulas.RacePay(minutes, won, RaceCycle.TypicalClean, 0, false);
        // Progress is 1, so a loss earns the full XP for finishing.
        int xp = RaceCycle.XpFor(minutes, won, 1);
        int points = silver > 0 ? EconomyFormulas.WorkshopPointsForMinutes(minutes) : 0;
        string detail = "friend race " + StoryRaceContext.Trigger(won);
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            StorySave.Data.paidFriendRaceStart = raceStart;
            if (silver > 0) StoryEconomy.AddCash(silver, CurrencyFlow.Race, detail);
            if (xp > 0) StoryEconomy.AddXp(xp);
            WorkshopPoints.Add(points, CurrencyFlow.WorkshopPointsEarned, detail);
        });
        StoryRaceContext.LastWorkshopPointsAwarded = points;
        (StoryRaceContext.LastCashAwarded, StoryRaceContext.LastXpAwarded) = (silver, xp);
        Log.Info($"[StoryRace] Friend race {(won ? "won" : "lost")}: +{silver} Silver, +{xp} XP.");
        return silver;
    }
}
