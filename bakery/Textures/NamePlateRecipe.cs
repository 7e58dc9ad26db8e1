/*
 * Letters up to four names into a two by two atlas of 512 by 128 texels. Build reads the settings
 * and the drawn face, then has DistanceWords set each name and paint it into the cell that its
 * place in the list decides. Reordering the names therefore moves them to other cells.
 */
namespace Vantor.Bakery.Textures;

/// <summary>Letters a ".plates" text into the four name plates that rock sheds choose from, two by two from the top left.</summary>
public sealed class NamePlateRecipe : ContentRecipe
{
    const int Columns = 2, Rows = 2, CellWidth = 256, CellHeight = 64;
    const float CapHeight = 0.5f, Widest = 0.86f, Tracking = 0.08f;

    sealed class Plates
    {
        public string face = "";
        public string[] names = [];
    }

    public override string Ending => ".plates";
    public override string[] Code => ["bakery/Textures/NamePlateRecipe.cs", "bakery/Textures/DistanceWords.cs"];

    public override void Build(ContentJob job)
    {
        Plates plates = Definitions.Fill(new Plates(), job.Text, job.File);
        // Surplus names are reported, but the first four are still painted.
        if (plates.names.Length > Columns * Rows) job.Fault(1, $"there is room for {Columns * Rows} names");
        if (job.ReadText(plates.face) is not { } drawing) return;

        Typeface face = DrawnFace.Read(drawing);
        var atlas = new Texture(CellWidth * Columns, CellHeight * Rows, TextureFormat.R8, Mips.Automatic)
        {
            Filter = TextureFilter.Trilinear,
            Wrap = TextureWrap.Clamp,
        };
        foreach (var (index, name) in plates.names.Take(Columns * Rows).Index())
        {
            if (!name.All(letter => face.Has(letter))) job.Fault(1, $"the face lacks a letter of \"{name}\"");
            else
            {
                // Rows of texels count from the opposite end to the names, hence the subtraction:
                // name 1 gets row 1 and corner 64 * 512 + 256 = 33024, name 2 gets row 0 and
                // corner 0.
                int row = Rows - 1 - index / Columns, corner = row * CellHeight * atlas.Width + index % Columns * CellWidth;
                DistanceWords.Paint(atlas, corner, CellWidth, CellHeight, DistanceWords.Set(
                    name, face, new(CellWidth, CellHeight), CapHeight * CellHeight, Widest * CellWidth, Tracking));
            }
        }
        job.Write(job.AssetPath, atlas);
    }
}
