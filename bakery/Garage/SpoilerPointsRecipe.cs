/*
 * Loads every car model, asks SpoilerPoints which names fit on it, and writes the answers as one
 * asset keyed by the car's path.
 */
namespace Vantor.Bakery.Garage;

/// <summary>Lists what fits each of the cars named in "PartModels/SpoilerPoints.points".</summary>
public sealed class SpoilerPointsRecipe : ContentRecipe
{
    public override string Ending => ".points";
    public override string[] Code => ["bakery/Cars", "game/Data/Parts/SpoilerPoints.cs"];

    /// <summary>After the cars.</summary>
    public override int Stage => 1;

    public override void Build(ContentJob job)
    {
        job.DependOn("CarModels");
        job.DependOn("Spoilers");
        var points = new SpoilerPoints();
        foreach (string car in Assets.PathsIn("CarModels", AssetFile.Ending))
            if (Assets.Load<Template>(car) is { } template) points.fits[car] = SpoilerPoints.NamesOn(template);
        job.Write(job.AssetPath, points);
    }
}
