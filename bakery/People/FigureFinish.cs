namespace Vantor.Bakery.People;

/// <summary>Turns a sheet into a picture: chooses each pixel's tone, then adds what belongs to the whole figure.</summary>
sealed class FigureFinish
{
    static readonly Vector3 Night = new(.035f, .035f, .085f), Deep = new(.64f, .60f, .70f), Hidden = new(.10f, .15f, .28f);
    static readonly Vector3 Glint = new(.45f, .48f, .62f);
    static readonly Vector3 Warm = new(1.04f, 1.03f, 1), Cool = new(.92f, .90f, .97f), Dusk = new(.60f, .60f, .76f);

    readonly CelSheet sheet;
    readonly Matrix3x2 view;
    readonly PixelPlane alpha, bare, nearShadow, nearInk, bulk;
    readonly Vector3 rim;
    readonly Vector2 toRim, toKey;
    readonly Vector2[] contour;
    readonly float lighting;
    readonly bool hidden;

    /// <summary>"gain" widens contour and rim light for pictures that are shown small.</summary>
    public FigureFinish(CelSheet sheet, Matrix3x2 view, FigureScope settings, float gain)
    {
        (this.sheet, this.view) = (sheet, view);
        (rim, hidden, lighting) = (settings.Paint("rim").Lit, settings.Number("hidden") > 0, settings.Number("lighting"));
        float unit = view.M22, thick = settings.Number("contour") * unit * gain;
        toKey = Vector2.TransformNormal(new(-52, 22), view);
        toRim = Vector2.TransformNormal(new Vector2(1, -.42f) * settings.Number("rimwidth") * (hidden ? gain * gain * gain : 1), view);
        contour = [.. PenCurve.Circle(8).Select(p => p * thick)];

        PixelPlane shadow = new(sheet.Width, sheet.Height), ink = new(sheet.Width, sheet.Height);
        (alpha, bare) = (new(sheet.Width, sheet.Height), new(sheet.Width, sheet.Height));
        for (int i = 0; i < sheet.Width * sheet.Height; i++)
        {
            ref CelSheet.Pixel p = ref sheet.Pixels[i];
            if (p.Alpha == 0) continue;
            (alpha.Values[i], bare.Values[i]) = (p.Alpha, p.Alpha * (1 - p.Ink));
            (shadow.Values[i], ink.Values[i]) = (Math.Min(1, p.Tone), p.Ink);
        }
        (nearShadow, nearInk, bulk) = (shadow.Blurred(11 * unit, 4), ink.Blurred(4 * unit, 2), alpha.Blurred(44 * unit, 8));
    }

    public FigurePicture Develop()
    {
        var picture = new FigurePicture(sheet.Width, sheet.Height);
        for (int y = 0; y < sheet.Height; y++)
        {
            float level = (y - view.M32) / view.M22, low = Math.Clamp((level - 120) / 560, 0, 1) * lighting;
            float rimWidth = 1 + .2f * MathF.Sin(level / 31);
            for (int x = 0; x < sheet.Width; x++)
            {
                ref CelSheet.Pixel p = ref sheet.Pixels[y * sheet.Width + x];
                Vector2 at = new(x, y);
                float outer = p.Alpha;
                if (outer < 1 && nearInk.Nearest(x, y) > .002f)
                    foreach (Vector2 step in contour) outer = Math.Max(outer, Math.Min(1, alpha[at + step] * 1.6f - .6f));
                Vector3 colour = p.Alpha > 0 ? Vector3.Lerp(Night, Colour(p, at, low, rimWidth), p.Alpha / outer) : Night;
                picture.Pixels[y * sheet.Width + x] = new(colour, outer);
            }
        }
        return picture;
    }

    /// <summary>"low" grows from the chest towards the feet.</summary>
    Vector3 Colour(in CelSheet.Pixel p, Vector2 at, float low, float rimWidth)
    {
        // The figure as one round thing: "away" grows on the side turned from the key light.
        float away = Math.Clamp(.3f + .75f * (bulk[at + toKey] - bulk[at - toKey]), 0, 1) * lighting;

        // Tones have hard edges. Light sinks towards the material's own shadow colour, so it never turns grey.
        float near = nearShadow[at], sunk = .30f * near + .20f * nearInk[at] + .26f * away * away + .26f * low;
        Vector3 lit = Vector3.Lerp(p.Lit * Warm, p.Dark, Math.Min(.62f, sunk));
        Vector3 dark = Vector3.Lerp(p.Dark, p.Lit, .10f * near * near) * Cool;
        Vector3 colour = p.Tone <= 1 ? Vector3.Lerp(lit, dark, p.Tone) : dark * Vector3.Lerp(Vector3.One, Deep, p.Tone - 1);
        if (lighting == 0) return colour;
        colour *= Vector3.Lerp(Vector3.One, Dusk, low * low);

        // A thin light on the key side keeps dark cloth apart from a dark sky. An unknown driver is one dark blue inside it.
        float keyEdge = (1 - p.Ink) * (1 - low) * (1 - alpha[at + toRim * new Vector2(-.55f, .9f)]);
        colour = hidden ? Vector3.Lerp(Night + (Hidden + rim * (.42f * away * away)) * colour.Y, rim, .7f * keyEdge)
            : colour + (Vector3.One - colour) * (p.Lit + Glint) * (.3f * keyEdge);

        // Rim light: wherever a short step towards the back light leaves the figure without passing behind another shape.
        float edge = 1 - alpha[at + toRim * rimWidth];
        if (edge < .004f) return colour;
        edge *= Unblocked(at, rimWidth) * (1 - .85f * p.Ink) * (1 - .45f * low);
        return Vector3.Lerp(colour, Vector3.Lerp(rim, Vector3.One, .35f * colour.Y), edge);
    }

    float Unblocked(Vector2 at, float width)
    {
        const int Steps = 14;
        float least = 1, blocked = 0;
        for (int i = 1; i <= Steps && !hidden; i++)
        {
            float here = bare[at + toRim * (width * i / Steps)];
            blocked = Math.Max(blocked, here - least);
            least = Math.Min(least, here);
        }
        return Math.Clamp(1.3f - 1.6f * blocked, 0, 1);
    }
}
