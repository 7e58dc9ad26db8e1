namespace Vantor.Engine.UI;

/// <summary>A canvas vertex with every channel that a shader may ask for.</summary>
public struct UiVertex
{
    internal static readonly VertexLayout Layout = new(
    [
        .. SlimVertex.Layout.Fields,
        new(VertexChannel.Uv1, VertexFormat.Float, 4), new(VertexChannel.Uv2, VertexFormat.Float, 4),
        new(VertexChannel.Uv3, VertexFormat.Float, 4), new(VertexChannel.Normal, VertexFormat.Float, 3),
        new(VertexChannel.Tangent, VertexFormat.Float, 4),
    ]);

    public Vector3 Position;
    public Color32 Color;
    public Vector4 Uv0, Uv1, Uv2, Uv3;
    public Vector3 Normal;
    public Vector4 Tangent;
}

/// <summary>The channels that nearly all graphics make do with; less than a third of the bytes of a <see cref="UiVertex"/>.</summary>
public struct SlimVertex
{
    internal static readonly VertexLayout Layout = new(
        new(VertexChannel.Position, VertexFormat.Float, 3), new(VertexChannel.Color, VertexFormat.UNorm8, 4),
        new(VertexChannel.Uv0, VertexFormat.Float, 4));

    public Vector3 Position;
    public Color32 Color;
    public Vector4 Uv;
}
