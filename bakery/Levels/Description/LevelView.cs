namespace Vantor.Bakery.Levels;

/// <summary>Painted distant scenery, seen through an opening in the forest.</summary>
public struct LevelView
{
    public string name;
    public int side, startNode, endNode;
    public float startOffset, endOffset;
    public ViewPoint[] points;
    public float endHeight, floor, eyeAlong, eyeLateral, eyeHeight;
    public float near;              // metres from the eye at which the floor begins; 0 is the roadside's edge
    public Color wallColor, floorColor;
    public int floorWater;          // 1-based water body whose kind covers the floor, 0 = none
    public ViewLayer[] layers;
    public ViewWindowValue[] windowBefore;
    public bool roadFade;
}

/// <summary>Metres ahead of the view's eye, along the road there, and out to the view's side.</summary>
public struct ViewPoint
{
    public float along, lateral, height;
}

public struct ViewLayer
{
    public string name;
    public Material material, depthMaterial;
    public float top, width, offset, inset, fadeSides, fadeTop, haze;
    public Color tint;
    public float nightLights;
}

public struct ViewWindowValue
{
    public int node;
    public float shrink;
}

/// <summary>What all views of a level share.</summary>
public sealed class ViewLook
{
    public Color moonLight = new(0.55f, 0.75f, 1f, 0f);
    public float fogPull, fogPullNight, fogPullDense;
    public float hazeLift = 1.2f;
    public Color hazeGlow = new(0.16f, 0.22f, 0.3f, 0f);
    public Texture nightLights;
    public Color nightLightColor = new(0f, 0f, 0f, 1f);
    public Vector4 nightLightsST = new(1f, 1f, 0f, 0f);
    public float nightLightMist, rainAir, sunsetAir;
}
