/*
 * Supplies the three camera angles for a car on sale, the default view always first. Dealers share
 * one fixed list, while a listing's other two angles are drawn from its seed.
 */
namespace Vantor.Car.Preview;

/// <summary>The three photos of a car for sale: a dealer's are always the same, a private seller's are snapshots.</summary>
public static class ShopPhotoAngles
{
    public const float SideBandMin = 48f, SideBandMax = 96f, RearBandMin = 132f, RearBandMax = 208f;

    public static readonly IReadOnlyList<CarPreviewAngle> Dealer =
        [CarPreviewAngle.Default, Snapshot("dlr_side", 62f, 0f, 1f), Snapshot("dlr_rear", 152f, 0f, 1.02f)];

    public static IReadOnlyList<CarPreviewAngle> ForListing(int seed)
    {
        var random = new Random(seed);
        // One sign serves both snapshots: at -1, side yaws run from -48 to -96 and rear yaws from
        // -132 to -208. Draws happen in written order, so adding or moving one changes the photos
        // of existing seeds.
        float side = random.Next(2) == 1 ? -1f : 1f;
        return
        [
            CarPreviewAngle.Default,
            Snapshot("mkt_a", side * random.Range(SideBandMin, SideBandMax), random.Range(-5f, 2f), random.Range(1f, 1.07f)),
            Snapshot("mkt_b", side * random.Range(RearBandMin, RearBandMax), random.Range(5f, 11f), random.Range(1.08f, 1.18f)),
        ];
    }

    public static CarPreviewAngle Snapshot(string id, float yaw, float pitch, float distance) => new(id, yaw, pitch, distance);
}
