namespace Vantor.Engine.UI;

/// <summary>Any component that listens to pointers. An event goes to all handlers on the nearest node that has one of its kind.</summary>
public interface IPointerHandler;

public interface IPressHandler : IPointerHandler
{
    void OnPointerDown(PointerEvent pointer) { }

    /// <summary>On release, or as soon as a drag on another node takes the pointer away.</summary>
    void OnPointerUp(PointerEvent pointer) { }
}

public interface IClickHandler : IPointerHandler
{
    void OnClick(PointerEvent pointer);
}

public interface IDragHandler : IPointerHandler
{
    /// <summary>Whether it follows several fingers at once, as for a zoom. Otherwise the first that drags it has it to itself.</summary>
    bool TakesSeveral => false;

    /// <summary>Right after the press, whether or not a drag follows.</summary>
    void OnPotentialDrag(PointerEvent pointer) { }

    void OnDragBegin(PointerEvent pointer) { }

    void OnDrag(PointerEvent pointer);

    void OnDragEnd(PointerEvent pointer) { }
}

/// <summary>Unlike the others, it is told on every node above the graphic under the pointer.</summary>
public interface IHoverHandler : IPointerHandler
{
    void OnPointerEnter(PointerEvent pointer) { }

    void OnPointerExit(PointerEvent pointer) { }
}

public interface IWheelHandler : IPointerHandler
{
    void OnWheel(PointerEvent pointer);
}

/// <summary>Hears when its node becomes, or stops being, <see cref="Pointers.Selected"/>.</summary>
public interface ISelectionHandler
{
    void OnSelected();

    void OnDeselected();
}
