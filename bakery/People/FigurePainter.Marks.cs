namespace Vantor.Bakery.People;

// Marks on the current shape.
sealed partial class FigurePainter
{
    void Decal()
    {
        Paint paint = scope.Paint(now.Words[0]);
        sheet.Dye(Cover(Area()), Clip, paint.Lit, now.Words.Contains("bright") ? paint.Lit : paint.Dark, Option("alpha", 1));
        if (Option("line", 0) is > 0 and var weight)
            foreach (PenCurve run in Closed().Where(r => !r.PenUp)) Stroke(run.Ribbon(_ => weight * inkGain), current.Paint.Ink, Clip);
    }

    /// <summary>A stripe of even width; with dash=ON,OFF stitches, zip teeth or ribbing.</summary>
    void Band()
    {
        Paint paint = scope.Paint(now.Words[0]);
        PenCurve curve = Open();
        float width = Word(1), edge = Option("line", 0) * inkGain;
        Vector2 dash = Pair("dash", new(curve.Length, 1)) / curve.Length;
        for (float t = 0; t < 1; t += dash.X + dash.Y)
            sheet.Dye(Cover(curve.Ribbon(Wide, t, Math.Min(1, t + dash.X), false)), Clip, paint.Lit, paint.Dark, Option("alpha", 1));
        for (int side = -1; side <= 1 && edge > 0; side += 2)
            Stroke(curve.Strip(t => (side * Wide(t) - edge) / 2, t => (side * Wide(t) + edge) / 2), current.Paint.Ink, Clip);

        float Wide(float t) => width * curve.WidthAt(t);
    }

    void Glow()
    {
        Paint paint = scope.Paint(now.Words[0]);
        List<Knot> oval = Knots();
        Vector3 dark = now.Words.Contains("bright") ? paint.Lit : paint.Dark;
        sheet.Dye(Cover(Area()), Clip, paint.Lit, dark, Word(1), ToDisc(oval[0].At, oval[1].At));
    }

    /// <summary>From pixels to the unit disc of an oval in the present frame.</summary>
    Matrix3x2 ToDisc(Vector2 middle, Vector2 radii)
    {
        Matrix3x2 toPage = Matrix3x2.CreateScale(radii) * Matrix3x2.CreateTranslation(middle) * frame;
        Matrix3x2.Invert(toPage * pose.At(toPage.Translation) * view, out Matrix3x2 toDisc);
        return toDisc;
    }

    /// <summary>0 at both ends and 1 at "peak".</summary>
    static float Swell(float t, float peak) =>
        MathF.Sin(Math.Clamp(t < peak ? t / peak : (1 - t) / Math.Max(1e-4f, 1 - peak), 0, 1) * MathF.PI / 2);

    void Stroke(List<Vector2> ribbon, Vector3 colour, Mask clip, float alpha = 1) =>
        sheet.Fill(Cover(ribbon), clip, colour, colour, 0, 1, alpha);

    /// <summary>A pen stroke, pointed at both ends unless its points carry widths or it is "even".</summary>
    void Ink()
    {
        PenCurve curve = Open();
        float weight = Word(0) * inkGain, peak = Option("peak", .45f);
        bool own = now.Words.Contains("even") || curve.Widths.Any(w => w != 1);
        Vector3 colour = now.Options.TryGetValue("color", out string name) ? scope.Paint(name).Lit : current.Paint.Ink;
        Stroke(curve.Ribbon(t => weight * (own ? curve.WidthAt(t) : .12f + .88f * Swell(t, peak))), colour,
            now.Words.Contains("clip") ? current.Mask : null, Option("alpha", 1));
    }

    /// <summary>A crease: a sliver of shadow to the right of the way of travel (left for a negative width) and a shorter line.</summary>
    void Fold()
    {
        PenCurve curve = Open();
        float width = Word(0), peak = Option("peak", .3f), weight = Option("line", 1.4f) * inkGain, reach = Option("reach", .75f);
        sheet.Shade(Cover(curve.Strip(_ => 0, t => width * Wedge(t, peak))), Clip, Option("tone", 1));
        if (weight > 0) Stroke(curve.Ribbon(t => weight * Swell(t / reach, .3f), 0, reach), current.Paint.Ink, Clip);
    }

    static float Wedge(float t, float peak) => t < peak ? Swell(t, peak) : MathF.Pow(Math.Max(0, (1 - t) / (1 - peak)), 1.15f);

    /// <summary>A sliver of the shape's highlight colour.</summary>
    void Gleam()
    {
        PenCurve curve = Open();
        float width = Word(0), peak = Option("peak", .4f);
        Paint paint = current.Paint;
        Mask sliver = Cover(curve.Ribbon(t => width * Swell(t, peak)));
        sheet.Dye(sliver, Clip, paint.Shine, Vector3.Lerp(paint.Dark, paint.Lit, .7f), Option("alpha", 1));
    }
}
