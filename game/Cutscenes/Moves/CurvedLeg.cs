namespace Vantor.Cutscenes;

/// <summary>A cubic curve from one pose to another, laid on the driving surface. Points added to it run on behind the curve.</summary>
sealed class CurvedLeg : GroundPath
{
    public const int PathSamples = 33;

    readonly Vector3 c0, c1, c2, c3;

    /// <summary>The handles are shares of the straight way between the two.</summary>
    public CurvedLeg(Vector3 start, Vector3 startDirection, Vector3 end, Vector3 endDirection, float startHandle = 0.4f,
        float endHandle = 0.4f)
    {
        float distance = Vector3.Distance(start, end);
        (c0, c3) = (start, end);
        c1 = start + startDirection.Flat.Normalized() * (startHandle * distance);
        c2 = end - endDirection.Flat.Normalized() * (endHandle * distance);
        for (int i = 0; i < PathSamples; i++)
        {
            float t = i / (PathSamples - 1f), u = 1f - t;
            Add(CutscenePoseRules.SnapToDrivingSurface(u * u * u * c0 + 3f * u * u * t * c1 + 3f * u * t * t * c2 + t * t * t * c3));
        }
    }

    public float CurvedLength => Along[PathSamples - 1];

    /// <summary>Level, and not of unit length.</summary>
    public Vector3 LegTangent(float s)
    {
        var (index, share) = Locate(s);
        float t = s <= 0f ? 0f : s >= CurvedLength ? 1f : (index + share) / (PathSamples - 1f), u = 1f - t;
        return (3f * u * u * (c1 - c0) + 6f * u * t * (c2 - c1) + 3f * t * t * (c3 - c2)).Flat;
    }

    /// <summary>The hardest that a car with this wheelbase steers on the curve, in degrees to the right.</summary>
    public float LargestSteer(float wheelbase)
    {
        float largest = 0f;
        for (int i = 2; i < PathSamples; i++)
        {
            float arc = Along[i] - Along[i - 2];
            if (arc < 0.001f) continue;
            float turn = (Points[i - 1] - Points[i - 2]).Flat.SignedAngle((Points[i] - Points[i - 1]).Flat, Vector3.Up) * Maths.Deg2Rad;
            float steer = MathF.Atan(wheelbase * turn / (arc / 2f)) * Maths.Rad2Deg;
            if (Math.Abs(steer) > Math.Abs(largest)) largest = steer;
        }
        return largest;
    }
}
