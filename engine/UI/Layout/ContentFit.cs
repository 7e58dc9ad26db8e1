namespace Vantor.Engine.UI;

public enum FitMode { Free, Minimum, Preferred }

/// <summary>Gives its rect the size that the text or group on the same node asks for.</summary>
public sealed class ContentFit : LayoutRule
{
    [Authored] FitMode width, height;

    public FitMode Width { get => width; set => Change(ref width, value); }
    public FitMode Height { get => height; set => Change(ref height, value); }

    protected internal override void Arrange(int axis)
    {
        var mode = axis == 0 ? width : height;
        if (mode == FitMode.Free) return;
        var wish = Layouts.Measure(Node, axis);
        Rect.Size = Rect.Size.WithElement(axis, Math.Max(0f, mode == FitMode.Minimum ? wish.Minimum : wish.Preferred));
    }
}
