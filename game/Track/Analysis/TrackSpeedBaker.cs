/*
 * Measures a road along one or three lines in each direction and has LineSimulation fill in the
 * speeds. Bake sets the direction, BuildDirection samples points through BuildGeometry,
 * MeasureShape turns them into curvature and slope, and SimulateLines runs the car over the
 * result. Resimulate skips the measuring and reuses a finished bake's shape for another car.
 * ComputeSignature ties a bake to its road and settings, and ResolveRuntimeGeometry uses it to
 * report stale ones. A bake flips the road's DriveReversed for a while, so nothing else should
 * read or drive that road meanwhile.
 */
namespace Vantor.Track;

/// <summary>Works out a road's allowed speeds: measures its shape along a few lines, then drives a point mass down each.</summary>
public static class TrackSpeedBaker
{
    /// <summary>
    /// Counts intervals, so the signature samples 17 places, both ends included.
    /// </summary>
    const int SignatureSteps = 16;

    /// <summary>
    /// Ids of roads already warned about. The kind of trouble is not part of the key, so a road
    /// gets one warning, for whichever trouble comes first.
    /// </summary>
    static readonly HashSet<int> runtimeGeometryWarnings = [];

    /// <summary>The bake to race with: the road's own, even a stale one, or else one made now and kept on the road.</summary>
    [return: NotNullIfNotNull(nameof(road))]
    public static TrackSpeedBakeData? ResolveRuntimeGeometry(RaceTrack? road, CornerVisualizerSettings settings)
    {
        if (road == null) return null;
        // IsComplete, not IsUsable: a mismatch of signature leads to a warning, not to a new bake.
        if (road.TrackSpeedBake is { IsComplete: true } stored)
        {
            if (stored.sourceSignature != ComputeSignature(road, settings))
                WarnOnce(road, "carries a stale speed bake (settings or spline changed after it was baked). "
                    + "Serving it anyway to avoid a runtime re-bake - run ./tool content to refresh.");
            return stored;
        }
        WarnOnce(road, "has no usable speed bake - baking live once for this spawn. "
            + "Run ./tool content so that no race pays this.");
        var baked = Bake(road, settings);
        road.SetTrackSpeedBake(baked);
        return baked;
    }

    /// <summary>Bakes a path that stands in no scene. Safe on any thread.</summary>
    public static TrackSpeedBakeData BakePath(LevelPath path, CornerVisualizerSettings settings)
    {
        // The road is made here and belongs to this call, so the changes of direction during the
        // bake reach no road that others hold.
        var road = new LevelTrack();
        road.Bind(path);
        return Bake(road, settings);
    }

    [return: NotNullIfNotNull(nameof(road))]
    public static TrackSpeedBakeData? Bake(RaceTrack? road, CornerVisualizerSettings settings)
    {
        if (road == null) return null;
        // The defaults go in before the signature is taken, so the signature covers the settings
        // really used.
        settings ??= new CornerVisualizerSettings();
        var bake = new TrackSpeedBakeData
        {
            sourceSignature = ComputeSignature(road, settings),
            trackLength = road.SplineLength,
            sampleSpacing = Math.Clamp(settings.speedBakeSampleSpacing, 0.25f, 5f),
            vehicle = settings.speedVehicle?.Copy() ?? new TrackSpeedVehicleModel(),
        };
        // The using block puts the old direction back even if the build throws.
        using (new DrivenAs(road, reversed: false)) bake.forwardLines = BuildDirection(road, settings, bake.vehicle, bake.sampleSpacing);
        using (new DrivenAs(road, reversed: true)) bake.reverseLines = BuildDirection(road, settings, bake.vehicle, bake.sampleSpacing);
        return bake;
    }

    /// <summary>A copy of a bake with the speeds of another car.</summary>
    [return: NotNullIfNotNull(nameof(geometry))]
    public static TrackSpeedBakeData? Resimulate(
        TrackSpeedBakeData? geometry, TrackSpeedVehicleModel? vehicle, CornerVisualizerSettings? settings)
    {
        // Without a car the bake itself comes back, not a copy.
        if (geometry == null || vehicle == null) return geometry;
        var copy = geometry.CopyGeometry();
        copy.vehicle = vehicle.Copy();
        // Both directions go into one array so that they are simulated together. It holds the
        // copy's own line objects, so the speeds land in the copy.
        SimulateLines([.. copy.forwardLines ?? [], .. copy.reverseLines ?? []], copy.vehicle, settings);
        return copy;
    }

    /// <summary>The speeds of a car that never brakes ahead of a corner, held only by the cornering limit.</summary>
    public static float[]? SimulateUnbrakedSpeedKmh(
        TrackSpeedLineData line, TrackSpeedVehicleModel? vehicle, CornerVisualizerSettings settings, bool closedLoop) =>
        line is { Count: >= 2 } && vehicle != null ? new LineSimulation(line, vehicle, settings).Unbraked(closedLoop) : null;

    /// <summary>A hash of everything that a bake depends on.</summary>
    public static int ComputeSignature(RaceTrack road, CornerVisualizerSettings settings)
    {
        // The order of the calls is part of the result: moving or adding one changes the
        // signature, and stored bakes then count as stale.
        int hash = 17;
        Add(ref hash, TrackSpeedBakeData.CurrentVersion);
        Add(ref hash, road?.SplineLength ?? 0f, road?.RoadWidth ?? 0f);
        // Left out at 0, so a road without cross slope hashes as if the value did not exist.
        if (road != null && road.CrossSlopeSignature != 0) Add(ref hash, road.CrossSlopeSignature);
        if (settings != null) AddSettings(ref hash, settings);
        if (road is not { SplineLength: > 0f }) return hash;

        // Points and widths are read in the forward direction, so the signature does not depend on
        // which way the road is being driven.
        using var forward = new DrivenAs(road, reversed: false);
        for (int step = 0; step <= SignatureSteps; step++)
        {
            float distance = road.SplineLength * step / SignatureSteps;
            if (!road.GetLocalPointAtDistance(distance, out var point)) continue;
            road.GetHalfWidthsAtDistance(distance, out float left, out float right);
            Add(ref hash, point.X, point.Y, point.Z, left, right);
        }
        return hash;
    }

    /// <summary>One over the radius through three points seen from above, positive when they turn left.</summary>
    public static float HorizontalCurvature(Vector3 a, Vector3 b, Vector3 c)
    {
        // The cross product below is twice the triangle's area, and twice that over the product of
        // the three sides is one over the radius. For (10, 0), (0, 10) and (-10, 0) in x and z it
        // is 400 / 4000 = 0.1, a radius of 10 m. Coinciding points would divide by zero, so they
        // count as straight.
        float lengths = PlanDistance(a, b) * PlanDistance(b, c) * PlanDistance(a, c);
        return lengths < 1e-4f ? 0f : 2f * ((b.X - a.X) * (c.Z - b.Z) - (b.Z - a.Z) * (c.X - b.X)) / lengths;
    }

    static TrackSpeedLineData[] BuildDirection(
        RaceTrack road, CornerVisualizerSettings settings, TrackSpeedVehicleModel vehicle, float spacing)
    {
        float[] offsets = settings.drawEdgeLines ? [-1f, 0f, 1f] : [0f];
        var lines = Array.ConvertAll(offsets, offset => BuildGeometry(road, settings, offset, spacing));
        SimulateLines(lines, vehicle, settings);
        return lines;
    }

    static TrackSpeedLineData BuildGeometry(RaceTrack road, CornerVisualizerSettings settings, float offset, float spacing)
    {
        // Rounding up keeps the real spacing at or below the wanted one: 1001 m at 2 m gives 502
        // samples about 1.998 m apart. A curvature needs three points, hence the minimum.
        int count = Math.Max(3, (int)MathF.Ceiling(road.SplineLength / spacing) + 1);
        var line = new TrackSpeedLineData
        {
            normalizedOffset = offset,
            distance = new float[count],
            lateralOffset = new float[count],
            bankFactor = new float[count],
        };
        var points = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            // Dividing by count - 1 puts the last sample exactly on the road's end.
            float distance = line.distance[i] = road.SplineLength * i / (count - 1);
            // The car's half width is taken off as well, so the outer lines show where its centre
            // can run. With 5 m of half width, an inset of 0.3 m and a car half width of 0.9 m,
            // they lie 3.8 m out.
            float room = road.GetHalfWidthAtDistance(distance, offset < 0f ? -1f : 1f)
                - settings.speedLineEdgeInset - settings.speedVehicleHalfWidth;
            line.lateralOffset[i] = Math.Max(0f, room) * offset;
            line.bankFactor[i] = road.SpeedBankFactor(distance);
            points[i] = RacingLineAnalyzer.SampleWorldPoint(road, distance, line.lateralOffset[i]);
        }
        // The window is converted from metres to samples, and at least 1, since at 0 the three
        // points would coincide.
        MeasureShape(line, points, Math.Max(1, (int)MathF.Round(settings.speedCurvatureWindow / Math.Max(0.1f, spacing))));
        return line;
    }

    static void MeasureShape(TrackSpeedLineData line, Vector3[] points, int window)
    {
        int count = points.Length;
        (line.curvature, line.grade, line.verticalCurvature) = (new float[count], new float[count], new float[count]);
        for (int i = 0; i < count; i++)
        {
            // The end samples have neighbours on one side only and reach twice as far there, so
            // their grade still spans two windows: with a window of 3, sample 0 looks at sample 6.
            // The line for previous tests next, so next must come first.
            int next = Math.Min(count - 1, i + (i == 0 ? 2 * window : window));
            int previous = Math.Max(0, i - (next == i ? 2 * window : window));
            Vector3 a = points[previous], b = points[i], c = points[next];
            // At the first and the last sample two of the points coincide, which gives a curvature
            // of 0.
            line.curvature[i] = HorizontalCurvature(a, b, c);
            line.grade[i] = (c.Y - a.Y) / Math.Max(0.001f, Vector3.Distance(a, c));

            // An end sample has no pitch on one side; taking that as level would make a crest of every start downhill.
            if (previous == i || next == i) continue;
            float meanLength = (Vector3.Distance(a, b) + Vector3.Distance(b, c)) / 2f;
            // The change of pitch from one leg to the next, over the mean length of the legs, is
            // in radians per metre.
            line.verticalCurvature[i] = (Pitch(b, c) - Pitch(a, b)) / Math.Max(0.01f, meanLength);
        }
    }

    static void SimulateLines(TrackSpeedLineData[] lines, TrackSpeedVehicleModel vehicle, CornerVisualizerSettings? settings)
    {
        // Each line gets its own LineSimulation, but they share the car and the settings, which
        // must not change while this runs.
        Parallel.ForEach(lines ?? [], line =>
        {
            // A line with fewer than two samples is passed over and keeps the speed arrays it has.
            if (line is { Count: >= 2 }) new LineSimulation(line, vehicle, settings).SimulateLine();
        });
    }

    static float PlanDistance(Vector3 a, Vector3 b) => (b - a).XZ.Length();
    static float Pitch(Vector3 from, Vector3 to) => MathF.Atan2(to.Y - from.Y, PlanDistance(from, to));

    static void AddSettings(ref int hash, CornerVisualizerSettings settings)
    {
        // A change to a value hashed here makes earlier bakes stale.
        Add(ref hash, settings.speedBakeSampleSpacing, settings.speedCurvatureWindow, settings.speedLineEdgeInset,
            settings.speedVehicleHalfWidth, settings.speedSafetyFactor, settings.speedGradeGravity);
        Add(ref hash, settings.drawEdgeLines ? 1 : 0);
        if (settings.speedVehicle is not { } car) return;
        Add(ref hash, car.massKg, car.tyreFriction, car.tyreLoadSensitivity, car.peakDriveForceN, car.peakPowerW, car.peakBrakeForceN,
            car.aeroDragCoefficient, car.aerodynamicDownforceCoefficient, car.rollingResistanceCoefficient, car.maximumSpeedKmh);
    }

    /// <summary>
    /// Plain arithmetic gives the same hash in each run, which a comparison with a stored bake
    /// needs; System.HashCode is seeded anew for each process.
    /// </summary>
    static void Add(ref int hash, int value) => hash = unchecked(hash * 31 + value);

    static void Add(ref int hash, params ReadOnlySpan<float> values)
    {
        // Values count to the nearest thousandth, so 0.25 enters as 250 and smaller differences
        // mostly vanish.
        foreach (float value in values) Add(ref hash, (int)MathF.Round(value * 1000f));
    }

    static void WarnOnce(RaceTrack road, string trouble)
    {
        if (runtimeGeometryWarnings.Add(road.Id)) Log.Warning($"[TrackSpeedBaker] '{road.Node.Name}' {trouble}");
    }

    /// <summary>Sets a road's direction for a while.</summary>
    readonly struct DrivenAs : IDisposable
    {
        readonly RaceTrack road;
        readonly bool wasReversed;

        /// <summary>
        /// The right-hand side is read in full before anything is assigned, so wasReversed gets the
        /// direction from before the change.
        /// </summary>
        public DrivenAs(RaceTrack road, bool reversed) =>
            (this.road, wasReversed, road.DriveReversed) = (road, road.DriveReversed, reversed);

        public void Dispose() => road.DriveReversed = wasReversed;
    }
}
