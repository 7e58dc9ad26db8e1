namespace Vantor.Car;

/// <summary>One sticker on a car's body. The field names are the older stored form of a sticker list.</summary>
public sealed class DecalPlacement
{
    public int SurfaceIndex;
    public int TriangleIndex;
    public Vector3 Barycentric;
    public Vector3 AnchorDirection;    // from the middle of the body, so that the sticker survives a change of mesh
    public float RotationDegrees;
    public bool FlipHorizontal;
    public float Width = 0.3f;
    public float Height = 0.3f;
    public float SizeFraction;
    public string StickerId;
    public string Text;
    public Color Tint = Color.White;
    public string Finish;

    public DecalPlacement Copy() => (DecalPlacement)MemberwiseClone();
}
