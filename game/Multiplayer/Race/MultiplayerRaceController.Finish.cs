using Vantor.Race;
using Vantor.Story;

namespace Vantor.Multiplayer;

// Each device claims its own finish. The host checks the claims, waits for the slower player for a while, and ends the race.
public sealed partial class MultiplayerRaceController
{
    const double MaxCrossingCorrection = 0.25, MaxReleaseCredit = 0.25, OldestCrossing = 5, PendingFinishWindow = 3;
    const float ImplausibleSpeed = 120f, FinishProximity = 15f, LeastClaimedProgress = 0.99f, LeastGapSpeed = 1f;
    const double LongestRace = 86_400;

    FinishClaim? pendingFinish;
    double paidRaceStart = double.NaN;

    readonly record struct FinishClaim(ulong Sender, double Crossing, double RaceTime, double ReceivedAt);

    /// <summary>Seconds that the slower player has left; -1 before anybody has finished.</summary>
    public float FinishTimeRemaining => FinishDeadline > 0 ? (float)Math.Max(0, FinishDeadline - Clock.Now) : -1f;

    /// <summary>How the other car stands to this one, for the HUD.</summary>
    public bool TryGetRivalGap(
        out float metres, out float seconds, out float closingRate, out bool rivalIsAhead, out string rivalName, out Node? rivalCar)
    {
        metres = 0f;
        seconds = 0f;
        closingRate = 0f;
        rivalIsAhead = false;
        rivalName = OpponentName;
        rivalCar = null;
        if (RemoteProxy is not { Predictor.HasState: true } proxy || !localCar.IsAlive() || Run == null) return false;
        float rival = Run.TargetDistance > 0f ? MathF.Min(proxy.Progress, Run.TargetDistance) : proxy.Progress;
        float gap = rival - Run.RaceProgress, own = localCar.ActualSpeed, rate = proxy.Predictor.ProgressRate, faster = MathF.Max(own, rate);
        (rivalIsAhead, metres, rivalCar) = (gap > 0f, MathF.Abs(gap), proxy.Node);
        seconds = faster > LeastGapSpeed ? metres / faster : 0f;
        closingRate = rivalIsAhead ? own - rate : rate - own;
        return true;
    }

    void OnRunFinished()
    {
        // A host who has minimised the game since the countdown has not yet said that the race is on.
        if (!IsSpawned || Phase is not (MultiplayerPhase.Countdown or MultiplayerPhase.Racing)) return;
        if (!localCar.IsAlive() || !released || Run == null) return;
        double correction = (Run.TargetDistance - Run.RaceProgress) / MathF.Max(localCar.ActualSpeed, 1f);
        double crossing = Clock.Now + Math.Clamp(correction, -MaxCrossingCorrection, MaxCrossingCorrection);
        double raceTime = crossing - releasedAt;
        if (IsHost) TakeClaim(new(LocalClientId, crossing, raceTime, Clock.Now), Run.Progress01);
        else
        {
            Start(RaceMessage.FinishClaimRpc).Double(crossing).Double(raceTime).Float(Run.Progress01);
            Send(RaceMessage.FinishClaimRpc);
        }
        OnlineRaceRecord.MarkLocalCrossed();
    }

    void TakeClaim(in FinishClaim claim, float progress01)
    {
        double now = claim.ReceivedAt;
        // The host has just come back to his window.
        if (Phase == MultiplayerPhase.Countdown) CountDown(now);
        if (Phase != MultiplayerPhase.Racing || !double.IsFinite(claim.Crossing + claim.RaceTime) || !(progress01 >= LeastClaimedProgress)) return;
        if (claim.Crossing < StartTimestamp || claim.Crossing > now + MaxCrossingCorrection || claim.Crossing < lastFrameAt - OldestCrossing) return;
        if (SlotOf(claim.Sender) is not (>= 0 and var index) || players[index].Result != MultiplayerRaceResult.Racing) return;
        if (claim.Sender == LocalClientId || clientNearFinishSeen) RecordFinish(index, claim);
        else pendingFinish = claim;
    }

    /// <summary>The guest has now been seen near the line.</summary>
    void AcceptPendingFinish()
    {
        if (pendingFinish is not { } claim) return;
        pendingFinish = null;
        if (Clock.Now - claim.ReceivedAt > PendingFinishWindow || Phase != MultiplayerPhase.Racing) return;
        if (SlotOf(claim.Sender) is >= 0 and var index && players[index].Result == MultiplayerRaceResult.Racing) RecordFinish(index, claim);
    }

    /// <summary>Neither faster than any car, nor longer than a day.</summary>
    static bool CanBeDriven(double seconds) => seconds >= (Run?.TargetDistance ?? 0f) / ImplausibleSpeed && seconds < LongestRace;

    void RecordFinish(int index, in FinishClaim claim)
    {
        double elapsed = claim.Crossing - StartTimestamp, time = Math.Clamp(claim.RaceTime, elapsed - MaxReleaseCredit, elapsed);
        if (!CanBeDriven(time)) return;
        if (FinishDeadline <= 0) SetTimes(StartTimestamp, Clock.Now + finishTimer);
        SetSlot(index, players[index] with { Result = MultiplayerRaceResult.Finished, FinishTime = time });
        EndRaceIfSettled();
    }

    void EndRaceIfSettled()
    {
        if (Phase == MultiplayerPhase.Racing && players.TrueForAll(slot => slot.Result != MultiplayerRaceResult.Racing))
            SetPhase(MultiplayerPhase.Results);
    }

    void ExpireFinishTimer()
    {
        for (int i = 0; i < players.Count; i++)
        {
            if (players[i].Result == MultiplayerRaceResult.Racing)
                SetSlot(i, players[i] with { Result = MultiplayerRaceResult.DidNotFinish });
        }
        EndRaceIfSettled();
    }

    /// <summary>Whoever is still on the road when his time is up sees the results like the other.</summary>
    void EndOverdueRun()
    {
        if (SlotOf(LocalClientId) is >= 0 and var index && players[index].Result == MultiplayerRaceResult.DidNotFinish)
            Run?.FinishEarly(RaceEndCause.TimeLimitExpired);
    }

    // Without the session nobody will tell that the race is over.
    void OnRecordChanged()
    {
        if (!OnlineRaceRecord.ConnectionLost) return;
        SettleLocalPay();
        // Nobody drives it any more. Beside the results it is parked, and stays.
        if (Phase != MultiplayerPhase.Results) DestroyRemoteCar();
    }

    /// <summary>
    /// Pays whoever has finished, once, however the race or the session ends. Whoever crosses the line when nobody is left to judge it
    /// is paid as if he had lost.
    /// </summary>
    void SettleLocalPay(bool sessionEnds = false)
    {
        if (StartTimestamp == paidRaceStart || SlotOf(LocalClientId) is not (>= 0 and var index)) return;
        // Once it is closed, the record is one of an earlier session.
        bool unheard = OnlineRaceRecord.IsActive && (OnlineRaceRecord.ConnectionLost || sessionEnds) && OnlineRaceRecord.LocalCrossed
            && OnlineRaceRecord.LocalResult == MultiplayerRaceResult.Racing;
        // A host without a connection would judge in his own favour.
        bool judged = players[index].Finished && !unheard;
        if (!judged && !unheard) return;
        paidRaceStart = StartTimestamp;
        double own = players[index].FinishTime;
        bool won = judged && !players.Exists(slot => slot.ClientId != LocalClientId && slot.Finished && slot.FinishTime < own);
        StoryRaceDirector.SettleFriendRace(SelectionState.SelectedTrack, won, paidRaceStart);
    }

    /// <summary>Keeps the record as the slots have it. Whoever leaves or joins after the verdict changes nothing in it.</summary>
    void SyncRecord()
    {
        if (!OnlineRaceRecord.IsActive || !IsSpawned) return;
        (MultiplayerRaceResult Result, double Time) local = default, opponent = default;
        foreach (MultiplayerPlayerState slot in players)
        {
            if (slot.ClientId == LocalClientId) local = (slot.Result, slot.FinishTime);
            else opponent = (slot.Result, slot.FinishTime);
        }
        bool alone = players.TrueForAll(slot => slot.ClientId == LocalClientId);
        if (alone && Phase is (MultiplayerPhase.Racing or MultiplayerPhase.Results)) opponent.Result = MultiplayerRaceResult.Left;
        if (!OnlineRaceRecord.IsFinal) OnlineRaceRecord.SetResults(local.Result, local.Time, opponent.Result, opponent.Time);
        ResultsChanged.Raise();
    }
}
