/*
 * Turns a car's stored poses into a full frame with velocities at any time. The constructor walks
 * the poses once and gives each a distance along the road. At picks the two poses around a time,
 * has Derive estimate speed, gear, revs, steering and pedals for both, blends them, and then lays
 * telemetry over the result if there is any. The distances are not worked out again if the poses
 * change later, and Driven and At need at least one pose.
 */
using Vantor.Track;

namespace Vantor.Replay;

/// <summary>Reads a car's recording at any time. What the recording does not hold, it works out from how the car moved.</summary>
public sealed class ReplayTrack
{
    const float Wheelbase = 2.5f, SteerLock = 35f, LeastSteerSpeed = 0.5f, GearSpan = 12f;
    const float BrakeLightPressure = 0.08f, DriftBrakePressure = 0.15f, DriftBrakeDegrees = 14f;
    const int FramesBetweenRoadFixes = 10;

    readonly ReplayCarRecording data;
    /// <summary>
    /// Runs parallel to GhostFrames: one distance for each pose, at the same index.
    /// </summary>
    readonly float[] ghostDistances;

    /// <param name="road">Keeps the distances true: a car's path is not as long as the centre line.</param>
    public ReplayTrack(ReplayCarRecording recording, RaceTrack? road)
    {
        (data, ghostDistances) = (recording, new float[recording.GhostFrames.Count]);
        float distance = data.StartDistance;
        for (int i = 0; i < ghostDistances.Length; i++)
        {
            (GhostRecordingFrame last, Vector3 position) = (Pose(i - 1), Pose(i).Position);
            // Pose clamps its index, so the first step has no length and the count begins at
            // StartDistance. A step against the nose of the pose before counts as negative, which
            // takes reversing back off the distance.
            Vector3 step = position - last.Position;
            distance += step.Length() * Maths.Sign(Vector3.Dot(step, last.Rotation.Forward));
            if (road != null && i % FramesBetweenRoadFixes == 0)
            {
                float error = RoadError(road, position, distance);
                // This pose takes the whole error and the nine before it a falling share: of 1 m,
                // the pose just before gets 0.9 and the ninth before 0.1.
                distance += error;
                // All at once, two cars side by side would change places with every fix.
                for (int back = 1; back < Math.Min(i, FramesBetweenRoadFixes); back++)
                    ghostDistances[i - back] += error * (1f - (float)back / FramesBetweenRoadFixes);
            }
            ghostDistances[i] = distance;
        }
    }

    /// <summary>A frame, and how the car moves at it.</summary>
    public readonly record struct Moment(ReplayFrame Frame, Vector3 Velocity, Vector3 AngularVelocity, float Acceleration);

    /// <summary>The stretch of road that the car drove.</summary>
    public (float From, float To) Driven => (ghostDistances[0], ghostDistances[^1]);

    float Interval => Puppet.Interval(data.FrameInterval);

    public Moment At(float time)
    {
        (int index, int next, float share) = Between(time / Interval, ghostDistances.Length);
        (ReplayFrame a, ReplayFrame b) = (Derive(index), Derive(next));
        ReplayFrame frame = ReplayFrame.Lerp(a, b, share);
        if (data.HasTelemetry)
        {
            (index, next, share) = Between(time / data.TelemetryInterval, data.Telemetry.Count);
            // Telemetry has its own interval and length, hence the new index and share. The
            // velocities below still come from the poses.
            ReplayTelemetry.Blend(data.Telemetry[index], data.Telemetry[next], share, ref frame);
        }
        Vector3 spin = Puppet.AngularVelocity(a.Rotation, b.Rotation, Interval);
        // Past the last pose a and b are the same frame, so the car comes to rest there with no
        // velocity or acceleration.
        return new(frame, (b.Position - a.Position) / Interval, spin, (b.Speed - a.Speed) / Interval);
    }

    static (int Index, int Next, float Share) Between(float place, int count)
    {
        // Of 10 poses, place 3.25 gives 3, 4 and 0.25; place 12 is held at 9 and gives 9, 9 and 0.
        place = Maths.Clamp(place, 0f, count - 1f);
        return ((int)place, Math.Min((int)place + 1, count - 1), place % 1f);
    }

    static float RoadError(RaceTrack road, Vector3 position, float distance)
    {
        float guess = road.AdvanceRaceDistance(distance, 0f);
        // The guess is both where the search starts and what the error is measured from. If no
        // place is found, the distance driven stands uncorrected.
        return GhostTracker.Locate(road, position, guess, out float found, out _) ? road.SignedDistanceDelta(guess, found) : 0f;
    }

    GhostRecordingFrame Pose(int index) => data.GhostFrames[Math.Clamp(index, 0, ghostDistances.Length - 1)];

    ReplayFrame Derive(int i)
    {
        (GhostRecordingFrame before, GhostRecordingFrame pose, GhostRecordingFrame after) = (Pose(i - 1), Pose(i), Pose(i + 1));
        // At either end one neighbour is the pose itself, so the motion covers one interval
        // instead of two.
        float span = i > 0 && i < ghostDistances.Length - 1 ? 2f * Interval : Interval;
        Vector3 motion = after.Position - before.Position, spin = Puppet.AngularVelocity(before.Rotation, after.Rotation, span);
        float speed = motion.Length() / span, yawRate = spin.Length() * Maths.Sign(spin.Y);
        // The speed between the poses two back and this one, which is centred one interval
        // earlier. The first two poses have no such pair and get no acceleration.
        float earlierSpeed = i >= 2 ? Vector3.Distance(pose.Position, Pose(i - 2).Position) / (2f * Interval) : speed;
        // The steering angle that a car of this wheelbase needs for the turn: 0.5 radians a second
        // at 10 m/s gives atan(1.25 / 10), about 7 degrees.
        float acceleration = (speed - earlierSpeed) / Interval, steer = MathF.Atan2(yawRate * Wheelbase, speed) * Maths.Rad2Deg;
        // One gear for each 12 m/s: 30 m/s gives 3.5, so third gear, and revs at 0.3 + 0.65 * 0.5
        // = 0.625 of the range. Above the top gear's span the revs stay at 0.95.
        var gear = (byte)MathF.Min(speed / GearSpan + 1f, MathF.Max(data.GearCount, 1f));

        var frame = new ReplayFrame
        {
            Time = Interval * i,
            Position = pose.Position,
            Rotation = pose.Rotation,
            Distance = ghostDistances[i],
            Nitro = pose.Nitro,
            Speed = speed,
            Rpm = Maths.Lerp(data.IdleRpm, data.RedlineRpm, 0.3f + 0.65f * Maths.Clamp01(speed / GearSpan + 1f - gear)),
            DriftAngle = motion.Flat.LengthSquared() > 1e-6f ? pose.Rotation.Forward.Flat.SignedAngle(motion.Flat, Vector3.Up) : 0f,
            SlipYawVelocity = yawRate,
            SteerAngle = speed > LeastSteerSpeed ? Maths.ClampSigned(steer, SteerLock) : 0f,
            Throttle = Maths.InverseLerp(-1f, 5f, acceleration),
            Brake = Maths.InverseLerp(-0.5f, -8f, acceleration),
            Gear = gear,
        };
        // A pressure of 0.08 is passed when slowing by more than 1.1 m/s each second. Flags such
        // as Scraping cannot be told from poses and stay clear here.
        if (frame.Brake > BrakeLightPressure) frame.Flags |= ReplayFrame.BrakeLights;
        if (frame.Brake > DriftBrakePressure && MathF.Abs(frame.DriftAngle) > DriftBrakeDegrees) frame.Flags |= ReplayFrame.DriftBraking;
        return frame;
    }
}
