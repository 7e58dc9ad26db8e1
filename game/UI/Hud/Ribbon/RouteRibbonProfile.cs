namespace Vantor.UI.Hud;

/// <summary>How a whole road bends, measured once, so that any stretch of it can be drawn without asking the road again.</summary>
public sealed class RouteRibbonProfile
{
    public float[] Curvature = [];

    /// <summary>In metres of road.</summary>
    public (float Start, float End)[] Tunnels = [];
    public float TotalLength, Spacing;
    public bool Loop;
    public int WindowSamples = 1;

    public float CurvatureAt(float distance)
    {
        if (Curvature.Length < 2 || Spacing <= 0f) return 0f;
        float place = (Loop ? Maths.Repeat(distance, TotalLength) : Maths.Clamp(distance, 0f, TotalLength)) / Spacing;
        int index = Math.Min((int)place, Curvature.Length - 2);
        return Maths.Lerp(Curvature[index], Curvature[index + 1], place - index);
    }
}
