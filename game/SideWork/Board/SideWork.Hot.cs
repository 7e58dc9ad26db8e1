namespace Vantor.Story;

// Once an hour at most, an offer is hot for fifteen minutes and pays double. A window is an hour's number since 1970.
public static partial class SideWork
{
    public const int HotSeconds = 900;

    const int SecondsPerHour = 3600;
    const int HotMinSecondsLeft = 120;
    const int HotStartMinuteSpan = 41;
    const int HotPlayFenceSeconds = 1500;    // of play between two paid bonuses
    const int HotScheduleSalt = 5209617;

    static readonly int[] HotFamilyWeights = [30, 20, 20, 15, 15];
    static readonly int[] HotTwistWeights = [55, 20, 15, 10];
    static readonly SideTwist[] HotTwists = [SideTwist.Plain, SideTwist.Rain, SideTwist.Night, SideTwist.Sunset];

    /// <summary>Set by the map while a card or a gesture must not have its pins changed under it.</summary>
    public static bool HotHold { get; set; }

    public static SideWorkOffer? HotOffer => Data.offers.Find(offer => offer.hot);
    public static string? HotOfferId => StorySave.HasProfile && HotOffer is { done: false } offer ? offer.id : null;

    static long PlaySeconds => SaveCoordinator.Data.profile.totalPlaySeconds;
    static bool HotFenceOpen => Data.hotPaidWindow == 0 || PlaySeconds - Data.hotPlayMark >= HotPlayFenceSeconds;

    /// <summary>True while a run begun now would pay double, which an open card can outlast.</summary>
    public static bool IsHot(string offerId) => Offer(offerId) is { hot: true, HotWindowEnded: false };

    /// <summary>-1 for an offer that is not hot.</summary>
    public static int HotSecondsLeft(string offerId) =>
        Offer(offerId) is { hot: true } offer ? (int)Math.Clamp(offer.hotEndsUtc - StoryClock.NowUnixSeconds, 0, int.MaxValue) : -1;

    /// <summary>When an hour's offer comes and what sort it is: the same for every player.</summary>
    public static (long Start, int Pass, int Family, SideTwist Twist) HotSchedule(int window)
    {
        var dice = new SideRng(SideRng.Mix(HotScheduleSalt, window));
        long start = (long)window * SecondsPerHour + dice.Next(HotStartMinuteSpan) * 60;
        return (start, dice.Next(RegularPasses), dice.Weighted(HotFamilyWeights), HotTwists[dice.Weighted(HotTwistWeights)]);
    }

    /// <summary>Brings the hot offer in and takes it out, once a second outside races.</summary>
    public static void TickHot()
    {
        if (!StorySave.HasProfile || HotHold) return;
        if (HotOffer is { HotWindowEnded: true, HasOpenAttempt: false } ended)
        {
            // Its race is loading, or its results offer another try. Without the offer that race would pay nothing.
            if (!ended.done && StoryRaceContext.Active?.SideOfferId == ended.id) return;
            Data.offers.Remove(ended);
            Log.Info($"[SideWork] Hot {ended.id} ended.");
            Commit();
            return;
        }
        if (HotIsDue(StoryClock.NowUnixSeconds, fromRefresh: false) && JobsOpen && ArriveHot(BuildState(), fromRefresh: false)) Commit();
    }

    /// <summary>What a hot win adds to a run's ordinary pay and XP. It also notes all that the offer has earned.</summary>
    public static int HotBonus(RaceConfig config, bool won, int pay, int xp, out int xpBonus)
    {
        var offer = Offer(config?.SideOfferId);
        bool doubled = won && pay >= 1 && offer is { done: false } && HotBonusUnpaid(offer);
        int bonus = doubled ? pay : 0;
        xpBonus = doubled ? Math.Max(xp, 0) : 0;
        offer?.silverEarned += Math.Max(pay, 0) + bonus;
        return bonus;
    }

    static bool HotBonusUnpaid(SideWorkOffer offer) => offer is { hot: true, hotAttempt: true } && offer.hotWindow > Data.hotPaidWindow;

    // A player's first hot offer comes as the map opens, whatever the hour's schedule says.
    static bool HotIsDue(long now, bool fromRefresh)
    {
        int window = (int)(now / SecondsPerHour);
        if (Data.sideWins < 1 || Data.hotDrawnWindow >= window || HotOffer != null || !RacesOpen) return false;
        if (!Data.hotIntroDone) return fromRefresh;
        return now - HotSchedule(window).Start is >= 0 and < HotSeconds - HotMinSecondsLeft && HotFenceOpen;
    }

    /// <summary>True when the hour has been spent, even if nothing fitted.</summary>
    static bool ArriveHot(SideState state, bool fromRefresh)
    {
        long now = StoryClock.NowUnixSeconds;
        if (!HotIsDue(now, fromRefresh)) return false;
        int window = (int)(now / SecondsPerHour);
        long ends = (Data.hotIntroDone ? HotSchedule(window).Start : now) + HotSeconds;
        (Data.hotDrawnWindow, Data.hotIntroDone) = (window, true);
        if (DrawHot(state, window) is not { } offer)
        {
            Log.Info($"[SideWork] Hot window {window}: nothing fits on the map, skipped.");
            return true;
        }
        offer.hotEndsUtc = ends;
        Data.offers.Add(offer);
        Log.Info($"[SideWork] Hot {offer.id}: {offer.Kind} on {offer.trackId}/{offer.stageId}, ends in {ends - now} s.");
        return true;
    }

    static SideWorkOffer? DrawHot(SideState state, int window)
    {
        var (_, pass, family, twist) = HotSchedule(window);
        if (!state.PassOpen(pass)) pass = Math.Max(SideState.PassOf(state.NewestRegion?.TrackId), 0);
        var candidates = HotCandidates(state, pass, FamilyKinds[family]);
        if (candidates.Count == 0) candidates = HotCandidates(state, pass, [SideWorkKind.Sprint]);

        var dice = new SideRng(SideRng.Mix(Seed, window));
        for (int attempt = 0; attempt < TriesPerDraw && candidates.Count > 0; attempt++)
        {
            var (region, kind) = candidates[dice.Next(candidates.Count)];
            if (!state.TryFinishFor(kind, region, out string? finishStageId)) continue;
            var offer = NewOffer($"{IdPrefix}hot{window}", kind, region, finishStageId, twist, state.TopTier);
            (offer.hot, offer.hotWindow) = (true, window);
            if (BuildOffer(offer, state, window * CourseSeedStep + attempt, ref dice)) return offer;
        }
        return null;
    }

    static List<(MapRegion Region, SideWorkKind Kind)> HotCandidates(SideState state, int pass, SideWorkKind[] kinds) =>
        [.. from region in state.OpenRegionsOf(pass) from kind in kinds where state.Allows(kind, region) select (region, kind)];
}
