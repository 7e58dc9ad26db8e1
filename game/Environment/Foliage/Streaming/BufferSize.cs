namespace Vantor.Environment;

/// <summary>Vertices, and indices in the regions A and B of a <see cref="WindowBuffer"/>.</summary>
public record struct BufferSize(int vertices, int a, int b = 0)
{
    public static BufferSize operator +(BufferSize x, BufferSize y) => new(x.vertices + y.vertices, x.a + y.a, x.b + y.b);

    public static BufferSize Max(BufferSize x, BufferSize y) =>
        new(Math.Max(x.vertices, y.vertices), Math.Max(x.a, y.a), Math.Max(x.b, y.b));

    public readonly long Bytes(int stride) => (long)stride * vertices + (a + b) * (vertices <= WindowBuffer.MostNarrowVertices ? 2L : 4L);
}
