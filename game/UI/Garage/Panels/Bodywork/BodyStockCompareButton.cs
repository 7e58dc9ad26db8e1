namespace Vantor.UI.Garage;

/// <summary>Shows the factory body for as long as it is held.</summary>
public sealed class BodyStockCompareButton : Control
{
    bool held;

    public event Action<bool> HeldChanged;

    public override bool ActsWhileHeld => true;

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);
        if (IsUsable) Hold(true);
    }

    public override void OnPointerUp(PointerEvent pointer)
    {
        base.OnPointerUp(pointer);
        Release();
    }

    public void Release() => Hold(false);

    // A finger that slides off it ends the comparison too.
    protected override void OnFrame()
    {
        if (held && !IsHovered) Release();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Release();
    }

    void Hold(bool value)
    {
        if (held == value) return;
        held = value;
        HeldChanged?.Invoke(held);
    }
}
