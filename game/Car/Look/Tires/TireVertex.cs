namespace Vantor.Car.Look;

/// <summary>One vertex of a tyre, as it is uploaded. X runs along the axle, U round the tyre and V across a wall or the tread.</summary>
public record struct TireVertex(
    Vector3 Position, Vector3 Normal, Vector4 Tangent, float U, float V, float AtlasU, float AtlasV, float TreadMask, float Occlusion)
{
    public static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Normal, VertexFormat.Float, 3),
        new(VertexChannel.Tangent, VertexFormat.Float, 4), new(VertexChannel.Uv0, VertexFormat.Float, 2),
        new(VertexChannel.Uv1, VertexFormat.Float, 4));
}
