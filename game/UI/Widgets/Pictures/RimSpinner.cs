/*
 * Draws a spinning rim as a 2D UI mesh by doing the 3D work on the CPU. SetRim, PickRandomRim and
 * OnEnable lead to Restart, which caches the mesh data; OnFrame advances the angle and marks the
 * mesh dirty. BuildMesh then turns, lights and projects the vertices into screenPos, from which
 * the visible triangles are picked and sorted. The cached arrays and scratch buffers are sized
 * together in CacheMesh and must stay matched.
 */
namespace Vantor.UI.Widgets;

/// <summary>
/// The loading sign: a real rim of the catalogue, lit and spun in 3D but drawn as a flat mesh, so that it needs no camera.
/// </summary>
public sealed class RimSpinner : Graphic
{
    [Authored(Optional = true)] Mesh? rimMesh;
    [Authored] float fill = 0.92f, degreesPerSecond = 95f;
    [Authored] bool randomizeStartAngle = true;
    [Authored] float maxUpdatesPerSecond;    // 0: every frame
    [Authored] Vector3 lightDirection = new(-0.35f, 0.62f, -0.7f);
    [Authored] float ambient = 0.3f, sheen = 0.28f, sheenPower = 26f;
    [Authored] bool invertWinding, solidColor;

    Mesh? cachedMesh;
    Vector3[] meshVerts = [], meshNormals = [], meshTones = [], screenPos = [];
    int[] meshTris = [], triStart = [];
    float[] triKey = [];
    float modelRadius, spinAngle, rebuildClock;

    public Mesh? RimMesh => rimMesh;
    public bool SolidColor { get => solidColor; set => Change(ref solidColor, value); }
    public float Speed { get => degreesPerSecond; set => degreesPerSecond = value; }

    public static Mesh? ExtractRimMesh(WheelDefinition? wheel)
    {
        if (wheel?.Template?.Root is not { } root) return null;
        // Prefers the node named Rim; otherwise takes the first mesh whose name does not contain
        // "Tire".
        return root.Find("Rim")?.Get<MeshRenderer>()?.Mesh ?? root.FindAllInChildren<MeshRenderer>().Select(part => part.Mesh)
            .FirstOrDefault(mesh => mesh != null && !mesh.Name.Contains("Tire", StringComparison.OrdinalIgnoreCase));
    }

    public void SetRim(Mesh? mesh)
    {
        if (mesh != null && !IsReadable(mesh)) Log.Warning($"[RimSpinner] '{mesh.Name}' has no readable mesh data.");
        rimMesh = IsReadable(mesh) ? mesh : null;
        Restart();
    }

    public bool PickRandomRim()
    {
        var wheels = ContentRegistry.Wheels.ToList();
        // Starts at a random wheel and wraps round, trying each once: with 5 wheels and start 3
        // the order is 3, 4, 0, 1, 2. If none is readable, the current rim stays.
        for (int i = 0, start = Chance.Range(0, Math.Max(wheels.Count, 1)); i < wheels.Count; i++)
        {
            var mesh = ExtractRimMesh(wheels[(start + i) % wheels.Count]);
            if (!IsReadable(mesh)) continue;
            SetRim(mesh);
            return true;
        }

        return false;
    }

    protected override void OnEnable()
    {
        Touchable = false;
        Restart();
    }

    protected override void OnFrame()
    {
        if (meshTris.Length == 0) return;
        // Unscaled time keeps it turning while the game is paused. The angle advances before the
        // rate limit, so fewer rebuilds do not slow the spin.
        spinAngle = Maths.Repeat(spinAngle + Time.UnscaledFrame * degreesPerSecond, 360f);
        if (maxUpdatesPerSecond > 0f)
        {
            rebuildClock += Time.UnscaledFrame;
            if (rebuildClock < 1f / maxUpdatesPerSecond) return;
            // Keeps the remainder so that the rate does not drift: at 20 updates a second, a clock
            // of 0.06 leaves 0.01.
            rebuildClock %= 1f / maxUpdatesPerSecond;
        }

        MarkMeshDirty();
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        float side = Math.Min(Rect.Width, Rect.Height);
        if (modelRadius <= 0f || side <= 0f) return;

        // The model's axle is its x axis; it is turned towards the viewer first.
        var turn = Turn.AboutForward(spinAngle) * Turn.AboutUp(90f);
        // The viewer looks along +Z, so a light direction near zero falls back to light from the
        // viewer's side.
        var light = lightDirection.LengthSquared() > 1e-6f ? lightDirection.Normalized() : -Vector3.UnitZ;
        var halfway = (light - Vector3.UnitZ).Normalized();
        var centre = Rect.Local.Center;
        // Pixels per model unit: a side of 100, fill 0.92 and radius 0.5 give 50 * 0.92 / 0.5 =
        // 92.
        float scale = side / 2f * fill / modelRadius;
        for (int i = 0; i < meshVerts.Length; i++)
        {
            screenPos[i] = turn * meshVerts[i];
            mesh.Add(centre + screenPos[i].XY * scale, solidColor ? Color : Lit(turn * meshNormals[i], meshTones[i], light, halfway));
        }

        // There is no depth test in this flat mesh, so nearer triangles must be added later to
        // cover those behind.
        foreach (int start in FacingTrianglesFarthestFirst())
            mesh.AddTriangle(meshTris[start], meshTris[start + 1], meshTris[start + 2]);
    }

    static bool IsReadable([NotNullWhen(true)] Mesh? mesh) => mesh.IsAlive() && mesh.VertexCount > 0;

    void Restart()
    {
        CacheMesh();
        if (randomizeStartAngle) spinAngle = Chance.Range(0f, 360f);
        rebuildClock = 0f;
        MarkMeshDirty();
    }

    void CacheMesh()
    {
        if (rimMesh == cachedMesh) return;
        cachedMesh = rimMesh;
        (meshVerts, meshNormals, meshTris) =
            IsReadable(rimMesh) ? (rimMesh.ReadPositions(), rimMesh.ReadNormals(), rimMesh.ReadTriangles()) : ([], [], []);
        if (meshNormals.Length != meshVerts.Length) RecalculateNormals();
        meshTones = IsReadable(rimMesh) ? Array.ConvertAll(rimMesh.Read(VertexChannel.Color), tone => tone.AsVector3()) : [];
        if (meshTones.Length != meshVerts.Length) meshTones = [.. meshVerts.Select(_ => Vector3.One)];
        // The axle is x, so the radius is measured in y and z. With no vertices it is 0, which
        // makes BuildMesh stop early.
        modelRadius = meshVerts.Select(vertex => float.Hypot(vertex.Y, vertex.Z)).DefaultIfEmpty().Max();
        (screenPos, triKey, triStart) = (new Vector3[meshVerts.Length], new float[meshTris.Length / 3], new int[meshTris.Length / 3]);
    }

    void RecalculateNormals()
    {
        var sums = new Vector3[meshVerts.Length];
        foreach (int[] corners in meshTris.Chunk(3))
        {
            // The cross product is left unnormalised, so larger triangles weigh more in the normal
            // of a shared vertex.
            var face = Vector3.Cross(meshVerts[corners[1]] - meshVerts[corners[0]], meshVerts[corners[2]] - meshVerts[corners[0]]);
            foreach (int corner in corners)
                sums[corner] += face;
        }

        meshNormals = Array.ConvertAll(sums, sum => sum.Normalized());
    }

    // What lies behind the spokes is dark in the model, without which they would not stand out.
    Color Lit(Vector3 normal, Vector3 tone, Vector3 light, Vector3 halfway)
    {
        // A surface square to the light gets 1, one edge-on to it gets ambient.
        float diffuse = Maths.Lerp(ambient, 1f, Vector3.Dot(light, normal));
        float specular = sheen > 0f ? sheen * MathF.Pow(Math.Max(0f, Vector3.Dot(halfway, normal)), sheenPower) : 0f;
        return new Color((Color.Rgb * diffuse + new Vector3(specular)) * tone, Color.A);
    }

    Span<int> FacingTrianglesFarthestFirst()
    {
        int kept = 0;
        for (int start = 0; start + 2 < meshTris.Length; start += 3)
        {
            Vector3 a = screenPos[meshTris[start]], b = screenPos[meshTris[start + 1]], c = screenPos[meshTris[start + 2]];
            float cross = (b - a).XY.PerpDot((c - a).XY);
            // The sign of the projected area tells front from back. Edge-on triangles, with an
            // area of 0, are dropped under either winding.
            if (invertWinding ? cross <= 0f : cross >= 0f) continue;
            (triKey[kept], triStart[kept]) = (-Math.Max(a.Z, Math.Max(b.Z, c.Z)), start);
            kept++;
        }

        // Keys are the negated Z of the farthest corner, so ascending order puts the farthest
        // first: depths 2 and 5 become -5, -2. Entries past kept are left over from earlier frames
        // and stay out of the sort and the span.
        Array.Sort(triKey, triStart, 0, kept);
        return triStart.AsSpan(0, kept);
    }
}
