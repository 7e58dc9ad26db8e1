namespace Vantor.Engine;

/// <summary>Everyday work on vectors in the plane: x right, y up, angles in degrees and anticlockwise.</summary>
public static class Vector2Extensions
{
    extension(Vector2)
    {
        public static Vector2 Right => Vector2.UnitX;
        public static Vector2 Left => new(-1f, 0f);
        public static Vector2 Up => Vector2.UnitY;
        public static Vector2 Down => new(0f, -1f);

        /// <summary>The unit vector at an angle from the x axis.</summary>
        public static Vector2 FromAngle(float degrees) => new(MathF.Cos(degrees * Maths.Deg2Rad), MathF.Sin(degrees * Maths.Deg2Rad));
    }

    extension(Vector2 vector)
    {
        /// <summary>A quarter turn anticlockwise.</summary>
        public Vector2 Perpendicular => new(-vector.Y, vector.X);

        public Vector2 WithX(float x) => new(x, vector.Y);

        public Vector2 WithY(float y) => new(vector.X, y);

        /// <summary>Reads the vector as (x, z) on the ground.</summary>
        public Vector3 AtHeight(float y) => new(vector.X, y, vector.Y);

        /// <summary>Unit length, or zero for a vector too short to have a direction.</summary>
        public Vector2 Normalized() => vector.NormalizedOr(Vector2.Zero);

        public Vector2 NormalizedOr(Vector2 fallback)
        {
            float length = vector.Length();
            return length > Vector3Extensions.ShortestLength ? vector / length : fallback;
        }

        public Vector2 ClampLength(float max) => new Vector3(vector, 0f).ClampLength(max).XY;

        public Vector2 MoveTowards(Vector2 target, float maxStep) => new Vector3(vector, 0f).MoveTowards(new(target, 0f), maxStep).XY;

        /// <summary>Positive when the other vector lies anticlockwise of this one.</summary>
        public float PerpDot(Vector2 other) => vector.X * other.Y - vector.Y * other.X;

        public Vector2 Rotated(float degrees)
        {
            var turn = Vector2.FromAngle(degrees);
            return vector * turn.X + vector.Perpendicular * turn.Y;
        }

        public float Angle(Vector2 to) => MathF.Abs(vector.SignedAngle(to));

        public float SignedAngle(Vector2 to) => new Vector3(vector, 0f).SignedAngle(new(to, 0f), Vector3.UnitZ);

        public bool Approximately(Vector2 other) => new Vector3(vector, 0f).Approximately(new(other, 0f));

        public bool IsFinite() => float.IsFinite(vector.X) && float.IsFinite(vector.Y);
    }
}
