/*
 * Listens to a car's nitro controller and passes what it earns to a DrivingBonusHUD as a chain.
 * Tick chooses the controller and view, rebinding when either changes, and ends a chain that has
 * run out. Between ticks the controller's events add to earned, and clean drifts also to
 * driftEarned, from which the rating comes. EndChain clears these sums and lets the view fade,
 * while TakeBack hides it at once after a teleport.
 */
using Vantor.Audio;
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

public enum BonusTier { Normal, Strong, Exceptional }

/// <summary>Turns the nitro that clean driving earns into an arcade score, and grades each drift as it goes on.</summary>
public sealed class DrivingBonusFeed
{
    const float PointsPerNitro = 100f, ChainGraceSeconds = 3f, MessageCooldown = 1.2f, DriftThreshold = 1f, MostPoints = 999999f;
    const float ChargePerMultiplierStep = 3f, MultiplierStep = 0.1f, MostMultiplierSteps = 20f;
    const int RepeatTopEvery = 6000;

    /// <summary>
    /// The points must rise from row to row, because RatingFor searches down from the last one.
    /// </summary>
    static readonly Rating[] Ratings =
    [
        new("DRIFT", 100, BonusTier.Normal),
        new("GREAT DRIFT", 800, BonusTier.Strong),
        new("AWESOME DRIFT", 2000, BonusTier.Strong),
        new("INSANE DRIFT", 3500, BonusTier.Strong),
        new("EPIC DRIFT", 5500, BonusTier.Exceptional),
        new("GODLIKE DRIFT", 8000, BonusTier.Exceptional),
        new("LEGENDARY DRIFT", 12000, BonusTier.Exceptional),
    ];

    NitroController? source;
    DrivingBonusHUD hud;
    /// <summary>
    /// Negative infinity makes the time since the last reward or message endless, so neither the
    /// grace time nor the cooldown holds back a first one.
    /// </summary>
    float earned, driftEarned, lastRewardAt = float.NegativeInfinity, lastMessageAt = float.NegativeInfinity;
    int shownRating = -1;
    uint teleports;

    readonly record struct Rating(string Name, int DriftPoints, BonusTier Tier);

    /// <summary>
    /// One unit of nitro is 100 points, and the cap comes before the rounding.
    /// </summary>
    public static int Points(float nitro) => Maths.RoundToInt(MathF.Min(MostPoints, PointsPerNitro * nitro));

    /// <summary>-1 below the first; beyond the last, ratings go on at even steps.</summary>
    public static int RatingFor(int points)
    {
        int rating = Ratings.Length - 1;
        // 12000 points give rating 6, 18000 give 7 and 24000 give 8.
        if (points >= Ratings[rating].DriftPoints) return rating + (points - Ratings[rating].DriftPoints) / RepeatTopEvery;
        while (rating >= 0 && Ratings[rating].DriftPoints > points) rating--;
        return rating;
    }

    public void Tick(CarController_V2 car, DrivingBonusHUD view, bool suppressed)
    {
        // A controller is chosen only together with a view, which is why the event handlers use
        // hud without a check.
        NitroController? nitro = !suppressed && view != null && car is { IsRunning: true } ? car.Nitro : null;
        if (nitro != source || view != hud) Bind(nitro, view);
        if (source == null) return;
        if (car.TeleportRevision != teleports) TakeBack(car);
        if (earned <= 0f) return;
        if (source.ContactLocked || !car.DriftRaceLive || Time.Now - lastRewardAt > ChainGraceSeconds) EndChain();
    }

    public void Unbind()
    {
        hud.OrNull()?.HideImmediate();
        Bind(null, null);
    }

    void Bind(NitroController? nitro, DrivingBonusHUD? view)
    {
        source?.RewardAccepted -= OnReward;
        source?.ActionProgress -= OnProgress;
        source?.ActionEnded -= OnActionEnded;
        source?.RewardsReset -= EndChain;
        // The old chain must end before hud is replaced, or the old view would keep it on show.
        if (source != null) EndChain();
        (source, hud) = (nitro, view!);
        source?.RewardAccepted += OnReward;
        source?.ActionProgress += OnProgress;
        source?.ActionEnded += OnActionEnded;
        source?.RewardsReset += EndChain;
    }

    // A drift's rewards have come as progress already.
    void OnReward(NitroRewardSource kind, float amount)
    {
        if (kind != NitroRewardSource.CleanDrift) OnProgress(kind, amount);
    }

    void OnProgress(NitroRewardSource kind, float amount)
    {
        if (amount <= 0f) return;
        // A reward can arrive before Tick has noticed that the grace time is over, so the old
        // chain is closed here first.
        if (Time.Now - lastRewardAt > ChainGraceSeconds) EndChain();
        (lastRewardAt, earned) = (Time.Now, earned + amount);
        if (earned >= DriftThreshold)
        {
            hud.SetChainScore(Points(earned));
            // Every 3 units of nitro add a step of 0.1: 7.5 earned gives 1.2, and from 60 on it
            // stays at 3. The multiplier is only displayed; the points are not multiplied by it.
            hud.SetMultiplier(1f + MultiplierStep * MathF.Min(MostMultiplierSteps, MathF.Floor(earned / ChargePerMultiplierStep)));
        }
        if (kind != NitroRewardSource.CleanDrift) return;
        driftEarned += amount;
        hud.SetDriftPoints(Points(driftEarned));
        int rating = RatingFor(Points(driftEarned));
        // A rating reached during the cooldown is not lost: the next progress after it announces
        // the highest one reached by then.
        if (rating > shownRating && Time.Now - lastMessageAt >= MessageCooldown) Announce(rating);
    }

    void OnActionEnded(NitroRewardSource kind)
    {
        if (kind != NitroRewardSource.CleanDrift) return;
        // This and the haptic below read the sums, so they must come before EndChain clears them.
        if (source!.ContactLocked && earned >= DriftThreshold) UIAudio.Play(UICue.DriftStreakLost);
        if (RatingFor(Points(driftEarned)) >= 0) HudHaptics.DriftBank();
        EndChain();
        // Bank has to follow EndChain, which would otherwise cancel the hold that Bank starts.
        if (!source.ContactLocked) hud.Bank();
    }

    void Announce(int rating)
    {
        Rating row = Ratings[Math.Min(rating, Ratings.Length - 1)];
        // Rating 7 is the first beyond the table and reads LEGENDARY DRIFT ×2.
        hud.ShowBonus(rating < Ratings.Length ? row.Name : $"{row.Name} ×{rating - Ratings.Length + 2}", row.Tier);
        if (row.Tier != BonusTier.Normal) UIAudio.Play(row.Tier == BonusTier.Strong ? UICue.DriftRating : UICue.DriftRatingTop);
        (shownRating, lastMessageAt) = (rating, Time.Now);
    }

    // The race may stand until the player drives on, and with it whatever fades.
    void TakeBack(CarController_V2 car)
    {
        teleports = car.TeleportRevision;
        ClearValues();
        hud.HideImmediate();
    }

    // Its points fade, also at the finish.
    void EndChain()
    {
        ClearValues();
        hud.SetDriftPoints(0);
        hud.EndChain();
    }

    void ClearValues()
    {
        earned = 0f;
        driftEarned = 0f;
        lastRewardAt = float.NegativeInfinity;
        lastMessageAt = float.NegativeInfinity;
        shownRating = -1;
    }
}
