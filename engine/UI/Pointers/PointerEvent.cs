namespace Vantor.Engine.UI;

/// <summary>The state of one finger or of the mouse as a handler sees it. The object is reused: copy what you want to keep.</summary>
public sealed class PointerEvent
{
    /// <summary>The finger's number, or <see cref="Input.MouseId"/>.</summary>
    public int Id { get; set; } = Input.MouseId;

    /// <summary>In screen pixels from the lower left.</summary>
    public Vector2 Position { get; set; }

    /// <summary>The move since the last event, in pixels.</summary>
    public Vector2 Delta { get; set; }

    public Vector2 PressPosition { get; set; }

    /// <summary>Notches of the wheel; up and right are positive.</summary>
    public Vector2 Wheel { get; set; }

    /// <summary>Whole notches down or right, as for the next one of a row. The fractions that a touchpad sends add up.</summary>
    public int WheelSteps { get; internal set; }

    /// <summary>1 for a tap, 2 for the second of a quick pair on the same control, and so on.</summary>
    public int ClickCount { get; set; }

    /// <summary>Set from the beginning of a drag until its end has been handled, so also during the release and the click.</summary>
    public bool IsDragging { get; set; }

    /// <summary>
    /// Its end means nothing: the system has broken it off, it belongs to a double click on what was here before, or it has halted a list.
    /// </summary>
    public bool IsCancelled { get; set; }

    /// <summary>The pixels that it must travel to drag. On a potential drag the handler may ask for less, or for more.</summary>
    public float DragThreshold { get; set; }

    /// <summary>For handlers on one node to tell each other that the event has been dealt with.</summary>
    public bool Used { get; set; }

    /// <summary>The topmost graphic under the pointer now, and when it was pressed.</summary>
    public Graphic? Hit { get; internal set; }

    public Graphic? PressHit { get; internal set; }
}
