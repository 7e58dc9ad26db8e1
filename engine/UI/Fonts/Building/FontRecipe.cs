namespace Vantor.Engine.UI;

/// <summary>
/// Builds a ".font" text into a <see cref="Typeface"/> at its own path and one <see cref="Font"/> for each atlas it names.
/// </summary>
public sealed class FontRecipe : ContentRecipe
{
    // Made in advance: Latin-1 and the common marks. A drawn face is small enough to be made whole.
    static readonly int[] UsualCodes =
        [.. Enumerable.Range(' ', 95), .. Enumerable.Range(0xA1, 95), .. "–—‘’“”•…−€←↑→↓★✓".Select(mark => (int)mark)];

    public override string Ending => ".font";
    public override string[] Code => ["engine/UI/Fonts", "engine/UI/Shapes"];

    public override void Build(ContentJob job)
    {
        var source = Definitions.Fill(new Source(), job.Text, job.File);
        if (ReadFace(source, job) is not { } face)
        {
            job.Fault(1, $"no face \"{source.drawing}{source.packaged}\"; expected \"drawing\" or \"packaged\" to name one");
            return;
        }

        job.Write(job.AssetPath, face);
        foreach (var (suffix, settings) in source.atlases)
        {
            var font = new Font(face, settings);
            font.Add(source.drawing != "" ? face.Codes : UsualCodes);
            job.Write($"{job.AssetPath} {suffix}", font);
        }
    }

    static Typeface? ReadFace(Source source, ContentJob job)
    {
        if (source.drawing != "") return job.ReadText(source.drawing) is { } json ? DrawnFace.Read(json) : null;
        return PackagedFonts.Read(source.packaged) is { } file ? TrueTypeFace.Read(file, kerned: UsualCodes) : null;
    }

    sealed class Source
    {
        /// <summary>A content file with outlines of our own, or the name of a font file in the font package.</summary>
        public string drawing = "", packaged = "";

        public Dictionary<string, FontSettings> atlases = [];
    }
}
