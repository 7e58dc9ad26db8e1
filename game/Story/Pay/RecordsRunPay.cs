/*
 * Pays a finished record run by describing the selected course as a custom race and passing it to
 * the RaceCycle formulas as a loss with full progress. Settle builds a RaceEarnings from the
 * result, grants it in one transaction and then shows it.
 */
using Vantor.Race;
using Vantor.UI.Online;

namespace Vantor.Story;

/// <summary>Pays a run for the record boards like a race that was finished but not won.</summary>
public static class RecordsRunPay
{
    public static bool Applies => !StoryRaceContext.IsActive && RecordsRaceContext.Active && !VersusContext.IsActive;

    /// <summary>The selected course as a race, only to be measured.</summary>
    public static RaceConfig? CourseConfig() => SelectionState.SelectedTrack is not { } track ? null : new()
    {
        IsCustomRace = true,
        IsPlayerCustomRace = true,
        Track = track,
        Mode = SelectionState.SelectedGameMode == GameMode.Drift ? StoryRaceMode.DriftTrial : StoryRaceMode.TimeTrial,
        TrackStageId = SelectionState.SelectedStageId,
        UseFullLoop = RecordKey.RacingFullLoop,
    };

    /// <summary>True when something was paid.</summary>
    public static bool Settle()
    {
        if (!Applies || RaceEndReport.Skipped || RaceEndReport.Cause != RaceEndCause.FinishLine) return false;
        var config = CourseConfig();
        // A null config yields no pay and returns here, which is why "config!" holds below.
        if (RaceCycle.PayoutParts(config, won: false, 0, 0, 1) is not { Total: > 0 } pay) return false;

        var earnings = new RaceEarnings(config!, won: false, pay, RaceCycle.Xp(config, won: false, 1))
        {
            BoosterSilver = BoosterService.BonusForFinishedRace(pay.Total, config, BoosterService.IsSilverActive),
        };
        string detail = $"records {config!.Mode}";
        SaveCoordinator.Transact(SaveReason.MissionReward, () =>
        {
            // The overload with two details sends no RaceResult, so the next line sends it.
            earnings.Grant(CurrencyFlow.Race, detail, detail);
            EconomyTelemetry.RaceResult(config, false, pay, earnings.BoosterSilver);
        });
        // Comes after Grant, which sets the hot bonus and the final XP that Show copies.
        earnings.Show();
        Log.Info($"[Records] Run paid: +{pay.Total} Silver (+{earnings.BoosterSilver} booster), +{earnings.Xp} XP, "
            + $"+{StoryRaceContext.LastWorkshopPointsAwarded} WP for {RecordKey.Current()} ({RaceCycle.Minutes(config):0.00} min course).");
        return true;
    }
}
