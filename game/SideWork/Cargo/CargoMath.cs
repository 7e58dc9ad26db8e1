namespace Vantor.Story;

/// <summary>Keeps numbers that have gone wrong away from the cargo.</summary>
public static class CargoMath
{
    public static bool Finite(Vector3 position, Quaternion rotation) => position.IsFinite() && rotation.IsFinite();

    public static bool ValidRotation(Quaternion rotation) => rotation.LengthSquared() is > 0.99f and < 1.01f;

    public static bool ValidStep(float dt) => float.IsFinite(dt) && dt > 0f;

    public static bool IsScaleOne(Node node) => Vector3.DistanceSquared(node.Scale, Vector3.One) <= 1e-4f;
}
