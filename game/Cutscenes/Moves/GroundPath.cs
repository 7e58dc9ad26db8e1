namespace Vantor.Cutscenes;

/// <summary>Points on the ground that are read by the metre. Beyond either end it runs straight on.</summary>
class GroundPath
{
    public readonly List<Vector3> Points = [];
    public readonly List<float> Along = [];

    public float Length => Along[^1];

    public void Add(Vector3 point) => Append(point, Points.Count == 0 ? 0f : Vector3.Distance(point, Points[^1]));

    /// <summary>Counts only the way over the map, not the climb.</summary>
    public void AddLevel(Vector3 point) => Append(point, Points.Count == 0 ? 0f : (point - Points[^1]).Flat.Length());

    public Vector3 SampleLeg(float s)
    {
        if (s <= 0f) return Points[0] + (Points[1] - Points[0]).Normalized() * s;
        if (s >= Length) return Points[^1] + (Points[^1] - Points[^2]).Normalized() * (s - Length);
        var (index, share) = Locate(s);
        return Vector3.Lerp(Points[index], Points[index + 1], share);
    }

    /// <summary>The level direction from one place on it to another.</summary>
    public Vector3 Direction(float from, float to) => CutscenePoseRules.Flat(SampleLeg(to) - SampleLeg(from));

    protected (int Index, float Share) Locate(float s)
    {
        int index = 0;
        while (index < Along.Count - 2 && Along[index + 1] < s) index++;
        float length = Along[index + 1] - Along[index];
        return (index, length <= 1e-5f ? 1f : Maths.Clamp01((s - Along[index]) / length));
    }

    void Append(Vector3 point, float step)
    {
        Along.Add(Along.LastOrDefault() + step);
        Points.Add(point);
    }
}
