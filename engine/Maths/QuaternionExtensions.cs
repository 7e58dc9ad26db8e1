namespace Vantor.Engine;

/// <summary>Lets a rotation be applied with <c>*</c> and asked for its axes.</summary>
public static class QuaternionExtensions
{
    extension(Quaternion rotation)
    {
        public static Vector3 operator *(Quaternion turn, Vector3 vector) => Vector3.Transform(vector, turn);

        public Vector3 Right => Vector3.Transform(Vector3.UnitX, rotation);
        public Vector3 Up => Vector3.Transform(Vector3.UnitY, rotation);
        public Vector3 Forward => Vector3.Transform(Vector3.UnitZ, rotation);

        /// <summary>The opposite of a rotation of unit length.</summary>
        public Quaternion Inverted() => Quaternion.Conjugate(rotation);

        /// <summary>Unit length; no rotation where there is no length to scale.</summary>
        public Quaternion Normalized() => rotation.LengthSquared() > 1e-20f ? Quaternion.Normalize(rotation) : Quaternion.Identity;

        public bool IsFinite() => float.IsFinite(rotation.LengthSquared());
    }
}
