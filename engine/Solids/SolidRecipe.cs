namespace Vantor.Engine;

/// <summary>Builds each ".solid" file into a template at the same path.</summary>
public sealed class SolidRecipe : ContentRecipe
{
    public override string Ending => ".solid";
    public override string[] Code => ["engine/Solids"];

    public override void Build(ContentJob job) => job.Write(job.AssetPath, SolidReader.Read(job.File, job.Text, job.ReadText));
}
