namespace Vantor.Bakery.CityMap;

/// <summary>Gathers what stands on the land, in plan space: solid props, lights, glowing lines, and the light that they throw.</summary>
public sealed class MapParts(MapPlan plan)
{
    /// <summary>A ground so far below a face that no light of the street reaches it.</summary>
    public const float Unlit = -100f;

    public static readonly Color Sodium = Color.FromRgb(0xFFA23C), Warm = Color.FromRgb(0xFFD9A0), Cold = Color.FromRgb(0xBFE8FF),
        Beacon = Color.FromRgb(0xFF3B30), Concrete = Color.FromRgb(0x8E9BB4);

    public enum LineKind { Street, Highway, Railway, Cable, Lane }

    public MeshBuilder Props { get; } = new();
    public MeshBuilder Lights { get; } = new();
    public MeshBuilder Ways { get; } = new();

    /// <summary>Lamplight on the ground.</summary>
    public MapField Glow { get; } = new(plan.Area, 1024);

    /// <summary>Metres to the nearest thing that trees and houses must keep off.</summary>
    public MapField Taken { get; } = new MapField(plan.Area, 1024).Fill((_, _) => 60f);

    /// <summary>One triangle. <paramref name="blink"/> is 0 for a steady light, else its phase; alpha is the share that sleeps.</summary>
    public void Light(Vector3 point, Color colour, float radius, float blink = 0f)
    {
        foreach (Vector2 corner in (ReadOnlySpan<Vector2>)[new(-1.73f, -1f), new(0f, 2f), new(1.73f, -1f)])
        {
            Lights.Indices().Add(Lights.AddVertex(point, color: colour));
            Lights.Uvs().Add(new Vector4(corner, radius, blink));
        }
    }

    public void Pool(Vector2 from, Vector2 to, float reach, float strength) => Glow.Stamp(from, to, reach, (node, distance, _) =>
        Glow.Values[node] = MathF.Max(Glow.Values[node], strength * (1f - distance / reach)));

    /// <summary>A strip that its shader widens across the view.</summary>
    public void Line(IReadOnlyList<Vector3> points, LineKind kind, float halfWidth, Color colour)
    {
        float along = Noise.Hash(Ways.VertexCount, 1) % 1000;
        for (int i = 0; i < points.Count; i++)
        {
            if (i > 0) along += Vector3.Distance(points[i - 1], points[i]);
            foreach (int side in (ReadOnlySpan<int>)[-1, 1])
            {
                Ways.AddVertex(points[i], MapCurves.Tangent(points, i), color: colour);
                Ways.Uvs().Add(new Vector4(side, along, halfWidth, (int)kind));
            }
            if (i > 0) MapCurves.JoinLastPairs(Ways);
        }
    }

    /// <summary>
    /// A flat face, clockwise from its lower left; left out if the camera can never see it. <paramref name="windows"/> is the lower
    /// left in the window tile and the share of them that shine; the colour's alpha is how much the face glows by itself.
    /// </summary>
    public void Face(ReadOnlySpan<Vector3> corners, Color colour, float ground, Vector3 windows = default)
    {
        Vector3 normal = Vector3.Cross(corners[1] - corners[0], corners[^1] - corners[0]).Normalized();
        if (normal.Z > 0.3f && normal.Y < 0.3f) return;
        int first = Props.VertexCount;
        foreach (Vector3 corner in corners)
        {
            Props.AddVertex(corner, normal, color: colour);
            Vector2 onWall = new((corner - corners[0]).XZ.Length(), corner.Y - corners[0].Y);
            Props.Uvs().Add(new Vector4(windows.XY + onWall / MapTiles.WindowTileMetres, windows.Z, corner.Y - ground));
        }
        for (int i = 2; i < corners.Length; i++) Props.AddTriangle(first, first + i - 1, first + i);
    }

    /// <summary>A block with its length along <paramref name="axis"/>; <paramref name="taper"/> is its top's share of its foot.</summary>
    public void Box(Vector3 foot, Vector2 axis, Vector3 size, Color colour, float ground, Vector3 windows = default, float taper = 1f)
    {
        Vector3 along = (axis * size.X / 2f).AtHeight(0f), across = (axis.Perpendicular * size.Z / 2f).AtHeight(0f);
        Vector3 top = foot + new Vector3(0f, size.Y, 0f);
        ReadOnlySpan<Vector3> ring = [-along - across, along - across, along + across, across - along];
        for (int i = 0; i < 4; i++)
        {
            Vector3 left = ring[i], right = ring[(i + 1) % 4];
            Vector3 ownWindows = windows + new Vector3(i / 4f, 0f, 0f);
            Face([foot + left, top + left * taper, top + right * taper, foot + right], colour, ground, ownWindows);
        }
        Face([top + ring[0] * taper, top + ring[3] * taper, top + ring[2] * taper, top + ring[1] * taper], colour, Unlit);
    }

    /// <summary>Gives the props the street's light where they stand (uv1.x), and puts near ones first, to hide the rest unshaded.</summary>
    public Mesh FinishProps(Func<Vector2, float> lamplight)
    {
        Props.Uvs(1).AddRange(Props.Positions.Select(point => new Vector4(lamplight(point.XZ), 0f, 0f, 0f)));
        int[][] sorted = [.. Props.Indices().Chunk(3).OrderBy(corners => (int)(Props.Positions[corners[0]].Z / 60f))];
        Props.Indices().Clear();
        Props.Indices().AddRange(sorted.SelectMany(corners => corners));
        return Finish(Props, "Props");
    }

    /// <summary>Turns what was gathered from plan space into map space.</summary>
    public Mesh Finish(MeshBuilder builder, string name)
    {
        foreach (List<Vector3> vectors in new[] { builder.Positions, builder.Normals })
            for (int i = 0; i < vectors.Count; i++) vectors[i] = Vector3.Transform(vectors[i], plan.ToMap);
        return builder.ToMesh(name);
    }
}
