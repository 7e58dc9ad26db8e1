/*
 * Measures a corner by sampling the road's curvature: how far it turns, how tight it gets and
 * whether it tightens or opens. Curvature is taken over short stretches, not at single points.
 * RouteSpeeds adds the speeds: it simulates each line without braking once, when it is built, and
 * then probes stretches metre by metre. Its Valid must hold before SlowestCorneringLimit is
 * called, which uses the profile directly.
 */
using Vantor.Track;
using static Vantor.Track.CornerAnalyzer;

namespace Vantor.UI.Hud;

// What the road says about one corner: its shape, and the speeds before and in it.
public sealed partial class CornerNoteCatalog
{
    const float LongCornerMeters = 90f, ModifierRatio = 1.35f, SampleStepM = 3f, CurvatureWindowM = 8f, SpeedProbeStepM = 1f;
    const float StraightCurvature = 0.0001f;
    const int MostSamples = 128;

    public static float AccumulatedHeadingDegrees(RaceTrack road, CornerInfo corner)
    {
        int count = SampleCount(LengthOf(corner), MostSamples);
        float step = LengthOf(corner) / count, radians = 0f;
        // Each window is as long as the step, so together they cover the corner once. A 30 m
        // corner of radius 30 m gives ten steps of 0.1 radians, about 57 degrees. The sum is
        // signed, so bends to opposite sides cancel out.
        for (int i = 0; i < count; i++) radians += step * SampleCurvature(road, corner.entryDistance + step * (i + 0.5f), step);
        return radians * Maths.Rad2Deg;
    }

    public static float TightestRadius(RaceTrack road, CornerInfo corner)
    {
        int count = SampleCount(LengthOf(corner), MostSamples);
        // One sample more than there are steps, so that both the entry and the exit are included.
        float tightest = Enumerable.Range(0, count + 1)
            .Max(i => MathF.Abs(WindowedCurvature(road, corner.entryDistance + LengthOf(corner) * i / count)));
        // A curvature of 0.0001 is a radius of 10 km; anything straighter counts as having no
        // radius.
        return tightest > StraightCurvature ? 1f / tightest : float.PositiveInfinity;
    }

    public static float MeanAbsCurvature(RaceTrack road, float fromM, float toM)
    {
        // Too short a stretch gives 0, which ClassifyModifier can't use as the base of a ratio, so
        // it then calls the corner neither tightening nor opening.
        if (toM - fromM <= ShortestCornerM) return 0f;
        int count = SampleCount(toM - fromM, MostSamples / 2);
        return Enumerable.Range(0, count).Average(i => MathF.Abs(WindowedCurvature(road, Maths.Lerp(fromM, toM, (i + 0.5f) / count))));
    }

    public static float WindowedCurvature(RaceTrack road, float distance) =>
        SampleCurvature(road, distance - CurvatureWindowM / 2f, CurvatureWindowM);

    public static CornerNoteModifier ClassifyModifier(RaceTrack road, CornerInfo corner)
    {
        float before = MeanAbsCurvature(road, corner.entryDistance, corner.apexDistance);
        float after = MeanAbsCurvature(road, corner.apexDistance, corner.exitDistance);
        // Means of 0.010 before the apex and 0.014 after it give a ratio of 1.4, so the corner
        // tightens. Length is looked at last: a long corner that tightens is reported as
        // tightening.
        if (before > StraightCurvature && after >= ModifierRatio * before) return CornerNoteModifier.Tightens;
        if (after > StraightCurvature && before >= ModifierRatio * after) return CornerNoteModifier.Opens;
        return LengthOf(corner) >= LongCornerMeters ? CornerNoteModifier.Long : CornerNoteModifier.None;
    }

    /// <summary>
    /// 100 m gives 34 samples. The lower bound of 1 keeps callers from dividing by zero, and the
    /// upper one lets the steps grow on long stretches.
    /// </summary>
    static int SampleCount(float length, int most) => Math.Clamp(Maths.CeilToInt(length / SampleStepM), 1, most);

    sealed class RouteSpeeds(RaceTrack road, TrackSpeedBakeData profile)
    {
        /// <summary>
        /// Without a profile or vehicle this stays empty, which makes Valid false.
        /// </summary>
        readonly (TrackSpeedLineData Line, float[]? Kmh)[] unbraked = profile?.vehicle == null ? [] : Array.ConvertAll(
            profile.Lines(road.DriveReversed) ?? [],
            line => (line, TrackSpeedBaker.SimulateUnbrakedSpeedKmh(line, profile.vehicle, CornerVisualizerSettings.InForce, road.ClosedLoop)));

        public float TopSpeedKmh => profile?.vehicle?.maximumSpeedKmh ?? 0f;
        public bool Valid => unbraked.Length > 0 && TopSpeedKmh > 1f;

        public float SlowestCorneringLimit(float from, float to, out float slowestAt)
        {
            (float slowest, slowestAt) = (float.MaxValue, from);
            for (float probe = from; probe <= to; probe += SpeedProbeStepM)
            {
                // Only the lookup is wrapped; slowestAt keeps the running distance, so it stays
                // comparable with from even past the end of a lap.
                if (profile.TrySampleBestCorneringLimit(road.DriveReversed, Wrapped(probe), out float kmh) && kmh < slowest)
                    (slowest, slowestAt) = (kmh, probe);
            }
            // Zero means that no probe found a limit, not that the corner has to be taken at a
            // standstill.
            return slowest == float.MaxValue ? 0f : slowest;
        }

        public float ArrivalSpeed(float from, float to)
        {
            float fastest = 0f;
            for (float probe = from; probe <= to; probe += SpeedProbeStepM)
            {
                // The fastest line at any probe counts, and a line without simulated speeds adds
                // nothing.
                foreach (var (line, kmh) in unbraked) fastest = MathF.Max(fastest, kmh == null ? 0f : line.Sample(kmh, Wrapped(probe)));
            }
            return fastest;
        }

        /// <summary>
        /// On a closed track of 1000 m, 1010 becomes 10 and -20 becomes 980; on an open one the
        /// distance passes unchanged.
        /// </summary>
        float Wrapped(float distance) => road.ClosedLoop ? Maths.Repeat(distance, road.SplineLength) : distance;
    }
}
