namespace Vantor.Engine.UI;

/// <summary>A switch that a tap turns on and off.</summary>
public class Toggle : Control, IClickHandler
{
    [Authored] bool isOn;

    // One of a row of choices, as a tab is: turning it on turns its exclusive siblings off, and a tap never turns it off.
    [Authored] bool exclusive;
    [Authored(Optional = true)] Graphic? checkMark;

    public event Action<bool>? Changed;

    public bool IsOn
    {
        get => isOn;
        set
        {
            if (isOn == value) return;
            SetWithoutNotice(value);
            if (value && exclusive) TurnSiblingsOff();
            Changed.Raise(value);
        }
    }

    public void SetWithoutNotice(bool value)
    {
        isOn = value;
        checkMark?.Alpha = value ? 1f : 0f;
    }

    void IClickHandler.OnClick(PointerEvent pointer)
    {
        if (IsUsable) IsOn = exclusive || !isOn;
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        SetWithoutNotice(isOn);
    }

    void TurnSiblingsOff()
    {
        for (int i = 0; i < Node.Parent?.ChildCount; i++)
        {
            if (Node.Parent.Child(i).Get<Toggle>() is { exclusive: true } other && other != this) other.IsOn = false;
        }
    }
}
