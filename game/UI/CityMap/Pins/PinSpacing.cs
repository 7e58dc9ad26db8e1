namespace Vantor.UI.CityMap;

/// <summary>
/// Keeps pins off each other: crowded ones stand in a row, the others are pushed apart, and the lower ones are drawn in front.
/// </summary>
public sealed class PinSpacing
{
    public const float PinGap = 14f;

    const int PinSpacingPasses = 16, SpareSpots = 80;
    const float StackStep = 0.72f, StackJoin = 0.8f, StackRise = 0.35f, StackRiseCap = 0.4f;

    /// <summary>
    /// The share of its way back that a pin tries in each frame, or it would stay wherever it was once pushed. It goes only if that brings
    /// it nearer, or it would tremble in a crowd.
    /// </summary>
    const float Homing = 0.1f, LeastReturn = 1f;

    readonly List<PinPlace> pins = [], order = [], members = [];

    public void Add(PinPlace pin) => pins.Add(pin);

    /// <param name="edge">No pin is pushed out of it.</param>
    public void SpacePins(Rect edge)
    {
        StackCrowdedPins(edge);
        order.Clear();
        foreach (PinPlace pin in pins)
            if (pin.Shown) Insert(order, pin, static place => place.Rank);
        for (int i = 1; i < order.Count; i++)
        {
            PinPlace pin = order[i];
            Vector2 home = pin.Centre, stand = pin.Stand ?? home;
            if (!PushOut(pin, earlier: i)) continue;

            // Where others bar the way back, it passes between them as soon as that brings it much nearer.
            Vector2 anew = FindRoom(pin, home, edge, earlier: i);
            if (Vector2.Distance(anew, home) < Vector2.Distance(stand, home) - pin.Radius / 2f && !PushOut(pin, earlier: i)) continue;

            // Between two others a hair decides to which side it is pushed, and it would leap to and fro. So it begins where it stands.
            Vector2 staying = FindRoom(pin, stand, edge, earlier: i);
            Vector2 returning = FindRoom(pin, Vector2.Lerp(stand, home, Homing), edge, earlier: i);
            if (Vector2.Distance(returning, home) > Vector2.Distance(staying, home) - LeastReturn) pin.Centre = staying;
        }
    }

    public void SortPinDrawOrder(PinPlace? onTop)
    {
        onTop?.DrawHeight = float.MinValue;
        order.Clear();
        foreach (PinPlace pin in pins)
            if (pin.Shown) Insert(order, pin, static place => -place.DrawHeight);
        for (int i = 0; i < order.Count; i++)
            if (order[i].Rect.Node.SiblingIndex != i) order[i].Rect.Node.SiblingIndex = i;
    }

    /// <summary>How far the nearest pin's head is from a box; negative if it covers some of it.</summary>
    public float ClearanceOf(Rect box)
    {
        float clearance = float.MaxValue;
        foreach (PinPlace pin in order)
        {
            Vector2 centre = pin.Rest + pin.Offset;
            clearance = MathF.Min(clearance, Vector2.Distance(centre, Vector2.Clamp(centre, box.Min, box.Max)) - pin.Radius * StackStep);
        }
        return clearance;
    }

    Vector2 FindRoom(PinPlace pin, Vector2 start, Rect edge, int earlier)
    {
        Vector2 min = Vector2.Min(edge.Min, pin.Rest), max = Vector2.Max(edge.Max, pin.Rest);
        pin.Centre = Vector2.Clamp(start, min, max);
        for (int pass = 0; pass < PinSpacingPasses && PushOut(pin, earlier); pass++) pin.Centre = Vector2.Clamp(pin.Centre, min, max);

        // In a corner or between two others, pushing leads nowhere: look there, and then further and further round it.
        for (int spot = 0; spot < SpareSpots && IsCovered(pin, earlier); spot++)
            pin.Centre = Vector2.Clamp(start + Vector2.FromAngle(45f * spot) * pin.Radius * ((spot + 7) / 8), min, max);
        return pin.Centre;
    }

    static void Insert(List<PinPlace> sorted, PinPlace pin, Func<PinPlace, float> key)
    {
        int place = sorted.Count;
        while (place > 0 && key(sorted[place - 1]) > key(pin)) place--;
        sorted.Insert(place, pin);
    }

    static bool Stacks(PinPlace pin) => pin.Shown && !pin.OnEdge;

    void StackCrowdedPins(Rect edge)
    {
        foreach (PinPlace pin in pins) (pin.Row, pin.Centre, pin.DrawHeight) = (pin, pin.Rest, pin.Anchor.Y);
        foreach (PinPlace pin in pins)
        {
            if (!Stacks(pin)) continue;
            foreach (PinPlace other in pins)
                if (Stacks(other) && Vector2.Distance(pin.Rest, other.Rest) < (pin.Radius + other.Radius) * StackJoin)
                    Join(pin.Row, other.Row);
        }
        foreach (PinPlace head in pins)
        {
            if (!Stacks(head) || head.Row != head) continue;
            members.Clear();
            foreach (PinPlace pin in pins)
                if (pin.Row == head) Insert(members, pin, static place => place.Anchor.X);
            if (members.Count > 1) LayRow(edge);
        }
    }

    void Join(PinPlace row, PinPlace other)
    {
        if (row == other) return;
        foreach (PinPlace pin in pins)
            if (pin.Row == other) pin.Row = row;
    }

    void LayRow(Rect edge)
    {
        var (mean, anchorHeight, width) = (Vector2.Zero, 0f, 0f);
        float StepBefore(int i) => i == 0 ? 0f : (members[i - 1].Radius + members[i].Radius) * StackStep;
        for (int i = 0; i < members.Count; i++)
        {
            mean += members[i].Rest / members.Count;
            anchorHeight += members[i].Anchor.Y / members.Count;
            width += StepBefore(i);
        }
        float x = MathF.Max(edge.XMin, MathF.Min(mean.X - width / 2f, edge.XMax - width));
        for (int i = 0; i < members.Count; i++)
        {
            PinPlace pin = members[i];
            x += StepBefore(i);
            pin.Centre = new Vector2(x, mean.Y + Maths.ClampSigned((pin.Rest.Y - mean.Y) * StackRise, StackRiseCap * pin.Radius));
            pin.DrawHeight = anchorHeight - 0.001f * x;
        }
    }

    bool IsCovered(PinPlace pin, int earlier)
    {
        for (int i = 0; i < earlier; i++)
            if (Vector2.Distance(pin.Centre, order[i].Centre) < (pin.Radius + order[i].Radius) * StackStep - 0.1f) return true;
        return false;
    }

    bool PushOut(PinPlace pin, int earlier)
    {
        bool moved = false;
        for (int i = 0; i < earlier; i++)
        {
            PinPlace other = order[i];
            Vector2 apart = pin.Centre - other.Centre;

            // A row's own spacing holds, unless a third pin has pushed one of them into the other.
            float reach = other.Row == pin.Row ? (pin.Radius + other.Radius) * StackStep : pin.Radius + other.Radius + PinGap;
            if (apart.Length() >= reach - 0.01f) continue;
            if (apart.LengthSquared() <= 0.01f) apart = pin.Rest - other.Rest;
            (pin.Centre, moved) = (other.Centre + apart.NormalizedOr(Vector2.Right) * reach, true);
        }
        return moved;
    }
}
