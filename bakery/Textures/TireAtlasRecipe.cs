using Vantor.Car.Look;

namespace Vantor.Bakery.Textures;

/// <summary>
/// Paints a ".tires" text into the atlas of sidewalls and treads. The text is JSON, and places run from 0 to 1 across a strip.
/// The start of every strip shows only what runs all the way round, which is what a spinning tyre is drawn with.
/// </summary>
public sealed class TireAtlasRecipe : ContentRecipe
{
    const int Width = 2048, StripHeight = 64, TileWidth = Width / TireMeshBuilder.TreadTilesPerAtlasRow;
    const float LetterFoot = 0.3f, LetterHeight = 0.42f, LetterStretch = 2.5f, CutHalfWidth = 0.035f;

    sealed class Atlas
    {
        public string face = "";
        public Color rubber, tread, groove;

        /// <summary>In the order of the designs; the later designs share the treads of the first.</summary>
        public Wall[] walls = [];
        public Tread[] treads = [];
    }

    sealed class Wall
    {
        public string name = "";
        public Color ink, band;
        public Vector2[] bands = [];
    }

    sealed class Tread
    {
        public Vector2[] grooves = [];

        /// <summary>How far the cuts reach in from each edge, and by how much of a tile they sweep forwards.</summary>
        public float reach, sweep;
    }

    public override string Ending => ".tires";
    public override string[] Code => ["bakery/Textures/TireAtlasRecipe.cs", "game/Car/Look/Tires/TireAtlasLayout.cs"];

    public override void Build(ContentJob job)
    {
        var atlas = Definitions.Fill(new Atlas(), job.Text, job.File);
        if (job.ReadText(atlas.face) is not { } drawing)
        {
            job.Fault(1, $"expected the file of a drawn face, not \"{atlas.face}\"");
            return;
        }
        var face = DrawnFace.Read(drawing);
        var texture = new Texture(Width, StripHeight * TireMeshBuilder.AtlasSlots, mips: Mips.Authored)
        {
            DrawnOnly = true, WrapU = TextureWrap.Repeat,
        };
        texture.Edit<Color32>().Fill(atlas.rubber);
        foreach (var (design, wall) in atlas.walls.Index())
        {
            float[] letters = Lettering(face, wall.name);
            Paint(texture, TireAtlasLayout.SidewallSlot((TireDesign)design), (x, y) =>
                Color.Lerp(Within(wall.bands, y) ? wall.band : atlas.rubber, wall.ink, letters[y * Width + x]));
        }
        foreach (var (design, tread) in atlas.treads.Index())
            Paint(texture, TireAtlasLayout.TreadSlot((TireDesign)design), (x, y) => IsCut(tread, x, y) ? atlas.groove : atlas.tread);
        texture.FillLevels();
        job.Write(job.AssetPath, texture);
    }

    static void Paint(Texture texture, int slot, Func<int, int, Color> colourAt)
    {
        var strip = texture.Edit<Color32>().Slice(slot * StripHeight * Width, StripHeight * Width);
        for (int i = 0; i < strip.Length; i++) strip[i] = colourAt(i % Width, i / Width);
    }

    static float RowAt(float across) => TireAtlasLayout.AtlasV(0, across) * TireMeshBuilder.AtlasSlots * StripHeight;

    static float Across(int row) => Maths.InverseLerp(RowAt(0), RowAt(1), row + 0.5f);

    static bool Within(Vector2[] spans, int row) => Array.Exists(spans, span => Across(row) >= span.X && Across(row) <= span.Y);

    static bool IsCut(Tread tread, int column, int row)
    {
        const float cutsPerTile = 2;
        float fromEdge = 0.5f - Math.Abs(Across(row) - 0.5f);
        float along = cutsPerTile * ((float)column / TileWidth + tread.sweep * (2 * fromEdge - 0.5f));
        return Within(tread.grooves, row)
            || (fromEdge < tread.reach && Math.Abs(Maths.Repeat(along, 1) - 0.5f) < cutsPerTile * CutHalfWidth);
    }

    /// <summary>The name twice round the wall, as coverage.</summary>
    static float[] Lettering(Typeface face, string name)
    {
        float height = (RowAt(LetterHeight) - RowAt(0)) / face.CapHeight, width = height * LetterStretch;
        var contours = new List<Vector2[]>();
        foreach (float middle in (float[])[Width * 0.25f, Width * 0.75f])
        {
            float pen = middle - width * name.Sum(letter => face.AdvanceOf(letter)) / 2;
            foreach (char letter in name)
            {
                var place = Matrix3x2.CreateScale(width, height) * Matrix3x2.CreateTranslation(pen, RowAt(LetterFoot));
                contours.AddRange(face.OutlineOf(letter).Transformed(place).Contours);
                pen += width * face.AdvanceOf(letter);
            }
        }
        return new Outline([.. contours]).Coverage(Width, StripHeight);
    }
}
