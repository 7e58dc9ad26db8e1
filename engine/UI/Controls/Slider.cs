namespace Vantor.Engine.UI;

/// <summary>Picks a number by a press or drag along it. The handle travels across its parent, and the bar fills its own.</summary>
public class Slider : Control, IDragHandler, IArrowHandler
{
    [Authored(Optional = true)] UiRect? bar, handle;
    [Authored] bool vertical;
    [Authored] float minimum, maximum = 1f, value;
    [Authored] bool wholeNumbers;

    const float ArrowShare = 0.05f;

    float grabOffset;

    public event Action<float>? Changed;

    /// <summary>The least by which an arrow moves it, for a value that is rounded to steps of its own.</summary>
    public float SmallestStep { get; set; }

    public float Minimum => minimum;
    public float Maximum => maximum;

    public float Value
    {
        get => value;
        set
        {
            float before = this.value;
            SetWithoutNotice(value);
            if (this.value != before) Changed.Raise(this.value);
        }
    }

    /// <summary>The value as a share of the range.</summary>
    public float Normalized { get => Maths.InverseLerp(minimum, maximum, value); set => Value = Maths.Lerp(minimum, maximum, value); }

    public bool WholeNumbers
    {
        get => wholeNumbers;
        set
        {
            wholeNumbers = value;
            Value = this.value;
        }
    }

    UiRect IArrowHandler.CursorRect => Node.Rect();

    int Axis => vertical ? 1 : 0;

    /// <summary>Moves the value into the new range without notice.</summary>
    public void SetRange(float minimum, float maximum)
    {
        (this.minimum, this.maximum) = (minimum, maximum);
        SetWithoutNotice(value);
    }

    public void SetWithoutNotice(float value)
    {
        this.value = Maths.Clamp(wholeNumbers ? MathF.Round(value) : value, minimum, maximum);
        bar?.SetAnchors(bar.AnchorMin.WithElement(Axis, 0f), bar.AnchorMax.WithElement(Axis, Normalized));
        handle?.SetAnchors(handle.AnchorMin.WithElement(Axis, Normalized), handle.AnchorMax.WithElement(Axis, Normalized));
    }

    public override void OnPointerDown(PointerEvent pointer)
    {
        base.OnPointerDown(pointer);

        // A handle that is taken beside its middle must not jump.
        grabOffset = handle != null && handle.Contains(pointer.Position) ? ShareAt(pointer.Position) - Normalized : 0f;
        OnDrag(pointer);
    }

    void IDragHandler.OnPotentialDrag(PointerEvent pointer) => pointer.DragThreshold = 0f;

    public void OnDrag(PointerEvent pointer)
    {
        if (IsUsable) Normalized = ShareAt(pointer.Position) - grabOffset;
    }

    bool IArrowHandler.OnArrow(Vector2 way)
    {
        if (way[Axis] == 0f || !IsUsable) return false;
        float step = MathF.Max(ArrowShare * (maximum - minimum), SmallestStep);
        Value += way[Axis] * (wholeNumbers ? MathF.Max(1f, MathF.Round(step)) : step);
        return true;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SetWithoutNotice(value);
    }

    float ShareAt(Vector2 pixel)
    {
        var track = (handle ?? bar)?.Parent ?? Node.Rect();
        var local = track.Local;
        return (track.ScreenToLocal(pixel) - local.Min)[Axis] / Math.Max(local.Size[Axis], 1f);
    }
}
