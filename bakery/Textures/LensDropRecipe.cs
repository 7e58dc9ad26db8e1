namespace Vantor.Bakery.Textures;

/// <summary>
/// Paints a ".drops" text into a sheet of water drops on glass: two rows of round ones, and one of runners with a tail above them. Each is
/// a clear body with a bright lower rim and one gleam.
/// </summary>
public sealed class LensDropRecipe : ContentRecipe
{
    const int FrameSize = 64, Columns = 4, Rows = 3, Samples = 3;

    sealed class Sheet
    {
        public int seed = 1;

        /// <summary>The opacity of the body, of the rim and of the gleam.</summary>
        public float body = 0.2f, rim = 0.75f, gleam = 0.9f;
    }

    /// <summary>A drop: its radius, how much higher than wide it is, and a smaller one that runs into it.</summary>
    readonly record struct Shape(float Radius, float Stretch, Vector2 Beside, float BesideRadius, float Tail)
    {
        /// <summary>Below 0 inside.</summary>
        public float Edge(Vector2 place)
        {
            float round = (place * new Vector2(1f, 1f / Stretch)).Length() - Radius, other = (place - Beside).Length() - BesideRadius;
            float up = Maths.Clamp01(place.Y / 0.9f), tail = Tail > 0f && place.Y > 0f ? Math.Abs(place.X) - Radius * 0.75f * (1f - up) : 1f;
            return Math.Min(Math.Min(round, other), Math.Max(tail, place.Y - 0.9f));
        }
    }

    public override string Ending => ".drops";
    public override string[] Code => ["bakery/Textures/LensDropRecipe.cs"];

    public override void Build(ContentJob job)
    {
        var sheet = Definitions.Fill(new Sheet(), job.Text, job.File);
        var random = new Xorshift((uint)sheet.seed);
        var texture = new Texture(Columns * FrameSize, Rows * FrameSize, mips: Mips.Authored);
        var pixels = texture.Edit<Color32>();
        for (int frame = 0; frame < Columns * Rows; frame++)
        {
            bool runs = frame >= Columns * (Rows - 1);
            var shape = new Shape(runs ? 0.3f : random.Range(0.5f, 0.66f), runs ? 1.2f : random.Range(0.9f, 1.25f),
                runs ? Vector2.Zero : random.InsideCircle() * 0.5f, runs ? 0f : random.Range(0.2f, 0.38f), runs ? 1f : 0f);
            int corner = (Rows - 1 - frame / Columns) * FrameSize * texture.Width + frame % Columns * FrameSize;
            for (int i = 0; i < FrameSize * FrameSize; i++)
            {
                var (y, x) = Math.DivRem(i, FrameSize);
                pixels[corner + y * texture.Width + x] = Color.White.WithAlpha(Cover(shape, sheet, new Vector2(x, y)));
            }
        }
        texture.FillLevels();
        job.Write(job.AssetPath, texture);
    }

    static float Cover(in Shape shape, Sheet sheet, Vector2 pixel)
    {
        float sum = 0f;
        for (int sample = 0; sample < Samples * Samples; sample++)
        {
            var inside = new Vector2(sample % Samples + 0.5f, sample / Samples + 0.5f) / Samples;
            var place = (pixel + inside) * 2f / FrameSize - Vector2.One;
            if (shape.Edge(place) > 0f) continue;
            bool onRim = shape.Edge(place + new Vector2(0.05f, -0.15f)) > 0f;
            bool inGleam = (place - new Vector2(-0.35f, 0.35f) * shape.Radius).Length() < 0.22f * shape.Radius;
            sum += onRim ? sheet.rim : inGleam ? sheet.gleam : sheet.body;
        }
        return sum / (Samples * Samples);
    }
}
