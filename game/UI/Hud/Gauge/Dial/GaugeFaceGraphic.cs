namespace Vantor.UI.Hud;

/// <summary>A graphic along a gauge's arc. It takes arc, scale, zones and shading from the dial above unless it overrides them.</summary>
public abstract class GaugeFaceGraphic : Graphic
{
    static readonly List<GaugeDialTick> tickBuffer = new(512);

    [Authored(Optional = true)] GaugeDial dial;
    [Authored] bool overrideArc, overrideScale, overrideZones, overrideShading;
    [Authored] GaugeDialArc arc = new();
    [Authored] GaugeDialScale scale = new();
    [Authored] GaugeDialZone[] zones = [];

    public GaugeDial Dial => (dial.OrNull() ?? Node.FindInParents<GaugeDial>())!;
    public GaugeDialArc OwnArc => arc;
    public GaugeDialScale OwnScale => scale;

    public bool ArcIsShared => !overrideArc && Dial != null;
    public bool ScaleIsShared => !overrideScale && Dial != null;
    public bool ZonesAreShared => !overrideZones && Dial != null;
    public bool ShadingIsShared => !overrideShading && Dial?.Shading != null;

    public GaugeDialArc Arc => (ArcIsShared ? Dial.Arc : null) ?? arc;
    public GaugeDialScale Scale => (ScaleIsShared ? Dial.Scale : null) ?? scale;
    public GaugeDialZone[] Zones => (ZonesAreShared ? Dial.Zones : null) ?? zones;
    public GaugeDialShading? Shading => ShadingIsShared ? Dial.Shading : null;

    /// <summary>The arc's centre in this graphic's own space.</summary>
    protected Vector2 Center => Arc == arc ? arc.center : Node.PointToLocal(Dial.Node.PointToWorld(new Vector3(Arc.center, 0f))).XY;

    public static int Mod(int value, int modulus)
    {
        modulus = Math.Max(modulus, 1);
        return (value % modulus + modulus) % modulus;
    }

    public void Rebuild() => MarkMeshDirty();

    public void FitToRect(float padding)
    {
        if (ArcIsShared) Dial.FitToRect(padding);
        else arc.FitTo(Rect.Local, padding);
        Rebuild();
    }

    public void ApplyPreset(GaugeDialPreset preset)
    {
        Configure(preset);
        scale.Validate();
        Rebuild();
    }

    protected abstract void Configure(GaugeDialPreset preset);

    protected override void OnParentChanged() => Rebuild();

    /// <summary>The scale's ticks, in a list that all gauge graphics share.</summary>
    protected List<GaugeDialTick> CollectTicks()
    {
        Scale.Collect(tickBuffer);
        return tickBuffer;
    }

    /// <summary>Sets the own scale's ends and major step, if the preset has any.</summary>
    protected void SetPresetScale(GaugeDialPreset preset) => (scale.minimumValue, scale.maximumValue, scale.majorStep) = preset switch
    {
        GaugeDialPreset.Tachometer => (0f, 9f, 1f),
        GaugeDialPreset.Speedometer => (0f, 280f, 20f),
        GaugeDialPreset.SmallSweep => (0f, 1f, 0.5f),
        GaugeDialPreset.Boost => (-1f, 2f, 0.5f),
        _ => (scale.minimumValue, scale.maximumValue, scale.majorStep),
    };
}
