/*
 * Paints houses and trees row by row, or with lights set just the lit windows. Town picks places,
 * kinds and colours by chance and hands each building to House; TownGreen lays woods behind the
 * rows, then over their feet. The two pictures match as long as their motifs share seed, size and
 * leafy, and both runs draw the same chance values in the same order. So no draw may hang on
 * lights, and TownGreen, which the night picture skips, makes none.
 */
namespace Vantor.Bakery.Painting;

// A town on its hillside, seen from across a valley. Unlike the plants it has colours of its own, and a second picture of its lights.
public sealed partial class MotifPainter
{
    static readonly Color[] TownWalls = [Color.Parse("#F3E9D2"), Color.Parse("#E4D3B4"), Color.Parse("#A87654"), Color.Parse("#D9DEE0")];
    static readonly Color[] TownRoofs = [Color.Parse("#4C6082"), Color.Parse("#C9552F"), Color.Parse("#3F8A78"), Color.Parse("#5A5560"), Color.Parse("#D0A860")];
    static readonly Color TownTrees = Color.Parse("#4F8550"), TownWindow = Color.Parse("#7FA0B4");

    /// <summary>
    /// A Dab's side runs from -1 to 1, so red is stretched to that range: 0.5 at full light becomes
    /// 0, black -1. Green and blue go in unstretched.
    /// </summary>
    static Dab Coloured(Color colour, float light = 1f) => new(colour.R * light * 2f - 1f, colour.G * light, colour.B * light);

    /// <param name="lights">Paints only what shines at night, in the same places.</param>
    void Town(Rect frame, bool lights)
    {
        const int rows = 6, kinds = 12, trees = 2;
        bool village = motif.leafy > 0f;
        if (!lights) TownGreen(frame, 0.46f);
        for (int row = 0; row < rows; row++)
        {
            // From the back row at the top to the lowest, which is the broadest.
            float t = row / (rows - 1f), up = Maths.Lerp(0.72f, 0.3f, t), reach = Maths.Lerp(0.45f, 0.8f, t), size = Maths.Lerp(0.085f, 0.115f, t);
            for (float across = -reach + Between(0f, 0.03f); across < reach;)
            {
                float width = frame.Height * size * Between(1f, 1.9f), slope = 0.1f * across * across + 0.03f * MathF.Sin(across * 9f + row);
                var foot = At(frame, across, up - slope);
                // Towns leave out the last roof colour, which only villages use, so the order of
                // TownRoofs matters.
                int kind = chance.Range(0, kinds), wall = chance.Range(0, TownWalls.Length), roof = chance.Range(0, TownRoofs.Length - (village ? 0 : 1));
                float height = frame.Height * size * (village ? Between(0.5f, 0.7f) : kind == 0 ? 2.4f : kind < 3 ? 1.5f : Between(0.7f, 1f));
                // With leafy 0, kinds 0 to 9 are houses and 2 in 12 are trees; with 0.5, kinds 0
                // to 4 are houses and 7 in 12 are trees.
                if (kind < (kinds - trees) * (1f - motif.leafy))
                    House(foot, width, height, TownWalls[wall], TownRoofs[roof], flat: !village && kind < 2, lights);
                else if (!lights) canvas.Oval(foot + Vector2.Up * width * 0.25f, new Vector2(width * 0.55f, width * 0.5f), Coloured(TownTrees, 0.8f));
                // A frame is 2 wide in these units, hence the doubling. The gap is at most a
                // quarter of the house.
                across += 2f * width / frame.Width * Between(1f, 1.25f);
            }
        }
        if (!lights) TownGreen(frame, 0f);
    }

    /// <summary>A wooded slope, highest in the middle. Below it ends in crowns, too: from elsewhere the land may lie lower than its foot.</summary>
    void TownGreen(Rect frame, float height)
    {
        // Must share no factor with the 37 below, or some crowns would be painted repeatedly and
        // others not at all.
        const int crowns = 90;
        for (int n = 0; n < crowns; n++)
        {
            // In no order, or they would lie on one another like tiles.
            int i = n * 37 % crowns;
            float across = 2f * i / (crowns - 1f) - 1f, top = height * (1.35f - 0.75f * across * across) * (0.9f + 0.12f * MathF.Sin(i * 1.7f));
            float foot = 0.11f + 0.05f * Maths.Repeat(i * 0.618f, 1f);
            // With height 0 the top falls back to the foot, which leaves a low band of crowns.
            Vector2 crown = At(frame, across * 0.83f, MathF.Max(top, foot)), root = At(frame, across * 0.83f, foot);
            Vector2 radii = new Vector2(1.3f, 1f) * frame.Height * 0.085f, side = Vector2.Right * radii.X;
            var dab = Coloured(TownTrees, 0.72f + 0.16f * (i % 3));
            canvas.Oval(crown, radii, dab);
            canvas.Oval(root, radii, dab);
            canvas.Fill([crown - side, crown + side, root + side, root - side], dab);
        }
    }

    void House(Vector2 foot, float width, float height, Color wall, Color roof, bool flat, bool lights)
    {
        float eaves = flat ? 0f : width * 0.1f, ridge = flat ? height * 0.08f : MathF.Min(width * 0.42f, height * 0.9f);
        Vector2 side = Vector2.Right * width / 2f, top = foot + Vector2.Up * height;
        if (!lights)
        {
            // The walls reach below the foot, so that a sloping row shows no gap under them.
            Vector2 deep = Vector2.Down * height * 0.4f, shaded = Vector2.Right * width * 0.3f;
            canvas.Fill([foot - side + deep, foot + side + deep, top + side, top - side], Coloured(wall));
            canvas.Fill([foot + side - shaded + deep, foot + side + deep, top + side, top + side - shaded], Coloured(wall, 0.78f));
            Vector2 over = side + Vector2.Right * eaves, high = top + Vector2.Up * ridge;
            canvas.Fill([top - over, top + over, high + side * (flat ? 1f : 0.55f), high - side * (flat ? 1f : 0.55f)], Coloured(roof));
        }
        // A house 30 wide and 20 high gets 4 columns and 2 storeys.
        int columns = Math.Max(2, (int)(width / 7f)), storeys = Math.Max(1, (int)(height / 9f));
        for (int i = 0; i < columns * storeys; i++)
        {
            var pane = foot + new Vector2(((i % columns + 0.5f) / columns - 0.5f) * width * 0.86f, (i / columns + 0.55f) / storeys * height);
            // Drawn for the day picture too, where it goes unused: without it every later house
            // would shift.
            bool lit = chance.Next01() < 0.55f;
            if (!lights) canvas.Oval(pane, new Vector2(1.3f, 1.7f), Coloured(TownWindow, 0.8f));
            else if (lit) canvas.Oval(pane, new Vector2(1.7f, 2f), Coloured(Color.White));
        }
    }
}
