namespace Vantor.Bakery.Cars;

/// <summary>Builds "CarModels/Citizen.car" into the template "CarModels/Citizen".</summary>
public sealed class CarRecipe : ContentRecipe
{
    public override string Ending => ".car";
    public override string[] Code => ["bakery/Cars", "game/Vehicle/CarRig.cs"];

    public override void Build(ContentJob job)
    {
        job.DependOn("Materials/Vehicle");
        job.DependOn("HeadLightGlowSettings.json");
        job.DependOn("RearLightGlowSettings.json");
        job.DependOn("Spoilers");
        try
        {
            job.Write(job.AssetPath, CarAssembler.Build(job.Name, job.Text));
        }
        catch (CarTextException mistake)
        {
            job.Fault(mistake.Line, mistake.Message);
        }
    }
}
