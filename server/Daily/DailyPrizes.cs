namespace Vantor.Server;

/// <summary>What a day pays. Claims may be repeated: they name the same transactions, and the save pays each once.</summary>
public static class DailyPrizes
{
    public static string BracketOf(Catalogue.DailyPrize? prize) => prize == null ? "" : $"top_{prize.topPercent}";

    /// <summary>0 when the field is too small for anyone to be in that share of it.</summary>
    public static int LastRank(Catalogue.DailyPrize prize, int total) => (int)(total * (double)prize.topPercent / 100);

    public static Catalogue.DailyPrize? PrizeFor(Catalogue catalogue, int rank, int total) =>
        rank < 1 ? null : Array.Find(catalogue.dailyPrizes, prize => rank <= LastRank(prize, total));

    public static DailyReward Claim(Call call)
    {
        if (DailyRuns.NamedAttempt(call) is not { best_ms: > 0 } attempt) return new DailyReward();
        DailyEvent race = DailyEvent.ById(call, attempt.@event);
        var finish = new DailyRewardPart
        {
            granted = true, transaction_id = $"daily:{attempt.id}:finish",
            silver = call.Catalogue.dailyFinishSilver
        };
        if (!race.closed)
            return new DailyReward { granted = true, transaction_id = finish.transaction_id, silver = finish.silver, bracket = "" };

        Catalogue.DailyPrize? prize = PrizeFor(call.Catalogue, race.RankOf(call), race.total);
        return new DailyReward
        {
            granted = true,
            transaction_id = $"daily:{attempt.id}:final",
            silver = prize?.silver ?? 0,
            triple_spins = prize?.tripleSpins ?? 0,
            superspins = prize?.superspins ?? 0,
            final = true,
            bracket = BracketOf(prize),
            participation = finish,
        };
    }

    /// <summary>The game has the final prize in its save, so it need not be offered again.</summary>
    public static object Confirm(Call call) =>
        call.Sql.Run(
            $"update attempts set claimed = 1 where id = {call.Args.Id("p_attempt_id")} and player = {call.Me.id} and final_rank > 0") > 0;
}
