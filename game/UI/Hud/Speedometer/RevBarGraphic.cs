/*
 * Turns the band that a RevBarShape computes into a mesh, and answers where a share of its length
 * lies. The shape is rebuilt lazily: the Shape property compares the current rect with the one
 * last built for. Invalidate forgets that rect, marks the mesh and tells listeners, which then
 * read fresh points.
 */
namespace Vantor.UI.Hud;

/// <summary>Draws a <see cref="RevBarShape"/> in its rect, and says where things lie along it.</summary>
public sealed class RevBarGraphic : Graphic
{
    [Authored] RevBarShape shape = new();

    Rect? cachedRect;

    public event Action GeometryChanged;

    public float TotalLength => Shape.TotalLength;

    public int SegmentCount
    {
        get => shape.segments;
        set
        {
            // Two segments are the least, the same floor that the shape's Rebuild applies.
            shape.segments = Math.Max(2, value);
            Invalidate();
        }
    }

    RevBarShape Shape
    {
        get
        {
            if (cachedRect != Rect.Local) shape.Rebuild(Rect.Local);
            cachedRect = Rect.Local;
            return shape;
        }
    }

    public Vector2 GetPoint(float normalizedDistance, float laneOffset = 0f)
    {
        GetPointAndRotation(normalizedDistance, laneOffset, out Vector2 point, out _);
        return point;
    }

    public float GetThickness(float normalizedDistance) => Shape.GetThickness(normalizedDistance);

    public void GetPointAndRotation(float normalizedDistance, float laneOffset, out Vector2 point, out float zRotation) =>
        Shape.GetPointAndRotation(normalizedDistance, laneOffset, out point, out zRotation);

    public void Invalidate()
    {
        // Must be cleared before the event is raised, since listeners ask for points at once and
        // would get the old band.
        cachedRect = null;
        MarkMeshDirty();
        GeometryChanged.Raise();
    }

    public override void OnResized() => Invalidate();

    protected override void BuildMesh(UiMesh mesh)
    {
        // Reading Shape brings the lists up to date, so the loop can use the field. For a rect too
        // small to draw the lists are empty and no vertex is added.
        int columns = Shape.TopPoints.Count;
        for (int i = 0; i < columns; i++)
        {
            int top = mesh.Add(shape.TopPoints[i], Color, new Vector2(i / (columns - 1f), 1f));
            mesh.Add(shape.BottomPoints[i], Color, new Vector2(i / (columns - 1f), 0f));
            // Each column adds its top and then its bottom, so the column before it lies at top -
            // 2 and top - 1.
            if (i > 0) mesh.AddQuad(top - 2, top, top + 1, top - 1);
        }
    }
}
