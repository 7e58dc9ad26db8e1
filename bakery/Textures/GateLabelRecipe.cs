/*
 * Bakes the words on the race gates into one single-channel atlas, a cell for each wording. Build
 * fills the settings from the text, reads the drawn face, and takes index and words in pairs from
 * Wordings; Set turns the words into an outline and Paint puts it into the cell of that index.
 * Grid, indices and cell rectangles all come from HologramLabelAtlas, so the picture follows that
 * class when its layout changes.
 */
using Vantor.Track;

namespace Vantor.Bakery.Textures;

/// <summary>Letters a ".labels" text into the distance picture that the race gates show their words from.</summary>
public sealed class GateLabelRecipe : ContentRecipe
{
    const int CellWidth = 256, CellHeight = 128;

    sealed class Labels
    {
        public string face = "", start = "", finish = "", finalLap = "", lap = "", numberedLap = "";

        /// <summary>In shares of a cell's height and width.</summary>
        public float capHeight = 0.33f, widest = 0.92f;

        /// <summary>In ems, and sideways for each unit of height.</summary>
        public float tracking, slant;
    }

    public override string Ending => ".labels";
    public override string[] Code => ["bakery/Textures/GateLabelRecipe.cs", "bakery/Textures/DistanceWords.cs", "game/Race/Gates/HologramLabelAtlas.cs"];

    public override void Build(ContentJob job)
    {
        Labels labels = Definitions.Fill(new Labels(), job.Text, job.File);
        if (job.ReadText(labels.face) is not { } drawing) return;
        Typeface face = DrawnFace.Read(drawing);
        var atlas =
            new Texture(CellWidth * HologramLabelAtlas.Columns, CellHeight * HologramLabelAtlas.Rows, TextureFormat.R8, Mips.Authored)
            {
                Filter = TextureFilter.Trilinear,
                Wrap = TextureWrap.Clamp,
            };
        foreach ((int index, string words) in Wordings(labels))
        {
            // A wording with a missing letter is reported and its cell left unpainted, while the
            // others are still lettered.
            if (words.All(letter => face.Has(letter))) Paint(atlas, index, Set(words, face, labels));
            else job.Fault(1, $"the face lacks a letter of \"{words}\"");
        }
        atlas.FillLevels();
        job.Write(job.AssetPath, atlas);
    }

    /// <summary>
    /// The numbered laps fill the whole square of lap and total, so with a maximum of 3 there are
    /// nine, lap 3 of 1 among them. In the numberedLap pattern {0} is the lap and {1} the total.
    /// </summary>
    static IEnumerable<(int Index, string Words)> Wordings(Labels labels) =>
    [
        (HologramLabelAtlas.StartIndex, labels.start), (HologramLabelAtlas.FinishIndex, labels.finish),
        (HologramLabelAtlas.FinalLapIndex, labels.finalLap), (HologramLabelAtlas.LapFallbackIndex, labels.lap),
        .. from total in Enumerable.Range(1, HologramLabelAtlas.MaxLapNumber)
           from lap in Enumerable.Range(1, HologramLabelAtlas.MaxLapNumber)
           select (HologramLabelAtlas.LapIndex(lap, total), string.Format(labels.numberedLap, lap, total)),
    ];

    /// <summary>
    /// Turns shares into texels: by default capitals are 0.33 * 128 = 42.24 high and a line at most
    /// 0.92 * 256 = 235.52 wide.
    /// </summary>
    static Outline Set(string words, Typeface face, Labels labels) => DistanceWords.Set(words, face, new(CellWidth, CellHeight),
        labels.capHeight * CellHeight, labels.widest * CellWidth, labels.tracking, labels.slant);

    static void Paint(Texture atlas, int index, Outline words)
    {
        Vector4 cell = HologramLabelAtlas.RectOf(index);
        // Rounds because a share times the size can land just below a whole texel, and cutting it
        // off would shift the cell by one.
        int corner = Maths.RoundToInt(cell.Y * atlas.Height) * atlas.Width + Maths.RoundToInt(cell.X * atlas.Width);
        DistanceWords.Paint(atlas, corner, CellWidth, CellHeight, words);
    }
}
