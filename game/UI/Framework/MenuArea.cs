namespace Vantor.UI.Framework;

/// <summary>The 3D stage behind a menu screen.</summary>
public abstract class MenuArea : Component
{
    [Authored(Optional = true)] public Camera areaCamera;

    /// <summary>True for an area that is seen through the race camera and not through its own.</summary>
    public virtual bool RendersThroughGameplayCamera => false;
}
