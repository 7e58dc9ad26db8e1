using Vantor.App;

namespace Vantor.Story;

// What a won event brings: roads, a prize, a star and its workshop points; and the pay of a drift match.
public static partial class MapCareerEvents
{
    public const string Level3XpGrant = "xp.level3.map_stars";
    public const int Level3StarThreshold = 3;

    /// <summary>The one way to lose a drift match that still pays.</summary>
    public const string LostOnPoints = "score";

    /// <summary>Settles a drift battle or a lesson that was started from the map.</summary>
    public static void CompleteLesson(RaceConfig? config, bool won, string cause)
    {
        if (config is not { IsMapEvent: true }) return;
        if (!SideWork.SettleDriftBattle(config, won, cause)) Change(() =>
        {
            // A match is driven again at once and in half a minute, so a row of losses pays only once.
            bool counts = AttemptOpen(config) && PaysMatch(config, won, cause);
            bool pays = counts && (won || !FindRecord(config.MapEventId)!.lossPaid);
            ResolveAttempt(config, won, skipped: false, cause);
            if (pays) PayMatch(config, won);
            if (counts) FindRecord(config.MapEventId)!.lossPaid = !won;
            if (counts && won) CareerChallenges.CountWin();
            StoryRaceContext.LastStarAwarded = won && RecordWin(config);
        });
        NotifyChanged();
    }

    public static bool PaysMatch(RaceConfig config, bool won, string cause) =>
        config is { PaysRace: true } && Find(config.MapEventId)?.Kind == MapEventKind.Drift && (won || cause == LostOnPoints);

    public static void PayMatch(RaceConfig config, bool won)
    {
        var earnings = new RaceEarnings(config, won, RaceCycle.MatchPayParts(config, won), RaceCycle.Xp(config, won, 1));
        Change(() => earnings.Grant(CurrencyFlow.CareerRace, $"{config.Mode} drift match"));
        earnings.Show();
        Log.Info($"[MapEvent] {config.MapEventId}: drift match {(won ? "won" : "lost")}, +{earnings.Silver} Silver, +{earnings.Xp} XP.");
    }

    /// <summary>True when the win brought a new star.</summary>
    public static bool RecordWin(RaceConfig config)
    {
        if (Find(config?.MapEventId) is not { } pin) return false;
        bool newStar = false;
        Change(() =>
        {
            GrantRegions(pin);
            newStar = RecordFirstStar(pin);
            ClosingScenes.Await(pin);
            if (!EarlyCareerReceipts.GrantEventPrize(pin.Id)) return;
            StoryRaceContext.LastPrize = EarlyCareerReceipts.EventPrize(pin.Id);
            ClosingScenes.AwaitPrize(pin);
        });
        return newStar;
    }

    /// <summary>Only one region is stored; the others are open because the event is done.</summary>
    public static void GrantRegions(MapEventDefinition pin)
    {
        InvalidateRegions();
        if (pin?.GrantsRegions?.Contains(K2Region) != true || StorySave.Data.vuzezadK2Unlocked) return;
        StorySave.Data.vuzezadK2Unlocked = true;
        StorySave.Save();
    }

    public static bool RecordFirstStar(MapEventDefinition pin)
    {
        if (pin is not { GivesStar: true } || StarEarned(pin)) return false;
        RecordStar(pin.StarSource, EconomyFormulas.FirstWinWorkshopBonus(pin.Order), "first win " + pin.Id);
        return true;
    }

    /// <summary>False while no gate is waiting for one.</summary>
    public static bool RecordSideStar()
    {
        if (StarGates.NextSideSource(StorySave.Data.mapStarSourceIds) is not { } source) return false;
        RecordStar(source, EconomyFormulas.SideStarWorkshopBonus, "side star " + source);
        return true;
    }

    public static void GrantStarWorkshopPoints(int bonus, string note)
    {
        if (bonus <= 0) return;
        WorkshopPoints.Add(bonus, CurrencyFlow.WorkshopPointsEarned, note);
        StoryRaceContext.AddWorkshopBonus(bonus);
    }

    public static void GrantLevel3IfEarned()
    {
        if (StarTotal >= Level3StarThreshold && PrologueProgress.Complete)
            StoryRaceContext.LastXpBonusAwarded += EarlyCareerReceipts.GrantXpToLevel(Level3XpGrant, 3);
    }

    static void RecordStar(string? source, int workshopBonus, string note) => Change(() =>
    {
        StorySave.Data.mapStarSourceIds.Add(source!);
        StarGates.Invalidate();
        StorySave.Save();
        GrantStarWorkshopPoints(workshopBonus, note);
        GrantLevel3IfEarned();
    });
}
