/*
 * Draws an image through a material of its own when a fill shader is set, and as a plain Image
 * otherwise. The material is made at the first enabling, kept while disabled and destroyed with
 * the component. Each mesh build hands it the current fill.
 */
namespace Vantor.UI.Widgets;

/// <summary>A ring that fills clockwise by the image's fill amount, with a soft head and a halo. Its shader draws all of it.</summary>
public sealed class SoftRadialFill : Image
{
    static readonly ShaderId FillId = "_Fill";

    [Authored] Shader fillShader;
    [Authored] float feather = 0.07f, expand = 1.3f;
    [Authored] Color haloColor = new(0.25f, 0.85f, 1f);
    [Authored] float haloStrength = 1.1f, haloRadius = 0.045f, headBoost = 0.5f;

    Material instance;

    protected override void OnEnable()
    {
        base.OnEnable();
        if (fillShader != null) Material = instance ??= CreateMaterial();
    }

    protected override void OnDestroy() => instance?.Destroy();

    protected override void BuildMesh(UiMesh mesh)
    {
        if (instance == null)
        {
            base.BuildMesh(mesh);
            return;
        }

        // The fill reaches the shader only here, so a new amount shows once the mesh is rebuilt.
        instance.Properties.Set(FillId, FillAmount);
        // The quad grows about its centre: at 1.3 a rect 100 wide is drawn 130 wide. The shader
        // gets the same factor as _Expand, and the two must agree.
        mesh.AddRect(Engine.Rect.FromCenter(Rect.Local.Center, Rect.Size * expand), Color, new Rect(-1f, -1f, 2f, 2f));
    }

    /// <summary>
    /// The look is copied once; later changes to these fields do not reach a material that exists.
    /// </summary>
    Material CreateMaterial()
    {
        var material = new Material(fillShader);
        material.Properties.Set("_Feather", feather);
        material.Properties.Set("_Expand", expand);
        material.Properties.Set("_HaloColor", haloColor);
        material.Properties.Set("_HaloStrength", haloStrength);
        material.Properties.Set("_HaloRadius", haloRadius);
        material.Properties.Set("_HeadBoost", headBoost);
        return material;
    }
}
