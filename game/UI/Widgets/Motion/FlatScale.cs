namespace Vantor.UI.Widgets;

public static class FlatScale
{
    /// <summary>Scales a widget evenly in the plane of the screen.</summary>
    public static void SetFlatScale(this Node node, float scale) => node.LocalScale = new Vector3(scale, scale, 1f);
}
