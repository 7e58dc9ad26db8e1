/*
 * Translates a sticker text into the language of the figures while it is being constructed, and
 * collects a StickerSheet for each sticker on the way. Begin turns a sticker line into a logo
 * line, Write turns letters into the points of one shape, and other lines pass unchanged. Each
 * line gives exactly one line, so that line numbers in Drawings match the text. The first
 * FigureFault ends the reading.
 */
using System.Globalization;
using System.Text;
using Vantor.Bakery.People;

namespace Vantor.Bakery.Stickers;

/// <summary>
/// Reads "sticker NAME WIDTH HEIGHT [EDGE #COLOR]" and "word PAINT TEXT height=... [widest=...] [at=x,y] [lean=...] [gap=...]",
/// and leaves everything else to the language of the figures. An underscore stands for a blank.
/// </summary>
sealed class StickerText
{
    /// <summary>
    /// The order decides: a letter comes from the first face that has it.
    /// </summary>
    static readonly string[] Faces = ["Fonts/title-face.json", "Fonts/kana-face.json"];

    readonly ContentJob job;
    readonly Typeface[] faces;
    readonly StringBuilder drawings = new();

    public StickerText(ContentJob job)
    {
        this.job = job;
        faces = [.. Faces.Select(face => DrawnFace.Read(job.ReadText(face)))];

        // Line by line, so that a fault is reported where it stands.
        foreach (var (index, line) in job.Text.Split('\n').Index())
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            drawings.Append(words switch
            {
                ["sticker", var name, ..] => Begin(index + 1, name, words[2..]),
                ["word", var paint, var letters, ..] => Write(index + 1, paint, letters, words[3..]),
                _ => line,
            }).Append('\n');
        }
    }

    public string Drawings => drawings.ToString();
    public List<StickerSheet> Sheets { get; } = [];

    string Begin(int line, string name, string[] measures)
    {
        float[] sizes = [.. measures.Take(3).Select(Number)];
        // Valid are two measures, or four with an edge and its color. Number gives 0 for
        // unreadable text, so a bad width or height fails here too.
        if (sizes is not [> 0, > 0, ..] || (sizes.Length > 2 && measures.Length != 4))
            throw new FigureFault(job.File, line, "expected sticker NAME WIDTH HEIGHT [EDGE #COLOR]");
        Sheets.Add(new(name, new(sizes[0], sizes[1]), sizes.ElementAtOrDefault(2), sizes.Length > 2 ? Paint.Of(measures[3]).Lit : default));
        return "logo " + name;
    }

    /// <summary>A line of letters is one shape. Its pen is lifted on the way from one contour to the next, and comes back along the same line.</summary>
    string Write(int line, string paint, string letters, string[] options)
    {
        // These options are used up here; the others are passed on at the end of the shape line.
        var own = options.Where(option => option.Split('=')[0] is "at" or "height" or "widest" or "lean" or "gap")
            .ToDictionary(option => option.Split('=')[0], option => option.Split('=')[1].Split(',').Select(Number).ToArray());
        if (!own.TryGetValue("height", out var height)) throw new FigureFault(job.File, line, "expected a height");
        float lean = own.GetValueOrDefault("lean", [0.2f])[0], gap = own.GetValueOrDefault("gap", [0])[0];
        float[] at = own.GetValueOrDefault("at", [0, 0]);

        var contours = new List<Vector2[]>();
        float pen = 0, capitals = 0;
        foreach (char letter in letters.Replace('_', ' '))
        {
            if (Array.Find(faces, face => face.Has(letter)) is not { } face)
                throw new FigureFault(job.File, line, $"no face has the letter {letter}");
            contours.AddRange(face.OutlineOf(letter).Transformed(Matrix3x2.CreateTranslation(pen, 0)).Contours);
            pen += face.AdvanceOf(letter) + gap;
            capitals = face.CapHeight;
        }
        var outline = new Outline([.. contours]);
        // The lean shifts the top of the capitals against their foot, which adds to the width.
        float width = outline.Max.X - outline.Min.X + lean * capitals, middle = (outline.Min.X + outline.Max.X) / 2;
        // The smaller scale wins and shrinks both directions: with capitals of 1, a width of 8,
        // height=10 and widest=60 it is min(10, 7.5) = 7.5.
        float scale = Math.Min(height[0] / capitals, own.GetValueOrDefault("widest", [float.MaxValue])[0] / width);
        var points = new StringBuilder();
        // Two contours a and b come out as a0! a1! a2! a0~ b0! b1! b2! b0~ a0~, so the way between
        // them is walked in both directions and encloses nothing.
        foreach (Vector2[] contour in contours)
        {
            foreach (Vector2 point in contour) Add(point, '!');
            Add(contour[0], '~');
            if (contour != contours[0]) Add(contours[0][0], '~');
        }
        return $"shape {paint}{points} {string.Join(' ', options.Where(option => !own.ContainsKey(option.Split('=')[0])))}";

        void Add(Vector2 point, char kind)
        {
            // Measured from the middle of the capitals, so that the lean leaves the word centred
            // on "at".
            float up = point.Y - capitals / 2;
            // A comma divides x from y, so the numbers must not take a decimal comma from the
            // machine's culture.
            points.Append(CultureInfo.InvariantCulture, $" {at[0] + scale * (point.X - middle + lean * up):0.##},{at[1] - scale * up:0.##}{kind}");
        }
    }

    static float Number(string text) => float.TryParse(text, CultureInfo.InvariantCulture, out float number) ? number : 0;
}
