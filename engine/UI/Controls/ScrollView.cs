namespace Vantor.Engine.UI;

public enum ScrollMovement { Elastic, Clamped, Free }

/// <summary>Moves its content behind a viewport by drag and wheel, lets it glide on, and springs back from beyond its ends.</summary>
public class ScrollView : Component, IDragHandler, IWheelHandler
{
    const float RubberStiffness = 0.55f;
    const float GlideSeconds = 0.08f;    // roughly, and longer than between two quick turns of the wheel
    const float RestSpeed = 1f, FlyingSpeed = 200f;
    const float SpringSeconds = 0.1f;    // roughly

    [Authored(Optional = true)] UiRect? viewport, content;
    [Authored(Optional = true)] ScrollBar? bar;
    [Authored] bool horizontal, vertical = true;
    [Authored] ScrollMovement movement;
    [Authored] bool inertia = true;
    [Authored] float deceleration = 0.135f;
    [Authored] float wheelSensitivity = 220f;

    Vector2 pointerStart, contentStart, lastPosition, announced = new(float.NaN);

    /// <summary>The way that it is gliding, how fast that shrinks, and how much of it was skipped in this frame.</summary>
    Vector2 wayLeft, glidePace, skipped;
    HandPace pace;
    int? dragPointer;
    bool movedByFinger;    // in this frame
    bool isSeen;

    /// <summary>Raised with the normalised position whenever that has changed, at most once a frame.</summary>
    public event Action<Vector2>? Scrolled;

    public UiRect Viewport { get => viewport ?? Node.Rect(); set => viewport = value; }
    public UiRect Content { get => content.OrNull()!; set => content = value; }
    public bool Horizontal { get => horizontal; set => horizontal = value; }
    public bool Vertical { get => vertical; set => vertical = value; }
    public ScrollMovement Movement { get => movement; set => movement = value; }

    public bool Inertia { get => inertia; set => inertia = value; }

    /// <summary>The share of its speed that gliding content keeps after one second.</summary>
    public float Deceleration { get => deceleration; set => deceleration = value; }

    /// <summary>Canvas units for each notch.</summary>
    public float WheelSensitivity { get => wheelSensitivity; set => wheelSensitivity = value; }

    /// <summary>Of the content, in canvas units a second.</summary>
    public Vector2 Velocity { get; set; }

    public bool IsDragging => dragPointer != null;

    /// <summary>x is 0 at the left end, y is 1 at the top end; content that fits stands at both.</summary>
    public Vector2 NormalizedPosition
    {
        get
        {
            Rect view = Viewport.Local, bounds = ContentBounds;
            Vector2 hidden = bounds.Size - view.Size, passed = view.Min - bounds.Min;
            return new Vector2(hidden.X > 0.01f ? passed.X / hidden.X : 0f, hidden.Y > 0.01f ? passed.Y / hidden.Y : 1f);
        }
        set
        {
            Layouts.Flush();
            Rect view = Viewport.Local, bounds = ContentBounds;
            Shift((view.Min - value * (bounds.Size - view.Size) - bounds.Min) * Axes);
            Stop();
        }
    }

    /// <summary>How much of the content the viewport shows on each axis, 0 to 1.</summary>
    public Vector2 ShownShare => Viewport.Size / Vector2.Max(ContentBounds.Size, Vector2.One);

    Vector2 Axes => new(horizontal ? 1f : 0f, vertical ? 1f : 0f);

    // Content that is smaller than the viewport counts as just as large, and keeps to the side that its pivot names.
    Rect ContentBounds
    {
        get
        {
            if (Content is not { } shown) return Viewport.Local;
            var bounds = shown.BoundsIn(Viewport);
            var missing = Vector2.Max(Viewport.Size - bounds.Size, Vector2.Zero);
            return new Rect(bounds.Min - missing * shown.Pivot, bounds.Size + missing);
        }
    }

    /// <summary>Whether the wheel would show more of the content that way.</summary>
    public bool HidesMore(Vector2 way)
    {
        const float WorthATurn = 10f;
        Vector2 step = wayLeft - way * WorthATurn * Axes;
        return Content != null && (step + WayBack(step) - wayLeft).Length() > WorthATurn / 2f;
    }

    public void Stop() => (Velocity, pace, wayLeft, skipped, movedByFinger) = (Vector2.Zero, default, Vector2.Zero, Vector2.Zero, false);

    /// <summary>Moves the content at once, as to make up for something that was put in before what is in sight. A drag or a glide goes on from there.</summary>
    public void Shift(Vector2 by)
    {
        Content?.Position += by;
        contentStart += by;
        lastPosition += by;
    }

    /// <summary>No further than to an end. A list in sight glides, since one that leaps takes its place from whoever reads it.</summary>
    public void ScrollBy(Vector2 way, bool glides = true)
    {
        Vector2 before = skipped;
        Stop();
        way += WayBack(way);
        if (glides && isSeen) (wayLeft, skipped) = (way, before);
        else Shift(way);
    }

    /// <summary>For the rest of this frame it is where it is gliding to. The player sees it glide on.</summary>
    public void SkipGlide()
    {
        Shift(wayLeft);
        (wayLeft, skipped) = (Vector2.Zero, skipped + wayLeft);
    }

    /// <summary>Scrolls no further than it takes to see a part of the content whole, with some room around it.</summary>
    public void Reveal(UiRect part, Vector2 room = default, bool glides = false)
    {
        if (Content == null) return;
        Layouts.Flush();
        Rect view = Viewport.Node.Get<RectClip>()?.Local ?? Viewport.Local, bounds = part.BoundsIn(Viewport);
        room = Vector2.Max(Vector2.Min(room, (view.Size - bounds.Size) / 2f), Vector2.Zero);
        Vector2 before = view.Min - bounds.Min + room, after = view.Max - bounds.Max - room;

        // Of what is larger than the viewport, the upper left is seen.
        var step = new Vector2(before.X > 0f ? before.X : Math.Min(after.X, 0f), after.Y < 0f ? after.Y : Math.Max(before.Y, 0f)) * Axes;
        ScrollBy(step, glides);
    }

    public virtual void OnPotentialDrag(PointerEvent pointer)
    {
        // Nobody aims at what flies past: the press only halts it. What springs back from an end is as good as there.
        if (Velocity.Length() > FlyingSpeed && WayBack(Vector2.Zero) == Vector2.Zero) pointer.IsCancelled = true;
        Stop();
    }

    public virtual void OnDragBegin(PointerEvent pointer)
    {
        if (Content == null || IsDragging) return;
        dragPointer = pointer.Id;
        pointerStart = Viewport.ScreenToLocal(pointer.Position);
        lastPosition = Content.Position;

        // What is on its way back from an end is caught where it is.
        var back = WayBack(Vector2.Zero);
        contentStart = lastPosition + back - Unstretch(back);
    }

    public virtual void OnDrag(PointerEvent pointer)
    {
        if (Content == null || dragPointer != pointer.Id) return;
        var target = contentStart + (Viewport.ScreenToLocal(pointer.Position) - pointerStart) * Axes;
        var back = WayBack(target - Content.Position);
        Content.Position = target + back - (movement == ScrollMovement.Elastic ? Stretch(back) : Vector2.Zero);
        movedByFinger = true;
    }

    public virtual void OnDragEnd(PointerEvent pointer)
    {
        if (dragPointer == pointer.Id) dragPointer = null;
    }

    public virtual void OnWheel(PointerEvent pointer)
    {
        if (Content == null) return;
        var wheel = pointer.Wheel;
        if (horizontal && !vertical && Math.Abs(wheel.Y) > Math.Abs(wheel.X)) wheel.X = -wheel.Y;
        ScrollBy(wayLeft - wheel * wheelSensitivity * Axes);
    }

    protected override void OnDisable()
    {
        (dragPointer, isSeen) = (null, false);
        Stop();
    }

    protected override void OnLateFrame()
    {
        if (Content == null) return;
        Layouts.Flush();
        float seconds = Time.UnscaledFrame;
        if (seconds > 0f) Move(Content, seconds);
        lastPosition = Content.Position;
        (movedByFinger, isSeen) = (false, true);
        GlideOn(seconds);

        var position = NormalizedPosition;
        bar?.Show(this);
        if (position == announced) return;
        announced = position;
        Scrolled.Raise(position);
    }

    void Move(UiRect content, float seconds)
    {
        var step = movedByFinger ? content.Position - lastPosition : Vector2.Zero;
        // The frame in which the finger lets go says nothing of its pace, unless the list was dragged in no other.
        if (IsDragging || (movedByFinger && Velocity == Vector2.Zero))
        {
            pace.Add(step, seconds);
            Velocity = inertia ? pace.Velocity : Vector2.Zero;
        }
        if (!IsDragging) Glide(content, pace.SecondsLeft(step, seconds));
    }

    void GlideOn(float seconds)
    {
        Shift(-skipped);
        (wayLeft, skipped) = (wayLeft + skipped, Vector2.Zero);

        // It gathers speed and loses it again, but one that is sent back does not go on first.
        if (wayLeft.Length() < 1f || Vector2.Dot(wayLeft, glidePace) > 0f) glidePace = Vector2.Zero;
        if (wayLeft == Vector2.Zero) return;
        Vector2 left = wayLeft.Length() < 1f ? Vector2.Zero : Smooth.Damp(wayLeft, Vector2.Zero, ref glidePace, GlideSeconds, seconds);
        Shift(wayLeft - left);
        wayLeft = left;
    }

    void Glide(UiRect content, float seconds)
    {
        Vector2 back = WayBack(Vector2.Zero), position = content.Position, velocity = Velocity * Axes;
        for (int axis = 0; axis < 2; axis++)
        {
            float speed = velocity[axis];
            if (movement == ScrollMovement.Elastic && back[axis] != 0f)
                position[axis] = Smooth.Damp(position[axis], position[axis] + back[axis], ref speed, SpringSeconds, seconds);
            else
            {
                speed = inertia && Math.Abs(speed) >= RestSpeed ? speed * MathF.Pow(deceleration, seconds) : 0f;
                position[axis] += speed * seconds;
            }
            velocity[axis] = speed;
        }

        back = movement == ScrollMovement.Clamped ? WayBack(position - content.Position) : Vector2.Zero;
        content.Position = position + back;
        Velocity = new Vector2(back.X == 0f ? velocity.X : 0f, back.Y == 0f ? velocity.Y : 0f);
    }

    /// <summary>The move that would bring the content, once it has taken this step, back to covering the viewport.</summary>
    Vector2 WayBack(Vector2 step)
    {
        const float CloseEnough = 0.01f;
        if (movement == ScrollMovement.Free) return Vector2.Zero;
        Rect view = Viewport.Local, bounds = ContentBounds;
        var back = Vector2.Min(view.Min - bounds.Min - step, Vector2.Zero) + Vector2.Max(view.Max - bounds.Max - step, Vector2.Zero);
        return new Vector2(Math.Abs(back.X) > CloseEnough ? back.X : 0f, Math.Abs(back.Y) > CloseEnough ? back.Y : 0f) * Axes;
    }

    // Content that is pulled past its end follows less and less, and never by more than the viewport's size.
    Vector2 Stretch(Vector2 pull) =>
        pull * RubberStiffness / (Vector2.Abs(pull) * RubberStiffness / Vector2.Max(Viewport.Size, Vector2.One) + Vector2.One);

    Vector2 Unstretch(Vector2 stretched) =>
        stretched / RubberStiffness / (Vector2.One - Vector2.Min(Vector2.Abs(stretched) / Vector2.Max(Viewport.Size, Vector2.One), new(0.9f)));
}
