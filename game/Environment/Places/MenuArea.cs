using Vantor.Rendering;

namespace Vantor.Environment;

/// <summary>The 3D stage behind a menu screen. One is active at a time.</summary>
public abstract class MenuArea : Component
{
    [Authored(Optional = true)] public Camera areaCamera;

    [Authored] bool isSoft;
    [Authored] Color shade;

    bool headlightSizingApplied;

    public virtual Camera AreaCamera => areaCamera;

    /// <summary>It is only seen out of focus.</summary>
    public bool IsSoft => isSoft;

    /// <summary>Every screen lays this over the stage, so it stays there between two of them.</summary>
    public Color Shade => shade;

    /// <summary>True for an area that is seen through the race camera and not through its own.</summary>
    public bool RendersThroughGameplayCamera => UsesGameplayCamera;

    protected virtual bool UsesGameplayCamera => false;

    public void Activate()
    {
        Node.Active = true;
        if (!headlightSizingApplied && !UsesGameplayCamera)
        {
            VantorHeadlightPropSizing.Apply(Node);
            headlightSizingApplied = true;
        }
        SetAreaCameraActive(true);
        OnActivated();
    }

    public void Deactivate()
    {
        OnDeactivated();
        SetAreaCameraActive(false);
        Node.Active = false;
    }

    public void SetAreaCameraActive(bool on) => areaCamera.OrNull()?.Enabled = on;

    protected virtual void OnActivated() { }

    /// <summary>Runs at every switch of areas, also on those that were not active.</summary>
    protected virtual void OnDeactivated() { }
}
