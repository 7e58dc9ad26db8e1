using System.Text.Json.Serialization;

namespace Vantor.Data;

/// <summary>One sticker on a car's body. The field names are the older stored form of a sticker list.</summary>
public sealed class DecalPlacement
{
    const float LeastAnchor = 1e-6f, LeastDirection = 0.5f;

    /// <summary>The exact place, on one mesh only: a surface of the car, a triangle of it, and the shares of its corners.</summary>
    public int SurfaceIndex;
    public int TriangleIndex;
    public Vector3 Barycentric;
    public Vector3 AnchorDirection;    // from the middle of the body, so that the sticker survives a change of mesh

    /// <summary>How far out it lies in that direction, as a share of the body's size: panels can lie behind each other. 0: not known.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)] public float AnchorReach;
    public float RotationDegrees;
    public bool FlipHorizontal;

    /// <summary>In the surface's units. They follow from the size fraction wherever there is one.</summary>
    public float Width = 0.3f;
    public float Height = 0.3f;

    /// <summary>The longer side as a share of the surface's size.</summary>
    public float SizeFraction;
    public string StickerId;
    public string? Text;
    public Color Tint = Color.White;
    public string Finish;

    internal bool HasAnchor => Barycentric.LengthSquared() > LeastAnchor;
    internal bool HasDirection => AnchorDirection.LengthSquared() > LeastDirection;

    public DecalPlacement Copy() => (DecalPlacement)MemberwiseClone();

    public void CopyTo(DecalPlacement? target)
    {
        if (target == null) return;
        (target.SurfaceIndex, target.TriangleIndex, target.Barycentric) = (SurfaceIndex, TriangleIndex, Barycentric);
        (target.AnchorDirection, target.RotationDegrees, target.FlipHorizontal) = (AnchorDirection, RotationDegrees, FlipHorizontal);
        target.AnchorReach = AnchorReach;
        (target.Width, target.Height, target.SizeFraction) = (Width, Height, SizeFraction);
        target.StickerId = StickerId;
        target.Text = Text;
        target.Tint = Tint;
        target.Finish = Finish;
    }

    /// <summary>The same sticker at the mirrored place on the car's other side.</summary>
    public DecalPlacement MirroredTwin()
    {
        var twin = Copy();
        twin.AnchorDirection.X = -AnchorDirection.X;
        twin.Barycentric = Vector3.Zero;
        twin.RotationDegrees = Maths.Repeat(-RotationDegrees, 360);
        twin.FlipHorizontal = !FlipHorizontal;
        return twin;
    }
}
