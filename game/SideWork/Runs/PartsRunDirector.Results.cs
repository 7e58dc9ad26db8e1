/*
 * Closes an attempt: it records the result, settles career pay and opens the results screen.
 * Deliver and Loss both go through Capture, which fills LastResult before SettleCareerAttempt
 * because the facts are built from it. ResultCaptured is raised last, so its listeners run after
 * the settlement. HasResult and LastResult stay set afterwards and decide what RequestRetry does.
 */
using Vantor.UI.Framework;
using Vantor.UI.Hud;

namespace Vantor.Story;

// The end of an attempt: its result and its pay.
public sealed partial class PartsRunDirector
{
    public static event Action<PartsRunResult> ResultCaptured;

    public static Action EndCareerJobCleanup { get; } = EndCareerJob;

    public bool HasResult { get; private set; }
    public PartsRunResult LastResult { get; private set; }

    public static void EndCareerJob()
    {
        // Comes before the context is cleared, because EndSession compares its config with
        // StoryRaceContext.Active when it turns the road back.
        Instance?.EndSession();
        StoryRaceContext.Clear();
        CarInventory.SelectActiveCar();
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
        // Counts boxes or straps, whichever the payload has: a flatbed with 3 of 4 straps intact
        // gives 3 and 4.
        int retained = Parts?.Retained ?? Flatbed?.IntactCount ?? 0, total = Parts?.Count ?? Flatbed?.StrapCount ?? 0;
        // Running out of time outranks any reason that the cargo gives.
        string reason = delivered ? "" : clockOut ? PartsRunResult.ClockLoss : Cargo.LossReason;
        LastResult = new(
            delivered, Course.JobKind, retained, total, OutboundSeconds, ReturnSeconds, feed.Impacts, AttemptStart, debugTouched, reason);
        HasResult = true;
        SettleCareerAttempt(delivered);
        ResultCaptured.Raise(LastResult);
    }

    void SettleCareerAttempt(bool delivered)
    {
        if (!WorkshopJobSettlement.AttemptOpen(config)) return;
        // The leg share is driven metres over leg length, so 900 m of a 1200 m leg gives 0.75. The
        // floor of 1 m keeps a leg without length from dividing by zero.
        var facts = new WorkshopJobFacts
        {
            Delivered = delivered,
            Retained = LastResult.Retained,
            Total = LastResult.Total,
            Impacts = LastResult.Impacts,
            OutOfTime = clockOut,
            LegShare01 = leg.Distance / MathF.Max(LegLength, 1f),
            RoundTrip = !IsOneWay,
            DroveOutbound = pickupReached && AttemptStart == PartsRunStart.FullJob,
            Unpaid = debugTouched || AttemptStart == PartsRunStart.LoadedBench,
        };
        WorkshopJobSettlement.SettleCareerAttempt(config, facts);
        if (delivered && !facts.Unpaid && config.IsCareerPartsRun)
            MapCareerEvents.PlayAfterScenesOnDelivery(config, MapCareerEvents.NotifyChanged);
    }

    void ShowResults()
    {
        hud.HideAll();
        RacingHudScreenView.ScriptedPresentationActive = true;
        MenuNavigator.Instance?.ShowRunResults();
    }
}
