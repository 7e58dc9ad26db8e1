namespace Vantor.Bakery.People;

/// <summary>
/// The gesture. A figure is written upright; then chest and hips are each turned and pushed, and the waist blends the two.
/// Everything above the chest, the head included, moves as one rigid thing.
/// </summary>
sealed class Gesture(Vector2 neck, float chestTurn, float chestPush, float hipTurn, float hipPush)
{
    public static readonly Gesture Upright = new(default, 0, 0, 0, 0);

    readonly Matrix3x2 chest = Move(neck + new Vector2(0, 150), chestTurn, chestPush);
    readonly Matrix3x2 hips = Move(neck + new Vector2(0, 450), hipTurn, hipPush);

    static Matrix3x2 Move(Vector2 pivot, float degrees, float push) =>
        Matrix3x2.CreateRotation(float.DegreesToRadians(degrees), pivot) * Matrix3x2.CreateTranslation(push, 0);

    public Matrix3x2 At(Vector2 onPage)
    {
        float u = Math.Clamp((onPage.Y - neck.Y - 60) / 400, 0, 1);
        return Matrix3x2.Lerp(chest, hips, u * u * (3 - 2 * u));
    }

    public Vector2 Bend(Vector2 onPage) => Vector2.Transform(onPage, At(onPage));
}
