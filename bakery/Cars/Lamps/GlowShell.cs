using Vantor.Car.Effects;

namespace Vantor.Bakery.Cars;

/// <summary>An upright sheet just before the lamps at one end of a car, on which their glow is drawn.</summary>
sealed class GlowShell
{
    public const int Triangles = 2;

    const int MapWidth = 128, MapHeight = 32;

    readonly Bounds[] lamps;
    readonly Vector3 outward;
    readonly float reach;

    /// <param name="reach">Metres from a lamp at which its glow ends.</param>
    /// <param name="standOff">Metres between the foremost lamp and the sheet.</param>
    public GlowShell(Bounds[] lamps, Vector3 outward, float reach, float standOff)
    {
        (this.lamps, this.outward, this.reach) = (lamps, outward, reach);
        Bounds all = Bounds.Around([.. lamps.SelectMany(lamp => new[] { lamp.Min, lamp.Max })]);
        Projection = new(all.Center + outward * (all.Extents.Z + standOff), Vector3.Right, Vector3.Up, all.Grown(reach).Size.XY);
    }

    public VehicleLightFlareProjection Projection { get; }
    public Vector4 Plane => new(outward, -Vector3.Dot(outward, Projection.center));

    public Mesh ToMesh()
    {
        var builder = new MeshBuilder();
        foreach (var corner in (Vector2[])[Vector2.Zero, Vector2.UnitY, Vector2.One, Vector2.UnitX])
        {
            builder.AddVertex(PointAt(corner), outward);
            builder.Uvs().Add(new Vector4(corner, 0, 0));
        }
        builder.Indices(0).AddRange(outward.Z < 0 ? [0, 1, 2, 0, 2, 3] : [0, 2, 1, 0, 3, 2]);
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
