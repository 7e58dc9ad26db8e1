namespace Vantor.Track;

/// <summary>The style, pictures and materials that all gates share. A missing material is made from its shader.</summary>
public static class HologramGateSharedResources
{
    public const string Root = "Vantor/HologramGates/";

    const string BannerShader = "Vantor/Hologram Gate", StyleName = "VN_HologramGate_DefaultStyle", FallbackSuffix = "_RuntimeFallback";

    public static HologramGateStyle Style =>
        field ??= Assets.Load<HologramGateStyle>(Root + StyleName) ?? new HologramGateStyle { Name = StyleName + FallbackSuffix };

    public static Texture? LabelAtlas => field ??= Assets.Load<Texture>(Root + "VN_HologramLabelAtlas");
    public static Texture? Noise => field ??= Assets.Load<Texture>(Root + "VN_HologramNoise");
    public static Material? GateMaterial => field ??= Load("VN_HologramGateShared", BannerShader);
    public static Material? HaloMaterial => field ??= Load("VN_HologramGateHaloShared", BannerShader);
    public static Material? GroundMaterial => field ??= Load("VN_HologramGroundGlowShared", "Vantor/Hologram Ground Glow");
    public static Material? CheckerMaterial => field ??= Load("VN_HologramCheckerShared", "Vantor/Hologram Checker Line");

    /// <summary>Under a race's cover, since the first gate is only set up when the cars are moving.</summary>
    /// <param name="sparedLevels">How many of the labels' finest levels are not needed, where gates are only seen from afar.</param>
    public static void Upload(int sparedLevels = 0)
    {
        if (Graphics.DeviceName == "") return;
        LabelAtlas?.UnseenLevels = sparedLevels;
        Graphics.Upload(LabelAtlas ?? Texture.Black);
        Graphics.Upload(Noise ?? Texture.Black);
    }

    /// <summary>Reads their pictures on another thread.</summary>
    public static void ReadAhead() => Task.Run(static () =>
    {
        LabelAtlas?.ReadAhead();
        Noise?.ReadAhead();
    });

    static Material? Load(string name, string shaderName) => Assets.Load<Material>(Root + name)
        ?? (Shader.Find(shaderName) is { } shader ? new Material(shader) { Name = name + FallbackSuffix } : null);
}
