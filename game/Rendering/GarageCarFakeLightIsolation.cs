namespace Vantor.Rendering;

/// <summary>Moves the garage's display car to a light layer of its own, so that only the lamps meant for it reach it.</summary>
public sealed class GarageCarFakeLightIsolation : Component
{
    public const uint GarageCarRenderingLayer = 2;

    readonly Dictionary<Renderer, uint> masksBefore = [];

    public void SetIsolated(bool isolated)
    {
        if (!isolated)
        {
            foreach (var (renderer, mask) in masksBefore) renderer.LightLayers = mask;
            masksBefore.Clear();
            return;
        }
        foreach (var renderer in Node.FindAllInChildren<Renderer>())
        {
            masksBefore.TryAdd(renderer, renderer.LightLayers);
            renderer.LightLayers = GarageCarRenderingLayer;
        }
    }

    protected override void OnDestroy() => SetIsolated(false);
}
