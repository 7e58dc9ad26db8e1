using System.Text;
using Vantor.Audio;

namespace Vantor.Bakery.Sound;

/// <summary>
/// Bakes the loop of sliding tyres. A line of a ".squeal" text is a field of <see cref="TyreSquealTimbre"/> and its value, or a layer
/// as in a ".sounds" text, which sounds with the squeal.
/// </summary>
public sealed class TyreLoopRecipe : ContentRecipe
{
    const float LayersLufs = -6f, Drive = 0.7f;    // the squeal alone comes to -8

    public override string Ending => ".squeal";
    public override string[] Code => ["bakery/Sound", "engine/Sound/Signal", "game/Audio/Tyres/Squeal"];
    public override int Stage => -1;

    public override void Build(ContentJob job)
    {
        var timbre = new TyreSquealTimbre();
        var layers = new StringBuilder();
        foreach (Statement line in Statement.Split(job.File, job.Text))
        {
            if (line.Keyword is "tone" or "noise")
            {
                layers.AppendLine(line.From(0));
                continue;
            }
            var field = line.Keyword == nameof(timbre.sampleRate) ? null : Authoring.FieldOf(typeof(TyreSquealTimbre), line.Keyword);
            if (field != null && line.Arguments is [var text] && float.TryParse(text, out float value) && float.IsFinite(value))
                field.SetValue(timbre, Convert.ChangeType(value, field.FieldType));
            else line.Fault("a field of the timbre and one number were expected");
        }
        float[] squeal = new TyreSquealSynth(timbre).GenerateTyreSquealSamples();
        if (layers.Length > 0) Add(layers, timbre, squeal);
        AudioClip.Write(job, job.AssetPath, squeal);
    }

    static void Add(StringBuilder layers, TyreSquealTimbre timbre, float[] squeal)
    {
        string text = $"sound Layers lufs={LayersLufs} loop={timbre.duration}\n{layers}";
        float[] more = ClipBaker.Bake(SoundScript.ReadAll(("", text)), "Layers")[0];
        for (int i = 0; i < squeal.Length; i++) squeal[i] = MathF.Tanh(Drive * (squeal[i] + more[i]));
        float level = timbre.outputVolume / squeal.Max(MathF.Abs);
        foreach (ref float sample in squeal.AsSpan()) sample *= level;
    }
}
