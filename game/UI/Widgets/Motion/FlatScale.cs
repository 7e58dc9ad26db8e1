namespace Vantor.UI.Widgets;

public static class FlatScale
{
    /// <summary>Scales a widget evenly in the plane of the screen.</summary>
    public static void SetFlatScale(this Node node, float scale) => node.LocalScale = new Vector3(scale, scale, 1f);

    /// <summary>Has a button breathe, so that it is seen to lead on.</summary>
    public static void Breathe(this Node node, float seconds, float hz, float growth) =>
        node.SetFlatScale(1f + growth * 0.5f * (1f - MathF.Cos(Maths.Tau * hz * seconds)));
}
