namespace Vantor.Story;

// One try at an offer: opened when its run starts, and settled exactly once.
public static partial class SideWork
{
    const int ReceiptCap = 24;

    public static void BeginAttempt(RaceConfig config, string? runId)
    {
        if (Offer(config?.SideOfferId) is not { } offer) return;
        config!.EventAttemptId = MapCareerEvents.RunIdOrNew(runId);
        if (offer.attemptId == config.EventAttemptId) return;
        bool inTime = config.HotPromised || IsHot(offer.id);
        config.HotPromised = false;    // another try is made without it
        (offer.attemptId, offer.accepted, offer.hotAttempt) = (config.EventAttemptId, true, inTime);
        // Not in a transaction, which would hold up GO until the disk has it.
        SaveCoordinator.RequestCommit(SaveReason.Story);
    }

    public static bool AttemptOpen(RaceConfig config) => Offer(config?.SideOfferId) is { HasOpenAttempt: true } offer
        && offer.attemptId == config!.EventAttemptId
        && !Data.receipts.Contains(offer.attemptId);

    /// <summary>A hot offer that is lost after its time leaves the board, and another try at it would earn nothing.</summary>
    public static bool IsGone(RaceConfig? config) => config is { IsSideWork: true } && Offer(config.SideOfferId) == null;

    /// <summary>True when the win brought a side star. A skipped attempt is closed without a trace.</summary>
    public static bool ResolveAttempt(RaceConfig config, bool won, bool skipped)
    {
        if (!AttemptOpen(config)) return false;
        var offer = Offer(config.SideOfferId)!;
        bool star = false;
        Change(() =>
        {
            offer.attemptId = "";
            if (skipped) return;
            KeepReceipt(config.EventAttemptId);
            offer.losses = won ? 0 : offer.losses + 1;
            if (!offer.IsJob) NoteRaceResult(offer, won);
            if (won) star = NoteWin(offer);
            else if (offer.HotWindowEnded) Data.offers.Remove(offer);
        });
        string outcome = skipped ? "skipped" : Outcome(won);
        Log.Info($"[SideWork] {offer.id} ({offer.Kind}, tier {offer.tier}{(offer.hot ? ", hot" : "")}): "
            + $"{outcome}{(star ? ", side star" : "")}");
        return star;
    }

    /// <summary>False for a drift battle that is no side work. After a tie or a void run the attempt stays open.</summary>
    public static bool SettleDriftBattle(RaceConfig config, bool won, string cause)
    {
        if (config is not { IsSideWork: true }) return false;
        if (cause is "tie" or "invalid" || !AttemptOpen(config)) return true;
        bool skipped = cause == "quit";
        Change(() =>
        {
            // Another try takes half a minute, so a row of losses pays only once.
            bool pays = won || (cause == MapCareerEvents.LostOnPoints && Offer(config.SideOfferId)!.losses == 0);
            if (!skipped && pays) PaySideDriftBattle(config, won);
            StoryRaceContext.LastStarAwarded = ResolveAttempt(config, won && !skipped, skipped);
        });
        return true;
    }

    static void PaySideDriftBattle(RaceConfig config, bool won)
    {
        var earnings = new RaceEarnings(config, won, RaceCycle.MatchPayParts(config, won), RaceCycle.Xp(config, won, 1));
        earnings.Grant(CurrencyFlow.Race, "side drift battle");
        earnings.Show();
        Log.Info($"[SideWork] {config.SideOfferId}: drift battle {Outcome(won)} on the {RaceCycle.Minutes(config):F2} min stage cycle, "
            + $"+{earnings.Silver} Silver (+{earnings.HotSilver} hot), +{earnings.Xp} XP.");
    }

    static bool NoteWin(SideWorkOffer offer)
    {
        if (offer.IsJob) Data.lastJob = Template(offer);
        else Data.lastRace = Template(offer);
        (Data.lastWonStage, Data.lastWonSerial) = (offer.stageId, Data.serial);
        if (offer.done) return false;

        offer.done = true;
        Data.sideWins++;
        NoteStepWin();
        if (PostSeason) Data.postSeasonWins++;
        if (HotBonusUnpaid(offer)) (Data.hotPaidWindow, Data.hotPlayMark) = (offer.hotWindow, PlaySeconds);
        return MapCareerEvents.RecordSideStar();
    }

    static void KeepReceipt(string attemptId)
    {
        Data.receipts.Add(attemptId);
        Data.receipts.RemoveRange(0, Math.Max(Data.receipts.Count - ReceiptCap, 0));
    }

    static string Outcome(bool won) => won ? "won" : "lost";

    static void Change(Action change) => SaveCoordinator.Transact(SaveReason.Story, () =>
    {
        change();
        SaveCoordinator.RequestCommit(SaveReason.Story);
    });
}
