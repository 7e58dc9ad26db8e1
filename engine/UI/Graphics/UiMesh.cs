using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>A stretch of a <see cref="UiMesh"/> that is drawn with one material and one texture; null means the canvas's own.</summary>
public record struct UiSection(Material? Material, Texture? Texture, int FirstVertex, int FirstIndex)
{
    public int VertexCount, IndexCount;
    public Rect Bounds;

    /// <summary>Nothing of it would be seen, though it still serves as the shape of a clip.</summary>
    public bool IsClear;
}

/// <summary>The triangles of one graphic, in its rect's space with y up. Triangles may wind either way.</summary>
public sealed class UiMesh
{
    readonly List<SlimVertex> vertices = [];
    readonly List<int> indices = [];
    readonly List<UiSection> sections = [default];

    // Only meshes that use the further channels pay for them; position, colour and first texture set stay in the slim list.
    List<UiVertex>? wide;

    public int VertexCount => vertices.Count;
    public int IndexCount => indices.Count;
    public Span<SlimVertex> Vertices => CollectionsMarshal.AsSpan(vertices);
    public ReadOnlySpan<int> Indices => CollectionsMarshal.AsSpan(indices);

    /// <summary>Their counts and bounds are final once the graphic has been rebuilt.</summary>
    public ReadOnlySpan<UiSection> Sections => CollectionsMarshal.AsSpan(sections);

    public Rect Bounds { get; private set; }

    /// <summary>The length of one screen pixel in canvas units, for edges that are softened by hand.</summary>
    public float PixelSize { get; internal set; } = 1f;

    /// <summary>Rises with every rebuild.</summary>
    public int Version { get; private set; }

    internal bool IsWide => wide is { Count: > 0 };

    public UiVertex this[int index]
    {
        get
        {
            var slim = vertices[index];
            var vertex = index < wide?.Count ? wide[index] : default;
            return vertex with { Position = slim.Position, Color = slim.Color, Uv0 = slim.Uv };
        }
        set
        {
            vertices[index] = new SlimVertex { Position = value.Position, Color = value.Color, Uv = value.Uv0 };
            wide ??= [];
            while (wide.Count <= index)
                wide.Add(default);
            wide[index] = value;
        }
    }

    /// <summary>Drops all geometry; the first section keeps its material and texture.</summary>
    public void Clear()
    {
        vertices.Clear();
        indices.Clear();
        wide?.Clear();
        sections.RemoveRange(1, sections.Count - 1);
    }

    /// <summary>What is added from now on is drawn with this material and texture, and may not refer to earlier vertices.</summary>
    public void Use(Material? material, Texture? texture)
    {
        var last = sections[^1];
        if (last.Material == material && last.Texture == texture) return;
        if (last.FirstVertex == vertices.Count) sections.RemoveAt(sections.Count - 1);
        sections.Add(new UiSection(material, texture, vertices.Count, indices.Count));
    }

    /// <summary>Appends a vertex and answers its index.</summary>
    public int Add(Vector2 position, Color32 color, Vector4 uv = default)
    {
        vertices.Add(new SlimVertex { Position = new Vector3(position, 0f), Color = color, Uv = uv });
        return vertices.Count - 1;
    }

    public int Add(Vector2 position, Color32 color, Vector2 uv) => Add(position, color, new Vector4(uv, 0f, 0f));

    public int Add(in UiVertex vertex)
    {
        vertices.Add(default);
        this[vertices.Count - 1] = vertex;
        return vertices.Count - 1;
    }

    public void AddTriangle(int a, int b, int c) => AddIndices(a, b, c);

    /// <summary>Two triangles between four vertices that are named in order around the quad.</summary>
    public void AddQuad(int a, int b, int c, int d) => AddIndices(a, b, c, a, c, d);

    /// <summary>A rectangle that shows a part of the texture: lower left, upper left, upper right, lower right.</summary>
    public void AddRect(Rect rect, Color32 color, Rect uv = default)
    {
        int first = Add(rect.Min, color, uv.Min);
        Add(new Vector2(rect.XMin, rect.YMax), color, new Vector2(uv.XMin, uv.YMax));
        Add(rect.Max, color, uv.Max);
        Add(new Vector2(rect.XMax, rect.YMin), color, new Vector2(uv.XMax, uv.YMin));
        AddQuad(first, first + 1, first + 2, first + 3);
    }

    /// <summary>The section that holds a vertex.</summary>
    public UiSection SectionOf(int vertex)
    {
        int index = sections.Count - 1;
        while (sections[index].FirstVertex > vertex)
            index--;
        return sections[index];
    }

    internal void Finish()
    {
        Version++;
        var all = CollectionsMarshal.AsSpan(sections);
        for (int i = 0; i < all.Length; i++)
        {
            ref var section = ref all[i];
            section.VertexCount = (i + 1 < all.Length ? all[i + 1].FirstVertex : vertices.Count) - section.FirstVertex;
            section.IndexCount = (i + 1 < all.Length ? all[i + 1].FirstIndex : indices.Count) - section.FirstIndex;
            section.Bounds = BoundsOf(Vertices.Slice(section.FirstVertex, section.VertexCount));
            section.IsClear = section.Material == null && AreClear(Vertices.Slice(section.FirstVertex, section.VertexCount));
            if (i == 0) Bounds = section.Bounds;
            else if (section.VertexCount > 0) Bounds = Bounds.Union(section.Bounds);
        }
    }

    void AddIndices(params ReadOnlySpan<int> corners) => indices.AddRange(corners);

    static bool AreClear(ReadOnlySpan<SlimVertex> vertices)
    {
        foreach (ref readonly var vertex in vertices)
        {
            if (vertex.Color.A > 0) return false;
        }
        return true;
    }

    static Rect BoundsOf(ReadOnlySpan<SlimVertex> vertices)
    {
        if (vertices.IsEmpty) return default;
        Vector3 min = vertices[0].Position, max = min;
        foreach (ref readonly var vertex in vertices)
        {
            min = Vector3.MinNative(min, vertex.Position);
            max = Vector3.MaxNative(max, vertex.Position);
        }
        return Rect.FromMinMax(min.XY, max.XY);
    }
}
