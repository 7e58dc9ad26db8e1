namespace Vantor.Bakery.Textures;

/// <summary>
/// Builds a ".ramp" text into a row of colours that shaders look up by a value from 0 to 1. Each line is a key, "PLACE COLOUR", and from
/// one to the next the colour eases over.
/// </summary>
public sealed class RampRecipe : ContentRecipe
{
    const int Width = 256;

    public override string Ending => ".ramp";
    public override string[] Code => ["bakery/Textures/RampRecipe.cs"];

    public override void Build(ContentJob job)
    {
        List<(float Place, Color Color)> keys = [];
        foreach (Statement line in Statement.Split(job.File, job.Text))
        {
            if (line.Words is [var place, var name] && float.TryParse(place, out float at) && Color.TryParse(name, out Color color))
                keys.Add((at, color));
            else line.Fault("expected \"PLACE COLOUR\"");
        }
        if (keys.Count == 0) return;

        var ramp = new Texture(Width, 1) { Wrap = TextureWrap.Clamp, Filter = TextureFilter.Bilinear };
        var texels = ramp.Edit<Color32>();
        for (int i = 0; i < Width; i++)
        {
            Color color = keys[0].Color;
            foreach (var (from, to) in keys.Zip(keys.Skip(1)))
                color = Color.Lerp(color, to.Color, Maths.SmoothRamp(from.Place, to.Place, (i + 0.5f) / Width));
            texels[i] = color;
        }
        job.Write(job.AssetPath, ramp);
    }
}
