using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>
/// An upright sheet that runs from lamp to lamp round one end of a car, on which their glow is drawn. Its shader brings it forward along the
/// line of sight: on a sheet that stood before the lamps, whoever looks from the side would see the glow beside them.
/// </summary>
sealed class GlowShell
{
    public const int Triangles = 2 * (Columns - 1);

    const int MapWidth = 128, MapHeight = 32, Columns = 6;

    readonly Bounds[] lamps;
    readonly Vector3 outward;
    readonly float reach;

    /// <param name="reach">Metres from a lamp at which its glow ends.</param>
    public GlowShell(Bounds[] lamps, Vector3 outward, float reach)
    {
        (this.lamps, this.outward, this.reach) = (lamps, outward, reach);
        Bounds all = Bounds.Around([.. lamps.SelectMany(lamp => new[] { lamp.Min, lamp.Max })]);
        Projection = new(all.Center + outward * all.Extents.Z, Vector3.Right, Vector3.Up, all.Grown(reach).Size.XY);
    }

    public VehicleLightFlareProjection Projection { get; }
    public Vector4 Plane => new(outward, -Vector3.Dot(outward, Projection.center));

    public Mesh ToMesh()
    {
        Vector3 inner = lamps.MinBy(lamp => Math.Abs(lamp.Center.X)).Center, outer = lamps.MaxBy(lamp => Math.Abs(lamp.Center.X)).Center;
        (float X, float Z)[] right = [(Math.Abs(inner.X), inner.Z), (Math.Abs(outer.X), outer.Z), (Projection.span.X / 2, outer.Z)];
        var builder = new MeshBuilder();
        foreach (var (x, z) in right.Reverse().Select(column => (-column.X, column.Z)).Concat(right))
        {
            foreach (float v in (float[])[0, 1])
            {
                var share = new Vector2(x / Projection.span.X + .5f, v);
                builder.AddVertex(PointAt(share).WithZ(z), outward);
                builder.Uvs().Add(new Vector4(share, 0, 0));
            }
        }
        for (int i = 0; i < Triangles; i += 2) builder.AddQuad(i, i + 1, i + 3, i + 2);
        return builder.ToMesh();
    }

    /// <summary>0 on a lamp, 1 where the glow ends.</summary>
    public Texture PaintDistances()
    {
        var map = new Texture(MapWidth, MapHeight, TextureFormat.R8) { Wrap = TextureWrap.Clamp };
        var texels = map.Edit<byte>();
        for (int i = 0; i < texels.Length; i++)
        {
            Vector3 point = PointAt(new Vector2((i % MapWidth + .5f) / MapWidth, (i / MapWidth + .5f) / MapHeight));
            texels[i] = Color32.ToByte(lamps.Min(lamp => DistanceFrom(lamp, point.XY)) / reach);
        }
        return map;
    }

    /// <summary>A lamp counts as a bar with round ends.</summary>
    static float DistanceFrom(Bounds lamp, Vector2 point)
    {
        float radius = Math.Min(lamp.Extents.X, lamp.Extents.Y);
        return Vector2.Max(Vector2.Abs(point - lamp.Center.XY) - lamp.Extents.XY + new Vector2(radius), Vector2.Zero).Length() - radius;
    }

    Vector3 PointAt(Vector2 share) => Projection.center + new Vector3((share - new Vector2(.5f)) * Projection.span, 0);
}
