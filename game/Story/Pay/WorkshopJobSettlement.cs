namespace Vantor.Story;

/// <summary>How an attempt at one of the workshop's jobs has ended.</summary>
public sealed record WorkshopJobFacts
{
    public bool Delivered { get; init; }

    /// <summary>Boxes kept, or straps intact, out of <see cref="Total"/>.</summary>
    public int Retained { get; init; }

    public int Total { get; init; }
    public int Impacts { get; init; }
    public bool OutOfTime { get; init; }

    /// <summary>How much of the leg that was being driven lay behind the truck.</summary>
    public float LegShare01 { get; init; }

    public bool RoundTrip { get; init; }

    /// <summary>This very attempt drove the way out to the pickup; a retry from there did not.</summary>
    public bool DroveOutbound { get; init; }

    /// <summary>Started or touched by the makers' tools.</summary>
    public bool Unpaid { get; init; }
}

/// <summary>Pays a workshop job and moves the career on, all in one transaction.</summary>
public static class WorkshopJobSettlement
{
    const float CleanLostPerImpact = 0.25f;
    const int FreeStageOneParts = 3;

    public static bool AttemptOpen(RaceConfig config) =>
        config is { IsCareerJob: true } && (config.IsSideWork ? SideWork.AttemptOpen(config) : MapCareerEvents.AttemptOpen(config));

    /// <summary>Leaves the awards in <see cref="StoryRaceContext"/>, and returns how many parts were fitted for free.</summary>
    public static int SettleCareerAttempt(RaceConfig config, WorkshopJobFacts facts)
    {
        if (!AttemptOpen(config)) return 0;
        if (facts.Unpaid)
        {
            MapCareerEvents.AbortAttempt(config);
            return 0;
        }

        var earnings = Earnings(config, facts);
        var (star, partsFitted) = (false, 0);
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            string detail = $"{(config.IsCollectJob ? "Collect" : "Parts Run")} {(facts.Delivered ? "delivered" : "lost")}";
            earnings.Grant(CurrencyFlow.WorkshopJob, detail, "workshop job");
            star = MapCareerEvents.ResolveAttempt(config, facts.Delivered, skipped: false, Cause(facts));
            if (!facts.Delivered || config.IsSideWork) return;
            star = MapCareerEvents.RecordWin(config);
            if (config.IsCareerPartsRun)
                partsFitted = MapCareerEvents.GrantStageOneParts(CarInventory.ActiveCarDefinition, FreeStageOneParts);
        });
        earnings.Show();
        StoryRaceContext.LastStarAwarded = star;
        return partsFitted;
    }

    /// <summary>How much of the whole job was done: each leg of a round trip is half of it.</summary>
    public static float Share01(WorkshopJobFacts facts)
    {
        if (facts.Delivered) return 1;
        float leg = Maths.Clamp01(facts.LegShare01);
        return facts.RoundTrip ? leg / 2 + (facts.DroveOutbound ? 0.5f : 0) : leg;
    }

    static RaceEarnings Earnings(RaceConfig config, WorkshopJobFacts facts)
    {
        float kept01 = facts.Total < 1 ? 0 : facts.Retained / (float)facts.Total;
        float clean01 = Maths.Clamp01(1 - CleanLostPerImpact * facts.Impacts);
        var pay = RaceCycle.JobPayParts(config, facts.Delivered, clean01, kept01, Share01(facts));
        return new(config, facts.Delivered, pay, RaceCycle.JobXp(config, facts.Delivered, Share01(facts)));
    }

    static string Cause(WorkshopJobFacts facts) => facts switch
    {
        { Delivered: true } => "delivered",
        { OutOfTime: true } => "clock",
        _ => "cargo_lost",
    };
}
