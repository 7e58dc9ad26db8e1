/*
 * Draws five sample texts in Arabic, Hebrew, Devanagari and Thai as wrapped labels on one canvas
 * and captures the result. For each sample, Draw asks Profile for a typography profile, Label
 * builds the text node and runs the text engine over it, and the label is then moved to its row.
 * Profile gets its fonts through Load, which reads a font file once and keeps the baked font in a
 * static dictionary shared by later calls. The text passed to Draw is not read, so any value gives
 * the same picture.
 */
using Vantor.Localization.Shaping;

namespace Vantor.Tools;

/// <summary>Wrapped labels in scripts that need the shaper, set in the fonts that <c>scripts/text-cases</c> installs.</summary>
public sealed class ScriptsSubject : IPictureSubject
{
    const string FontFolder = "/usr/share/fonts/truetype/noto";

    static readonly Dictionary<string, ShapingFont> fonts = [];

    static readonly (string Font, bool RightToLeft, string Words)[] Samples =
    [
        ("SansArabic", true, "السلام عليكم، أهلاً بكم في سباق الجبل. لا تتأخر عن خط البداية هذه الليلة!"),
        ("SansHebrew", true, "שָׁלוֹם! ברוכים הבאים למרוץ ההרים. אל תאחרו לקו הזינוק הלילה."),
        ("SansDevanagari", false, "पहाड़ी दौड़ में आपका स्वागत है। क्षितिज की ओर बढ़िए और प्रतिद्वंद्वी को पीछे छोड़िए।"),
        ("SansThai", false, "ยินดีต้อนรับสู่การแข่งรถบนภูเขาคืนนี้อย่ามาสายที่เส้นสตาร์ทนะครับขอให้โชคดี"),
        ("SansHebrew", true, "המכונית <color=#FFB13B>TR86</color> עברה (ב-120 km/h) את Vurov בסיבוב האחרון."),
    ];

    public string Name => "scripts";
    public string Example => "all";

    /// <param name="font">Such as "SansThai". Latin letters come from a second font.</param>
    public static LocaleTypographyProfile Profile(string font, bool rightToLeft) => new()
    {
        shapingBackend = "harfbuzz", shapingFont = Load(font), shapingFallback = Load("Mono"), body = Load(font).font, rightToLeft = rightToLeft,
    };

    /// <summary>
    /// The profile is handed over after font, size, box and alignment are set, because wrapping
    /// depends on the box's width and the font size.
    /// </summary>
    public static Text Label(Node parent, LocaleTypographyProfile profile, string words, Vector2 size)
    {
        var label = new Node("Label", parent).Add(new Text { Value = words, Font = profile.body, FontSize = 60f, Wrap = true });
        (label.Rect.Size, label.Align) = (size, profile.rightToLeft ? TextAlign.Right : TextAlign.Left);
        TextEngine.Apply(label, profile);
        return label;
    }

    public Texture Draw(string what, Arguments arguments)
    {
        var canvas = Canvas.Create("Scripts");
        foreach (var (row, sample) in Samples.Index())
        {
            Text label = Label(canvas.Node, Profile(sample.Font, sample.RightToLeft), sample.Words, new Vector2(960f, 400f));
            // Rows are 420 apart and labels 400 high, which leaves 20 between them: row 0 stands
            // at 840, row 2 at 0 and row 4 at -840.
            label.Rect.Position = new Vector2(0f, 840f - 420f * row);
        }
        return Pictures.Capture();
    }

    static ShapingFont Load(string name)
    {
        if (fonts.TryGetValue(name, out ShapingFont font)) return font;
        // "SansThai" becomes NotoSansThai-Regular.ttf, and the fallback "Mono" becomes
        // NotoMono-Regular.ttf.
        string file = $"{FontFolder}/Noto{name}-Regular.ttf";
        if (!File.Exists(file)) throw new UsageException($"{file} is missing; scripts/text-cases installs it.");
        return fonts[name] = ShapingFont.Bake(name, File.ReadAllBytes(file));
    }
}
