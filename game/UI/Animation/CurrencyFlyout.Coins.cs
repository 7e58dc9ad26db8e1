/*
 * Places each coin of a shower and moves it from frame to frame. Launch fixes a coin's whole route
 * in advance, and Animate turns the coin's age into a position, a scale and a cell of the spin
 * sheet. Scatter covers the spring outwards and Fly the curve to the wallet. Both write the
 * position themselves and hand the scale back to Animate.
 */
namespace Vantor.UI.Animation;

public sealed partial class CurrencyFlyout
{
    // Shares of the flight at which a coin counts as arrived, and from which it vanishes.
    const float ContactPoint = 0.78f, VanishPoint = 0.9f;
    const float PopShare = 0.58f, PopScale = 1.16f, PopOvershoot = 1.35f, AngleJitter = 0.22f;

    [Authored] int spinSheetColumns = 8, spinSheetRows = 6;
    [Authored] float spinFramesPerSecond = 45f;
    [Authored] Vector2 scatterDistance = new(105f, 205f);
    [Authored] float pathLift = 150f, pathSideVariation = 90f, arrivalGrowScale = 1.22f;

    /// <summary>
    /// At least one by one, so that neither the cell size nor the frame arithmetic divides by zero.
    /// </summary>
    Int2 Sheet => new(Math.Max(spinSheetColumns, 1), Math.Max(spinSheetRows, 1));

    CoinMotion Launch(RawImage image, int index, int count, Vector2 start, Vector2 destination)
    {
        // Coins share the circle evenly, each off by up to 0.22 of a step. With 10 coins a step is
        // 36 degrees and the jitter under 8, so neighbours never swap places.
        float angle = 360f / count * (index + Chance.Range(-AngleJitter, AngleJitter));
        var scattered = start + Vector2.FromAngle(angle) * Maths.Lerp(scatterDistance.X, scatterDistance.Y, Chance.Value);
        var side = (destination - scattered).Normalized().Perpendicular * Chance.Range(-pathSideVariation, pathSideVariation);
        // The curve is only pulled towards this point: halfway along it has half the offset, so a
        // lift of 150 raises the path by 75.
        var control = (scattered + destination) / 2f + Vector2.Up * pathLift + side;
        return new CoinMotion(image, coinStaggerSeconds * index, start, scattered, control, destination)
        {
            FrameOffset = Chance.Range(0, Sheet.X * Sheet.Y),
            FrameDirection = Chance.Roll(0.5f) ? 1 : -1,
        };
    }

    void Animate(CoinMotion coin, float age)
    {
        // A coin whose turn has not come keeps the zero scale that Coin gave it, and so stays out
        // of sight.
        if (age < 0f) return;
        float scale = age < scatterSeconds
            ? Scatter(coin, age / scatterSeconds)
            : Fly(coin, Maths.Clamp01((age - scatterSeconds) / travelSeconds));
        coin.Image.Node.LocalScale = new Vector3(scale, scale, 1f);

        int frame = Maths.Wrap(coin.FrameOffset + coin.FrameDirection * Maths.FloorToInt(spinFramesPerSecond * age), Sheet.X * Sheet.Y);
        var cell = Vector2.One / (Vector2)Sheet;
        // Frames run along a row from the left, while the rect's rows are numbered the other way.
        // On a sheet of 8 by 6, frame 0 is column 0, row 5, and frame 10 is column 2, row 4.
        coin.Image.UvRect = new Rect(new Vector2(frame % Sheet.X, Sheet.Y - 1 - frame / Sheet.X) * cell, cell);
    }

    static float Scatter(CoinMotion coin, float share)
    {
        coin.Image.Rect.LocalPosition = Vector2.Lerp(coin.Start, coin.Scattered, Easing.OutCubic(share));
        // Both branches give PopScale at PopShare, so the size does not jump where they meet.
        return share < PopShare
            ? PopScale * Easing.OutBack(share / PopShare, PopOvershoot)
            : Maths.Remap(share, PopShare, 1f, PopScale, 1f);
    }

    float Fly(CoinMotion coin, float share)
    {
        float along = Maths.SmoothStep(share), vanished = Maths.InverseLerp(VanishPoint, 1f, share);
        Vector2 leaving = Vector2.Lerp(coin.Scattered, coin.Control, along), arriving = Vector2.Lerp(coin.Control, coin.Destination, along);
        // Blending the two blends makes a quadratic curve from Scattered to Destination, bent
        // towards Control.
        coin.Image.Rect.LocalPosition = Vector2.Lerp(leaving, arriving, along);
        coin.Image.Alpha = 1f - vanished;
        // Grows from contact to the vanishing point, then shrinks to nothing. At a share of 0.95
        // the scale is 1.22 times 0.5, or 0.61.
        return Maths.Lerp(1f, arrivalGrowScale, Maths.InverseLerp(ContactPoint, VanishPoint, share)) * (1f - vanished);
    }

    sealed record CoinMotion(RawImage Image, float Delay, Vector2 Start, Vector2 Scattered, Vector2 Control, Vector2 Destination)
    {
        public int FrameOffset, FrameDirection;
    }
}
