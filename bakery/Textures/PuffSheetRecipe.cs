using Vantor.Car.Effects;

namespace Vantor.Bakery.Textures;

/// <summary>
/// Paints a ".puffs" text into a row of clouds, each a heap of balls. The text is JSON: a list of clouds, each a list of balls as
/// x, y, height and radius, from -1 to 1. A texel holds light data: in red and green the way it faces, in blue how deep in its cloud it is.
/// </summary>
public sealed class PuffSheetRecipe : ContentRecipe
{
    const int CellSize = 128;
    const float Melting = 0.035f;

    /// <summary>How far a texel faces away from the middle of its own ball instead of that of the cloud.</summary>
    const float LobeShare = 0.38f;

    sealed class Sheet
    {
        public Vector4[][] clouds = [];
    }

    public override string Ending => ".puffs";
    public override string[] Code => ["bakery/Textures/PuffSheetRecipe.cs"];

    public override void Build(ContentJob job)
    {
        var clouds = Definitions.Fill(new Sheet(), job.Text, job.File).clouds;
        var sheet = new Texture(Math.Max(clouds.Length, 1) * CellSize, CellSize) { Wrap = TextureWrap.Clamp };
        var pixels = sheet.Edit<Color32>();
        for (int i = 0; i < clouds.Length * CellSize * CellSize; i++)
        {
            var (y, x) = Math.DivRem(i, sheet.Width);
            pixels[i] = Texel(clouds[x / CellSize], new Vector2(x % CellSize + 0.5f, y + 0.5f) * 2f / CellSize - Vector2.One);
        }
        job.Write(job.AssetPath, sheet);
    }

    /// <summary>Depth is 0.25 on the outline, and goes on falling outside it so that the outline can be cut cleanly at any size.</summary>
    static Color Texel(Vector4[] balls, Vector2 place)
    {
        float Inside(Vector4 ball) => ball.W - Vector2.Distance(place, ball.AsVector2());
        float Height(Vector4 ball) =>
            Inside(ball) > 0f ? ball.Z + MathF.Sqrt(Inside(ball) * (2f * ball.W - Inside(ball))) : Inside(ball) - 10f;

        Vector4 front = balls.MaxBy(Height);
        Vector2 facing = Vector2.Lerp(place, (place - front.AsVector2()) / front.W, LobeShare).ClampLength(1f) * 0.5f + new Vector2(0.5f);

        // The balls melt into each other, so that a cloud wears down to one rag and not to a handful of beads.
        float depth = MathF.Log(balls.Sum(ball => MathF.Exp(Inside(ball) / Melting))) * Melting;
        return new Color(facing.X, facing.Y, 0.25f + 1.5f * depth);
    }
}
