using Vantor.Bakery.Painting;

namespace Vantor.Bakery.Places;

/// <summary>Builds each ".place" file, a solid with lamps, lettering, plants and views, into a template with its light baked.</summary>
public sealed class PlaceRecipe : ContentRecipe
{
    public override string Ending => ".place";
    public override string[] Code => ["bakery/Places", AtlasRecipe.CodeFolder];

    /// <summary>After the atlases of the plants and the skies.</summary>
    public override int Stage => 2;

    public override void Build(ContentJob job)
    {
        job.DependOn("Materials/Places");
        var words = new PlaceWords(job);
        Template template = SolidReader.Read(job.File, job.Text, job.ReadText, words.Keywords);
        new PlaceBaker(template.Root, words).Bake();
        job.Write(job.AssetPath, template);
    }
}
