/*
 * Draws a small quad on every bumper cell where Judge would let a hanger go, all in one mesh in
 * the body's space. ShowZone creates the renderer on first use and rebuilds the mesh only for
 * another mount or when zoneStale is set, as Invalidate and a new measurement do.
 */
namespace Vantor.Car.Look;

// The dots that show in the garage where a hanger may go.
public sealed partial class CarHangerMounts
{
    public const string ZoneName = "HangerZone";

    const float ZoneLift = 0.006f;    // metres
    const float ZoneDotFill = 0.7f;    // of a cell's width
    const int ZoneQueue = 3100;

    static readonly Color ZoneColor = new(0.35f, 1, 0.45f, 0.55f);
    /// <summary>
    /// Shared by the zones of all cars, so a single car must not destroy it; OrNull lets a
    /// destroyed one be made anew.
    /// </summary>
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
        var dots = new MeshBuilder();
        // Cells are counted row by row: with 40 columns, cell 85 is column 5 of row 2.
        for (int cell = 0; cell < face.Cols * face.Rows; cell++)
        {
            if (!face.TryCell(cell % face.Cols, cell / face.Cols, out var point, out var normal)) continue;
            if (Judge(region, point, normal) != Refusal.None) continue;
            normal = normal.NormalizedOr(region.Outward);
            Vector3 centre = point + normal * (ZoneLift * region.UnitsPerMetre);
            // Half a dot's width along the surface; up gets the same length, since normal is a
            // unit vector at right angles to it.
            Vector3 across = Vector3.Cross(Vector3.UnitY, normal).NormalizedOr(Vector3.UnitX) * (face.CellSize * ZoneDotFill / 2);
            Vector3 up = Vector3.Cross(normal, across);
            dots.AddQuad(Corner(-across - up), Corner(across - up), Corner(across + up), Corner(up - across));

            int Corner(Vector3 aside) => dots.AddVertex(centre + aside, color: ZoneColor);
        }
        if (dots.VertexCount > 0) dots.WriteTo(zoneMesh);
    }
}
