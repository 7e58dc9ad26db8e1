/*
 * Finds the largest whole-number scale and the most central place at which every cell the
 * animation ever lights falls on a usable lattice cell. Fit tries scales from large to small, and
 * at each one moves outwards from the view centre. For an animation with motion it then measures
 * how far the picture can slide either way, which Travel later turns into cells for each tick. It
 * keeps no state, and its flips must match those used for drawing.
 */
namespace Vantor.Car.Effects;

/// <summary>Where an animation lies on a lens and how far it can slide, in cells of the lattice. At scale 0 it does not fit.</summary>
public readonly record struct LightWeaveFit(int scale, int baseCellX, int baseCellY, int minTravel, int maxTravel);

/// <summary>
/// Places an animation on a lens, as large as it goes and as near the middle. Its canvas has y upwards, like the lattice.
/// </summary>
public static class LightWeaveFitter
{
    public const int VerticalSlide = 2;

    const float FullMotion = 127;

    public static LightWeaveFit Fit(LightWeaveBitAnimation animation, LightWeaveSurface surface, int maxScale, bool flipX, bool flipY)
    {
        // Stops here if nothing is lit, so the box below has a size of at least 1 and Room has
        // cells that can stop it.
        if (animation == null || surface is not { IsValid: true } || LitCells(animation, flipX, flipY) is not [_, ..] lit) return default;
        var min = new Int2(lit.Min(cell => cell.X), lit.Min(cell => cell.Y));
        int width = lit.Max(cell => cell.X) - min.X + 1, height = lit.Max(cell => cell.Y) - min.Y + 1;
        // Only the box of lit cells has to fit, not the canvas: a 10x6 box on a 32x14 lattice
        // starts at min(3, 2) = 2.
        for (int scale = Math.Min(maxScale, Math.Min(surface.columns / width, surface.rows / height)); scale >= 1; scale--)
        {
            int spareX = surface.columns - scale * width, spareY = surface.rows - scale * height;
            // The box is centred and kept on the lattice, then its margin is taken off to get the
            // canvas corner, which may be negative. With 32 columns, scale 2, width 10, centre 16
            // and min.X 3: 16 - 10 = 6, less 6 is 0.
            int centredX = Math.Clamp(Maths.RoundToInt(surface.viewCentre.X - scale * width / 2f), 0, spareX) - scale * min.X;
            int centredY = Math.Clamp(Maths.RoundToInt(surface.viewCentre.Y - scale * height / 2f), 0, spareY) - scale * min.Y;
            foreach (int y in Outwards(centredY, VerticalSlide, firstWay: 1))
            {
                foreach (int x in Outwards(centredX, spareX, firstWay: -1))
                {
                    if (!Fits(lit, surface, scale, x, y)) continue;
                    return animation.HasMotion
                        ? new LightWeaveFit(scale, x, y, Room(lit, surface, scale, x, y, way: -1), Room(lit, surface, scale, x, y, way: 1))
                        : new LightWeaveFit(scale, x, y, 0, 0);
                }
            }
        }
        return default;
    }

    public static bool Fits(
        LightWeaveBitAnimation animation, LightWeaveSurface surface, bool flipX, bool flipY, int scale, int baseX, int baseY) =>
        Fits(LitCells(animation, flipX, flipY), surface, scale, baseX, baseY);

    /// <summary>Whether any keyframe lights the cell.</summary>
    public static bool CanvasBit(LightWeaveBitAnimation animation, int x, int y, bool flipX, bool flipY) =>
        animation.UnionBit(flipX ? animation.Width - 1 - x : x, flipY ? y : animation.Height - 1 - y);

    /// <summary>
    /// Motion is a share of the room on its side: -64 with a minTravel of -6 gives -3. The cap
    /// keeps -128 within the room.
    /// </summary>
    public static int Travel(LightWeaveFit fit, int motion) =>
        Maths.RoundToInt(Math.Min(Math.Abs(motion) / FullMotion, 1) * (motion < 0 ? fit.minTravel : fit.maxTravel));

    static Int2[] LitCells(LightWeaveBitAnimation animation, bool flipX, bool flipY) =>
    [
        .. Enumerable.Range(0, animation.Width * animation.Height).Select(i => new Int2(i % animation.Width, i / animation.Width))
            .Where(cell => CanvasBit(animation, cell.X, cell.Y, flipX, flipY)),
    ];

    /// <summary>
    /// Middle 5, reach 2 and first way -1 give 5, 4, 6, 3, 7; reach 0 gives the middle alone.
    /// </summary>
    static IEnumerable<int> Outwards(int middle, int reach, int firstWay) =>
        Enumerable.Range(1, reach).SelectMany(step => new[] { middle + step * firstWay, middle - step * firstWay }).Prepend(middle);

    /// <summary>
    /// Steps until the picture no longer fits, so it cannot jump over a gap. The result is zero or
    /// has the sign of way.
    /// </summary>
    static int Room(Int2[] lit, LightWeaveSurface surface, int scale, int x, int y, int way)
    {
        int travel = 0;
        while (Fits(lit, surface, scale, x + travel + way, y)) travel += way;
        return travel;
    }

    static bool Fits(Int2[] lit, LightWeaveSurface surface, int scale, int baseX, int baseY)
    {
        foreach (Int2 cell in lit)
        {
            // Each lit cell covers a block of scale by scale: at scale 2 and base 0, cell (3, 1)
            // needs columns 6 and 7 in rows 2 and 3.
            for (int i = 0; i < scale * scale; i++)
            {
                if (!surface.IsUsableCell(baseX + scale * cell.X + i % scale, baseY + scale * cell.Y + i / scale)) return false;
            }
        }
        return true;
    }
}
