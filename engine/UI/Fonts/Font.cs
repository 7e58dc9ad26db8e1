using System.Text;

namespace Vantor.Engine.UI;

/// <summary>How a face is turned into distance fields.</summary>
public sealed class FontSettings
{
    /// <summary>Texels for each em, and how many of them the field reaches beyond a letter's edge.</summary>
    public int pointSize = 48, padding = 8;

    public int pageSize = 1024, mostPages = 4;

    /// <summary>16 bits a texel, for fields so wide that 8 would show steps.</summary>
    public bool precise;

    /// <summary>Asset paths of the font that has what this one lacks, and of the bold cut.</summary>
    public string fallback = "", bold = "";
}

/// <summary>
/// A face as signed distance fields on atlas pages: 0.5 on a letter's edge, more inside. The usual characters are made with the
/// content, any other when it is first asked for.
/// </summary>
public sealed partial class Font : Asset
{
    public static readonly ShaderId GradientScaleId = "_GradientScale", MainTextureId = "_MainTex", TextureWidthId = "_TextureWidth";

    [Stored] readonly Typeface typeface;
    [Stored] readonly FontSettings settings;
    [Stored] readonly Dictionary<int, Glyph> glyphs = [];
    [Stored] readonly List<Texture> pages = [];

    public Font(Typeface typeface, FontSettings settings)
    {
        (this.typeface, this.settings) = (typeface, settings);
        AddPage();
    }

    Font() => (typeface, settings) = (null!, null!);

    public Typeface Typeface => typeface;
    public IReadOnlyList<Texture> Pages => pages;
    public int PointSize => settings.pointSize;
    public int Padding => settings.padding;
    public int PageSize => settings.pageSize;
    public int GlyphCount => glyphs.Count;

    /// <summary>The distance in texels over which the field goes from 0 to 1.</summary>
    public float GradientScale => 2f * settings.padding;

    /// <summary>The face's lines in texels above the baseline.</summary>
    public float AscentLine => typeface.Ascent * PointSize;

    public float CapLine => typeface.CapHeight * PointSize;
    public float DescentLine => typeface.Descent * PointSize;

    public Font? Fallback => field ??= Assets.Load<Font>(settings.fallback);
    public Font? Bold => field ??= Assets.Load<Font>(settings.bold);

    /// <summary>Draws glyph quads: uv0.xy is the place on the page, uv0.z thickens the letter by that much of the field.</summary>
    public Material Material => field ??= CreateMaterial();

    /// <summary>Whether the face can show the character, whether or not it is in the atlas yet.</summary>
    public bool Has(int code) => typeface.Has(code);

    /// <summary>The glyph if it is in the atlas already.</summary>
    public Glyph? Find(int code) => glyphs.GetValueOrDefault(code);

    /// <summary>What stands for a character: its own glyph, else its capital's, else the fallback's, else a question mark.</summary>
    public Glyph? Resolve(int code) =>
        Get(code) ?? (Rune.IsValid(code) ? Get(Rune.ToUpperInvariant(new Rune(code)).Value) : null) ?? Fallback?.Get(code) ?? Get('?');

    Glyph? Get(int code) => Find(code) ?? (TryAdd(code) ? glyphs[code] : null);

    Material CreateMaterial()
    {
        var material = new Material(Assets.Load<Shader>("Shaders/UI/Text")) { Name = Name };
        material.Properties.Set(MainTextureId, pages[0]);
        material.Properties.Set(GradientScaleId, GradientScale);
        material.Properties.Set(TextureWidthId, PageSize);
        return material;
    }
}
