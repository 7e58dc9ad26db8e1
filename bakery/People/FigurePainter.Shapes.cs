namespace Vantor.Bakery.People;

// Closed forms with their shadows and outlines.
sealed partial class FigurePainter
{
    void Begin(Paint paint, List<PenCurve> runs)
    {
        FinishShape();
        List<Vector2> polygon = [.. runs.SelectMany(run => run.Points)];
        Mask mask = Cover(polygon), within = now.Options.TryGetValue("in", out string other) ? named[other].Mask : null;
        if (Pair("cast") is var cast && cast != default) sheet.Shade(Cover(Shifted(runs, cast, true)), within, 1);
        if (within != null) mask.Within(within);
        sheet.Fill(mask, null, paint.Lit, paint.Dark, Option("tone", 0), 0, Option("alpha", 1));
        if (Pair("round") is var round && round != default) sheet.Shade(mask, null, 1, Cover(Shifted(runs, -round, false)));
        current = new(mask, paint);
        if (Option("edge", now.Options.ContainsKey("cast") ? .5f : 0) is > 0 and var edge)
            sheet.Brighten(mask, Cover(Shifted(runs, new(2.6f, 3.4f), true)), paint.Shine, edge);
        if (now.Options.TryGetValue("as", out string name)) named[name] = current;

        float weight = Option("line", 2) * inkGain;
        var (place, ofHead) = (frame, onHead);
        float outward = -MathF.Sign(polygon.Zip(polygon.Skip(1), (p, q) => p.X * q.Y - p.Y * q.X).Sum());
        if (weight > 0) outline = () =>
        {
            foreach (PenCurve run in runs.Where(r => !r.PenUp))
            {
                Mask pen = Cover(run.Ribbon(t => weight * Pressure(run, t, outward)), place, ofHead);
                sheet.Fill(pen, within, paint.Ink, paint.Ink, 0, 1, 1);
            }
        };
    }

    /// <summary>The outline moved by a wavering amount, since a shadow of even width looks ruled. An edge without ink casts none.</summary>
    static List<Vector2> Shifted(List<PenCurve> runs, Vector2 by, bool inkedOnly)
    {
        List<Vector2> open = [.. runs.Where(run => run.PenUp && inkedOnly)
            .SelectMany(run => run.Points.Where((_, i) => i % 4 == 0).Append(run.Points[^1]))];
        return [.. runs.SelectMany(run => run.Points).Select(p => p + by * (1 + .2f * MathF.Sin((p.Y + p.X * .7f) / 34))
            * (open.Count == 0 ? 1 : Math.Min(1, open.Min(q => Vector2.Distance(p, q)) / 30)))];
    }

    /// <summary>An outline swells in the middle of a run and on the side turned from the light.</summary>
    static float Pressure(PenCurve run, float t, float outward) =>
        (1 + .3f * Vector2.Dot(run.Side(t) * outward, new(.6f, .8f)))
        * (run.Loop ? 1 : .62f + .5f * MathF.Sqrt(Math.Max(0, MathF.Sin(t * MathF.PI))));

    void FinishShape()
    {
        outline?.Invoke();
        outline = null;
    }

    /// <summary>A shape round a middle line. "open" leaves its start without outline, "flat" cuts its ends square.</summary>
    void Tube()
    {
        PenCurve middle = Open();
        float width = Word(1);
        List<Vector2> edge = middle.Ribbon(t => width * middle.WidthAt(t), roundEnds: !now.Words.Contains("flat"));
        Begin(scope.Paint(now.Words[0]), [now.Words.Contains("open") ? PenCurve.Of(edge[..^7]) : PenCurve.Of(edge, true)]);
    }
}
