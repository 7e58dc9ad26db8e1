namespace Vantor.UI.Hud;

public enum GaugeDialPreset { Tachometer, Speedometer, SmallSweep, Boost, MinimalDots, ArcBlocks }

/// <summary>The arc, scale and zones that the ticks and labels below it share.</summary>
public sealed class GaugeDial : Component, IResizeHandler
{
    const float CarsEnd = 9f, TrucksEnd = 5f;

    [Authored] GaugeDialArc arc = new();
    [Authored] GaugeDialScale scale = new();
    [Authored] GaugeDialZone[] zones = [];
    [Authored] GaugeDialShading shading = new();

    public GaugeDialArc Arc => arc;
    public GaugeDialScale Scale => scale;
    public GaugeDialZone[] Zones => zones;
    public GaugeDialShading Shading => shading;

    public void Rebuild() => Node.FindAllInChildren<GaugeFaceGraphic>().ForEach(graphic => graphic.Rebuild());

    /// <summary>
    /// Where the last zone, the red one, takes over from the one before it. On a car's dial nearly all would be red for a truck, whose own ends
    /// sooner.
    /// </summary>
    public void StartRedAt(float value)
    {
        if (zones is not [.., var normal, var red] || Maths.Approximately(red.fromValue, value)) return;
        normal.toValue = red.fromValue = value;
        scale.maximumValue = red.toValue = value < TrucksEnd ? TrucksEnd : CarsEnd;
        Rebuild();
    }

    public void FitToRect(float padding)
    {
        arc.FitTo(Node.Rect().Local, padding);
        Rebuild();
    }

    /// <summary>Sets a whole face; the dial takes over the arc and scale of its last tick graphic.</summary>
    public void ApplyPreset(GaugeDialPreset preset)
    {
        foreach (GaugeFaceGraphic graphic in Node.FindAllInChildren<GaugeFaceGraphic>())
        {
            graphic.ApplyPreset(preset);
            if (graphic is GaugeTicks) (arc, scale) = (Authoring.Copy(graphic.OwnArc), Authoring.Copy(graphic.OwnScale));
        }
        scale.Validate();
        Rebuild();
    }

    public void OnResized() => Rebuild();

    protected override void OnEnable() => Rebuild();

    protected override void OnChildrenChanged() => Rebuild();
}
