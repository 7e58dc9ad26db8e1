using Vantor.Bakery.People;

namespace Vantor.Bakery.Stickers;

/// <summary>Leaves a border of plain vinyl round a drawing, and lets the colours run on below what is cut away, so that no other shows at its edge.</summary>
static class CutEdge
{
    const float Drawn = 0.5f;

    public static void Apply(FigurePicture picture, float width, Vector3 color)
    {
        var nearest = Nearest(picture);
        var drawn = picture.Pixels.ToArray();
        for (int i = 0; i < drawn.Length; i++)
        {
            if (nearest[i] is not { } from) continue;
            float reach = Vector2.Distance(from, new(i % picture.Width, i / picture.Width));
            var (ink, cover) = (drawn[i].AsVector3(), drawn[i].W);
            Vector3 below = width > 0 ? color : drawn[(int)from.Y * picture.Width + (int)from.X].AsVector3();
            float edge = width > 0 ? Maths.Clamp01(width + 0.5f - reach) : 0;
            float alpha = cover + (1 - cover) * edge;
            picture.Pixels[i] = new(Vector3.Lerp(below, ink, alpha > 0 ? cover / alpha : 0), alpha);
        }
    }

    /// <summary>The drawn pixel that is nearest to each pixel, found by passing it on from neighbour to neighbour.</summary>
    static Vector2?[] Nearest(FigurePicture picture)
    {
        var (width, height) = (picture.Width, picture.Height);
        var nearest = new Vector2?[width * height];
        for (int i = 0; i < nearest.Length; i++)
            if (picture.Pixels[i].W >= Drawn) nearest[i] = new(i % width, i / width);
        for (int pass = 0; pass < 4; pass++)
        {
            int step = pass % 2 == 0 ? 1 : -1;
            for (int row = 0; row < height; row++)
                for (int column = 0; column < width; column++)
                {
                    int x = step > 0 ? column : width - 1 - column, y = step > 0 ? row : height - 1 - row;
                    Take(x, y, x - step, y);
                    Take(x, y, x, y - step);
                    Take(x, y, x - step, y - step);
                    Take(x, y, x + step, y - step);
                }
        }
        return nearest;

        void Take(int x, int y, int otherX, int otherY)
        {
            if (otherX < 0 || otherX >= width || otherY < 0 || otherY >= height || nearest[otherY * width + otherX] is not { } other) return;
            var here = new Vector2(x, y);
            if (nearest[y * width + x] is not { } mine || Vector2.DistanceSquared(here, other) < Vector2.DistanceSquared(here, mine))
                nearest[y * width + x] = other;
        }
    }
}
