namespace Vantor.UI.Garage;

/// <summary>A ring round a dot of paint: over a place of the car, or on a tab that chooses which colour is edited.</summary>
public sealed class PaintPin : Component
{
    [Authored] Graphic dot, ring;
    [Authored(Optional = true)] Node label;
    [Authored] Color ringColor = new(1f, 1f, 1f, 0.85f), selectedRingColor = new(1f, 0.79f, 0.3f);

    public Button? Button => field ??= Node.Get<Button>();

    public void Show(Color paint, bool selected)
    {
        (dot.Tint, ring.Tint) = (paint, selected ? selectedRingColor : ringColor);
        label?.Active = selected;
    }

    /// <summary>Stands over a point of the world. It hides for none, and for one behind the camera.</summary>
    public void Follow(Camera camera, Vector3? worldPoint)
    {
        UiRect rect = Node.Rect();
        Vector2? place = worldPoint is { } point ? rect.Parent!.WorldToLocal(camera, point) : null;
        Node.Active = place != null;
        if (place != null) rect.LocalPosition = place.Value;
    }
}
