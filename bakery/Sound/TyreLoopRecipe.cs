using Vantor.Audio;

namespace Vantor.Bakery.Sound;

/// <summary>
/// Bakes the loop of sliding tyres. Each line of a ".squeal" text is a field of <see cref="TyreSquealTimbre"/> and its value.
/// </summary>
public sealed class TyreLoopRecipe : ContentRecipe
{
    public override string Ending => ".squeal";
    public override string[] Code => ["bakery/Sound/TyreLoopRecipe.cs", "game/Audio/Tyres/Squeal"];
    public override int Stage => -1;

    public override void Build(ContentJob job)
    {
        var timbre = new TyreSquealTimbre();
        foreach (Statement line in Statement.Split(job.File, job.Text))
        {
            var field = line.Keyword == nameof(timbre.sampleRate) ? null : Authoring.FieldOf(typeof(TyreSquealTimbre), line.Keyword);
            if (field != null && line.Arguments is [var text] && float.TryParse(text, out float value) && float.IsFinite(value))
                field.SetValue(timbre, Convert.ChangeType(value, field.FieldType));
            else line.Fault("a field of the timbre and one number were expected");
        }
        AudioClip.Write(job, job.AssetPath, new TyreSquealSynth(timbre).GenerateTyreSquealSamples());
    }
}
