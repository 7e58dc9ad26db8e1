/*
 * Turns the samples and incidents of a run into one graded record for each complete passage
 * through a corner. GradeCorners gives a corner its window of road, Passages cuts the samples
 * inside it into unbroken stretches, and Judge measures each stretch and picks its grade and
 * advice. Samples and Events must be complete by then, since the records hold positions in the
 * sample list.
 */
using static Vantor.Track.CornerAnalyzer;

namespace Vantor.Race;

// Grades every passage through a corner, with the road just before and after it, and says what to do better.
public sealed partial class RunAnalysisData
{
    const float PerfectPace = 0.96f, GoodPace = 0.9f, OkPace = 0.82f, CleanLossSeconds = 0.05f, ZoneLead = 25f;

    /// <summary>
    /// The corners must be in order of entry, because each window is cut against its neighbours in
    /// the list. Null corners just clear the old records.
    /// </summary>
    public void GradeCorners(IReadOnlyList<CornerInfo> corners, IReadOnlyList<Vector3> apexLocal)
    {
        Corners.Clear();
        for (int i = 0; i < corners?.Count; i++)
        {
            (float entry, float exit) = (corners[i].entryDistance, corners[i].exitDistance);
            float from = entry - ZoneLead, to = exit + ZoneLead;
            if (i > 0) from = MathF.Max(from, (corners[i - 1].exitDistance + entry) / 2f);
            // With an exit at 140 and the next entry at 150, the window ends at 145 and not at
            // 165, so that the road between them is shared out.
            if (i < corners.Count - 1) to = MathF.Min(to, (exit + corners[i + 1].entryDistance) / 2f);

            foreach ((int first, int last) in Passages(from, to))
            {
                // Drops a stretch that begins past the entry or stops short of the exit, as after
                // a jump into the middle of a corner.
                if (ReachOf(first, first - 1) > entry || ReachOf(last, last + 1) < exit) continue;
                Corners.Add(Judge(i, corners[i], first, last, apexLocal?.ElementAtOrDefault(i) ?? Vector3.Zero));
            }
        }
        Corners.Sort(static (a, b) => a.FirstSample.CompareTo(b.FirstSample));
    }

    /// <summary>
    /// The loss is asked first: a pace of 0.8 with 0.04 s lost gives Perfect, not None.
    /// </summary>
    static CornerGrade GradeOf(float pace, float lost) => lost < CleanLossSeconds ? CornerGrade.Perfect : pace switch
    {
        >= PerfectPace => CornerGrade.Perfect,
        >= GoodPace => CornerGrade.Good,
        >= OkPace => CornerGrade.OK,
        _ => CornerGrade.None,
    };

    /// <summary>How far the car is known to have driven beyond a sample: where two corners touch, none falls between them.</summary>
    float ReachOf(int sample, int neighbour) => Samples[IsJoined(sample, neighbour) ? neighbour : sample].Distance;

    /// <summary>
    /// As a uint, -1 becomes huge, so that one test covers both ends of the list.
    /// </summary>
    bool IsJoined(int sample, int neighbour) =>
        (uint)neighbour < Samples.Count && MathF.Abs(Samples[neighbour].Distance - Samples[sample].Distance) <= SampleJump;

    IEnumerable<(int First, int Last)> Passages(float from, float to)
    {
        bool Inside(int i) => i < Samples.Count && Samples[i].Distance >= from && Samples[i].Distance <= to;

        for (int i = 0; i < Samples.Count; i++)
        {
            if (!Inside(i)) continue;
            // A car that leaves the window and comes back gives a second passage. The inner loop
            // moves i along, so the outer one resumes behind the stretch.
            int first = i;
            while (Inside(i + 1) && IsJoined(i, i + 1)) i++;
            yield return (first, i);
        }
    }

    RunCornerRecord Judge(int index, CornerInfo corner, int first, int last, Vector3 apexPoint)
    {
        (float entry, float exit) = (corner.entryDistance, corner.exitDistance);
        (int entrySample, int exitSample, int apexSample) = (first, first, first);
        for (int i = first; i <= last; i++)
        {
            (float distance, float speed) = (Samples[i].Distance, Samples[i].Speed);
            if (distance <= entry) entrySample = i;
            if (distance <= exit) exitSample = i;
            if (distance >= entry && distance <= exit && speed < Samples[apexSample].Speed) apexSample = i;
        }
        // If the first sample, before the entry, was slower than all within the corner, the search
        // never left it. The apex then moves up to the entry.
        if (Samples[apexSample].Distance < entry) apexSample = entrySample;

        // Goes by the passage's samples, so a hit on the approach or the way out counts too.
        bool Happened(RunEventKind kind) => Events.Exists(incident => incident.Kind == kind && incident.LiesIn(first, last));

        (float lost, float pace) = PaceOver(first, last);
        CornerGrade grade = GradeOf(pace, lost);
        CornerAdvice advice = grade == CornerGrade.Perfect ? CornerAdvice.OnTheLimit : SlowestThird(corner, first, last);
        // Contact outranks a spin, and a spin caps the grade at OK. Pace and loss stay as
        // measured.
        if (Happened(RunEventKind.WallContact) || Happened(RunEventKind.Damage)) (grade, advice) = (CornerGrade.None, CornerAdvice.Wall);
        else if (Happened(RunEventKind.OverRotation))
            (grade, advice) = (grade == CornerGrade.None ? grade : CornerGrade.OK, CornerAdvice.Spin);

        return new(
            index, entry, exit, corner.direction, grade, pace, lost, advice, first, last, entrySample, apexSample, exitSample, apexPoint);
    }

    CornerAdvice SlowestThird(CornerInfo corner, int first, int last)
    {
        float third = (corner.exitDistance - corner.entryDistance) / 3f;
        int middleFrom = SampleAtDistance(first, last, corner.entryDistance + third);
        // A corner from 100 to 160 is split at 120 and 140. The outer parts also take in the
        // approach and the way out.
        int middleTo = SampleAtDistance(first, last, corner.exitDistance - third);
        float entry = PaceOver(first, middleFrom).Lost, middle = PaceOver(middleFrom, middleTo).Lost, exit = PaceOver(middleTo, last).Lost;
        // On a tie the earlier part is blamed.
        if (entry >= middle && entry >= exit) return CornerAdvice.SlowEntry;
        return middle >= exit ? CornerAdvice.SlowMiddle : CornerAdvice.SlowExit;
    }
}
