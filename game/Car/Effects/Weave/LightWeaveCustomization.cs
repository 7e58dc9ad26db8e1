using Vantor.Car.Effects;

namespace Vantor.Car;

/// <summary>The animation and colour that play on the lamps of one end of a car.</summary>
public readonly struct LightWeaveSelection(string? animationId, string? colorId)
{
    public const string StockId = "stock";

    public static LightWeaveSelection Stock => default;

    public string AnimationId { get => field ?? ""; } = animationId == StockId ? "" : animationId;

    /// <summary>Empty for the end's usual colour.</summary>
    public string ColorId { get => field ?? ""; } = colorId;

    public bool IsStock => AnimationId.Length == 0;

    public bool SameAs(LightWeaveSelection other) => AnimationId == other.AnimationId && (IsStock || ColorId == other.ColorId);
}

/// <summary>The lamp animations of both ends of a car.</summary>
public readonly record struct LightWeaveCustomization(LightWeaveSelection Front, LightWeaveSelection Rear)
{
    public static LightWeaveCustomization Stock => default;

    public bool IsStock => Front.IsStock && Rear.IsStock;

    public bool SameAs(LightWeaveCustomization other) => Front.SameAs(other.Front) && Rear.SameAs(other.Rear);

    public LightWeaveSelection For(CarLightLocation end) => end == CarLightLocation.Front ? Front : Rear;

    public LightWeaveCustomization With(CarLightLocation end, LightWeaveSelection selection) =>
        end == CarLightLocation.Front ? this with { Front = selection } : this with { Rear = selection };
}
