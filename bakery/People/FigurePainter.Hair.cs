namespace Vantor.Bakery.People;

/// <summary>
/// Hair is locks laid on one another. All share one oval of light and one ring of shine, and each cuts them into
/// strands along its own guide: so the head reads as one round mass with a jagged edge of shadow.
/// </summary>
sealed partial class FigurePainter
{
    Paint hair, roots;
    float[] litOval, shineOval;
    uint seed;

    float Random(float low, float high)
    {
        seed = seed * 1664525 + 1013904223;
        return float.Lerp(low, high, (seed >> 8) / 16777216f);
    }

    void StartHair()
    {
        hair = scope.Paint(now.Words[0]);
        roots = now.Options.TryGetValue("roots", out string name) ? scope.Paint(name) : null;
        litOval = scope.Numbers(now.Options.GetValueOrDefault("lit", "0,0,9999,9999"));
        shineOval = now.Options.TryGetValue("shine", out string text) ? scope.Numbers(text) : null;
    }

    static bool Inside(float[] oval, Vector2 p) =>
        ((p - new Vector2(oval[0], oval[1])) / new Vector2(oval[2], oval[3])).LengthSquared() < 1;

    /// <summary>So many locks between two guides of equally many points, each a little astray.</summary>
    void Locks()
    {
        List<Knot> knots = Knots();
        int count = (int)Word(0), half = knots.Count / 2;
        float stray = Option("stray", 4), width = Word(1);
        for (int n = 0; n < count; n++)
        {
            Reseed(knots[0].At * (n + 1));
            Vector2 off = new(Random(-stray, stray), Random(-stray, stray));
            Lock(PenCurve.Through([.. knots.Take(half).Select((k, i) => k with
            {
                At = Vector2.Lerp(k.At, knots[half + i].At, n / (count - 1f)) + off * i * i / ((half - 1f) * (half - 1f)),
            })]), width * Random(.8f, 1.15f));
        }
    }

    /// <summary>Chance follows from the lock's own place: editing one lock changes no other.</summary>
    void Reseed(Vector2 p)
    {
        seed = (uint)((int)(p.X * 7) * 73856093 ^ (int)(p.Y * 7) * 19349663);
        Random(0, 1);
    }

    void Lock(PenCurve guide, float width)
    {
        FinishShape();
        Reseed(guide.At(1));
        float peak = Option("peak", .42f), root = Option("root", .25f), tip = Option("tip", 0), sharp = Option("sharp", 1.3f);
        float Half(float t) => width / 2 * (t < peak ? float.Lerp(root, 1, Swell(t, peak))
            : float.Lerp(tip, 1, MathF.Pow(Math.Max(0, 1 - MathF.Pow((t - peak) / (1 - peak), 1.8f)), sharp)));

        // A split end: a thinner twin that leaves the lock half way and ends beside its tip.
        if (Option("split", 0) is not 0 and var split)
        {
            Vector2 Beside(float u, float t) =>
                guide.At(t) + guide.Side(t) * (split * u * u + MathF.Sign(split) * Half(t) * .55f * Math.Min(1, 3 * u));
            PenCurve twin = PenCurve.Of(Enumerable.Range(0, 30).Select(i => Beside(i / 29f, .15f + .76f * (i / 29f))));
            Tress(twin, t => width * .2f * Swell(t, .45f), .4f, false);
        }
        Tress(guide, Half, Option("from", .22f), width > 11 && guide.Length > 2.6f * width);
    }

    /// <summary>One pointed band of hair: its shadow on what lies below, its fill, its strands, and ink that fades in at "from".</summary>
    void Tress(PenCurve line, Func<float, float> half, float from, bool parted)
    {
        float tone = Option("tone", 0), weight = Option("line", 1.35f) * inkGain;
        if (Pair("cast", new(3, 8)) is var cast && cast != default)
            sheet.Shade(Cover(line.Ribbon(t => 2 * half(t) * Math.Min(1, t * t * 5), roundEnds: false).ConvertAll(p => p + cast)), null, 1);
        Mask mask = Cover(line.Strip(t => -half(t), half));
        sheet.Fill(mask, null, (roots ?? hair).Lit, (roots ?? hair).Dark, tone, 0, 1);
        current = new(mask, hair);

        // The soft light under the ring of shine.
        if (shineOval != null && tone == 0 && roots == null)
            sheet.Dye(mask, null, hair.Shine, hair.Dark, .33f, ToDisc(new(shineOval[0] - 20, shineOval[1] + shineOval[3]), new(90, 46)));

        int strands = Math.Clamp((int)(half(Option("peak", .42f)) / 3.2f), 1, 7);
        for (int i = 0; i < strands && tone < 2; i++) Strand(line, half, (2 * i + 1f) / strands - 1, 1.3f / strands, tone == 0);

        if (parted)
        {
            float across = Random(-.45f, .45f), a = Random(.12f, .4f), b = Random(.85f, 1);
            float Fat(float t) => Swell((t - a) / (b - a), .65f);
            sheet.Shade(Cover(line.Strip(t => half(t) * across, t => half(t) * (across - .26f * Fat(t)), a, b)), mask, tone + 1);
            Stroke(line.Strip(t => half(t) * across, t => half(t) * across + weight * .5f * Fat(t), a, b), hair.Ink, mask, .55f);
        }
        for (int side = -1; side <= 1 && weight > 0; side += 2)
        {
            float a = from * Random(.6f, 1.5f), edge = side;
            float Pen(float t) => weight / 2 * Math.Min(1, (t - a) * 4) * Math.Min(1, .45f + (1 - t) * 4);
            Mask pen = Cover(line.Strip(t => edge * half(t) - Pen(t), t => edge * half(t) + Pen(t), a, 1));
            sheet.Fill(pen, null, hair.Ink, hair.Ink, 0, .2f, 1); // hardly counts as ink, so the rim light runs on across the locks
        }
    }

    /// <summary>One lane of a tress, "across" from -1 to 1: dark outside the oval of light, a spark where it crosses the ring.</summary>
    void Strand(PenCurve line, Func<float, float> half, float across, float spread, bool shines)
    {
        const float Step = 1 / 48f;
        float slip = Random(-9, 9) / line.Length, point = 16 / line.Length, start = float.NaN, grown = Option("grown", .3f);
        Vector2 Spot(float t) => line.At(t) + line.Side(t) * half(t) * across;
        Mask Sliver(float a, float b, Func<float, float> fat) => Cover(line.Strip(
            t => half(t) * (across - spread * fat(t)), t => half(t) * (across + spread * fat(t)), Math.Max(0, a), Math.Min(1, b)));

        if (roots != null && grown * .45f + slip is var dyed)
            sheet.Dye(Sliver(dyed, 1, u => Math.Clamp((u - dyed) / grown, 0, 1.3f)), current.Mask, hair.Lit, hair.Dark, 1);

        for (float t = 0; t <= 1 + Step; t += Step)
        {
            bool dark = t <= 1 && !Inside(litOval, Spot(t + slip));
            if (dark && float.IsNaN(start)) start = t == 0 ? -1 : t - point / 2;
            if (!dark && !float.IsNaN(start))
            {
                float a = start, b = t > 1 ? 2 : t + point / 2;
                sheet.Shade(Sliver(a, b, u => Math.Clamp(Math.Min(u - a, b - u) / point, 0, 1)), current.Mask, 1);
                start = float.NaN;
            }
            if (shines && shineOval != null && t < .88f && Inside(shineOval, Spot(t)) != Inside(shineOval, Spot(t + Step)))
            {
                float reach = (6.5f + 13 * MathF.Pow(Random(0, 1), 2) * (1.2f - Math.Abs(across))) / line.Length, middle = t + slip * .35f;
                float Spark(float u) => .9f * MathF.Pow(Math.Max(0, 1 - Math.Abs(u - middle) / reach), 1.2f);
                Vector3 inShadow = Vector3.Lerp(hair.Dark, hair.Lit, .8f);
                sheet.Dye(Sliver(middle - reach, middle + reach, Spark), current.Mask, hair.Shine, inShadow, 1);
            }
        }
    }
}
