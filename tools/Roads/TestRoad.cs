using Vantor.Track;

namespace Vantor.Tools;

/// <summary>
/// A bare road laid out in code, leg by leg, for tests and measurements: <c>new TestRoad().Straight(200).Bend(50, 90).Spawn()</c>.
/// It starts at the origin along +z and has collision and a speed bake, but nothing to look at.
/// </summary>
public sealed class TestRoad
{
    const float LongestStep = 2f, LongestTurnDegrees = 3f;
    const float ControlPointSpacing = 8f;
    const float WallHeight = 4f, Shoulder = 1f;

    /// <summary>Over this distance a leg's grade and cross slope take over from those of the leg before.</summary>
    const float BlendMetres = 20f;

    readonly record struct Station(Vector3 Position, float Heading, float Grade, float CrossSlope, float Distance);

    readonly List<Station> stations = [];

    public float HalfWidth { get; init; } = 3.5f;
    public float WallOffset { get; init; } = 0.3f;

    /// <summary>The legs end where they began.</summary>
    public bool Loop { get; init; }

    /// <param name="grade">Rise per metre.</param>
    /// <param name="crossSlope">Rise per metre to the right.</param>
    public TestRoad Straight(float length, float grade = 0f, float crossSlope = 0f) => Leg(length, 0f, grade, crossSlope);

    /// <param name="degrees">Positive to the right.</param>
    public TestRoad Bend(float radius, float degrees, float grade = 0f, float crossSlope = 0f) =>
        Leg(radius * Math.Abs(degrees) * Maths.Deg2Rad, degrees, grade, crossSlope);

    public LevelTrack Spawn(Node parent = null) => LevelTrack.SpawnBare(BuildPath(), parent);

    public LevelPath BuildPath()
    {
        var samples = Loop ? stations[..^1] : stations;
        float length = stations[^1].Distance;
        int controlPoints = Maths.CeilToInt(length / ControlPointSpacing) + 1;
        var path = new LevelPath
        {
            closedLoop = Loop,
            length = length,
            baseHalfWidth = HalfWidth,
            wallOffset = WallOffset,
            lowestY = samples.Min(sample => sample.Position.Y),
            position = [.. samples.Select(sample => sample.Position)],
            tangent = [.. samples.Select(sample => Direction(sample.Heading, sample.Grade).Normalized())],
            right = [.. samples.Select(sample => Turn.AboutUp(sample.Heading).Right)],
            distance = [.. samples.Select(sample => sample.Distance)],
            halfLeft = [.. samples.Select(_ => HalfWidth)],
            halfRight = [.. samples.Select(_ => HalfWidth)],
            crossSlope = [.. samples.Select(sample => sample.CrossSlope)],
            controlPointDistance = [.. Enumerable.Range(0, controlPoints).Select(point => Math.Min(point * ControlPointSpacing, length))],
        };
        AddCollision(path);
        path.speedBake = TrackSpeedBaker.BakePath(path, CornerVisualizerSettings.InForce);
        return path;
    }

    TestRoad Leg(float length, float degrees, float grade, float crossSlope)
    {
        if (length <= 0f) return this;
        if (stations.Count == 0) stations.Add(new Station(Vector3.Zero, 0f, grade, crossSlope, 0f));
        var start = stations[^1];
        int steps = Maths.CeilToInt(Math.Max(length / LongestStep, Math.Abs(degrees) / LongestTurnDegrees));
        for (int step = 1; step <= steps; step++)
        {
            var last = stations[^1];
            float share = (float)step / steps, blend = share * length / Math.Min(BlendMetres, length);
            float heading = start.Heading + degrees * share, gradeHere = Maths.SmoothStep(start.Grade, grade, blend);
            var move = Direction((last.Heading + heading) / 2f, (last.Grade + gradeHere) / 2f) * (length / steps);
            float slopeHere = Maths.SmoothStep(start.CrossSlope, crossSlope, blend);
            stations.Add(new Station(last.Position + move, heading, gradeHere, slopeHere, last.Distance + move.Length()));
        }
        return this;
    }

    void AddCollision(LevelPath path)
    {
        float wall = HalfWidth + WallOffset;
        path.roadCollision = Sweep((new(-wall - Shoulder, 0f), new(wall + Shoulder, 0f)));
        Vector2 leftFoot = new(-wall, -1f), leftTop = new(-wall, WallHeight), rightFoot = new(wall, -1f), rightTop = new(wall, WallHeight);
        path.wallCollision = Sweep((leftTop, leftFoot), (leftFoot, leftTop), (rightFoot, rightTop), (rightTop, rightFoot));
    }

    /// <summary>Draws edges of the cross section along the road. An edge that runs to the right faces up.</summary>
    Mesh Sweep(params ReadOnlySpan<(Vector2 From, Vector2 To)> edges)
    {
        var mesh = new MeshBuilder();
        foreach (var (from, to) in edges)
        {
            for (int i = 0; i < stations.Count; i++)
            {
                int first = mesh.AddVertex(Place(stations[i], from)), second = mesh.AddVertex(Place(stations[i], to));
                if (i > 0) mesh.AddQuad(first - 2, first, second, second - 2);
            }
        }
        return mesh.ToMesh();
    }

    static Vector3 Place(Station station, Vector2 section) =>
        station.Position + RaceTrack.SurfaceRight(Turn.AboutUp(station.Heading).Right, station.CrossSlope) * section.X
            + Vector3.Up * section.Y;

    static Vector3 Direction(float heading, float grade) => Turn.AboutUp(heading).Forward.WithY(grade);
}
