using Vantor.Bakery.People;

namespace Vantor.Bakery.Stickers;

/// <summary>
/// Draws the stickers of a ".stickers" text, each into a texture of its own, since the car's paint shows the whole of one.
/// They are drawn as the people are, with lettering and a cut edge besides; see docs/car-look.md.
/// </summary>
public sealed class StickerRecipe : ContentRecipe
{
    const string Defaults = "People/Pieces/head.pieces";

    public override string Ending => ".stickers";
    public override string[] Code => ["bakery/Stickers", "bakery/People"];

    public override void Build(ContentJob job)
    {
        try
        {
            var text = new StickerText(job);
            var library = new FigureLibrary();
            library.Add(Defaults, job.ReadText(Defaults) ?? "");
            library.Add(job.File, text.Drawings);
            foreach (var sheet in text.Sheets) job.Write($"{Path.GetDirectoryName(job.AssetPath)}/{sheet.Name}", Draw(library, sheet).ToSprite());
        }
        catch (FigureFault fault)
        {
            job.Fault(fault.File, fault.Line, fault.Message);
        }
    }

    static FigurePicture Draw(FigureLibrary library, StickerSheet sheet)
    {
        var (width, height) = sheet.Pixels;
        Matrix3x2 view = Matrix3x2.CreateScale(sheet.Scale) * Matrix3x2.CreateTranslation(width / 2f, height / 2f);
        using var page = new CelSheet(width, height);
        var painter = new FigurePainter(library, page, view);
        painter.Draw(sheet.Name);
        var picture = new FigureFinish(page, view, painter.Root, 1).Develop();
        CutEdge.Apply(picture, sheet.Edge * sheet.Scale, sheet.EdgeColor);
        return picture;
    }
}
