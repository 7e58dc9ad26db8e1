namespace Vantor.Engine;

/// <summary>
/// What a particle's shader reads, all in the world: aPosition, aColor, aUv0 (u, v, share of its life, a lasting random number)
/// and aUv1 (its centre and its size).
/// </summary>
public readonly record struct ParticleVertex(Vector3 Position, Color32 Color, Vector4 Uv0, Vector4 Uv1)
{
    public static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3),
        new(VertexChannel.Color, VertexFormat.UNorm8, 4),
        new(VertexChannel.Uv0, VertexFormat.Float, 4),
        new(VertexChannel.Uv1, VertexFormat.Float, 4));
}
