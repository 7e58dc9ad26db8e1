namespace Vantor.Bakery.Painting;

// Broadleaf trees, bushes and rocks, and the groves and forest edges that are made of many trees.
public sealed partial class MotifPainter
{
    void Broadleaf(Rect frame, float trunk, int clumps, float leaf)
    {
        float girth = frame.Width * 0.026f, lean = Shake(0.08f), lopsided = Shake(0.18f);
        var fork = At(frame, lean, trunk + motif.stem);
        Trunk(At(frame, 0f, 0f), fork, girth, girth * 0.75f);
        for (int scar = 0; scar < motif.scars; scar++)
        {
            // Each begins at the other side than the one below it, and reaches more or less far across.
            float side = scar % 2 == 0 ? girth : -girth, width = side * (0.7f + Maths.Repeat(scar * 0.618f, 1f));
            var edge = Vector2.Lerp(At(frame, 0f, 0f), fork, (scar + 0.5f) / motif.scars) + Vector2.Right * side;
            canvas.Limb(edge, edge - Vector2.Right * width, girth * 0.42f, girth * 0.1f, new Dab(0f, Shaded, 1f));
        }

        // Places in the crown, from -1 to 1: a dome, flatter below than above.
        Vector2[] places = [.. Enumerable.Range(0, clumps).Select(i => Spread(i, clumps))
            .Select(place =>
                new Vector2(place.X * (0.92f - 0.2f * place.Y) + lopsided * place.Y * place.Y, place.Y) * Between(0.9f, 1.04f))];
        var crown = new Vector2(frame.Width / 2f, frame.Height * (1f - trunk) / 2f);
        Vector2 Centre(Vector2 place) => At(frame, 0f, (1f + trunk) / 2f) + place * crown * 0.7f;

        // They rise steeply into the crown: one that reached far out would end like a cut plank before the next tree.
        foreach (var place in places.Where((_, i) => i % 3 == 0))
            Trunk(fork - Vector2.Up * girth, Centre(place * new Vector2(0.36f, 1f)), girth * 0.6f, 0f);
        Clump(Centre(Vector2.Zero), crown * 0.52f, frame.Height * leaf, new Dab(0f, -0.2f));
        foreach (var place in places.OrderByDescending(place => place.Length() - 0.6f * place.Y))
        {
            var radii = new Vector2(crown.X, Math.Min(crown.Y, crown.X) * 0.72f) * Between(0.95f, 1.35f) / MathF.Sqrt(clumps);
            Clump(Centre(place), radii, frame.Height * leaf, new Dab(place.X, 0.44f + 0.16f * place.Y));
        }
    }

    /// <summary>
    /// A cushion of single leaves, each lit by its place in the cushion and the cushion's place in the tree. Wherever a shader cuts
    /// between two tones, the cut then runs along leaves.
    /// </summary>
    void Clump(Vector2 centre, Vector2 radii, float leafLength, Dab place, float slimness = 0.62f)
    {
        canvas.Oval(centre - Vector2.Up * radii.Y * 0.12f, radii * 0.8f, new Dab(place.Side * 0.5f, Shaded));
        int leaves = Math.Max(12, (int)(radii.X * radii.Y * 11f / (leafLength * leafLength * slimness)));
        foreach (var spot in Enumerable.Range(0, leaves).Select(i => Spread(i, leaves)).OrderBy(spot => spot.Y).ToArray())
        {
            var heading = (spot * new Vector2(1f, 0.7f) + chance.InsideCircle() * 0.7f - Vector2.Up * 0.35f).NormalizedOr(Vector2.Down);
            var middle = centre + spot * radii * 0.92f;
            var half = heading * leafLength * Between(0.4f, 0.62f);
            var dab = new Dab(place.Side * 0.62f + spot.X * 0.42f, place.Open + spot.Y * 0.34f + Shake(0.045f));
            canvas.Leaf(middle - half, middle + half, slimness, dab);
        }
    }

    void Bush(Rect frame)
    {
        var mound = Enumerable.Range(0, motif.parts).Select(i => Spread(i, motif.parts)).Select(spot => spot with { Y = Math.Abs(spot.Y) });
        foreach (var place in mound.OrderByDescending(place => place.Y).ToArray())
        {
            var radii = new Vector2(frame.Width * 0.15f, frame.Height * 0.22f) * Between(0.8f, 1.1f);
            var centre = At(frame, place.X * 0.62f, 0.21f + place.Y * 0.49f);
            Clump(centre, radii, frame.Height * motif.leaf, new Dab(place.X, 0.16f + 0.24f * place.Y + Shake(0.1f)));
        }
    }

    /// <summary>Leaning blocks, the tall ones behind, each with two walls and a top.</summary>
    void Rock(Rect frame)
    {
        float dip = Shake(0.12f);
        for (int block = 0; block < motif.parts; block++)
        {
            float share = (float)block / motif.parts, top = (0.9f - 0.72f * share) * Between(0.85f, 1f);
            float half = Between(0.2f, 0.36f) * (1.1f - 0.4f * share);
            float middle = Shake(0.92f - half) * Math.Min(1f, 0.2f + 2f * share), edge = middle + Shake(half * 0.5f);
            Vector2 left = At(frame, middle - half * 0.75f, top * Between(0.72f, 0.9f) - dip * half);
            Vector2 peak = At(frame, middle + Shake(half * 0.4f), top);
            Vector2 right = At(frame, middle + half * 0.75f, top * Between(0.72f, 0.9f) + dip * half);
            Vector2 nose = At(frame, edge, top * Between(0.6f, 0.75f));

            // Their feet are ragged. On a cliff they show, and a level edge would float there like a shelf.
            float rag = 0.05f + 0.1f * Maths.Repeat(block * 0.618f, 1f);
            Vector2 foot = At(frame, edge + dip, rag - 0.05f);
            canvas.Fill([At(frame, middle - half, rag), left, nose, foot], new Dab(-0.75f + Shake(0.2f), Between(0.3f, 0.5f), 1f));
            canvas.Fill([foot, nose, right, At(frame, middle + half, 0.2f - rag)], new Dab(0.75f + Shake(0.2f), Between(0.3f, 0.5f), 1f));
            canvas.Fill([left, peak, right, nose], new Dab(0f, 0.72f, 1f));
            canvas.Limb(Vector2.Lerp(left, nose, 0.5f), Vector2.Lerp(left, foot, 0.6f), frame.Width * 0.006f, 0f, new Dab(0f, 0f, 1f));

            // Moss and grass sit on the ledges: bare, a lit boulder would be a scrap of white paper among the leaves.
            for (int ledge = 0; ledge < 4; ledge++)
            {
                var spot = Vector2.Lerp(ledge < 2 ? left : right, peak, Between(0f, 0.9f)) - Vector2.Up * frame.Height * 0.02f;
                var radii = new Vector2(half * Between(0.1f, 0.2f) * frame.Width, frame.Height * Between(0.03f, 0.06f));
                Clump(spot, radii, frame.Height * 0.045f, new Dab(0f, Between(0.45f, 0.7f)));
            }
        }
        for (int tuft = 0; tuft < motif.parts; tuft++)
            Clump(At(frame, Shake(0.75f), 0.12f), frame.Size * Between(0.05f, 0.09f), frame.Height * 0.05f, new Dab(0f, 0.5f));
    }

    /// <summary>Several trees on one card, for far slopes.</summary>
    void Grove(Rect frame)
    {
        for (int tree = 0; tree < motif.parts; tree++)
        {
            float behind = 1f - (float)tree / motif.parts, across = Maths.Repeat(tree * 0.618f + 0.5f, 1f) * 2f - 1f;
            float height = frame.Height * Between(0.6f, 0.7f), rise = frame.Height * 0.3f * behind * (1f - 0.6f * across * across);
            SmallTree(new Vector2(frame.Center.X + across * (frame.Width / 2f - height * 0.4f), rise), height);
        }
    }

    /// <summary>Rows of trees that repeat from side to side, the farthest first, closed below so that nothing shows through.</summary>
    void ForestEdge()
    {
        const int Rows = 3;
        var shade = new Dab(0f, Shaded);
        canvas.Fill([Vector2.Zero, new(0f, canvas.Height * 0.3f), new(canvas.Width, canvas.Height * 0.3f), new(canvas.Width, 0f)], shade);
        // Between the trees it ends in the tips of those further in.
        for (int tip = 0, tips = 4 * motif.parts; tip < tips; tip++)
        {
            var foot = new Vector2((float)tip / tips * canvas.Width, canvas.Height * 0.2f);
            ShadedFir(foot, canvas.Height * (0.2f + 0.24f * Maths.Repeat(tip * 0.618f, 1f)), shade);
        }
        for (int row = 0; row < Rows; row++)
        {
            for (int tree = 0; tree < motif.parts; tree++)
            {
                var foot = new Vector2((tree + Between(0f, 0.8f)) / motif.parts * canvas.Width, canvas.Height * (0.2f - 0.13f * row));
                SmallTree(foot, canvas.Height * Between(0.56f, 0.78f));
            }
        }
    }

    /// <summary>Only the outline of its drooping skirts.</summary>
    void ShadedFir(Vector2 foot, float height, Dab shade)
    {
        const int Skirts = 8;
        float step = height / Skirts;
        for (int skirt = 0; skirt < Skirts; skirt++)
        {
            Vector2 hem = foot + Vector2.Up * step * skirt, reach = Vector2.Right * step * (0.33f * (Skirts - skirt) + 0.2f);
            Vector2 low = hem - Vector2.Up * step * 0.3f;
            canvas.Fill([hem + Vector2.Up * step * 1.5f, low + reach, hem, low - reach], shade);
        }
    }

    void SmallTree(Vector2 foot, float height)
    {
        bool leafy = chance.Next01() < motif.leafy;
        var size = leafy ? new Vector2(0.8f, 0.85f) * height : new Vector2(Between(0.42f, 0.52f), 1f) * height;
        var frame = new Rect(foot - Vector2.Right * size.X / 2f, size);
        if (leafy) Broadleaf(frame, 0.04f, 9, 0.075f);
        else Conifer(frame, 0.03f, 7);
    }
}
