/*
 * Samples a road at even distances, measures how far it turns around each sample, and derives from
 * that the sections and the drawn points. Build does this for a whole route. For a moving window,
 * BuildProfile measures the road once and BuildWindow then resamples the stored curvature. Both
 * ways end in Finish, which copies the results out of static working lists, so builds must not
 * overlap. Input that cannot be sampled gives an upright line, or null from BuildProfile.
 */
using System.Runtime.InteropServices;

namespace Vantor.UI.Hud;

/// <summary>Turns a road into the ribbon's line, which rises evenly and swings sideways where the road bends.</summary>
public static partial class RouteRibbonBuilder
{
    public const int RenderPointCount = 512, MaximumWindowSampleCount = 512, MaximumControlPointCount = 192;

    /// <summary>
    /// The upper limits also bound the stack buffers below: 2048 samples take 8 KB.
    /// </summary>
    const int FewestSamples = 8, MostSamples = 2048, FewestControlPoints = 24;
    const float ShortestRoute = 0.01f;

    static readonly List<Sample> Samples = new(1024);
    /// <summary>
    /// Holds metres after SampleRoute and fractions of the length by the time Finish copies it.
    /// </summary>
    static readonly List<(float Start, float End)> Tunnels = new(8);
    static readonly List<RibbonPoint> Points = new(RenderPointCount);
    /// <summary>
    /// The number of sample steps that one curvature value spans. It belongs to the current Samples
    /// and must change with them, or the headings of sections come out wrong.
    /// </summary>
    static int curvatureWindowSamples = 1;

    /// <param name="Curvature">The degrees that the road turns to the right across the curvature window.</param>
    readonly record struct Sample(float Distance, Vector3 Tangent, float Curvature);

    /// <summary>
    /// On success a given reuse object is overwritten and returned, so whoever holds it sees the
    /// new route. The fallback is a new object and leaves reuse as it was.
    /// </summary>
    public static RouteRibbonData Build(IRouteRibbonRouteSource source, RouteRibbonConfig config, RouteRibbonData? reuse = null)
    {
        if (!SampleRoute(source, config)) return BuildFallback(config);
        float length = source.TotalLength;
        // Converted here and not in SampleRoute, because a profile keeps its tunnels in metres.
        for (int i = 0; i < Tunnels.Count; i++) Tunnels[i] = (Tunnels[i].Start / length, Tunnels[i].End / length);
        return Finish(reuse, length, config);
    }

    public static RouteRibbonProfile? BuildProfile(IRouteRibbonRouteSource source, RouteRibbonConfig config)
    {
        if (!SampleRoute(source, config)) return null;
        // The spacing is worked out from the real number of samples, since rounding up and the
        // limits make it differ from the configured one. The divisor is at least 7.
        return new RouteRibbonProfile
        {
            Curvature = [.. Samples.Select(sample => sample.Curvature)],
            Tunnels = [.. Tunnels],
            TotalLength = source.TotalLength,
            Spacing = source.TotalLength / (Samples.Count - 1),
            Loop = source.IsClosedLoop,
            WindowSamples = curvatureWindowSamples,
        };
    }

    public static RouteRibbonData BuildWindow(
        RouteRibbonProfile? profile, float start, float length, RouteRibbonConfig config, RouteRibbonData? reuse = null)
    {
        if (profile is not { Curvature.Length: > 1 } || length <= ShortestRoute || config == null) return BuildFallback(config);
        Samples.Clear();
        Tunnels.Clear();
        int count = CountFor(length, profile.Spacing, FewestSamples, MaximumWindowSampleCount);
        float step = length / (count - 1);
        // The stored curvature still covers the profile's window in metres, so that length is
        // expressed in the new steps: 10 samples at 1.5 m are 15 m, or 20 steps of 0.75 m.
        curvatureWindowSamples = Math.Max(1, Maths.RoundToInt(profile.Spacing * profile.WindowSamples / step));
        // The tangents stay zero, because the curvature comes ready from the profile and nothing
        // after this reads them.
        for (int i = 0; i < count; i++) Samples.Add(new Sample(step * i, Vector3.Zero, profile.CurvatureAt(start + step * i)));

        foreach (var (entry, exit) in profile.Tunnels)
        {
            float span = exit - entry, from = profile.Loop ? Maths.Repeat(entry - start, profile.TotalLength) : entry - start;
            // On a loop, a tunnel that the window starts inside seems to lie almost a lap ahead.
            // On a 1000 m loop with a tunnel from 100 to 200 and a start of 150, it is moved from
            // 950 to -50. A 300 m window then shows its remaining 50 m, from 0 to 0.167.
            if (profile.Loop && from > profile.TotalLength - span) from -= profile.TotalLength;
            if (from < length && from + span > 0f) AddSortedTunnel(MathF.Max(from, 0f) / length, MathF.Min(length, from + span) / length);
        }
        return Finish(reuse, length, config);
    }

    /// <summary>An upright line.</summary>
    public static RouteRibbonData BuildFallback(RouteRibbonConfig? config)
    {
        // Without a configuration the line runs from -268 to 258.
        float half = config?.Height / 2f ?? 280f, bottom = config?.BottomPadding ?? 12f, top = config?.TopPadding ?? 22f;
        return new RouteRibbonData
        {
            Points = [new(new Vector2(0f, bottom - half), 0f), new(new Vector2(0f, half - top), 1f)],
            Sections = [new(RibbonCornerType.Straight, 0, 0f, 1f, 0f, 0f)],
        };
    }

    /// <summary>
    /// One more point than there are steps, with the steps rounded up so they are no longer than
    /// asked unless the upper limit cuts in: 100 m at 1.5 gives 67 steps and 68 points. A spacing
    /// of zero makes the quotient infinite and yields the fewest.
    /// </summary>
    static int CountFor(float length, float spacing, int fewest, int most) =>
        float.IsFinite(length / spacing) ? (int)Maths.Clamp(MathF.Ceiling(length / spacing) + 1f, fewest, most) : fewest;

    static bool SampleRoute(IRouteRibbonRouteSource source, RouteRibbonConfig config)
    {
        if (source == null || config == null || source.TotalLength <= ShortestRoute) return false;
        Samples.Clear();
        Tunnels.Clear();
        float length = source.TotalLength, tunnelStart = -1f;
        int count = CountFor(length, config.SampleSpacing, FewestSamples, MostSamples);
        for (int i = 0; i < count; i++)
        {
            float distance = length * i / (count - 1);
            // One failed sample gives up the whole route. The lists are then half filled, so
            // callers must not read them after false.
            if (!source.EvaluateByDistance(distance, out _, out Vector3 tangent)) return false;
            // Height is dropped so that crests and dips do not count as bends.
            Samples.Add(new Sample(distance, tangent.Flat.Normalized(), 0f));
            bool inTunnel = source.IsTunnelAtDistance(distance);
            if (inTunnel && tunnelStart < 0f) tunnelStart = distance;
            // A tunnel is closed by the first sample outside it, or by the last sample of the
            // route if it is still open there. With samples 1.5 m apart, one that is inside from
            // 30 to 45 is stored as 30 to 46.5.
            if (tunnelStart < 0f || (inTunnel && i < count - 1)) continue;
            Tunnels.Add((tunnelStart, distance));
            tunnelStart = -1f;
        }
        MeasureCurvature(config);
        return true;
    }

    static void MeasureCurvature(RouteRibbonConfig config)
    {
        // By default 8 m at 1.5 m apart rounds to 5 samples on either side, a window of 10 steps.
        // Near the ends of the route the indexes are clamped, so the window is shorter there.
        int reach = Math.Max(1, Maths.RoundToInt(config.CurvatureLookAhead / MathF.Max(config.SampleSpacing, 0.1f)));
        curvatureWindowSamples = 2 * reach;
        Span<float> curvature = stackalloc float[Samples.Count];
        for (int i = 0; i < curvature.Length; i++)
        {
            Vector3 before = Samples[Math.Max(0, i - reach)].Tangent, after = Samples[Math.Min(curvature.Length - 1, i + reach)].Tangent;
            // A direction of zero length has no angle, so it counts as straight.
            curvature[i] = before == Vector3.Zero || after == Vector3.Zero ? 0f : before.SignedAngle(after, Vector3.Up);
        }
        SmoothBetweenEnds(curvature, config.CurvatureSmoothingPasses);
        for (int i = 0; i < curvature.Length; i++) Samples[i] = Samples[i] with { Curvature = curvature[i] };
    }

    static void SmoothBetweenEnds(Span<float> values, int passes)
    {
        for (int pass = 0; pass < passes; pass++)
        {
            float before = values[0];
            // Weighs each value 1-2-1 with its neighbours, in place. The left neighbour's old
            // value is carried along, or the smoothing would drift to the right: 0, 0, 8, 0, 0
            // becomes 0, 2, 4, 2, 0. The two end values stay as they are.
            for (int i = 1; i < values.Length - 1; i++) (before, values[i]) = (values[i], (before + 2f * values[i] + values[i + 1]) / 4f);
        }
    }

    /// <summary>
    /// Wrapping round a loop can change the order in which tunnels arrive, while AddRoute needs
    /// them by start.
    /// </summary>
    static void AddSortedTunnel(float start, float end)
    {
        int place = Tunnels.Count;
        while (place > 0 && start < Tunnels[place - 1].Start) place--;
        Tunnels.Insert(place, (start, end));
    }

    static void GeneratePoints(float length, RouteRibbonConfig config)
    {
        int count = CountFor(length, MathF.Max(config.BezierControlSpacing, 2f), FewestControlPoints, MaximumControlPointCount);
        // The default measures give (64 - 17) * 0.86, or 40.42 units to either side.
        float widest = (config.Width / 2f - config.HorizontalPadding) * config.MaximumExcursion;
        Span<float> offsets = stackalloc float[count];
        for (int i = 1; i < count - 1; i++)
        {
            float bend = Maths.ClampSigned(EvaluateCurvature(i / (count - 1f)) / MathF.Max(config.CurvatureForFullExcursion, 5f));
            // A bend to the right swings the line to the left. A power below 1 lifts gentle bends:
            // 27.5 of 55 degrees is half, which becomes 0.574 and an offset of -23.2 units.
            offsets[i] = -MathF.Sign(bend) * widest * MathF.Pow(MathF.Abs(bend), config.CurvatureResponsePower);
        }
        SmoothBetweenEnds(offsets, config.GeometrySmoothingPasses);

        Points.Clear();
        float bottom = config.BottomPadding - config.Height / 2f, top = config.Height / 2f - config.TopPadding;
        for (int i = 0; i < RenderPointCount; i++)
        {
            float progress = i / (RenderPointCount - 1f), place = progress * (count - 1);
            // The cap keeps k + 1 in range for the last point, which then lies at the very end of
            // its segment.
            int k = Math.Min((int)place, count - 2);
            float leaving = (offsets[k + 1] - offsets[Math.Max(0, k - 1)]) / 2f;
            float arriving = (offsets[Math.Min(count - 1, k + 2)] - offsets[k]) / 2f;
            // The slopes are half the difference between the neighbouring control points, so the
            // curve passes through them without a kink. It can overshoot between them, hence the
            // clamp.
            float x = Maths.ClampSigned(Maths.Hermite(offsets[k], leaving, offsets[k + 1], arriving, place - k), widest);
            // The height depends on progress alone, which keeps the points rising, as AddPolyline
            // requires.
            Points.Add(new RibbonPoint(new Vector2(x, Maths.Lerp(bottom, top, progress)), progress));
        }
    }

    static float EvaluateCurvature(float progress01)
    {
        float place = progress01 * (Samples.Count - 1);
        int index = Math.Min((int)place, Samples.Count - 2);
        return Maths.Lerp(Samples[index].Curvature, Samples[index + 1].Curvature, place - index);
    }

    /// <summary>
    /// Samples, Tunnels and the curvature window must be ready by now. Zones are not touched here,
    /// so a reused object keeps its old ones until the caller replaces them.
    /// </summary>
    static RouteRibbonData Finish(RouteRibbonData? reuse, float length, RouteRibbonConfig config)
    {
        DetectSections(length, config);
        GeneratePoints(length, config);
        RouteRibbonData data = reuse ?? new RouteRibbonData();
        Fill(ref data.Points, Points);
        Fill(ref data.Sections, Sections);
        Fill(ref data.Tunnels, Tunnels);
        data.TotalLength = length;
        if (config.DebugLogging) LogDebug(length, data.Sections);
        return data;
    }

    /// <summary>
    /// Keeps the array when the length fits, as it does for the points of a reused full build, and
    /// otherwise swaps in a new one.
    /// </summary>
    static void Fill<T>(ref T[] array, List<T> from)
    {
        if (array.Length != from.Count) array = new T[from.Count];
        CollectionsMarshal.AsSpan(from).CopyTo(array);
    }
}
