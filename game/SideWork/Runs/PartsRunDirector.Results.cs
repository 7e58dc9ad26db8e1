using Vantor.Data;
using Vantor.Economy;
using Vantor.Save;
using Vantor.UI.Framework;
using Vantor.UI.Hud;

namespace Vantor.Story;

// The end of an attempt: its result and its pay.
public sealed partial class PartsRunDirector
{
    const float CleanLostPerImpact = 0.25f;
    const int FreeParts = 3;

    RaceEarnings earnings;
    bool starAwarded;

    public static event Action<PartsRunResult> ResultCaptured;

    public static Action EndCareerJobCleanup { get; } = EndCareerJob;

    public bool HasResult { get; private set; }
    public PartsRunResult LastResult { get; private set; }

    /// <summary>How much of the whole job was driven. A retry from the pickup has not driven the way out.</summary>
    float DrivenShare
    {
        get
        {
            float ofLeg = Maths.Clamp01(leg.Distance / MathF.Max(LegLength, 1f));
            return IsOneWay ? ofLeg : (ofLeg + (pickupReached && AttemptStart == PartsRunStart.FullJob ? 1f : 0f)) / 2f;
        }
    }

    public static void EndCareerJob()
    {
        Instance?.EndSession();
        StoryRaceContext.Clear();
        if (CarInventory.ActiveCarDefinition is { } own) SelectionState.SelectedCar = own;
    }

    void Deliver()
    {
        feed.SetMode(CargoFeedMode.Off);
        Capture(delivered: true);
        if (Flatbed == null) Cargo.HideAfterDelivery();
        Phase = PartsRunPhase.Complete;
        ShowResults();
        Log.Info($"[PartsRun] Delivered ({AttemptStart}{TouchedNote}): {LastResult.HeldLabel} {LastResult.Count}, "
            + $"loaded {ReturnSeconds:F1}s, outbound {OutboundSeconds:F1}s, impacts {LastResult.Impacts}. Career={config.IsCareerJob}.");
    }

    void Capture(bool delivered)
    {
        int retained = Parts?.Retained ?? Flatbed?.IntactCount ?? 0, total = Parts?.Count ?? Flatbed?.StrapCount ?? 0;
        string reason = delivered ? "" : clockOut ? PartsRunResult.ClockLoss : Cargo.LossReason;
        LastResult = new(
            delivered, Course.JobKind, retained, total, OutboundSeconds, ReturnSeconds, feed.Impacts, AttemptStart, debugTouched, reason);
        HasResult = true;
        SettleCareerAttempt(delivered);
        ResultCaptured.Raise(LastResult);
    }

    void SettleCareerAttempt(bool delivered)
    {
        if (!config.IsCareerJob || !(config.IsSideWork ? SideWork.AttemptOpen(config) : MapCareerEvents.AttemptOpen(config))) return;
        if (debugTouched || AttemptStart == PartsRunStart.LoadedBench)
        {
            MapCareerEvents.AbortAttempt(config);
            return;
        }
        float kept = LastResult.Total > 0 ? (float)LastResult.Retained / LastResult.Total : 0f;
        float clean = Maths.Clamp01(1f - CleanLostPerImpact * LastResult.Impacts), share = delivered ? 1f : DrivenShare;
        earnings = new(config, delivered, RaceCycle.JobPayParts(config, delivered, clean, kept, share), RaceCycle.JobXp(config, delivered, share));
        SaveCoordinator.Transact(SaveReason.MissionReward, () => Pay(delivered));
        if (delivered && config.IsCareerPartsRun) MapCareerEvents.PlayAfterScenesOnDelivery(config, MapCareerEvents.NotifyChanged);
    }

    // The pay comes first: a hot offer's bonus is due only while the offer is not yet won.
    void Pay(bool delivered)
    {
        string detail = $"{(config.IsCollectJob ? "Collect" : "Parts Run")} {(delivered ? "delivered" : "lost")}";
        earnings.Grant(CurrencyFlow.WorkshopJob, detail, "workshop job");
        string cause = delivered ? "delivered" : clockOut ? PartsRunResult.ClockLoss : "cargo_lost";
        starAwarded = MapCareerEvents.ResolveAttempt(config, delivered, skipped: false, cause);
        if (!delivered || config.IsSideWork) return;
        starAwarded = MapCareerEvents.RecordWin(config);
        if (config.IsCareerPartsRun) MapCareerEvents.GrantStageOneParts(CarInventory.ActiveCarDefinition, FreeParts);
    }

    void ShowResults()
    {
        hud.HideAll();
        RacingHudScreenView.ScriptedPresentationActive = true;
        (earnings ?? new RaceEarnings(config, won: false, pay: default, xp: 0)).Show();
        StoryRaceContext.LastStarAwarded = starAwarded;
        MenuNavigator.Instance?.ShowRunResults();
    }
}
