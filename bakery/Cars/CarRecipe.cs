/*
 * Turns one car's text into its assets: the car and its wear mask, and for a car with a rig also
 * that rig and the data for sculpting it. Build names the shared inputs first, then lets
 * CarAssembler do the work and writes the results under the job's name. A mistake in the car's
 * text becomes a fault of the job.
 */
using System.Text.Json;
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>Builds "CarModels/Citizen.car" into the template "CarModels/Citizen", and its wear mask.</summary>
public sealed class CarRecipe : ContentRecipe
{
    public override string Ending => ".car";
    public override string[] Code =>
    [
        "bakery/Cars", "bakery/Places/Lettering.cs", "game/Vehicle/CarRig.cs", "game/Car/Sculpt", "game/Car/Effects/Airflow/WindLineBakeData.cs",
        "game/Car/Effects/Lights/CarLightGlowShapeUtility.cs", "game/Car/Effects/Lights/LightWeaveSurface.cs",
    ];

    public override void Build(ContentJob job)
    {
        job.DependOn("Materials/Vehicle");
        job.DependOn("HeadLightGlowSettings.json");
        job.DependOn("RearLightGlowSettings.json");
        job.DependOn("WindowEdgeShadeSettings.json");
        job.DependOn("Spoilers");
        try
        {
            var titleFace = DrawnFace.Read(job.ReadText("Fonts/title-face.json"));
            var (car, rig, edit) = CarAssembler.Build(job.Name, job.Text, titleFace, EngineCode(job.ReadText($"Cars/{job.Name}.json")));
            job.Write(job.AssetPath, car);
            job.Write(CarVisualCustomizationApplicator.WearMaskResourceFolder + job.Name, WearMask.Paint(car.Root));
            // The car and its mask are written by now; the edit data goes out only together with a
            // rig.
            if (rig == null) return;
            job.Write(CarAssembler.RigFolder + job.Name, rig);
            job.Write(BodySculptEditingLibrary.ResourceRoot + job.Name, edit);
        }
        catch (CarTextException mistake)
        {
            // Only mistakes in the car's text are reported by line; malformed JSON, for one,
            // throws past this to the caller.
            job.Fault(mistake.Line, mistake.Message);
        }
    }

    /// <summary>Null for a truck, which is defined elsewhere and wears none.</summary>
    static string EngineCode(string definition)
    {
        if (definition == null) return null;
        using var document = JsonDocument.Parse(definition, new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        // A definition without the property gives null too, just as a missing definition does.
        return document.RootElement.TryGetProperty("badgeSpec", out var code) ? code.GetString() : null;
    }
}
