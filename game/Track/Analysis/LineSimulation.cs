using static Vantor.Track.TrackSpeedVehicleModel;

namespace Vantor.Track;

/// <summary>Drives a point mass along one baked line, as fast as its tyres, brakes and engine allow.</summary>
readonly struct LineSimulation(TrackSpeedLineData line, TrackSpeedVehicleModel vehicle, CornerVisualizerSettings? settings)
{
    const int Iterations = 3;
    const float LeastLoad = 0.12f * Gravity;       // the tyres keep some hold over the sharpest crest

    readonly float friction = Math.Max(0.05f, vehicle.tyreFriction) * MathF.Pow(vehicle.LoadRatio, vehicle.tyreLoadSensitivity);
    readonly float safety = Math.Clamp(settings?.speedSafetyFactor ?? 0.96f, 0.5f, 1f);
    readonly float gradeGravity = settings?.speedGradeGravity ?? Gravity;
    readonly float downforce = vehicle.aerodynamicDownforceCoefficient / vehicle.Mass;
    readonly float brakes =
        vehicle.BrakeFactor * Math.Min(vehicle.peakBrakeForceN / vehicle.Mass, Math.Max(0.1f, vehicle.automaticBrakeDeceleration));

    /// <summary>Fills the line's cornering limits and allowed speeds.</summary>
    public void SimulateLine()
    {
        line.corneringLimitKmh = new float[line.Count];
        for (int i = 0; i < line.Count; i++) line.corneringLimitKmh[i] = CorneringLimit(i) * KmhPerMetreASecond;
        var speeds = line.speedKmh = [.. line.corneringLimitKmh];
        for (int iteration = 0; iteration < Iterations; iteration++)
        {
            for (int i = line.Count - 2; i >= 0; i--)
            {
                float deceleration = Math.Max(0.1f, BrakeDecel(i, speeds[i] / KmhPerMetreASecond));
                speeds[i] = Math.Min(speeds[i], SpeedAfterSegment(i, speeds[i + 1], deceleration));
            }
            for (int i = 0; i < line.Count - 1; i++) speeds[i + 1] = Math.Min(speeds[i + 1], FlatOutFrom(i, speeds[i]));
        }
    }

    public float[] Unbraked(bool closedLoop)
    {
        var limits = line.corneringLimitKmh;
        var speeds = new float[line.Count];
        speeds[0] = limits[0];
        for (int lap = closedLoop ? 2 : 1; lap > 0; lap--)
        {
            for (int i = 0; i < line.Count - 1; i++) speeds[i + 1] = Math.Min(limits[i + 1], FlatOutFrom(i, speeds[i]));
            if (closedLoop) speeds[0] = Math.Min(limits[0], speeds[^1]);
        }
        return speeds;
    }

    float CorneringLimit(int i)
    {
        // Downforce and dips give grip that grows with speed just as the need for it does; where they keep up there is no limit.
        float unmetCurvature = Math.Abs(line.curvature[i]) - friction * (line.verticalCurvature[i] + downforce);
        if (unmetCurvature <= 1e-6f) return vehicle.TopSpeed;
        float bank = i < line.bankFactor?.Length ? line.bankFactor[i] : 1f;
        float speed = MathF.Sqrt(friction * Weight(i) / unmetCurvature) * bank;
        return speed < vehicle.TopSpeed ? safety * speed : vehicle.TopSpeed;
    }

    float FlatOutFrom(int i, float kmh) => SpeedAfterSegment(i, kmh, DriveAccel(i, kmh / KmhPerMetreASecond));

    float SpeedAfterSegment(int i, float kmh, float acceleration)
    {
        float speed = kmh / KmhPerMetreASecond;
        return KmhPerMetreASecond * MathF.Sqrt(Math.Max(0f, speed * speed + 2f * acceleration * SegmentLength(i, i + 1)));
    }

    /// <summary>The way between two samples: longer on the outside of a bend, shorter on the inside.</summary>
    float SegmentLength(int a, int b)
    {
        float toTheRight = (line.lateralOffset[a] + line.lateralOffset[b]) / 2f;
        float turningLeft = (line.curvature[a] + line.curvature[b]) / 2f;
        return Math.Max(0.001f, line.distance[b] - line.distance[a]) * Math.Max(0.25f, 1f + toTheRight * turningLeft);
    }

    float BrakeDecel(int i, float speed) =>
        Math.Min(brakes, AvailableLongitudinalTyreAccel(i, speed)) + vehicle.Resistance(speed) + gradeGravity * line.grade[i];

    float DriveAccel(int i, float speed) =>
        Math.Min(vehicle.EngineAcceleration(speed), AvailableLongitudinalTyreAccel(i, speed))
        - vehicle.Resistance(speed) - gradeGravity * line.grade[i];

    /// <summary>What the friction circle leaves for braking or driving once the bend has had its share.</summary>
    float AvailableLongitudinalTyreAccel(int i, float speed)
    {
        float grip = friction * Math.Max(LeastLoad, Weight(i) + speed * speed * (line.verticalCurvature[i] + downforce));
        float lateral = speed * speed * line.curvature[i];
        return MathF.Sqrt(Math.Max(0f, grip * grip - lateral * lateral));
    }

    float Weight(int i) => Gravity * MathF.Sqrt(Math.Max(0f, 1f - line.grade[i] * line.grade[i]));
}
