namespace Vantor.Engine.UI;

/// <summary>A graphic that shows by itself when a pointer rests on its control, and when it presses.</summary>
public interface ITouchLit
{
    void ShowTouch(bool over, bool pressed);
}

/// <summary>What the player presses: it knows whether it may be used and whether a finger is on it, and can darken a graphic.</summary>
public abstract class Control : Component, IPressHandler, IHoverHandler
{
    static readonly Color PressedTint = new(0.78f, 0.78f, 0.78f), DisabledTint = new(0.78f, 0.78f, 0.78f, 0.5f);

    [Authored] bool interactable = true, guarded, leadsOn;
    [Authored(Optional = true)] Graphic? tinted;

    ITouchLit? lit;
    int presses, hovers;

    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            ShowState();
        }
    }

    /// <summary>
    /// It spends money or leaves somebody: Enter presses it only once it is framed, and never in passing. Unless it also
    /// <see cref="LeadsOn"/>, keys begin elsewhere, however large it is.
    /// </summary>
    public bool Guarded { get => guarded; set => guarded = value; }

    /// <summary>It is what comes next: the first Enter takes it, though others may be larger.</summary>
    public bool LeadsOn { get => leadsOn; set => leadsOn = value; }

    /// <summary>It does something for as long as it is held, so that a key must hold it, too.</summary>
    public virtual bool ActsWhileHeld => false;

    /// <summary>Of several alike beside each other it is the one that holds now. Keys begin there.</summary>
    public bool Chosen { get; set; }

    /// <summary>The graphic that shows presses and the disabled state by its tint; none for a control with a look of its own.</summary>
    public Graphic? Tinted
    {
        get => tinted;
        set
        {
            tinted?.Tint = Color.White;
            lit ??= tinted as ITouchLit;
            tinted = value;
            ShowState();
        }
    }

    /// <summary>Running, interactable, and not forbidden by a group above it.</summary>
    public bool IsUsable => IsRunning && interactable && OpacityGroup.AllowsUse(Node);

    /// <summary>A pointer went down on it and has not been lifted, wherever it is now.</summary>
    public bool IsHeld => presses > 0;

    /// <summary>The same, and it is still over it.</summary>
    public bool IsPressed => IsHeld && hovers > 0 && interactable;

    public bool IsHovered => hovers > 0;

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!IsUsable) return;
        presses++;
        Pointers.Selected = Node;
        ShowState();
    }

    public virtual void OnPointerUp(PointerEvent pointer)
    {
        presses = Math.Max(0, presses - 1);
        ShowState();
    }

    void IHoverHandler.OnPointerEnter(PointerEvent pointer)
    {
        hovers++;
        ShowState();
    }

    void IHoverHandler.OnPointerExit(PointerEvent pointer)
    {
        hovers = Math.Max(0, hovers - 1);
        ShowState();
    }

    protected override void OnEnable() => ShowState();

    protected override void OnDisable()
    {
        presses = hovers = 0;
        Pointers.Forget(Node);
        ShowState();
    }

    void ShowState()
    {
        tinted?.Tint = !interactable ? DisabledTint : IsPressed ? PressedTint : Color.White;
        lit ??= tinted as ITouchLit ?? Node.Get<Graphic>() as ITouchLit;
        lit?.ShowTouch(hovers > 0 && IsUsable, IsPressed);
    }
}
