using Vantor.Bakery.Places;
using Vantor.Environment;

namespace Vantor.Bakery.Levels;

/// <summary>
/// Builds each ".prop" file into a template. It is a solid that may be lettered, and whose nodes may shine back at headlights.
/// </summary>
public sealed class PropRecipe : ContentRecipe
{
    public override string Ending => ".prop";
    public override string[] Code => ["bakery/Levels/Props", "bakery/Places/Lettering.cs", "engine/Solids"];

    public override void Build(ContentJob job)
    {
        var face = DrawnFace.Read(job.ReadText("Fonts/title-face.json"));
        job.Write(job.AssetPath, SolidReader.Read(job.File, job.Text, job.ReadText, new()
        {
            ["text"] = (words, _) => Lettering.Write(face, words.Word("a text"), words.Number("a height"), words.Option("lean", 0f),
                words.Option("gap", 0f)),
            ["reflective"] = (words, site) =>
            {
                site.Node.Add(new HeadlightReactiveUnlit
                {
                    reactionDistance = words.Option("distance", 50f), beamAngleMultiplier = words.Option("wide", 2f),
                });
                return null;
            },
        }));
    }
}
