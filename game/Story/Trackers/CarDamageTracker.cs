/*
 * Adds up what wall contact costs the car and finishes the run early once the sum reaches Limit.
 * Hits are published at once from OnWallHit, while scraping goes into Damage each frame but is
 * gathered into chunks for the listeners of Damaged, such as CarDamageScuffs. Configure binds the
 * car and clears the sums; counting also needs SetRunning(true) and a run under way.
 */
using Vantor.Race;
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>One hit, or half a second of scraping. <paramref name="Share01"/> is its share of the budget.</summary>
public readonly record struct CarDamageEvent(
    Vector3 WorldPoint, float Points, float Share01, float Health01After, float Severity01, bool Scrape);

/// <summary>Spends a budget on hits and scrapes, and ends the run when it is gone.</summary>
public sealed class CarDamageTracker : CarTracker
{
    /// <summary>
    /// Keeps Limit above zero, since Publish divides by it.
    /// </summary>
    const float SmallestLimit = 0.01f;
    const float ScrapeChunkShare = 0.03f;
    const float ScrapeChunkSeconds = 0.5f;
    const float ScrapeSeverity = 0.15f;

    float pendingScrape;
    float pendingScrapeAge;

    public event Action<float> HitTaken;
    public event Action<CarDamageEvent> Damaged;

    /// <summary>The one that was configured last.</summary>
    public static CarDamageTracker? Active { get => field.OrNull(); private set; }

    public float Limit { get; private set; }
    public float Damage { get; private set; }
    public float Damage01 => Maths.InverseLerp(0, Limit, Damage);
    public bool Failed { get; private set; }

    bool Counting => Running && !Failed && Car != null && FinishLineTrigger.IsRunUnderWay;

    public static float HitPoints(float severity) => WallDamage.HitPoints(severity);

    public void Configure(CarController_V2 car, float damageLimit)
    {
        Bind(car);
        (Limit, Damage, Failed) = (Math.Max(damageLimit, SmallestLimit), 0, false);
        pendingScrape = pendingScrapeAge = 0;
        Active = this;
    }

    protected override void OnWallHit(float side, float severity)
    {
        if (!Counting) return;
        // Points grow with the square of severity: 0.5 costs 0.03 + 0.97 × 0.25, about 0.27. They
        // are added before Publish so that the event's remaining health includes this hit.
        Damage += HitPoints(severity);
        HitTaken.Raise(severity);
        Publish(WallDamage.HitPoint(Car, side), HitPoints(severity), Maths.Clamp01(severity), scrape: false);
        FailWhenSpent();
    }

    protected override void OnFrame()
    {
        if (!Counting) return;
        if (!WallDamage.IsGrinding(Car))
        {
            FlushScrape();
            return;
        }
        float points = Time.Frame * WallDamage.ScrapeDamagePerSecond;
        Damage += points;
        pendingScrape += points;
        pendingScrapeAge += Time.Frame;
        // With a Limit of 1, the share asks for 0.03 points, which take 0.75 seconds, so the half
        // second closes the chunk first. Below a Limit of about 0.67 the share does.
        if (pendingScrape >= ScrapeChunkShare * Limit || pendingScrapeAge >= ScrapeChunkSeconds) FlushScrape();
        FailWhenSpent();
    }

    void FlushScrape()
    {
        if (pendingScrape > 0) Publish(Car.WallContactPoint, pendingScrape, ScrapeSeverity, scrape: true);
        pendingScrape = pendingScrapeAge = 0;
    }

    void Publish(Vector3 point, float points, float severity, bool scrape) =>
        Damaged.Raise(new(point, points, Maths.Clamp01(points / Limit), 1 - Damage01, severity, scrape));

    void FailWhenSpent()
    {
        if (Damage < Limit) return;
        // Listeners hear of the last scraping before the run ends. Failed then turns Counting off,
        // so later frames do not ask for the finish again.
        FlushScrape();
        Failed = true;
        FinishLineTrigger.Instance.FinishEarly(RaceEndCause.DamageBudgetSpent);
    }
}
