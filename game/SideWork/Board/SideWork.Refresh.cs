/*
 * Runs the ordinary part of the board. Refresh seeds the dice, closes open attempts when no race
 * is running, drops what is done or invalid, rotates out stale offers, fills the gaps pass by pass
 * and at last lets a hot offer arrive; it commits once if anything changed. NoteActive works
 * between refreshes and grants a return budget, which the next RotateAway spends. Ordinary offers
 * stay ahead of the hot one in Data.offers, so SideCount is also the place where the next one goes
 * in.
 */
using Vantor.Race;

namespace Vantor.Story;

// Keeps the board up to date: what is done or no longer fits goes, and new offers fill the room.
public static partial class SideWork
{
    public const int MaxSideOffers = 15;
    public const int StageShare = 1;
    public const int FullPassBonus = 1;

    const int DrawsPerFill = 24;
    const int AwaySeconds = 1800, LongAwaySeconds = 28800;
    const int RotatePerReturn = 1, RotatePerLongReturn = 2;

    public static int SideCount => OrdinaryOffers.Count();

    internal static bool RaceIsRunning => GameManager.Instance.IsAlive() && GameManager.Instance.CurrentState == GameState.Racing;

    static IEnumerable<SideWorkOffer> OrdinaryOffers => Data.offers.Where(offer => !offer.hot);

    /// <summary>Called when the map opens. Ordinary offers are drawn nowhere else.</summary>
    public static void Refresh()
    {
        if (!StorySave.HasProfile) return;
        Data.Normalize();
        bool changed = EnsureSeed(Guid.NewGuid().GetHashCode());
        // Must come before the clean-up below: Valid does not drop an ended hot offer for its time
        // while its attempt is open.
        if (!RaceIsRunning) changed |= AbandonAttempts();

        var state = BuildState();
        changed |= Data.sideTierFloor < state.TopTier;
        Data.sideTierFloor = state.TopTier;
        changed |= EnsureRegulars(state);
        changed |= Data.offers.RemoveAll(offer => offer.done || !Valid(offer, state)) > 0;
        changed |= RotateAway();
        if (state.Jobs) changed |= Fill(state);
        changed |= ArriveHot(state, fromRefresh: true);
        if (changed) Commit();
    }

    public static int SideBudget() => SideBudget(BuildState());

    public static int SideBudget(SideState state)
    {
        if (!state.Jobs) return 0;
        // Without races the board has room for a single offer. With them, quotas adding up to 18
        // are cut to 15.
        return state.Races ? Math.Min(Enumerable.Range(0, SideState.PassCount).Sum(state.PassQuota), MaxSideOffers) : 1;
    }

    public static bool Valid(SideWorkOffer offer, SideState state)
    {
        if (offer is { HotWindowEnded: true, HasOpenAttempt: false }) return false;
        if (!state.StageOpenFor(offer.trackId, offer.stageId) || !state.Allows(offer.Kind, offer.trackId, offer.stageId)) return false;
        // From here a chase answers to its route alone and skips the length and next-stage tests
        // below.
        if (offer.Kind == SideWorkKind.Chase) return ChaseRoutes.Matches(offer.trackId, offer.stageId, offer.finishStageId);
        // A stored finish stage can go out of date, so it must still be what NextOpenStage gives
        // now.
        if (state.TooShort(offer) || (offer.HasFinishStage && offer.finishStageId != state.NextOpenStage(offer.trackId, offer.stageId)))
            return false;
        return offer.Kind == SideWorkKind.DriftBattle ? DriftStretchMatches(offer) : !offer.IsJob || SideJobCourses.Valid(offer);
    }

    /// <summary>Called for every second of play. After a long absence, the next refresh may replace some offers.</summary>
    public static void NoteActive()
    {
        if (!StorySave.HasProfile) return;
        long now = StoryClock.NowUnixSeconds;
        long away = Data.lastSeenUtc > 0 ? now - Data.lastSeenUtc : 0;
        Data.lastSeenUtc = now;
        if (away < AwaySeconds) return;
        // Half an hour away grants 1 and eight hours grant 2. Max keeps a 2 already earned from
        // falling to 1 after a shorter break.
        Data.returnBudget = Math.Max(Data.returnBudget, away < LongAwaySeconds ? RotatePerReturn : RotatePerLongReturn);
        Log.Info($"[SideWork] Back after {away / 60} min away: up to {Data.returnBudget} untouched pins may rotate on the next map open.");
    }

    public static bool Untouched(SideWorkOffer offer) =>
        offer is { accepted: false, losses: 0, HasOpenAttempt: false, hot: false, grudge: false, done: false, lifeSeconds: > 0 };

    static bool EnsureSeed(int entropy)
    {
        if (Data.sideSeed != 0) return false;
        // Zero stands for no seed yet, so a mixed value of zero would be drawn anew at the next
        // refresh.
        Data.sideSeed = SideRng.NonZero(SideRng.Mix((int)SaveCoordinator.Data.profile.startedUnixSeconds, entropy));
        return true;
    }

    static bool AbandonAttempts()
    {
        var open = Data.offers.FindAll(offer => offer.HasOpenAttempt);
        foreach (var offer in open) offer.attemptId = "";
        return open.Count > 0;
    }

    static bool RotateAway()
    {
        if (Data.returnBudget <= 0) return false;
        long now = StoryClock.NowUnixSeconds;
        var stale = Data.offers.Where(offer => Untouched(offer) && now - offer.drawnUtc >= offer.lifeSeconds);
        foreach (var offer in stale.OrderBy(offer => offer.drawnUtc).Take(Data.returnBudget).ToList())
        {
            Data.offers.Remove(offer);
            Log.Info($"[SideWork] {offer.id} rotated out after {(now - offer.drawnUtc) / SecondsPerHour} h untouched.");
        }
        // The budget is spent even if nothing was stale, and true is returned so that the zero is
        // saved.
        Data.returnBudget = 0;
        return true;
    }

    static bool Fill(SideState state)
    {
        int before = Data.offers.Count;
        int budget = SideBudget(state);
        List<int> passes = [.. Enumerable.Range(0, SideState.PassCount).Where(state.PassOpen)];
        // A pass that yields no offer is struck from the list, so the loop turns to the others; 24
        // draws end it in any case.
        for (int draw = 0; draw < DrawsPerFill && SideCount < budget && NeediestPass(state, passes) is { } pass; draw++)
        {
            // Before the hot one, which leaves the open map: the pins behind it would move up.
            if (DrawOne(state, pass) is { } offer) Data.offers.Insert(SideCount, offer);
            else passes.Remove(pass);
        }
        return Data.offers.Count > before;
    }

    // The pass with the newest road wins a tie.
    static int? NeediestPass(SideState state, List<int> passes)
    {
        int home = SideState.PassOf(state.NewestRegion?.TrackId);
        int Need(int pass) => state.PassQuota(pass) - OrdinaryOffers.Count(offer => SideState.PassOf(offer.trackId) == pass);
        var needy = passes.Where(pass => Need(pass) > 0).OrderByDescending(Need).ThenByDescending(pass => pass == home);
        // Without races an open pass may be taken though its quota is met, since the budget is
        // then 1. The cast to int? makes an empty result null and not 0, which is a real pass.
        return needy.Concat(state.Races ? [] : passes).Cast<int?>().FirstOrDefault();
    }
}
