using Vantor.Story;
using Vantor.Track;

namespace Vantor.Race;

/// <summary>
/// Rows of posts and tape before the lay-bys and side roads of a road, where its cars are stopped at the asphalt. Scenes have none, and the
/// places where a job begins and ends stay open.
/// </summary>
public sealed class ClosedLaybys : Component
{
    const string Model = "Levels/Furniture/Closing";

    /// <summary>Metres: the model's length, its place outside the wall that stops a car, and how far away a row is still drawn.</summary>
    const float Module = 2f, Beside = 0.25f, Shown = 260f;

    /// <summary>How near a job's place may lie to a row that opens for it.</summary>
    const float Near = 20f;

    readonly List<(MeshRenderer Row, Vector3 Place)> rows = [];
    GameManager game;
    RaceTrack? closed;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnEnable()
    {
        game = GameManager.Instance;
        game?.ContentSpawned += Close;
    }

    protected override void OnDisable() => game?.ContentSpawned -= Close;

    protected override void OnLateFrame()
    {
        if (!closed.IsAlive())
        {
            // Either would keep the whole road in memory.
            closed = null;
            rows.Clear();
            return;
        }
        Vector3 eye = Camera.Main?.Node.Position ?? default;
        foreach ((MeshRenderer row, Vector3 place) in rows)
            row.Enabled = !GameManager.IsCutscenePlaying && Vector3.Distance(eye, row.Mesh!.Bounds.Center) < Shown && !OpensForAJob(place);
    }

    bool OpensForAJob(Vector3 place)
    {
        if (PartsRunDirector.Instance is { SessionActive: true, Course: var course })
            return IsAt(place, course.Garage.RawStation) || IsAt(place, course.Supplier.RawStation);
        return CarDeliveryEnds.Instance is { Active: true, ReleaseStation: var start, LegMetres: var leg }
            && (IsAt(place, start) || IsAt(place, start + leg));
    }

    bool IsAt(Vector3 place, float station) =>
        Maths.Repeat(station - place.X + Near, closed!.SplineLength) < place.Y - place.X + 2f * Near;

    void Close()
    {
        if (closed.IsAlive() && game.Track == closed) return;
        rows.Clear();
        closed = game.Track;
        if ((closed as LevelTrack)?.Path is not { closings.Length: > 0 } path) return;
        MeshRenderer model = Assets.Load<Template>(Model)!.Root.FindInChildren<MeshRenderer>()!;
        foreach (Vector3 place in path.closings)
        {
            var row = new MeshRenderer { Mesh = Row(path, place, model.Mesh!), Materials = model.Materials, Enabled = false };
            rows.Add((new Node(nameof(ClosedLaybys), closed.Node).Add(row), place));
        }
    }

    /// <param name="place">The distances between which it stands, and the side.</param>
    static Mesh Row(LevelPath path, Vector3 place, Mesh model)
    {
        var builder = new MeshBuilder();
        (Vector3[] points, Vector3[] normals) = (model.ReadPositions(), model.ReadNormals());
        Color32[] colours = Array.ConvertAll(model.Read(VertexChannel.Color), colour => (Color32)(Color)colour);
        Vector4[] uvs = model.Read(VertexChannel.Uv0);
        int modules = Math.Max(1, Maths.RoundToInt((place.Y - place.X) / Module));
        float length = (place.Y - place.X) / modules;
        for (int i = 0; i < modules; i++)
        {
            (Vector3 from, Vector3 to) = (Edge(path, place.X + i * length, place.Z), Edge(path, place.X + (i + 1) * length, place.Z));
            (Vector3 along, Vector3 middle, int first) = ((to - from) / Module, (from + to) / 2f, builder.VertexCount);
            Vector3 across = Vector3.Cross(along, Vector3.Up).Normalized();
            builder.Positions.AddRange(points.Select(point => middle + along * point.X + Vector3.Up * point.Y + across * point.Z));
            builder.Normals.AddRange(normals.Select(normal => (along * normal.X + Vector3.Up * normal.Y + across * normal.Z).Normalized()));
            builder.Colors.AddRange(colours);
            builder.Uvs().AddRange(uvs);
            for (int part = 0; part < model.SubMeshes.Length; part++) builder.Indices(part).AddRange(model.ReadIndices(part).Select(index => first + index));
        }
        return builder.ToMesh(nameof(ClosedLaybys));
    }

    static Vector3 Edge(LevelPath path, float distance, float side)
    {
        path.Sample(distance, out Vector3 centre, out _, out Vector3 right);
        float lateral = side * (path.HalfWidth(distance, side) + path.wallOffset + Beside);
        return centre + right * lateral + Vector3.Up * (path.CrossSlope(distance) * lateral);
    }
}
