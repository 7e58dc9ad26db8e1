using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>A ring round a dot of paint: over a place of the car, or on a tab that chooses which colour is edited.</summary>
public sealed class PaintPin : Component
{
    const float OtherSide = 1f;    // metres
    const float LabelHeight = 42f, LabelRate = 12f;

    [Authored] Graphic dot, ring;
    [Authored(Optional = true)] Node label;
    [Authored] Color ringColor = new(1f, 1f, 1f, 0.85f), selectedRingColor = new(1f, 0.79f, 0.3f);

    Vector3 stand;

    public Button? Button => field ??= Node.Get<Button>();

    /// <summary>What its label needs above it. It grows and shrinks, so that a pin there glides.</summary>
    public float LabelRoom { get; private set; }

    /// <summary>From 0 to 1, as it fades in and out.</summary>
    public float Presence => Node.Active ? Node.Get<OpacityGroup>()?.Alpha ?? 1f : 0f;

    public void Show(Color paint, bool selected)
    {
        (dot.Tint, ring.Tint) = (paint, selected ? selectedRingColor : ringColor);
        label?.Active = selected;
    }

    /// <summary>Stands over a point of the world. It fades for none, for one behind the camera, and before it comes up on the car's other side.</summary>
    public void Follow(Camera camera, Vector3? worldPoint)
    {
        if (Node.Active && worldPoint is { } there && Vector3.Distance(there, stand) > OtherSide) worldPoint = null;
        stand = worldPoint ?? stand;
        LabelRoom = Smooth.Towards(LabelRoom, label is { Active: true } ? LabelHeight : 0f, LabelRate, Time.UnscaledFrame);
        UiRect rect = Node.Rect();
        Vector2? place = rect.Parent!.WorldToLocal(camera, stand);
        if (place != null) rect.LocalPosition = place.Value;
        ScreenBehaviour.SetShown(this, worldPoint != null && place != null);
    }
}
