namespace Vantor.Online;

// Prizes of the daily race. A claim may be repeated at will: the save pays each transaction id once.
public sealed partial class SupabaseBootstrap
{
    const string ClaimedFinalPrefix = "daily.claimed_final.";

    public void ClaimFinalDailyRewards(DailyPreviousResult? previous, Action onComplete)
    {
        bool due = previous is { participated: true, rank: > 0, attempt_id.Length: > 0 } && OnlineStatus.IsOnline
            && !OnlineCache.TryRead(ClaimedFinalPrefix + previous.attempt_id, out _, out _);
        if (due) StartRoutine(ClaimFinalRoutine(previous!.attempt_id!, onComplete));
        else onComplete?.Invoke();
    }

    /// <summary>Answers whether the claim is settled: paid into the save, or nothing to pay.</summary>
    public IEnumerator ClaimDailyRewardsRoutine(string? attemptId, Action<bool> onComplete) =>
        Ask("daily_claim_rewards", new { p_attempt_id = attemptId }, response =>
        {
            syncPass.NoteResponse(response);
            onComplete(ReplyOf<DailyReward>(response) is { } reward && (!reward.granted || TryPay(reward, attemptId)));
        });

    IEnumerator ClaimFinalRoutine(string? attemptId, Action onComplete)
    {
        bool settled = false;
        yield return ClaimDailyRewardsRoutine(attemptId, answer => settled = answer);
        // The server offers a prize until it hears that the save has it, so a lost answer loses nothing.
        if (settled) yield return Ask("daily_confirm_rewards", new { p_attempt_id = attemptId }, response => settled = response.Ok);
        if (settled) OnlineCache.Write(ClaimedFinalPrefix + attemptId, "{}");
        onComplete?.Invoke();
    }

    static bool TryPay(DailyReward reward, string? attemptId)
    {
        int before = StoryEconomy.Cash;
        bool saved = SaveCoordinator.TransactDurable(SaveReason.DailyReward, () =>
        {
            string? id = reward.transaction_id;
            if (reward.silver > 0) StoryEconomy.AddCashOnce(id, reward.silver, CurrencyFlow.DailyRace);
            if (reward.gold > 0) ClubEconomy.AddGoldOnce(id, reward.gold, CurrencyFlow.DailyRace);
            if (reward.triple_spins > 0) WheelSpinWallet.AddOnce(id, WheelSpinType.Triple, reward.triple_spins);
            if (reward.superspins > 0) WheelSpinWallet.AddOnce(id, WheelSpinType.Super, reward.superspins);
            if (reward.participation is { granted: true, silver: > 0, transaction_id.Length: > 0 } part)
                StoryEconomy.AddCashOnce(part.transaction_id, part.silver, CurrencyFlow.DailyRace);
            return true;
        });
        if (saved) DailyRaceContext.NotePay(attemptId, StoryEconomy.Cash - before);
        else Log.Warning($"[Daily Race] Reward {reward.transaction_id} was not saved; it stays pending.");
        return saved;
    }
}
