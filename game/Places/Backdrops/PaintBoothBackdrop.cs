using Vantor.Environment;

namespace Vantor.Places;

/// <summary>The open sky that takes the place of the booth's walls, and the veil of colour under which they change places.</summary>
public sealed class PaintBoothBackdrop : Component
{
    const float DipDistanceInNearPlanes = 4f, DipOverfill = 20f;

    static readonly ShaderId ColorId = "_Color";

    [Authored] Material cardMaterial;
    [Authored(Optional = true)] Camera boothCamera;
    [Authored] float skyDistance = 60f;

    MeshRenderer skyRenderer, dipRenderer;

    /// <summary>The sky stands all round the booth, so that the floor mirrors it too.</summary>
    public void ShowSky(Material? sky)
    {
        skyRenderer ??= new Node("BoothSky", Node).Add(new MeshRenderer { Mesh = Shapes.Box(new Vector3(2f * skyDistance)) });
        (skyRenderer.Material, skyRenderer.Enabled) = (sky, true);
    }

    public void HideSky() => skyRenderer?.Enabled = false;

    /// <summary>0 hides the veil, and 1 hides all else.</summary>
    public void SetDip(Color color, float amount)
    {
        if (amount > 0f && cardMaterial != null && boothCamera != null) dipRenderer ??= BuildDip();
        dipRenderer?.Enabled = amount > 0f;
        dipRenderer?.Block.Set(ColorId, color.WithAlpha(Maths.Clamp01(amount)));
    }

    protected override void OnDestroy()
    {
        skyRenderer?.Mesh!.Destroy();
        dipRenderer?.Mesh!.Destroy();
    }

    MeshRenderer BuildDip()
    {
        float distance = boothCamera.near * DipDistanceInNearPlanes;
        var card = new Node("BoothDip", boothCamera.Node) { LocalPosition = Vector3.Forward * distance, Layer = Place.SmallThingsLayer };
        Mesh quad = Shapes.Quad(new Vector2(distance * DipOverfill));
        return card.Add(new MeshRenderer { Mesh = quad, Material = cardMaterial, SortingOrder = 1 });
    }
}
