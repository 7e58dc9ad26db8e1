using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>A ring round a dot of paint: over a place of the car, or on a tab that chooses which colour is edited.</summary>
public sealed class PaintPin : Component
{
    [Authored] Graphic dot, ring;
    [Authored(Optional = true)] Node label;
    [Authored] Color ringColor = new(1f, 1f, 1f, 0.85f), selectedRingColor = new(1f, 0.79f, 0.3f);

    Vector3 stand;

    public Button? Button => field ??= Node.Get<Button>();

    public void Show(Color paint, bool selected)
    {
        (dot.Tint, ring.Tint) = (paint, selected ? selectedRingColor : ringColor);
        label?.Active = selected;
    }

    /// <summary>Stands over a point of the world. It fades for none, and for one behind the camera.</summary>
    public void Follow(Camera camera, Vector3? worldPoint)
    {
        stand = worldPoint ?? stand;
        UiRect rect = Node.Rect();
        Vector2? place = rect.Parent!.WorldToLocal(camera, stand);
        if (place != null) rect.LocalPosition = place.Value;
        ScreenBehaviour.SetShown(this, worldPoint != null && place != null);
    }
}
