using System.Text;
using Vantor.Audio.Synth;

namespace Vantor.Bakery.Sound;

/// <summary>An ".engine" text is its own pack. Building it only makes sure that it will open, and names the line if not.</summary>
public sealed class EnginePackRecipe : ContentRecipe
{
    public override string Ending => ".engine";
    public override string[] Code => ["bakery/Sound/EnginePackRecipe.cs", "game/Audio/Synth/EnginePack.cs"];

    public override void Build(ContentJob job)
    {
        try
        {
            _ = new EnginePack(job.Text);
            job.WriteFile(job.AssetPath + ".bytes", Encoding.UTF8.GetBytes(job.Text));
        }
        catch (LineFault fault)
        {
            job.Fault(fault.Line, fault.Message);
        }
    }
}
