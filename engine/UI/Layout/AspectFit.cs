namespace Vantor.Engine.UI;

public enum AspectMode { HeightFromWidth, WidthFromHeight, InsideParent, CoverParent }

/// <summary>Keeps its rect at a fixed width over height.</summary>
public sealed class AspectFit : LayoutRule
{
    [Authored] AspectMode mode;
    [Authored] float aspect = 1f;

    public AspectMode Mode { get => mode; set => Change(ref mode, value); }
    public float Aspect { get => aspect; set => Change(ref aspect, value); }

    protected internal override void Arrange(int axis)
    {
        if (aspect <= 0f) return;
        if (mode == AspectMode.HeightFromWidth) Rect.Height = Rect.Width / aspect;
        else if (mode == AspectMode.WidthFromHeight) Rect.Width = Rect.Height * aspect;
        else if (Rect.Parent is { Size: var room })
        {
            // Stretched anchors make the rect feel every change of its parent's size.
            var size = mode == AspectMode.InsideParent ? room.FitAspect(aspect) : room.CoverAspect(aspect);
            Rect.Set(Vector2.Zero, Vector2.One, Vector2.Zero, size - room);
        }
    }
}
