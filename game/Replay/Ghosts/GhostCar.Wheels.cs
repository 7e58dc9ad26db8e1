using Vantor.Car;
using Vantor.Vehicle;

namespace Vantor.Replay;

public sealed partial class GhostCar
{
    /// <summary>Steers a ghost's front wheels where it is going, and rolls all four by the way that it covers.</summary>
    public sealed class GhostWheelVisuals(float wheelRadius, params WheelController[] wheels)
    {
        const float SteerLimit = 36f, SteerDegreesPerSecond = 360f, LeastTravel = 0.001f;

        static readonly string[] Names = ["FrontLeft", "FrontRight", "RearLeft", "RearRight"];

        readonly float degreesPerMetre = Maths.Rad2Deg / MathF.Max(wheelRadius, 0.01f);
        readonly WheelPose[] poses = Array.ConvertAll(wheels, wheel => new WheelPose(wheel));
        float frontRollAngle, rearRollAngle, smoothedFrontSteerAngle;
        Vector3? previousPosition;

        readonly struct WheelPose(WheelController wheel)
        {
            readonly Quaternion restLocalRotation = wheel?.Anchor.LocalRotation ?? Quaternion.Identity;

            public void Apply(float steerAngle, float rollAngle)
            {
                if (!wheel.IsAlive()) return;
                Quaternion roll = Turn.AboutRight(rollAngle * Maths.Sign(restLocalRotation.Right.X));
                wheel.Anchor.LocalRotation = Turn.AboutUp(steerAngle) * restLocalRotation * roll;
                wheel.ApplyBrakeCounterRoll(roll);
            }
        }

        /// <summary>Null for a car without any of the four wheels.</summary>
        public static GhostWheelVisuals From(Node root)
        {
            List<WheelController> all = root.FindAllInChildren<WheelController>();
            WheelController[] found = Array.ConvertAll(Names, name => all.Find(wheel => wheel.Node.Name == name));
            float radius = root.FindInChildren<CarController_V2>()?.WheelRadius ?? GhostTyreEffectSource.UsualWheelRadius;
            return found.Any(wheel => wheel != null) ? new GhostWheelVisuals(radius, found) : null;
        }

        public void Update(Node ghostRoot, Vector3 frameStart, Vector3 frameEnd, float dt)
        {
            if (!ghostRoot.IsAlive()) return;
            Vector3 travel = (ghostRoot.Position - previousPosition)?.Flat ?? Vector3.Zero;
            previousPosition = ghostRoot.Position;
            bool moved = travel.Length() > LeastTravel;
            Vector3 direction = moved ? travel : (frameEnd - frameStart).Flat;
            Vector3 forward = ghostRoot.Forward.Flat.NormalizedOr(Vector3.Forward);

            float steer = direction.Length() > LeastTravel ? Maths.ClampSigned(forward.SignedAngle(direction, Vector3.Up), SteerLimit) : 0f;
            smoothedFrontSteerAngle = Maths.MoveTowardsAngle(smoothedFrontSteerAngle, steer, SteerDegreesPerSecond * dt);
            if (moved)
            {
                frontRollAngle = Rolled(frontRollAngle, Vector3.Dot(travel, Turn.AboutUp(smoothedFrontSteerAngle) * forward));
                rearRollAngle = Rolled(rearRollAngle, Vector3.Dot(travel, forward));
            }
            Apply();
        }

        public void Reset()
        {
            (frontRollAngle, rearRollAngle, smoothedFrontSteerAngle, previousPosition) = (0f, 0f, 0f, null);
            Apply();
        }

        float Rolled(float angle, float metres) => Maths.Repeat(angle + metres * degreesPerMetre, 360f);

        void Apply()
        {
            for (int i = 0; i < poses.Length; i++)
            {
                if (i < 2) poses[i].Apply(smoothedFrontSteerAngle, frontRollAngle);
                else poses[i].Apply(0f, rearRollAngle);
            }
        }
    }
}
