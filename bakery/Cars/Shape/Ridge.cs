namespace Vantor.Bakery.Cars;

/// <summary>A raised or sunken middle of the bonnet or boot, between a line and its mirror image, fading out at both ends.</summary>
public sealed class Ridge
{
    readonly double frontX, frontZ, backX, backZ, height;
    readonly double[] fade;

    public Ridge(CarStatement statement)
    {
        if (statement.Points() is not [var front, var back]) throw statement.Error("a ridge needs two points");
        frontX = front[0];
        frontZ = front[1];
        backX = back[0];
        backZ = back[1];
        Width = statement.Number("width", .04);
        height = statement.Number("high", .015);
        fade = statement.Numbers("fade", .4, .1);
        IsCreased = !statement.Has("soft");
    }

    public double Width { get; }
    public bool IsCreased { get; }

    public bool Spans(Point place) => place.Z < frontZ + .05 && place.Z > backZ - .05;

    /// <summary>How far inside the ridge's foot a place lies.</summary>
    public double Depth(Point place) => double.Lerp(backX, frontX, (place.Z - backZ) / (frontZ - backZ)) - place.X;

    public double Rise(Point place)
    {
        if (!Spans(place)) return 0;
        double across = IsCreased ? Math.Clamp(Depth(place) / Width, 0, 1) : Profile.Step(0, Width, Depth(place));
        return height * across * Profile.Step(frontZ, frontZ - fade[0], place.Z) * Profile.Step(backZ, backZ + fade[1], place.Z);
    }
}
