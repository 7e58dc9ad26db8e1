namespace Vantor.Car.Effects;

/// <summary>Gives a window's renderer the baked map of how far each place on the glass is from its frame.</summary>
public sealed class WindowEdgeShadeMap : Component
{
    static readonly ShaderId MapId = "_EdgeDistanceMap";

    [Authored] public Texture edgeDistanceMap;

    public void Bind()
    {
        if (edgeDistanceMap != null) Node.Get<MeshRenderer>()?.Block.Set(MapId, edgeDistanceMap);
    }

    protected override void OnEnable() => Bind();
}

/// <summary>How the maps of window edges are baked.</summary>
public sealed class WindowEdgeShadeSettings : Asset
{
    public float EdgeWidth = 0.06f, CoverDistance = 0.05f;
    public int MapResolution = 256, MinIslandVertices = 3;

    public static WindowEdgeShadeSettings? Load() => Assets.Load<WindowEdgeShadeSettings>("WindowEdgeShadeSettings");
}
