/*
 * Runs a drawing's text statement by statement. Draw runs the "defaults" piece and then the named
 * one; Run puts each statement in "now", and Do picks the method, which reads its words and
 * options from there. A shape becomes "current" and takes the marks that follow, while its ink
 * waits in "outline" until FinishShape. Points stay in the text's units until Cover carries them
 * through frame, glance, pose and view into a mask of pixels.
 */
namespace Vantor.Bakery.People;

/// <summary>Carries out statements on a sheet, back to front. Curves are built in the text's own units and only then placed.</summary>
sealed partial class FigurePainter(FigureLibrary library, CelSheet sheet, Matrix3x2 view, float inkGain = 1)
{
    sealed record Shape(Mask Mask, Paint Paint);

    public readonly FigureScope Root = new(null);

    readonly Dictionary<string, Matrix3x2> frames = new() { ["page"] = Matrix3x2.Identity };
    readonly Dictionary<string, Shape> named = [];
    Matrix3x2 frame = Matrix3x2.Identity;
    /// <summary>
    /// Changes only with "on". Use alters the frame but not this, so a piece used on the head still
    /// bends with the glance.
    /// </summary>
    bool onHead;
    Gesture pose = Gesture.Upright;
    Glance look = new(Matrix3x2.Identity, default);
    FigureScope scope;
    FigureStatement now;
    Shape current;
    Action outline; // drawn when the shape is finished, so that nothing painted on the shape covers it

    /// <summary>From the head's units to the page, as posed.</summary>
    public Matrix3x2 Head => frames.TryGetValue("head", out Matrix3x2 head)
        ? Matrix3x2.CreateTranslation(look.Slide) * head * pose.At(head.Translation) : Matrix3x2.Identity;

    public void Draw(string name)
    {
        // Both runs write to Root, so a drawing can replace a colour or number that "defaults" has
        // set.
        scope = Root;
        Run(library.Pieces["defaults"].Body);
        Run(library.Pieces[name].Body);
        // The last shape has no successor to set off its outline, so it must be drawn here.
        FinishShape();
    }

    void Run(List<FigureStatement> statements)
    {
        foreach (FigureStatement statement in statements)
        {
            now = statement;
            try
            {
                // A statement without "if" counts as 1 and runs; zero or less skips it, so a
                // parameter can switch parts of a piece on and off.
                if (Option("if", 1) > 0) Do();
            }
            catch (Exception exception) when (exception is not FigureFault)
            {
                // Other failures, such as an unknown frame name, gain the statement they came
                // from. A FigureFault passes untouched, so with nested pieces the innermost
                // statement is the one reported.
                throw new FigureFault(statement, exception.Message);
            }
        }
    }

    void Do()
    {
        switch (now.Verb)
        {
            case "color": scope.Names[now.Words[0]] = Paint.Of([.. now.Words[1..]]); break;
            case "let": foreach (var (name, value) in now.Options) scope.Names[name] = scope.Value(value); break;
            // The placement comes first in the product, so a new frame is relative to the one in
            // force. It is only stored; "on" makes it current.
            case "frame": frames[now.Words[0]] = Placement() * frame; break;
            case "pose": pose = new(frame.Translation, Option("chest", 0), Option("lean", 0), Option("hips", 0), Option("sway", 0)); break;
            case "on": (frame, onHead) = (frames[now.Words[0]], now.Words[0] == "head"); break;
            case "look": look = new(frames["head"], new(Option("aside", 0), Option("down", 0))); break;
            case "use": Use(); break;
            // Unlike "use", this opens no scope or frame: names and frames the piece sets stay in
            // force afterwards.
            case "with": Run(library.Pieces[now.Words[0]].Body); break;
            // The ink of the shape being left must go down before marks are added to the other
            // one.
            case "into": FinishShape(); current = named[now.Words[0]]; break;
            // Nothing is painted and there is no paint: the area serves as a mask for a later
            // "in".
            case "window": named[now.Words[0]] = new(Cover(Area()), null); break;
            case "shape": Begin(scope.Paint(now.Words[0]), Closed()); break;
            case "tube": Tube(); break;
            case "shade": sheet.Shade(Cover(Area()), Clip, Option("tone", 1)); break;
            case "light": sheet.Shade(Cover(Area()), Clip, 0); break;
            case "paint": Decal(); break;
            case "band": Band(); break;
            case "glow": Glow(); break;
            case "ink": Ink(); break;
            case "fold": Fold(); break;
            case "gleam": Gleam(); break;
            case "hair": StartHair(); break;
            case "lock": Lock(Open(), Word(0)); break;
            case "locks": Locks(); break;
            default: throw new FormatException($"unknown verb \"{now.Verb}\"");
        }
    }

    void Use()
    {
        var (head, body) = library.Pieces[now.Words[0]];
        var (outerScope, outerFrame) = (scope, frame);
        var inner = new FigureScope(scope);
        // A misspelt parameter would otherwise be ignored silently. The four names let through are
        // read by Placement and Run, not by the piece.
        foreach (string name in now.Options.Keys)
            if (name is not ("at" or "turn" or "scale" or "if") && !head.Options.ContainsKey(name))
                throw new FormatException($"{now.Words[0]} has no parameter \"{name}\"");
        // Values are worked out in the caller's scope, defaults too, and stored as results. With
        // w=3 outside, a parameter given as 2*w reaches the piece as 6.
        foreach (var (name, value) in head.Options) inner.Names[name] = scope.Value(now.Options.GetValueOrDefault(name, value));
        (frame, scope) = (Placement() * frame, inner);
        // The nested run overwrites "now", so all that is needed from the "use" statement has to
        // be read before this.
        Run(body);
        (scope, frame) = (outerScope, outerFrame);
    }

    // Reading the statement at hand

    float Word(int index) => scope.Number(now.Words[index]);
    float Option(string name, float otherwise) => now.Options.TryGetValue(name, out string text) ? scope.Number(text) : otherwise;

    /// <summary>
    /// A single number serves for both parts: scale=2 gives (2, 2), and scale=2,1 gives (2, 1).
    /// </summary>
    Vector2 Pair(string name, Vector2 otherwise = default) =>
        now.Options.TryGetValue(name, out string text) && scope.Numbers(text) is var n ? new(n[0], n[^1]) : otherwise;

    /// <summary>
    /// Scale, then turn, then move, so "at" is itself neither scaled nor turned. With scale=2
    /// turn=90 at=10,0 the point (3, 0) goes to (6, 0), (0, 6) and then (10, 6).
    /// </summary>
    Matrix3x2 Placement() =>
        Matrix3x2.CreateScale(Pair("scale", Vector2.One)) * Matrix3x2.CreateRotation(float.DegreesToRadians(Option("turn", 0)))
        * Matrix3x2.CreateTranslation(Pair("at"));

    List<Knot> Knots() => [.. now.Points.Select(text =>
    {
        // The closing mark has to go before the numbers are read. "10,20,.5~" gives the place (10,
        // 20), width .5 and both flags; "10,20" gives width 1 and neither.
        float[] n = scope.Numbers(text.TrimEnd('!', '~'));
        return new Knot(new(n[0], n[1]), n.Length > 2 ? n[2] : 1, text[^1] is '!' or '~', text[^1] == '~');
    })];

    PenCurve Open() => PenCurve.Through(Knots());

    /// <summary>A closed path; exactly two points are the middle and the radii of an oval.</summary>
    List<PenCurve> Closed() => Knots() is var knots && knots is [var middle, var radii]
        ? [PenCurve.Of(PenCurve.Circle(48).Select(p => middle.At + radii.At * p), true)]
        : PenCurve.Runs(knots, true);

    /// <summary>
    /// Joins the runs into one polygon, since filling needs the whole boundary while outlines go
    /// run by run.
    /// </summary>
    List<Vector2> Area() => [.. Closed().SelectMany(run => run.Points)];
    Mask Clip => now.Words.Contains("free") ? null : current?.Mask;
    Mask Cover(List<Vector2> polygon) => Cover(polygon, frame, onHead);

    /// <summary>
    /// Outlines are drawn late, when the frame may have changed, so they pass the frame and head
    /// flag kept from the start of their shape.
    /// </summary>
    Mask Cover(List<Vector2> polygon, Matrix3x2 place, bool ofHead) => new(polygon.ConvertAll(p =>
    {
        Vector2 onPage = Vector2.Transform(p, place);
        return Vector2.Transform(pose.Bend(ofHead ? look.Bend(onPage) : onPage), view);
    }), sheet.Width, sheet.Height);
}
