namespace Vantor.Rendering;

/// <summary>The shaders of materials that are made while the game runs.</summary>
public sealed class RuntimeShaderCatalog : Asset
{
    static readonly KeptAsset<RuntimeShaderCatalog> Kept = new("Rendering/RuntimeShaderCatalog");

    public Shader underglowProjection, exhaustFlamePlate, groundProjection, propLite, smokeFog, bridgeArrowStrip;

    public static RuntimeShaderCatalog? Instance => Kept.Load();
}
