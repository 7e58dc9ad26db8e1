/*
 * Warns as the damage limit or the target time of a run is used up. TickSharedBudgets takes the
 * damage first and the clock second, and both write to one meter and one wash, so that order
 * decides who prevails. TickDamageWidgets moves the flyouts and the health bar, and follows the
 * active damage tracker by moving the event handlers over to it.
 */
using Vantor.Race;
using Vantor.Story;

namespace Vantor.UI.Hud;

// What may run out in any race: the car, and the clock.
public sealed partial class RaceFeedbackHudView
{
    const float DamageWashFrom = 0.6f, LastChanceFrom = 0.75f, TimeWashSeconds = 20f, TimeCriticalSeconds = 10f;

    CarDamageTracker? flyoutSource;
    bool lastChanceAnnounced;

    bool BudgetMeterLive => budgetMeter is { IsRunning: true };

    static FeedbackTone DangerOrWorse(float share) => share >= FeedbackPalette.CriticalFrom ? FeedbackTone.Critical : FeedbackTone.Danger;

    void TickDamageWidgets()
    {
        if (config is not { DamageLimit: > 0f }) return;
        if (flyoutSource != CarDamageTracker.Active) AdoptFlyoutSource(CarDamageTracker.Active);
        damageFlyouts.Tick(Time.UnscaledFrame);
        carHealthBar.Tick(Time.UnscaledFrame);
    }

    void TickSharedBudgets(FinishLineTrigger run)
    {
        if (config is { DamageLimit: > 0f }) TickDamageBudget(CarDamageTracker.Active?.Damage01 ?? 0f);
        if (config is { IsTimedTarget: true, TargetTime: > 0f } && FinishLineTrigger.IsRunUnderWay)
            TickTimeBudget(MathF.Max(0f, config.TargetTime - run.RunElapsed));
    }

    void TickDamageBudget(float danger)
    {
        if (BudgetMeterLive) budgetMeter.SetDanger(danger, BudgetPercentText(1f - danger), Time.Frame);
        // Grows from the threshold to the limit: danger 0.8 gives a strength of 0.5.
        if (danger > DamageWashFrom) wash = (DangerOrWorse(danger), Maths.InverseLerp(DamageWashFrom, 1f, danger));
        // Said once, from 0.75 up to but not including 1. A hit that goes straight to the limit
        // gets no warning, since no further hit is left.
        if (danger is < LastChanceFrom or >= 1f || lastChanceAnnounced) return;
        lastChanceAnnounced = true;
        Announce("ONE MORE HIT", "THE CAR IS NOT YOURS", FeedbackTone.Critical, 1.8f);
    }

    void TickTimeBudget(float left)
    {
        // With a damage limit the meter belongs to the damage, and the clock shows only in the
        // wash. The caller has checked that the target time is above zero, so the division holds.
        if (BudgetMeterLive && config!.DamageLimit <= 0f)
            budgetMeter.SetDanger(1f - left / config.TargetTime, BudgetClockText(left), Time.Frame);
        // Negative above 20 s; 15 s left gives 0.25. A stronger wash from the damage stays, and a
        // tie goes to the clock.
        float urgency = 1f - left / TimeWashSeconds;
        if (urgency > 0f && urgency >= wash.Strength)
            wash = (left <= TimeCriticalSeconds ? FeedbackTone.Critical : FeedbackTone.Danger, urgency);
    }

    static ReadOnlySpan<char> BudgetPercentText(float left01)
    {
        HudText.Begin();
        HudText.AppendInt(Maths.RoundToInt(left01 * 100f));
        HudText.Append('%');
        return HudText.Composed;
    }

    static ReadOnlySpan<char> BudgetClockText(float seconds)
    {
        HudText.Begin();
        HudText.AppendClock(HudText.Scale(seconds, decimals: 1), decimals: 1);
        return HudText.Composed;
    }

    void AdoptFlyoutSource(CarDamageTracker? tracker)
    {
        // Leaves the old tracker before joining the new, or its hits would go on being shown. A
        // null tracker only detaches.
        flyoutSource?.Damaged -= HandleDamaged;
        flyoutSource?.HitTaken -= HandleDamageTaken;
        flyoutSource = tracker;
        flyoutSource?.Damaged += HandleDamaged;
        flyoutSource?.HitTaken += HandleDamageTaken;
    }

    void HandleDamaged(CarDamageEvent hit) => damageFlyouts.Spawn(hit);

    void HandleDamageTaken(float amount) => vignette.Flash(FeedbackTone.Danger, 0.35f);
}
