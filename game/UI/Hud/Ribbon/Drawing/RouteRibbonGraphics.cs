namespace Vantor.UI.Hud;

/// <summary>One layer of the ribbon's line.</summary>
public abstract class RouteRibbonGraphic : Graphic
{
    RouteRibbonData data;
    RouteRibbonConfig config;

    public void SetData(RouteRibbonData data, RouteRibbonConfig config)
    {
        (this.data, this.config) = (data, config);
        MarkMeshDirty();
    }

    protected sealed override void BuildMesh(UiMesh mesh)
    {
        if (data != null && config != null) Draw(mesh, data, config);
    }

    protected abstract void Draw(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config);
}

/// <summary>What lies under the line: its dark edge, and the casings of tunnels and drift zones.</summary>
public sealed class RouteRibbonBaseGraphic : RouteRibbonGraphic
{
    protected override void Draw(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config)
    {
        RouteRibbonMesh.AddPolyline(mesh, data, config.UnderStrokeWidth, config.UnderStrokeColor, 0f, 1f, config.UnderStrokeEdge);
        RouteRibbonMesh.AddTunnelCasings(mesh, data, config);
        RouteRibbonMesh.AddZoneCasings(mesh, data, config);
    }
}

/// <summary>The whole line, in a colour of warning when the road runs out.</summary>
public sealed class RouteRibbonRoadGraphic : RouteRibbonGraphic
{
    Color? roadColor;

    public void SetRoadColor(Color? color) => Change(ref roadColor, color);

    protected override void Draw(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config) =>
        RouteRibbonMesh.AddRoute(mesh, data, config, roadColor ?? config.UnfinishedColor, 1f);
}

/// <summary>The part of the line that has been driven.</summary>
public sealed class RouteRibbonProgressGraphic : RouteRibbonGraphic
{
    public const float SmallestStep = 0.0002f;

    float progress;

    public void SetProgress(float value)
    {
        value = Maths.Clamp01(value);
        if (MathF.Abs(value - progress) >= SmallestStep) Change(ref progress, value);
    }

    protected override void Draw(UiMesh mesh, RouteRibbonData data, RouteRibbonConfig config) =>
        RouteRibbonMesh.AddRoute(mesh, data, config, config.ProgressColor, progress);
}
