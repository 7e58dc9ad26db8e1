/*
 * Holds one run's samples, incidents and corner records, and works out where time was lost. Two
 * comparisons run side by side: LossOver and PaceOver measure against the ideal speeds stored in
 * the samples, while the Delta methods measure against the profile of the previous best. That
 * profile goes by share of the course, so distances pass through FractionAtDistance first.
 * BuildScores needs the finished samples and events, and fills Scores, TimeLost and Pace01.
 */
namespace Vantor.Race;

/// <summary>
/// One run as the analysis shows it: its samples and incidents, and how it compares with the ideal and with the best before.
/// </summary>
public sealed partial class RunAnalysisData
{
    const float ZeroPace = 0.72f, FullPace = 0.97f, OverRotationScore = 0.35f, EventWindowSeconds = 1.2f;

    /// <summary>Metres between two samples that were not driven, but jumped.</summary>
    const float SampleJump = 40f;

    public string TrackKey, TrackDisplayName;
    public bool Reversed, IsTimeTrial, IsNewBest;
    public float TotalTime, RaceStart, RaceLength;
    public List<Vector3> Centerline = [];
    /// <summary>
    /// Events and corner records point into this list by index, so it may only grow at its end.
    /// </summary>
    public readonly List<RunAnalysisSample> Samples = [];
    public readonly List<RunEvent> Events = [];
    public readonly List<RunCornerRecord> Corners = [];
    public float PreviousBestTime = float.MaxValue;
    public RunTimeProfile? PreviousBestProfile;

    /// <summary>From 0 to 1, one for each sample.</summary>
    public float[] Scores = [];

    /// <summary>Against the ideal speeds.</summary>
    public float TimeLost, Pace01 = 1f;

    /// <summary>
    /// float.MaxValue stands for no best, and half of it is far above any real time.
    /// </summary>
    public bool HasPreviousBest => PreviousBestTime < float.MaxValue / 2f;

    [MemberNotNullWhen(true, nameof(PreviousBestProfile))]
    public bool HasBestProfile => PreviousBestProfile is { IsValid: true };

    public bool HasMap => Samples.Count > 1 && Centerline.Count > 1;

    /// <summary>
    /// Steps backwards count as zero, such as the drop of a lap's length when a loop's distances
    /// wrap.
    /// </summary>
    public float AverageSpeed =>
        TotalTime > 0f ? Samples.Zip(Samples.Skip(1), (a, b) => MathF.Max(b.Distance - a.Distance, 0f)).Sum() / TotalTime : 0f;

    /// <summary>
    /// A pace of 0.845 lies halfway between the two limits and scores 0.5.
    /// </summary>
    public static float PaceScore(float pace) => Maths.InverseLerp(ZeroPace, FullPace, pace);

    /// <summary>
    /// With a start at 200 and a length of 1000, distance 700 gives 0.5. A course without length
    /// gives 0.
    /// </summary>
    public float FractionAtDistance(float distance) => RaceLength > 0f ? Maths.Clamp01((distance - RaceStart) / RaceLength) : 0f;

    /// <summary>
    /// The search halves the list, so it relies on rising distances. Here the least gap is in
    /// metres.
    /// </summary>
    public float TimeAtFraction(float fraction) => RunTimeProfile.Interpolate(
        Samples.Count, i => Samples[i].Distance, i => Samples[i].Time, RaceStart + Maths.Clamp01(fraction) * RaceLength, leastGap: 1e-4f);

    /// <summary>Seconds behind the best.</summary>
    public float DeltaAtSample(int index) => HasBestProfile && (uint)index < Samples.Count
        ? Samples[index].Time - PreviousBestProfile.TimeAtFraction(FractionAtDistance(Samples[index].Distance))
        : 0f;

    /// <summary>Seconds lost against the best over a stretch of road.</summary>
    public float DeltaOverSpan(float startDistance, float endDistance)
    {
        // Being 0.4 s behind at the start and 0.7 s at the end makes 0.3 s lost on the stretch.
        // Called only once HasBestProfile is known to hold.
        float Behind(float fraction) => TimeAtFraction(fraction) - PreviousBestProfile!.TimeAtFraction(fraction);
        return HasBestProfile ? Behind(FractionAtDistance(endDistance)) - Behind(FractionAtDistance(startDistance)) : 0f;
    }

    public void SpeedRange(int first, int last, out float min, out float max)
    {
        // An empty range yields a single 0, as Min and Max would throw on no elements.
        float[] speeds = [.. Samples.Take(last + 1).Skip(first).Select(sample => sample.Speed).DefaultIfEmpty()];
        (min, max) = (speeds.Min(), speeds.Max());
    }

    public void LossOver(int first, int last, out float lost, out float actualTime, out float idealTime)
    {
        actualTime = idealTime = 0f;
        // Each step joins a sample to the next, so ranges that share an end sample count no step
        // twice.
        for (int i = Math.Max(first, 0); i < Math.Min(Samples.Count - 1, last); i++)
        {
            (RunAnalysisSample a, RunAnalysisSample b) = (Samples[i], Samples[i + 1]);
            (float seconds, float metres) = (b.Time - a.Time, b.Distance - a.Distance);
            // Only comparable steps count. Recording an incident can add a second sample at the
            // same time, which makes a step of zero seconds.
            if (seconds <= 0f || metres is <= 0f or > SampleJump || !a.HasIdeal || !b.HasIdeal) continue;
            actualTime += seconds;
            // The ideal time uses the mean of both speeds: 3 m between 20 and 40 m/s takes 0.1 s.
            // It is capped at the time driven, so a step faster than the ideal cannot pay for a
            // slow one.
            idealTime += MathF.Min(2f * metres / (a.IdealSpeed + b.IdealSpeed), seconds);
        }
        lost = actualTime - idealTime;
    }

    /// <summary>The first of the range at or beyond the distance, else the last.</summary>
    public int SampleAtDistance(int first, int last, float distance)
    {
        while (first < last && Samples[first].Distance < distance) first++;
        return Math.Min(first, last);
    }

    public void BuildScores()
    {
        // A sample without an ideal speed has a pace of 1, so the start is not marked down.
        Scores = [.. Samples.Select(sample => PaceScore(sample.Pace))];
        foreach (RunEvent incident in Events)
        {
            // The dip reaches further for harder hits: severity 0.5 gives 1.32 s to either side.
            // Taking the minimum keeps a later incident from lifting an earlier one's dip.
            float floor = DipFloor(incident), radius = EventWindowSeconds * (incident.Severity01 + 0.6f);
            for (int i = 0; i < Scores.Length; i++)
                Scores[i] = MathF.Min(Scores[i], Maths.SmoothStep(floor, 1f, MathF.Abs(Samples[i].Time - incident.Time) / radius));
        }
        (TimeLost, Pace01) = PaceOver(0, Samples.Count - 1);
    }

    /// <summary>The best score that the moment of an incident can have.</summary>
    static float DipFloor(RunEvent incident) => incident.Kind switch
    {
        RunEventKind.Damage => Maths.Lerp(0.3f, 0.02f, 3f * incident.Severity01),
        RunEventKind.OverRotation => OverRotationScore,
        RunEventKind.WallContact => Maths.Lerp(0.45f, 0.02f, incident.Severity01),
        _ => 1f,
    };

    (float Lost, float Pace) PaceOver(int first, int last)
    {
        // With hardly any comparable time the pace is 1, which also avoids dividing by zero.
        LossOver(first, last, out float lost, out float actual, out float ideal);
        return (MathF.Max(lost, 0f), actual > 0.01f ? Maths.Clamp01(ideal / actual) : 1f);
    }
}
