namespace Vantor.UI.CityMap;

/// <summary>Where one pin stands on the screen, in the units of the pins' layer.</summary>
public sealed class PinPlace(UiRect rect, UiRect pointer)
{
    const float PinPointerReach = 89f, EdgePointerReach = 87f, PinSettleSeconds = 0.08f, FadeSeconds = 0.15f;

    public bool Shown, OnEdge, Chosen;

    /// <summary>Pins of a lower rank are never pushed aside by those of a higher one.</summary>
    public int Rank;

    /// <summary>Its place on the map; its foot and its middle if it were alone; its middle among the others.</summary>
    public Vector2 Anchor, Position, Rest, Centre;

    public float Radius, Scale = 1f, Alpha = 1f;

    /// <summary>The pins of one row share it.</summary>
    public PinPlace Row;

    /// <summary>The higher, the further back it is drawn.</summary>
    public float DrawHeight;

    bool inSight;
    (bool Shown, bool OnEdge, bool Chosen) last;
    Vector2 wanted, lastAnchor;

    /// <summary>What is left of the way, and of the growth, between its stands on the map, on the edge and with its card open.</summary>
    Vector2 glide;
    float growth;

    public UiRect Rect => rect;
    public Vector2 Offset { get; private set; }

    /// <summary>The place that it was given last, if it is in sight.</summary>
    public Vector2? Stand => inSight ? Rest + wanted : null;

    OpacityGroup Group => field ??= rect.Node.GetOrAdd<OpacityGroup>();

    /// <summary>Eases the pin towards the place that it was given, and answers whether it is still on its way.</summary>
    /// <param name="rescaled">The map's pins have another size from this frame on.</param>
    public bool Settle(float dt, bool rescaled = false)
    {
        // One that comes back while it still fades goes on from where it stood.
        bool appears = !inSight, changes = inSight && (rescaled || last != (Shown, OnEdge, Chosen));
        bool fades = Fade(dt);
        inSight = rect.Node.Active;
        if (!Shown)
        {
            // One that leaves the picture goes with its land.
            if (!last.OnEdge) rect.LocalPosition += Anchor - lastAnchor;
            (last.Shown, lastAnchor) = (false, Anchor);
            return fades;
        }
        (last, lastAnchor) = ((Shown, OnEdge, Chosen), Anchor);
        wanted = Centre - Rest;
        Offset = appears ? wanted : Smooth.Towards(Offset, wanted, 1f / PinSettleSeconds, dt);
        if (changes) (glide, growth) = (rect.LocalPosition - Position - Offset, rect.Node.LocalScale.X - Scale);
        glide = appears ? Vector2.Zero : Smooth.Towards(glide, Vector2.Zero, 1f / PinSettleSeconds, dt);
        growth = appears ? 0f : Smooth.Towards(growth, 0f, 1f / PinSettleSeconds, dt);
        rect.LocalPosition = Position + Offset + glide;
        rect.Node.LocalScale = new Vector3(Scale + growth, Scale + growth, 1f);

        Vector2 direction = Anchor - Rest - Offset;
        Quaternion turn = Turn.AboutForward(MathF.Atan2(direction.Y, direction.X) * Maths.Rad2Deg + 90f);
        turn = appears ? turn : Smooth.Towards(pointer.Node.LocalRotation, turn, 1f / PinSettleSeconds, dt);
        pointer.Node.LocalRotation = turn;
        pointer.LocalPosition = new Vector2(0f, rect.Height / 2f) - turn.Up.XY * (OnEdge ? EdgePointerReach : PinPointerReach);
        return fades || MathF.Abs(growth) > 0.005f || Vector2.DistanceSquared(Offset + glide, wanted) > 0.25f;
    }

    /// <summary>With the screen itself, pins are there at once.</summary>
    bool Fade(float dt)
    {
        float alpha = Shown ? Alpha : 0f;
        Group.Alpha = dt > 0f ? Maths.MoveTowards(Group.Alpha, alpha, dt / FadeSeconds) : alpha;
        Group.BlocksRaycasts = Shown;
        rect.Node.Active = Group.Alpha > 0f;
        return Group.Alpha != alpha;
    }
}
