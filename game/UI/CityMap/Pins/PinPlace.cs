namespace Vantor.UI.CityMap;

/// <summary>Where one pin stands on the screen, in the units of the pins' layer.</summary>
public sealed class PinPlace(UiRect rect, UiRect pointer)
{
    const float PinPointerReach = 89f, EdgePointerReach = 87f, PinSettleSeconds = 0.08f;

    public bool Shown, OnEdge;

    /// <summary>Pins of a lower rank are never pushed aside by those of a higher one.</summary>
    public int Rank;

    /// <summary>Its place on the map; its foot and its middle if it were alone; its middle among the others.</summary>
    public Vector2 Anchor, Position, Rest, Centre;

    public float Radius;

    /// <summary>The pins of one row share it.</summary>
    public PinPlace Row;

    /// <summary>The higher, the further back it is drawn.</summary>
    public float DrawHeight;

    bool wasPlaced, wasOnEdge;

    /// <summary>What is left of the way between its places on the map and on the edge, which it glides.</summary>
    Vector2 glide;

    public UiRect Rect => rect;
    public Vector2 Offset { get; private set; }

    /// <summary>Eases the pin towards the place that it was given, and answers whether it is still on its way.</summary>
    public bool Settle(float dt)
    {
        bool appears = !wasPlaced, crosses = wasPlaced && OnEdge != wasOnEdge;
        rect.Node.Active = wasPlaced = Shown;
        wasOnEdge = OnEdge;
        if (!Shown) return false;
        Vector2 wanted = Centre - Rest;
        Offset = appears || OnEdge ? wanted : Smooth.Towards(Offset, wanted, 1f / PinSettleSeconds, dt);
        if (crosses) glide = rect.LocalPosition - Position - Offset;
        glide = appears ? Vector2.Zero : Smooth.Towards(glide, Vector2.Zero, 1f / PinSettleSeconds, dt);
        rect.LocalPosition = Position + Offset + glide;

        Vector2 direction = (Anchor - Rest - Offset).NormalizedOr(Vector2.Down);
        pointer.LocalPosition = new Vector2(0f, rect.Height / 2f) + direction * (OnEdge ? EdgePointerReach : PinPointerReach);
        pointer.Node.LocalRotation = Turn.AboutForward(MathF.Atan2(direction.Y, direction.X) * Maths.Rad2Deg + 90f);
        return Vector2.DistanceSquared(Offset + glide, wanted) > 0.25f;
    }
}
