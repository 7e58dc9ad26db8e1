using Vantor.Rendering;

namespace Vantor.Environment;

/// <summary>
/// The level seen from above: the trees' shade for each sun, and the pools of the street lamps. One read of it stands in for
/// shadow maps and lamp loops in every lit shader. Only the blocks near the road hold anything, and only they are stored.
/// </summary>
public sealed class AboveMap
{
    public const int BlockSide = 32;

    static readonly ShaderId HeightsId = "_VantorAboveHeights", StreetLampsKeyword = "VANTOR_STREET_LAMPS", TreeShadeKeyword = "VANTOR_TREE_SHADE";

    /// <summary>The blocks that are not empty, by their number in rows, with their texels in rows.</summary>
    public sealed class Layer
    {
        public int[] blocks = [];
        public ushort[] texels = [];
    }

    public Rect area;

    /// <summary>In texels; whole blocks.</summary>
    public Int2 size;

    /// <summary>Towards the light of each layer of shade.</summary>
    public Vector3[] suns = [];
    public Layer[] shades = [];
    public Layer pools = new(), lampHeights = new();

    /// <summary>The heights that 0 and the greatest value of <see cref="lampHeights"/> stand for.</summary>
    public float lowest, highest;

    public Texture NewTexture() => new(size.X, size.Y, TextureFormat.Rg16) { DrawnOnly = true };

    /// <summary>Fills a texture for an atmosphere and hands it to the shaders. Without tree shade, red holds the lamps' heights.</summary>
    /// <param name="isBlank">It has not been written to yet. Clearing it again would only bring its empty parts into memory.</param>
    public void Show(Texture texture, EnvironmentAtmosphereSettings? atmosphere, bool isBlank = false)
    {
        int sun = atmosphere?.treeShade > 0f ? Array.FindIndex(suns, known => known.Approximately(atmosphere.KeyDirection)) : -1;
        bool redIsHeight = !(atmosphere?.treeShade > 0f);
        var texels = texture.Edit<ushort>();
        if (!isBlank) texels.Clear();
        if (redIsHeight || sun >= 0) Unpack(redIsHeight ? lampHeights : shades[sun], texels);
        Unpack(pools, texels[1..]);

        Shader.Globals.Set(LightingGlobals.AboveMapId, texture);
        Shader.Globals.Set(LightingGlobals.AboveRectId, new Vector4(area.X, area.Y, 1f / area.Width, 1f / area.Height));
        Shader.Globals.Set(HeightsId, new Vector4(lowest, highest - lowest, redIsHeight ? 1f : 0f, 0f));
        SwitchShaders();
    }

    /// <summary>Takes a texture from the shaders, unless another level has handed them its own since.</summary>
    public static void Withdraw(Texture texture)
    {
        if (Shader.Globals.GetTexture(LightingGlobals.AboveMapId) == texture) Shader.Globals.Set(LightingGlobals.AboveMapId, Texture.Black);
        SwitchShaders();
    }

    /// <summary>Has shaders read the map only while there is one, and something of it shows in the present light.</summary>
    public static void SwitchShaders()
    {
        bool isShown = Shader.Globals.GetTexture(LightingGlobals.AboveMapId) is { } map && map != Texture.Black;
        Color streetLight = Shader.Globals.GetColor(EnvironmentAtmosphereSettings.StreetLightId);
        Shader.SetGlobalKeyword(StreetLampsKeyword, isShown && streetLight.MaxChannel > 0f);
        Shader.SetGlobalKeyword(TreeShadeKeyword, isShown && Shader.Globals.GetVector(EnvironmentAtmosphereSettings.MoodId).Y > 0f);
    }

    /// <summary>Writes every second value: the texture has two channels.</summary>
    void Unpack(Layer layer, Span<ushort> into)
    {
        int read = 0;
        foreach (int block in layer.blocks)
        {
            var (blockRow, blockColumn) = Math.DivRem(block, size.X / BlockSide);
            for (int row = 0; row < BlockSide; row++)
            {
                int first = (blockRow * BlockSide + row) * size.X + blockColumn * BlockSide;
                for (int column = 0; column < BlockSide; column++) into[2 * (first + column)] = layer.texels[read++];
            }
        }
    }
}
