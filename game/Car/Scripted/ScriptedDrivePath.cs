namespace Vantor.Car;

/// <summary>A line for a scripted car to follow, with the speed that each of its bends allows. It allocates only when it is made.</summary>
public sealed class ScriptedDrivePath
{
    /// <summary>Bends are measured over this many metres to either side.</summary>
    public const float CurvatureWindow = 1.6f;

    const float LeastSpacing = 0.1f, LeastLimit = 0.5f;
    const int LeastCapacity = 4;

    readonly Vector3[] points, tangents;
    readonly float[] along, speedCap;

    public ScriptedDrivePath(int capacity)
    {
        capacity = Math.Max(capacity, LeastCapacity);
        (points, tangents) = (new Vector3[capacity], new Vector3[capacity]);
        (along, speedCap) = (new float[capacity], new float[capacity]);
    }

    public int Count { get; private set; }
    public float Length => Count == 0 ? 0f : along[Count - 1];
    public Vector3 End => Count == 0 ? Vector3.Zero : points[Count - 1];

    public void Clear() => Count = 0;

    /// <summary>Without a tangent the neighbours give the direction. On a full path the point replaces the last one.</summary>
    public void Add(Vector3 point, Vector3 tangent = default)
    {
        tangent = FlatUnit(tangent, Vector3.Zero);
        if (Count > 0 && Vector3.DistanceSquared(point, End) < LeastSpacing * LeastSpacing)
        {
            if (tangent != Vector3.Zero) tangents[Count - 1] = tangent;
            return;
        }
        if (Count == points.Length) Count--;
        along[Count] = Count == 0 ? 0f : Length + Vector3.Distance(End, point);
        (points[Count], tangents[Count]) = (point, tangent);
        Count++;
    }

    public void AddBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, int segments)
    {
        segments = Math.Max(segments, 2);
        for (int i = 0; i <= segments; i++)
        {
            float t = (float)i / segments, u = 1f - t;
            Vector3 point = u * u * u * p0 + 3f * u * u * t * p1 + 3f * u * t * t * p2 + t * t * t * p3;
            Vector3 tangent = 3f * u * u * (p1 - p0) + 6f * u * t * (p2 - p1) + 3f * t * t * (p3 - p2);
            if (tangent.LengthSquared() < 1e-8f) tangent = i == 0 ? p2 - p0 : p3 - p1;
            Add(point, tangent);
        }
    }

    /// <summary>The point at which the stretch holding a distance begins.</summary>
    public int Find(float distance)
    {
        (int low, int high) = (0, Count - 2);
        while (low < high)
        {
            int middle = (low + high + 1) / 2;
            if (distance >= along[middle]) low = middle;
            else high = middle - 1;
        }
        return low;
    }

    /// <summary>Beyond either end the path goes straight on.</summary>
    public Vector3 Sample(float distance)
    {
        if (Count < 2) return End;
        if (distance <= 0f) return points[0] + (points[1] - points[0]).Normalized() * distance;
        if (distance >= Length) return End + (End - points[Count - 2]).Normalized() * (distance - Length);
        int i = Find(distance);
        return Vector3.Lerp(points[i], points[i + 1], ShareOfStretch(i, distance));
    }

    public Vector3 TangentAt(int index) => tangents[index] != Vector3.Zero
        ? tangents[index]
        : FlatUnit(points[Math.Min(index + 1, Count - 1)] - points[Math.Max(index - 1, 0)], Vector3.Forward);

    public Vector3 Direction(float distance)
    {
        if (Count < 2) return Vector3.Forward;
        if (distance <= 0f) return TangentAt(0);
        if (distance >= Length) return TangentAt(Count - 1);
        int i = Find(distance);
        return Vector3.Slerp(TangentAt(i), TangentAt(i + 1), ShareOfStretch(i, distance));
    }

    /// <summary>Radians a metre, positive in a right-hand bend.</summary>
    public float Curvature(float distance)
    {
        float degrees = Direction(distance - CurvatureWindow).SignedAngle(Direction(distance + CurvatureWindow), Vector3.Up);
        return degrees * Maths.Deg2Rad / (2f * CurvatureWindow);
    }

    /// <summary>Caps the speed at each point, so that the bend there can be taken and the next cap can be braked down to.</summary>
    public void BuildSpeedProfile(float lateralLimit, float deceleration, float endSpeed, float cruise)
    {
        if (Count == 0) return;
        for (int i = 0; i < Count; i++)
        {
            float bend = MathF.Abs(Curvature(along[i]));
            speedCap[i] = bend > 1e-4f ? MathF.Min(cruise, MathF.Sqrt(MathF.Max(lateralLimit, LeastLimit) / bend)) : cruise;
        }
        speedCap[Count - 1] = MathF.Min(speedCap[Count - 1], MathF.Max(endSpeed, 0f));
        for (int i = Count - 2; i >= 0; i--) speedCap[i] = MathF.Min(speedCap[i], BrakingSpeed(i + 1, along[i], deceleration));
    }

    public float SpeedCap(float distance, float deceleration)
    {
        if (Count == 0) return 0f;
        if (distance >= Length) return speedCap[Count - 1];
        if (distance <= 0f) return speedCap[0];
        int i = Find(distance);
        return MathF.Min(MathF.Max(speedCap[i], speedCap[i + 1]), BrakingSpeed(i + 1, distance, deceleration));
    }

    static Vector3 FlatUnit(Vector3 vector, Vector3 fallback) =>
        vector.Flat.LengthSquared() > 1e-8f ? Vector3.Normalize(vector.Flat) : fallback;

    float ShareOfStretch(int index, float distance) => Maths.InverseLerp(along[index], along[index + 1], distance);

    float BrakingSpeed(int toPoint, float from, float deceleration) =>
        MathF.Sqrt(Maths.Square(speedCap[toPoint]) + 2f * MathF.Max(deceleration, LeastLimit) * (along[toPoint] - from));
}
