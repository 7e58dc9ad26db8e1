namespace Vantor.Engine.UI;

/// <summary>A component that rewrites the finished mesh of the graphic on its node.</summary>
public interface IMeshEffect
{
    void Modify(UiMesh mesh);
}

/// <summary>
/// Something that is drawn on a canvas, one to a node. It builds its mesh when it is first seen and again only after
/// <see cref="MarkMeshDirty"/>, which a new size, colour or material calls by itself.
/// </summary>
public abstract class Graphic : Component, IResizeHandler
{
    [Authored] Color color = Color.White;
    [Authored(Optional = true)] Material? material;
    [Authored] bool touchable;

    UiMesh? mesh;
    bool meshDirty = true;

    /// <summary>Raised whenever the mesh is marked for a rebuild.</summary>
    public event Action? MeshDirtied;

    public UiRect Rect => field ??= Node.Rect();
    public Canvas? Canvas => Node.FindInParents<Canvas>();

    /// <summary>The colour that is built into the mesh.</summary>
    public Color Color { get => color; set => Change(ref color, value); }

    /// <summary>Multiplies the finished mesh, so it costs no rebuild. At opacity 0 the graphic is not drawn at all.</summary>
    public Color Tint { get; set; } = Color.White;

    /// <summary>The opacity of <see cref="Tint"/>.</summary>
    public float Alpha { get => Tint.A; set => Tint = Tint.WithAlpha(value); }

    /// <summary>While set, only its <see cref="Glow"/> is drawn.</summary>
    public bool Culled { get; set; }

    /// <summary>Null for the canvas's own.</summary>
    public virtual Material? Material { get => material; set => Change(ref material, value); }

    /// <summary>What the material sees as its main texture; null for plain white.</summary>
    public virtual Texture? Texture => null;

    /// <summary>Whether it catches touches. In a template, a graphic beside a pointer handler does unless it says otherwise.</summary>
    public bool Touchable { get => touchable; set => touchable = value; }

    /// <summary>The mesh as it would be drawn now.</summary>
    public UiMesh Mesh => RefreshMesh(mesh?.PixelSize ?? 1f);

    public void MarkMeshDirty()
    {
        meshDirty = true;
        MeshDirtied.Raise();
    }

    public virtual void OnResized() => MarkMeshDirty();

    /// <summary>Whether a point of the rect's space catches a touch.</summary>
    public virtual bool Catches(Vector2 point) => Rect.Local.Contains(point);

    /// <summary>Appends the graphic's triangles to an empty mesh.</summary>
    protected abstract void BuildMesh(UiMesh mesh);

    /// <summary>Overrides must call it.</summary>
    protected override void OnEnable() => MarkMeshDirty();

    /// <summary>Sets a field that the mesh depends on, and answers whether that changed it.</summary>
    protected bool Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        MarkMeshDirty();
        return true;
    }

    internal UiMesh RefreshMesh(float pixelSize)
    {
        mesh ??= new UiMesh();
        if (!meshDirty && mesh.PixelSize == pixelSize) return mesh;

        mesh.Clear();
        mesh.PixelSize = pixelSize;
        _ = Rect;
        meshDirty = false;
        try
        {
            mesh.Use(Material, Texture);
            BuildMesh(mesh);
            foreach (var component in Node.Components)
            {
                if (component.IsRunning && component is IMeshEffect effect) effect.Modify(mesh);
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{this}, {nameof(BuildMesh)}");
            mesh.Clear();
        }
        mesh.Finish();
        return mesh;
    }
}
