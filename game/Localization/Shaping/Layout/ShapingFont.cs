/*
 * Pairs a font file with an atlas baked from the same bytes, so that the glyph indices the shaper
 * gives can be found in the atlas. Open lends one Face for each ShapingFont and counts its users;
 * each Open needs one Dispose, and the last one closes the handle and frees the place in the
 * cache.
 */
namespace Vantor.Localization.Shaping;

/// <summary>A font file for the shaper, with an atlas that holds every one of its glyphs by index.</summary>
public sealed class ShapingFont : Asset
{
    const int MostFaces = 8, MostBytes = 256 * 1024;

    static readonly Dictionary<ShapingFont, Face> faces = [];

    public Font font;
    public DataAsset data;

    public static ShapingFont Bake(string name, byte[] file)
    {
        var typeface = Typeface.OfEveryGlyph(file);
        var font = new Font(typeface, new FontSettings { pageSize = 2048 }) { Name = name };
        font.Add(typeface.Codes);
        return new ShapingFont { Name = name, font = font, data = new DataAsset(file) };
    }

    /// <summary>The face is shared, and closes when all who opened it have disposed of it.</summary>
    public Face Open()
    {
        if (!faces.TryGetValue(this, out Face? face))
        {
            // Counts fonts that are open at once; a font that is already open can be opened again
            // even when the cache is full.
            if (faces.Count >= MostFaces) throw new InvalidOperationException("The bounded shaping-font cache is full.");
            // If the constructor throws, nothing is stored, and a later Open tries afresh.
            faces[this] = face = new Face(this);
        }
        face.References++;
        return face;
    }

    public sealed class Face : IDisposable
    {
        readonly ShapingFont owner;

        internal Face(ShapingFont owner)
        {
            if (owner.font == null || owner.data == null)
                throw new InvalidOperationException("Shaping requires a static atlas and bounded generated data.");
            if (owner.data.Bytes.Length is 0 or > MostBytes) throw new InvalidOperationException("Shaping data exceeds the pack bound.");
            this.owner = owner;
            Handle = HB.CreateFont(owner.data.Bytes.ToArray(), out int unitsPerEm);
            UnitsPerEm = unitsPerEm;
        }

        public Font Font => owner.font;
        public HarfBuzzSharp.Font Handle { get; }
        public int UnitsPerEm { get; }
        public int References { get; internal set; }

        public bool Has(int code) => Handle.TryGetGlyph(code, out uint _);

        public void Dispose()
        {
            // A Dispose too many, at zero references, does nothing. With two users, the first
            // takes the count to 1 and returns here.
            if (References == 0 || --References > 0) return;
            Handle.Dispose();
            faces.Remove(owner);
        }
    }
}
