/*
 * Adds score for each frame in which the bound car slides, and keeps the sum as a float so that
 * small frames are not lost to rounding. OnFrame does the scoring; a frame without a slide, or a
 * hit above LightestHit, puts the combo back to 1. Configure binds the car and clears the sums,
 * and SetRunning lets the counting begin.
 */
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>Scores a solo drift trial: angle times speed, with a multiplier that grows while the slide lasts.</summary>
public sealed class DriftScoreTracker : CarTracker
{
    public const float DriftFactorThreshold = 0.15f;
    public const float MinSpeedKmh = 20;
    public const float MaxCombo = 4;

    const float ComboGrowRate = 0.4f;    // per second
    const float ComboGrace = 0.6f;    // seconds
    const float SoloScoreScale = 1.5f;
    const float ContactLockout = 0.8f;    // seconds
    const float LightestHit = 0.05f;

    float scoreAccum;
    float offDrift;
    float contactLockout;

    /// <summary>How hard the player must be leaning into the slide for it to count; 0: not at all.</summary>
    public float RequiredSlideCommit { get; set; }

    public int Score => Math.Max(Maths.RoundToInt(scoreAccum), 0);
    public float Combo { get; private set; } = 1;
    public bool SlideCommitted => RequiredSlideCommit <= 0 || Car?.SlideCommitInput >= RequiredSlideCommit;
    public bool IsScoring => Running && offDrift <= ComboGrace && IsSliding;

    bool IsSliding => contactLockout <= 0 && Car is { DriftFactor: > DriftFactorThreshold, SpeedKmh: > MinSpeedKmh } && SlideCommitted;

    public void Configure(CarController_V2 car)
    {
        Bind(car);
        scoreAccum = 0;
        Combo = 1;
        offDrift = 0;
        contactLockout = 0;
    }

    public void RewindTo(float score)
    {
        BreakCombo(lockout: 0);
        scoreAccum = Math.Max(score, 0);
    }

    protected override void OnWallHit(float side, float severity)
    {
        if (Running && severity > LightestHit) BreakCombo(ContactLockout);
    }

    protected override void OnFrame()
    {
        if (!Running || Car == null) return;
        // Scraping renews the lockout each frame, so a slide counts again only 0.8 seconds after
        // the car has left the wall.
        contactLockout = Car.IsWallScraping ? ContactLockout : Math.Max(contactLockout - Time.Frame, 0);
        if (!IsSliding)
        {
            Combo = 1;
            offDrift += Time.Frame;
            return;
        }
        offDrift = 0;
        // From 1 the combo needs 7.5 seconds to reach 4. At a drift factor of 0.5 and 100 km/h
        // that lifts the pay from 75 to 300 points a second.
        Combo = Math.Min(Combo + ComboGrowRate * Time.Frame, MaxCombo);
        scoreAccum += Time.Frame * Car.DriftFactor * Car.SpeedKmh * SoloScoreScale * Combo;
    }

    /// <summary>
    /// Setting offDrift just past the grace keeps IsScoring false until OnFrame has seen a new
    /// slide and cleared it.
    /// </summary>
    void BreakCombo(float lockout) => (Combo, offDrift, contactLockout) = (1, ComboGrace + 0.01f, lockout);
}
