namespace Vantor.Environment;

/// <summary>A piece of a plant's geometry, copied out of its mesh so that nothing reads a mesh while the game runs.</summary>
public abstract class PlantPart
{
    public Vector3[] positions = [], normals = [];
    public Vector2[] uvs = [];
    public Color32[] colors = [];
    public int[] indices = [];

    public bool HasGeometry => positions.Length > 0 && indices.Length > 0;

    public virtual long Bytes => 12L * (positions.Length + normals.Length) + 8L * uvs.Length + 4L * (colors.Length + indices.Length);

    public Color32 ColorAt(int vertex) => vertex < colors.Length ? colors[vertex] : Color32.White;

    /// <summary>Takes a mesh's vertices. A channel that it lacks becomes up, zero or white.</summary>
    public void CopyVertices(Mesh mesh)
    {
        T[] Channel<T>(VertexChannel channel, Func<Vector4, T> convert, T filler) =>
            mesh.Layout.Has(channel) ? [.. mesh.Read(channel).Select(convert)] : [.. Enumerable.Repeat(filler, mesh.VertexCount)];

        positions = mesh.ReadPositions();
        normals = Channel(VertexChannel.Normal, value => value.AsVector3(), Vector3.Up);
        uvs = Channel(VertexChannel.Uv0, value => value.AsVector2(), Vector2.Zero);
        colors = Channel<Color32>(VertexChannel.Color, value => (Color)value, Color32.White);
    }
}
