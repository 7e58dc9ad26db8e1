/*
 * Turns the movement of a ghost's root into wheel poses. From finds the wheels by name; each
 * Update then measures how far the root came since the last call, derives steering and roll from
 * that, eases the ride heights and writes the poses through Apply. The last position, the angles
 * and the heights carry over between calls, so the root must have its new pose before Update. A
 * jump needs Reset or Stand, or it counts as travel.
 */
using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Replay;

public sealed partial class GhostCar
{
    /// <summary>Steers a ghost's front wheels where it is going, rolls all four by the way it covers, and stands them on the road.</summary>
    public sealed class GhostWheelVisuals(float wheelRadius, params WheelController?[] wheels)
    {
        const float SteerLimit = 36f, SteerDegreesPerSecond = 360f, LeastTravel = 0.001f, RideResponse = 25f;

        /// <summary>
        /// The order matters: Apply steers the first two and only rolls the rest, and the same
        /// index picks the car's ride offset.
        /// </summary>
        static readonly string[] Names = ["FrontLeft", "FrontRight", "RearLeft", "RearRight"];

        /// <summary>
        /// A wheel turns one radian for each radius covered: at 0.3 m, a metre gives 57.3 / 0.3 =
        /// 191 degrees. The lower bound keeps a zero radius from dividing by zero.
        /// </summary>
        readonly float degreesPerMetre = Maths.Rad2Deg / MathF.Max(wheelRadius, 0.01f);
        readonly WheelPose[] poses = Array.ConvertAll(wheels, wheel => new WheelPose(wheel));
        readonly float[] heights = new float[wheels.Length];
        float frontRollAngle, rearRollAngle, smoothedFrontSteerAngle;
        Vector3? previousPosition;
        CarController_V2? car;

        readonly struct WheelPose(WheelController? wheel)
        {
            /// <summary>
            /// The rest pose is taken when the object is built, so that must happen before the
            /// wheels are posed. Apply starts from it each time, and so offsets do not add up.
            /// </summary>
            readonly Vector3 restLocalPosition = wheel?.Anchor.LocalPosition ?? Vector3.Zero;
            readonly Quaternion restLocalRotation = wheel?.Anchor.LocalRotation ?? Quaternion.Identity;

            public void Apply(float steerAngle, float rollAngle, float height)
            {
                if (!wheel.IsAlive()) return;
                // A wheel mounted the other way round has its right axis pointing to the car's
                // left. Flipping the sign makes both sides roll the same way.
                Quaternion roll = Turn.AboutRight(rollAngle * Maths.Sign(restLocalRotation.Right.X));
                wheel.Anchor.SetLocalPose(restLocalPosition + Vector3.Up * height, Turn.AboutUp(steerAngle) * restLocalRotation * roll);
                wheel.ApplyBrakeCounterRoll(roll);
            }
        }

        /// <summary>Null for a car without any of the four wheels.</summary>
        public static GhostWheelVisuals? From(Node root)
        {
            List<WheelController> all = root.FindAllInChildren<WheelController>();
            WheelController?[] found = Array.ConvertAll(Names, name => all.Find(wheel => wheel.Node.Name == name));
            var car = root.FindInChildren<CarController_V2>();
            float radius = car?.WheelRadius ?? GhostTyreEffectSource.UsualWheelRadius;
            return found.Any(wheel => wheel != null) ? new GhostWheelVisuals(radius, found) { car = car } : null;
        }

        public void Update(Node ghostRoot, Vector3 frameStart, Vector3 frameEnd, float dt)
        {
            if (!ghostRoot.IsAlive()) return;
            // After Reset there is no previous position, the difference is null, and the travel
            // counts as zero.
            Vector3 travel = (ghostRoot.Position - previousPosition)?.Flat ?? Vector3.Zero;
            previousPosition = ghostRoot.Position;
            bool moved = travel.Length() > LeastTravel;
            // A root that hardly moved takes its direction from the caller's step instead, so it
            // can still steer but does not roll.
            Vector3 direction = moved ? travel : (frameEnd - frameStart).Flat;
            Vector3 forward = ghostRoot.Forward.Flat.NormalizedOr(Vector3.Forward);

            float steer = direction.Length() > LeastTravel ? Maths.ClampSigned(forward.SignedAngle(direction, Vector3.Up), SteerLimit) : 0f;
            // At 0.02 s a frame the wheels turn at most 7.2 degrees, so full lock takes a tenth of
            // a second.
            smoothedFrontSteerAngle = Maths.MoveTowardsAngle(smoothedFrontSteerAngle, steer, SteerDegreesPerSecond * dt);
            if (moved)
            {
                // Front wheels count only the way covered along their steered direction, rear
                // wheels that along the body. Driving backwards makes the product negative and
                // rolls them back.
                frontRollAngle = Rolled(frontRollAngle, Vector3.Dot(travel, Turn.AboutUp(smoothedFrontSteerAngle) * forward));
                rearRollAngle = Rolled(rearRollAngle, Vector3.Dot(travel, forward));
            }

            // It was recorded at speed, when a car sits lower on its springs than it does at rest.
            for (int i = 0; i < heights.Length && car.IsAlive(); i++)
                heights[i] = Smooth.Towards(heights[i], car.SampleGroundedWheelVisualOffset(i), RideResponse, dt);
            Apply();
        }

        public void Reset()
        {
            frontRollAngle = 0f;
            rearRollAngle = 0f;
            smoothedFrontSteerAngle = 0f;
            previousPosition = null;
            Array.Clear(heights);
            Apply();
        }

        /// <summary>For a car that was set down where it stands. The leap there, and the bend it was in, steer nothing.</summary>
        public void Stand(Node ghostRoot)
        {
            Reset();
            // Equal points and no previous position leave steering and roll at zero. The long step
            // is for the ride heights, which would otherwise ease in over the next frames.
            Update(ghostRoot, Vector3.Zero, Vector3.Zero, dt: 1f);
        }

        float Rolled(float angle, float metres) => Maths.Repeat(angle + metres * degreesPerMetre, 360f);

        void Apply()
        {
            for (int i = 0; i < poses.Length; i++)
            {
                if (i < 2) poses[i].Apply(smoothedFrontSteerAngle, frontRollAngle, heights[i]);
                else poses[i].Apply(0f, rearRollAngle, heights[i]);
            }
        }
    }
}
