using Vantor.Car.Look;

namespace Vantor.UI.Widgets;

/// <summary>The name and gap that float above a car after the finish.</summary>
public sealed class FinishTag : Component
{
    const float EndOfCar = 2.4f, SideOfCar = 0.95f, HeightAtEnd = 0.9f, DropBelowCar = 76f;

    [Authored] OpacityGroup group;
    [Authored] Text nameLabel, valueLabel;
    [Authored] Glow nameGlow;
    [Authored] Graphic caughtMark, pin;
    [Authored] float heightAboveCar = 1.35f, settledAlpha = 0.6f;

    Node target;
    float alpha = 1f, lift, tailHeight;

    public float Depth { get; private set; }
    public Vector2 Position { get => Node.Rect().Position; set => Node.Rect().Position = value; }
    public float Width => Node.Rect().Width;

    /// <summary>Its place at the near end of the car.</summary>
    public Vector2 Underneath { get; private set; }

    /// <summary>How far to the left and right its car reaches.</summary>
    public (float Left, float Right) Car { get; private set; }

    /// <summary>Which of the places beside, above and below the further tags it has; -1 for its own.</summary>
    public (int Column, int Row) Place { get; set; }

    public void Bind(Node? car, string? driverName, string? value, Color accent, bool valueInAccent, bool caught)
    {
        target = car!;
        lift = car.OrNull()?.Get<CarVisualStanceState>()?.BodyLift ?? 0f;
        tailHeight = MathF.Max(HeightAtEnd + lift, TailPartsHeight(car.OrNull()));
        nameLabel.Value = driverName ?? "";
        nameGlow.Color = accent.WithAlpha(nameGlow.Color.A);
        valueLabel.Node.Active = !string.IsNullOrEmpty(value);
        valueLabel.Value = value ?? "";
        valueLabel.Color = valueInAccent ? accent : Color.White;
        caughtMark.Node.Active = caught;
        pin.Color = accent;
        alpha = caught ? settledAlpha : 1f;
    }

    /// <returns>False, with the tag hidden, unless the car is in front of the camera. In a replay copies stand in for the cars.</returns>
    public bool Follow(Camera? view, UiRect container, float fade)
    {
        group.Alpha = 0f;
        if (target.OrNull() is not { IsActiveInTree: true } || !view.IsAlive() || container == null) return false;
        Vector3 seen = HighestSeen(view);
        Depth = seen.Z;
        if (Depth <= 0f) return false;

        Vector2 place = container.ScreenToLocal(seen.XY);
        float halfRange = (container.Width - Node.Rect().Width) / 2f;
        Position = halfRange > 0f ? place.WithX(Maths.ClampSigned(place.X, halfRange)) : place;
        Underneath = Position.WithY(container.ScreenToLocal(LowestSeen(view).XY).Y - DropBelowCar);
        Car = SidesSeen(view, container);
        group.Alpha = alpha * fade;
        return true;
    }

    // A wing may stand well above the roof, and pipes well above the wing.
    static float TailPartsHeight(Node? car)
    {
        var wing = car?.FindDescendant(SpoilerVisualApplicator.MountName)?.FindAllInChildren<MeshRenderer>().Where(part => part.IsRunning);
        var pipes = car?.FindInChildren<ExhaustTipSet>()?.TipAnchors;
        return (wing ?? []).Select(part => part.WorldBounds.Max.Y).Concat((pipes ?? []).Select(tip => tip.Position.Y))
            .Select(top => top - car!.Position.Y).DefaultIfEmpty().Max();
    }

    (float, float) SidesSeen(Camera view, UiRect container)
    {
        (float left, float right) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (float along in (ReadOnlySpan<float>)[-EndOfCar, EndOfCar])
            foreach (float aside in (ReadOnlySpan<float>)[-SideOfCar, SideOfCar])
            {
                Vector3 corner = view.WorldToScreen(target.Position + target.Forward * along + target.Right * aside);
                float x = container.ScreenToLocal(corner.XY).X;
                (left, right) = (MathF.Min(left, x), MathF.Max(right, x));
            }
        return (left, right);
    }

    // Seen from high up, the far end of the car lies above its roof, and the name would stand on the car.
    Vector3 HighestSeen(Camera view)
    {
        Vector3 roof = view.WorldToScreen(target.Position + Vector3.Up * (heightAboveCar + lift));
        foreach (var (along, height) in (ReadOnlySpan<(float, float)>)[(-EndOfCar, tailHeight), (EndOfCar, HeightAtEnd + lift)])
        {
            Vector3 end = view.WorldToScreen(target.Position + target.Forward * along + Vector3.Up * height);
            if (end.Z > 0f) roof.Y = MathF.Max(roof.Y, end.Y);
        }
        return roof;
    }

    Vector3 LowestSeen(Camera view)
    {
        Vector3 tail = view.WorldToScreen(target.Position - target.Forward * EndOfCar);
        Vector3 nose = view.WorldToScreen(target.Position + target.Forward * EndOfCar);
        return nose.Y < tail.Y ? nose : tail;
    }
}
