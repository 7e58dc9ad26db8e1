namespace Vantor.Bakery.Painting;

// Clouds: heaps of fair weather, the streaks of evening, the banks of rain.
public sealed partial class MotifPainter
{
    /// <summary>Billows from the top and back to the foot and front, on a flat base that frays into wisps.</summary>
    void Cumulus(Rect frame)
    {
        float floor = frame.Height * 0.07f, summit = Shake(0.42f), shoulder = summit + Maths.Sign(-summit) * Between(0.35f, 0.5f);
        float Skyline(float across) =>
            Math.Max(Math.Max(Hump(across - summit, 0.36f), 0.6f * Hump(across - shoulder, 0.3f)), 0.3f * Hump(across, 0.85f));

        List<(Vector2 Centre, float Radius, Dab Place)> billows = [];
        for (int i = 0; i < motif.parts; i++)
        {
            float across = i < 4 ? summit + Shake(0.1f) : Maths.Repeat(i * 0.618f, 1f) * 1.64f - 0.82f, top = Skyline(across);
            float radius = frame.Height * (0.045f + 0.115f * top) * Between(0.75f, 1.15f);
            float up = top * (i < 4 ? 1f - 0.22f * i : 1f - MathF.Pow(chance.Next01(), 1.3f));
            var centre = new Vector2(At(frame, across, 0f).X, floor + radius * 0.3f + up * (frame.Height * 0.7f - floor));
            billows.Add((centre, radius, new Dab(Maths.ClampSigned((across - summit) * 1.6f), 0.36f + 0.3f * MathF.Sqrt(up))));
        }
        FillBelow(frame, floor, across => 0.8f * Skyline(across));
        foreach (var (centre, radius, place) in billows.OrderByDescending(billow => billow.Centre.Y)) Billow(centre, radius, place, floor);
        for (int wisp = 0; wisp < 9; wisp++)
        {
            var centre = new Vector2(At(frame, Shake(0.62f), 0f).X, floor * Between(0.45f, 1.5f));
            Wisp(centre, new Vector2(frame.Width * Between(0.1f, 0.18f), floor * Between(0.25f, 0.5f)), new Dab(0f, Between(0.2f, 0.5f)));
        }
        canvas.SettleTones(smallest: motif.height * motif.height / 50);
    }

    /// <summary>The dim body behind the billows, round at both ends: without it a cloud would stand on them like a bridge.</summary>
    void FillBelow(Rect frame, float floor, Func<float, float> skyline)
    {
        const int Steps = 24;
        var outline = new Vector2[Steps + 2];
        for (int i = 0; i < Steps; i++)
        {
            float along = 2f * i / (Steps - 1) - 1f, across = 0.78f * along, round = MathF.Sqrt(1f - MathF.Pow(along, 4f));
            outline[i] = new Vector2(At(frame, across, 0f).X, floor + round * skyline(across) * (frame.Height * 0.7f - floor));
        }
        (outline[Steps], outline[Steps + 1]) = (new Vector2(At(frame, 0.78f, 0f).X, floor), new Vector2(At(frame, -0.78f, 0f).X, floor));
        canvas.Fill(outline, new Dab(0f, 0.38f));
    }

    static float Hump(float from, float halfWidth) => MathF.Exp(-Maths.Square(from / halfWidth));

    /// <summary>A ball of puffs, the dim ones first: every edge of tone then bulges from the light into the shade.</summary>
    void Billow(Vector2 centre, float radius, Dab place, float floor)
    {
        const int Puffs = 70;
        const float Groups = 1.2f;
        foreach (var spot in Enumerable.Range(0, Puffs).Select(i => Spread(i, Puffs)).OrderBy(spot => spot.Y).ToArray())
        {
            var middle = centre + spot * new Vector2(1.2f, 0.92f) * radius;
            float size = radius * Between(0.16f, 0.4f) * (1.15f - 0.45f * spot.Length());
            if (middle.Y < floor) continue;
            float belly = Maths.SmoothRamp(floor, floor * 3f, middle.Y);

            // Puffs take their light in groups, and mostly from where their billow is. One by one, the last to reach a tone would stand there
            // alone, as a disc.
            var faces = new Vector2(MathF.Round(spot.X * Groups), MathF.Round(spot.Y * Groups)) / Groups;
            size *= 1f + 0.35f * Math.Max(0f, faces.Y);
            var radii = new Vector2(size * (2f - belly), Math.Min(size, middle.Y - floor * 0.7f));
            canvas.Oval(middle, radii,
                new Dab(place.Side * 0.75f + faces.X * 0.2f, (place.Open + faces.Y * 0.24f) * (0.55f + 0.45f * belly)));
        }
    }

    void Streaks(Rect frame)
    {
        float slant = Shake(0.2f);
        for (int i = 0; i < motif.parts; i++)
        {
            float across = Shake(0.55f), length = Between(0.35f, 1f) * (1f - Math.Abs(across)) / 2f;
            var centre = At(frame, across, 0.5f + slant * across + Shake(0.28f));
            var radii = new Vector2(frame.Width * length, frame.Height * (0.02f + 0.2f * length * Between(0.5f, 1f)));

            // Lit from below, as the last sun does.
            Wisp(centre - Vector2.Up * radii.Y * 0.35f, radii, new Dab(0f, 0.95f));
            Wisp(centre, radii * 0.92f, new Dab(0f, 0.55f));
            Wisp(centre + new Vector2(Shake(0.15f), 0.35f) * radii, radii * 0.66f, new Dab(0f, 0.2f));
        }
        canvas.SettleTones();
    }

    /// <summary>Long sagging rolls, dark below.</summary>
    void CloudBank(Rect frame)
    {
        for (int roll = 0; roll < motif.parts; roll++)
        {
            float share = (float)roll / motif.parts, middle = Shake(0.4f), half = (0.86f - Math.Abs(middle)) * Between(0.6f, 1f);
            float up = 0.3f + 0.38f * share, open = 0.66f - 0.5f * share;
            Wisp(At(frame, middle, up), new Vector2(frame.Width * (half + 0.12f) / 2f, frame.Height * 0.07f), new Dab(0f, open));
            for (int puff = 0; puff < 46; puff++)
            {
                float across = Shake(1f), size = frame.Height * Between(0.04f, 0.13f) * (1.1f - across * across);
                canvas.Oval(At(frame, middle + across * half, up) + Vector2.Up * Shake(size), new Vector2(size * 2.3f, size),
                    new Dab(0f, open));
            }
        }
        canvas.SettleTones();
    }

    /// <summary>A lens with drawn-out ends and a lumpy back.</summary>
    void Wisp(Vector2 centre, Vector2 radii, Dab dab)
    {
        const int Steps = 30;
        float seed = Between(0f, 100f);
        var outline = new Vector2[2 * Steps];
        for (int i = 0; i < Steps; i++)
        {
            float across = 2f * i / (Steps - 1) - 1f, body = MathF.Pow(1f - across * across, 1.4f);
            outline[i] = centre + new Vector2(across, body * 1.8f * Noise.Fractal(across * 3f, seed, 2)) * radii;
            outline[^(i + 1)] = centre + new Vector2(across, -body * 0.8f * Noise.Perlin(across * 2f, -seed)) * radii;
        }
        canvas.Fill(outline, dab);
    }
}
