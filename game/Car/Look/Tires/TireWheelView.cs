/*
 * Puts the mesh and material of a tyre source on this node's renderer. RefreshNow drops the old
 * subscription, finds a source, subscribes and draws; from then on the source's event calls
 * Refresh until the view is disabled.
 */
namespace Vantor.Car.Look;

/// <summary>Shows a source's tyre on this node, and follows its changes.</summary>
public sealed class TireWheelView : Component
{
    [Authored(Optional = true)] TireMeshSource? source;
    [Authored] Material materialOverride;

    /// <summary>
    /// The source subscribed to. SetSource replaces the other field before Unbind runs, so only
    /// this one still knows whom to leave.
    /// </summary>
    TireMeshSource? bound;

    public TireMeshSource? Source => source;
    public MeshRenderer Renderer => field ??= Node.GetOrAdd<MeshRenderer>();

    public void SetSource(TireMeshSource value)
    {
        source = value;
        RefreshNow();
    }

    public void SetMaterialOverride(Material value)
    {
        materialOverride = value;
        Refresh(bound);
    }

    public void RefreshNow()
    {
        Unbind();
        bound = source = source.OrNull() ?? Node.Get<TireMeshSource>();
        bound?.Changed += Refresh;
        if (bound is { SharedMesh: null }) bound.RebuildNow();
        Refresh(bound);
    }

    protected override void OnEnable() => RefreshNow();

    protected override void OnDisable() => Unbind();

    protected override void OnDestroy() => Unbind();

    void Unbind()
    {
        bound?.Changed -= Refresh;
        bound = null;
    }

    void Refresh(TireMeshSource? owner) =>
        (Renderer.Mesh, Renderer.Materials) = (owner?.SharedMesh, [materialOverride ?? owner?.SharedMaterial]);
}
