namespace Vantor.Engine;

/// <summary>Directions and everyday work on vectors in a left-handed space: x right, y up, z forward. Angles are in degrees.</summary>
public static class Vector3Extensions
{
    internal const float ShortestLength = 1e-5f;

    extension(Vector3)
    {
        public static Vector3 Right => Vector3.UnitX;
        public static Vector3 Left => new(-1f, 0f, 0f);
        public static Vector3 Up => Vector3.UnitY;
        public static Vector3 Down => new(0f, -1f, 0f);
        public static Vector3 Forward => Vector3.UnitZ;
        public static Vector3 Back => new(0f, 0f, -1f);

        /// <summary>Unlike <see cref="Vector3.Lerp(Vector3, Vector3, float)"/>, stops at the ends.</summary>
        public static Vector3 LerpClamped(Vector3 from, Vector3 to, float t) => Vector3.Lerp(from, to, Maths.Clamp01(t));

        /// <summary>Swings the direction at an even rate and blends the length; t is clamped.</summary>
        public static Vector3 Slerp(Vector3 from, Vector3 to, float t)
        {
            t = Maths.Clamp01(t);
            float fromLength = from.Length();
            float toLength = to.Length();
            if (fromLength < ShortestLength || toLength < ShortestLength) return Vector3.Lerp(from, to, t);
            var swing = Turn.Slerp(Quaternion.Identity, Turn.FromTo(from, to), t);
            return swing * from * (Maths.Lerp(fromLength, toLength, t) / fromLength);
        }
    }

    extension(Vector3 vector)
    {
        /// <summary>The same vector with its height removed.</summary>
        public Vector3 Flat => new(vector.X, 0f, vector.Z);
        public Vector2 XY => new(vector.X, vector.Y);
        public Vector2 XZ => new(vector.X, vector.Z);
        public float Largest => MathF.Max(vector.X, MathF.Max(vector.Y, vector.Z));

        public Vector3 WithX(float x) => new(x, vector.Y, vector.Z);

        public Vector3 WithY(float y) => new(vector.X, y, vector.Z);

        public Vector3 WithZ(float z) => new(vector.X, vector.Y, z);

        /// <summary>Unit length, or zero for a vector too short to have a direction.</summary>
        public Vector3 Normalized() => vector.NormalizedOr(Vector3.Zero);

        public Vector3 NormalizedOr(Vector3 fallback)
        {
            float length = vector.Length();
            return length > ShortestLength ? vector / length : fallback;
        }

        public Vector3 ClampLength(float max)
        {
            float squared = vector.LengthSquared();
            return squared > max * max ? vector * (max / MathF.Sqrt(squared)) : vector;
        }

        /// <summary>The part that lies along a direction of any length.</summary>
        public Vector3 Project(Vector3 direction)
        {
            float squared = direction.LengthSquared();
            return squared < 1e-30f ? Vector3.Zero : direction * (Vector3.Dot(vector, direction) / squared);
        }

        public Vector3 ProjectOnPlane(Vector3 normal) => vector - vector.Project(normal);

        public Vector3 MoveTowards(Vector3 target, float maxStep)
        {
            var gap = target - vector;
            float distance = gap.Length();
            return distance <= maxStep || distance == 0f ? target : vector + gap * (maxStep / distance);
        }

        /// <summary>In 0..180; 0 when either has no length.</summary>
        public float Angle(Vector3 to)
        {
            if (vector.LengthSquared() * to.LengthSquared() < 1e-30f) return 0f;
            return MathF.Atan2(Vector3.Cross(vector, to).Length(), Vector3.Dot(vector, to)) * Maths.Rad2Deg;
        }

        /// <summary>The whole angle between the two, negative when the turn goes against the axis.</summary>
        public float SignedAngle(Vector3 to, Vector3 axis) => vector.Angle(to) * Maths.Sign(Vector3.Dot(axis, Vector3.Cross(vector, to)));

        /// <summary>Some unit vector at a right angle to this direction.</summary>
        public Vector3 AnyPerpendicular() =>
            Vector3.Cross(MathF.Abs(vector.Y) < 0.9f * vector.Length() ? Vector3.UnitY : Vector3.UnitZ, vector).NormalizedOr(Vector3.UnitX);

        public bool Approximately(Vector3 other) => Vector3.DistanceSquared(vector, other) < ShortestLength * ShortestLength;

        public bool IsFinite() => float.IsFinite(vector.X) && float.IsFinite(vector.Y) && float.IsFinite(vector.Z);
    }
}
