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

    bool wasPlaced;

    public UiRect Rect => rect;
    public Vector2 Offset { get; private set; }

    /// <summary>Eases the pin towards the place that it was given, and answers whether it is still on its way.</summary>
    public bool Settle(float dt)
    {
        bool jumps = !wasPlaced || OnEdge;
        rect.Node.Active = wasPlaced = Shown;
        if (!Shown) return false;
        Vector2 wanted = Centre - Rest;
        Offset = jumps ? wanted : Smooth.Towards(Offset, wanted, 1f / PinSettleSeconds, dt);
        rect.LocalPosition = Position + Offset;

        Vector2 direction = (Anchor - Rest - Offset).NormalizedOr(Vector2.Down);
        pointer.LocalPosition = new Vector2(0f, rect.Height / 2f) + direction * (OnEdge ? EdgePointerReach : PinPointerReach);
        pointer.Node.LocalRotation = Turn.AboutForward(MathF.Atan2(direction.Y, direction.X) * Maths.Rad2Deg + 90f);
        return Vector2.DistanceSquared(Offset, wanted) > 0.25f;
    }
}
