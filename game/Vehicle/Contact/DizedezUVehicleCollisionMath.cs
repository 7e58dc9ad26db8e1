/*
 * Represents a box with round corners as a smaller rectangle plus a radius, which makes its reach
 * along an axis a simple sum. RoundedBoxBody derives that form from half sizes, scales and a
 * corner radius, while SplitCorrectionByCapacity divides a push between two cars by the room that
 * each has. Nothing here keeps state.
 */
namespace Vantor.Vehicle;

/// <summary>Rounded boxes in a plane, for contact rules that reason in road coordinates.</summary>
public static class DizedezUVehicleCollisionMath
{
    const float Negligible = 1e-6f;

    /// <summary>A core rectangle grown by a radius.</summary>
    public readonly record struct RoundedBoxBody(Vector2 Center, Vector2 Forward, float CoreHalfLength, float CoreHalfWidth, float Radius)
    {
        const float MinimumHalfExtent = 0.1f, MinimumPart = 0.02f;

        public RoundedBoxBody(
            Vector2 center, float yawDegrees, float unscaledHalfLength, float unscaledHalfWidth,
            float lengthScale, float widthScale, float cornerRadius) : this(center, default, 0f, 0f, 0f)
        {
            var (sin, cos) = MathF.SinCos(float.DegreesToRadians(yawDegrees));
            float halfLength = MathF.Max(MinimumHalfExtent, unscaledHalfLength * lengthScale);
            float halfWidth = MathF.Max(MinimumHalfExtent, unscaledHalfWidth * widthScale);
            Forward = new(cos, sin);
            // The half sizes are at least 0.1, so the upper bound is at least 0.08 and the clamp's
            // limits stay in order. Half sizes of 2 and 0.9 with a corner of 1.5 give a radius of
            // 0.88 and a core of 1.12 by 0.02.
            Radius = Math.Clamp(cornerRadius, MinimumPart, MathF.Min(halfLength, halfWidth) - MinimumPart);
            CoreHalfLength = halfLength - Radius;
            CoreHalfWidth = halfWidth - Radius;
        }

        /// <summary>
        /// This is the quarter turn that CarCollisionSolver.Heading calls left, so signs do not
        /// carry over between the two.
        /// </summary>
        public Vector2 Right => new(-Forward.Y, Forward.X);
        public float HalfLength => CoreHalfLength + Radius;
        public float HalfWidth => CoreHalfWidth + Radius;
        public float BoundingRadius => Radius + new Vector2(CoreHalfLength, CoreHalfWidth).Length();

        public RoundedBoxBody Translated(Vector2 offset) => this with { Center = Center + offset };

        /// <summary>How far the box reaches from its centre along an axis.</summary>
        public float ProjectedExtent(Vector2 axis)
        {
            // An axis this short has no direction to normalise.
            if (axis.LengthSquared() <= Negligible) return 0f;
            axis = Vector2.Normalize(axis);
            return Radius + CoreHalfLength * MathF.Abs(Vector2.Dot(Forward, axis)) + CoreHalfWidth * MathF.Abs(Vector2.Dot(Right, axis));
        }

        public void GetCoreCorners(out Vector2 frontRight, out Vector2 frontLeft, out Vector2 rearLeft, out Vector2 rearRight)
        {
            Vector2 along = Forward * CoreHalfLength, across = Right * CoreHalfWidth;
            frontRight = Center + along + across;
            frontLeft = Center + along - across;
            rearLeft = Center - along - across;
            rearRight = Center - along + across;
        }
    }

    /// <summary>Shares a correction evenly between two cars; what one has no room for goes to the other.</summary>
    public static void SplitCorrectionByCapacity(float correction, float capacityA, float capacityB, out float a, out float b)
    {
        correction = MathF.Max(0f, correction);
        // Each car first takes up to half. For 1 m with room for 0.2 and 2 that is 0.2 and 0.5;
        // the remaining 0.3 goes to the second car, which ends at 0.8.
        a = MathF.Min(correction * 0.5f, MathF.Max(0f, capacityA));
        b = MathF.Min(correction * 0.5f, MathF.Max(0f, capacityB));
        float spareA = MathF.Max(0f, capacityA - a), spareB = MathF.Max(0f, capacityB - b);
        float spare = spareA + spareB;
        float rest = correction - a - b;
        // Without spare room the rest stays undone, so a + b may fall short of the correction.
        if (rest <= Negligible || spare <= Negligible) return;

        rest = MathF.Min(rest, spare);
        a += spareA / spare * rest;
        b += spareB / spare * rest;
    }
}
