/*
 * Builds the sprites of one text. Build fills a library with the shared pieces and the job's own,
 * then goes through it by name; Draw decides from the opening verb which crops to write, and moods
 * add further figures.
 */
namespace Vantor.Bakery.People;

/// <summary>Draws the people, unknown drivers and crew logos of a ".figure" text. The format is described in docs/scenes.md.</summary>
public sealed class FigureRecipe : ContentRecipe
{
    static readonly string[] SharedPieces = ["People/Pieces/head.pieces", "People/Pieces/hands.pieces", "People/Pieces/clothes.pieces"];

    public override string Ending => ".figure";
    public override string[] Code => ["bakery/People"];

    public override void Build(ContentJob job)
    {
        try
        {
            var library = new FigureLibrary();
            foreach (string file in SharedPieces) library.Add(file, job.ReadText(file) ?? "");
            // Added after the shared pieces, so a name used twice is reported against this text
            // and not against the shared one.
            library.Add(job.File, job.Text);
            // Shared pieces come round here too, but Draw writes nothing for the verb "piece".
            foreach (var (name, piece) in library.Pieces)
            {
                var crops = new FigureCrops(library, name);
                Draw(job, crops, piece.Head.Verb, name);
                // Each mood gets its own FigureCrops, as the mood is given when that is made.
                foreach (string mood in crops.Moods) job.Write($"People/Figures/{name}.{mood}", new FigureCrops(library, name, mood).Figure().ToSprite());
            }
        }
        catch (FigureFault fault)
        {
            // The first fault ends the loop, so the pieces after it are not drawn.
            job.Fault(fault.File, fault.Line, fault.Message);
        }
    }

    static void Draw(ContentJob job, FigureCrops crops, string kind, string name)
    {
        if (kind == "logo") job.Write($"People/Logos/{name}", crops.Logo().ToSprite());
        if (kind is not ("person" or "stranger")) return;
        job.Write($"People/Figures/{name}", crops.Figure().ToSprite());
        job.Write($"People/Portraits/{name}", crops.Portrait(512).ToSprite());
        job.Write($"People/MapFaces/{name}", crops.MapFace().ToSprite());
        if (kind == "person") job.Write($"People/Tokens/face_{name}", crops.Token().ToSprite());
    }
}
