namespace Vantor.Car.Look;

/// <summary>Puts a rim design on a car's four wheels.</summary>
public static class WheelVisualApplicator
{
    /// <summary>The node that shows a wheel's rim.</summary>
    public static Node FindVisualTarget(Node anchor) => anchor == null || anchor.Get<MeshRenderer>() != null
        ? anchor
        : Array.Find(anchor.Children.ToArray(), child => !WheelController.IsBrakePart(child) && child.Get<MeshRenderer>() != null) ?? anchor;
}
