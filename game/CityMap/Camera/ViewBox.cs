namespace Vantor.CityMap;

/// <summary>The box round some points as a camera of this rotation sees them.</summary>
struct ViewBox(Quaternion view)
{
    Vector2 min = new(float.MaxValue), max = new(float.MinValue);
    float heights;

    public int Count { get; private set; }
    public readonly Vector2 HalfSize => (max - min) / 2f;

    /// <summary>The point behind the box's middle that lies at the points' mean height.</summary>
    public readonly Vector3 Centre
    {
        get
        {
            Vector2 middle = (min + max) / 2f;
            Vector3 onPlane = view.Right * middle.X + view.Up * middle.Y;
            return onPlane + view.Forward * (heights / Count - onPlane.Y) / view.Forward.Y;
        }
    }

    public void Add(ReadOnlySpan<Vector3> points)
    {
        foreach (Vector3 point in points)
        {
            Widen(point);
            heights += point.Y;
        }
        Count += points.Length;
    }

    /// <summary>Makes room for a point without counting its height.</summary>
    public void Widen(Vector3 point)
    {
        var seen = new Vector2(Vector3.Dot(point, view.Right), Vector3.Dot(point, view.Up));
        (min, max) = (Vector2.Min(min, seen), Vector2.Max(max, seen));
    }
}
