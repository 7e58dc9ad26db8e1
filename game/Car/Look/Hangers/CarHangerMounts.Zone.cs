namespace Vantor.Car.Look;

// The glowing band that shows in the garage where a hanger may go.
public sealed partial class CarHangerMounts
{
    public const string ZoneName = "HangerZone";

    const float ZoneLift = 0.012f;    // metres
    const int ZoneQueue = 3100;

    static readonly Color ZoneEdge = new(0.35f, 1, 0.45f, 0.9f), ZoneInside = ZoneEdge.WithAlpha(0.1f);
    static readonly Int2 Aside = new(1, 0), Above = new(0, 1);
    static Material zoneMaterial;

    MeshRenderer zoneRenderer;
    Mesh zoneMesh;
    HangerMountPosition zoneMount;
    bool zoneStale = true;

    public void ShowZone(HangerMountPosition mount, bool visible)
    {
        if (!visible)
        {
            zoneRenderer?.Enabled = false;
            return;
        }
        if (For(mount)?.Parent is not { } body) return;

        zoneMaterial = zoneMaterial.OrNull() ?? new Material(Shader.Find("Vantor/Sprite")) { Name = ZoneName, Queue = ZoneQueue };
        zoneMesh ??= new Mesh { Name = ZoneName };
        zoneRenderer ??= new Node(ZoneName, body) { Layer = body.Layer }.Add(new MeshRenderer { Mesh = zoneMesh, Material = zoneMaterial });
        if (zoneStale || mount != zoneMount) BuildZone(RegionFor(mount));
        (zoneStale, zoneMount, zoneRenderer.Enabled) = (false, mount, zoneMesh.VertexCount > 0);
    }

    void BuildZone(BumperRegion region)
    {
        zoneMesh.Clear();
        if (region.Face is not { } face) return;
        var cells = new Dictionary<Int2, Vector3>();
        for (int cell = 0; cell < face.Cols * face.Rows; cell++)
        {
            var at = new Int2(cell % face.Cols, cell / face.Cols);
            if (face.TryCell(at.X, at.Y, out var point, out var normal) && Judge(region, point, normal) == Refusal.None)
                cells[at] = point + normal.NormalizedOr(region.Outward) * (ZoneLift * region.UnitsPerMetre);
        }

        var band = new MeshBuilder();
        var corners = new Dictionary<Int2, int>();
        foreach (Int2 cell in cells.Keys) band.AddQuad(Corner(cell), Corner(cell + Above), Corner(cell + Int2.One), Corner(cell + Aside));
        if (band.VertexCount > 0) band.WriteTo(zoneMesh);

        // A corner lies amid the cells round it, which rounds off the band's steps, and is bright where one of them is missing.
        int Corner(Int2 corner)
        {
            if (corners.TryGetValue(corner, out int known)) return known;
            Vector3 sum = Vector3.Zero;
            int count = 0;
            foreach (Int2 step in (ReadOnlySpan<Int2>)[Int2.Zero, Aside, Above, Int2.One])
            {
                if (!cells.TryGetValue(corner - step, out Vector3 middle)) continue;
                sum += middle;
                count++;
            }
            return corners[corner] = band.AddVertex(sum / count, color: count == 4 ? ZoneInside : ZoneEdge);
        }
    }
}
