namespace Vantor.Rendering;

/// <summary>The asphalt's grain. Red: its tone about 0.5. Peaks of green: pale stones; of blue: dark specks; of alpha: hollows.</summary>
public static class RoadGrit
{
    public const float NeutralSpeck = 0.07f;

    const string TilePath = "Rendering/VantorRoadGrit";

    static readonly ShaderId RushId = "_VantorRush";

    static Texture? tile, neutral;

    public static bool Enabled
    {
        get;
        set
        {
            field = value;
            Publish();
        }
    } = true;

    /// <summary>How far the grain is blurred along the road, from 0 to 1, for a lens that rides along it.</summary>
    public static float Rush
    {
        get;
        set => Shader.Globals.Set(RushId, field = value);
    }

    public static void Install()
    {
        tile = Assets.Load<Texture>(TilePath);
        if (tile == null) Log.Error($"Missing baked road grit texture at {TilePath}.");
        Publish();
    }

    public static void Publish() => Shader.Globals.Set("_VantorRoadGrit", Enabled && tile != null ? tile : Neutral());

    /// <summary>The grain as it looks from afar: none.</summary>
    public static Texture Neutral() => neutral ??= Texture.Solid(new Color(0.5f, 0f, NeutralSpeck));
}
