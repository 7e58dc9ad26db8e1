/*
 * Holds a figure's pixels as colour with alpha in W, can cut them to a disc, and turns them into a
 * texture for a sprite.
 */
namespace Vantor.Bakery.People;

/// <summary>A finished picture with straight alpha, its top row first.</summary>
sealed class FigurePicture(int width, int height)
{
    public readonly int Width = width, Height = height;
    public readonly Vector4[] Pixels = new Vector4[width * height];

    /// <summary>Lays the picture on a round ground and cuts it to that.</summary>
    public FigurePicture OnDisc(Vector3 ground)
    {
        float radius = Width / 2f;
        for (int i = 0; i < Pixels.Length; i++)
        {
            float fromMiddle = Vector2.Distance(new(i % Width + .5f, i / Width + .5f), new(radius));
            // Alpha now comes from the disc alone, fading over one pixel: at width 100 it is 1 up
            // to 48 from the middle, .5 at 48.5 and 0 from 49. The pixels are changed in place.
            Pixels[i] = new(Vector3.Lerp(ground, Pixels[i].AsVector3(), Pixels[i].W), Maths.Clamp01(radius - 1 - fromMiddle));
        }
        return this;
    }

    public Sprite ToSprite()
    {
        var texture = new Texture(Width, Height, mips: Mips.Authored) { Filter = TextureFilter.Trilinear, Wrap = TextureWrap.Clamp };
        var texels = texture.Edit<Color32>();
        // Rows are turned over on the way: in a picture 4 wide and 3 high, pixel 1 of the top row
        // lands at texel 9.
        for (int i = 0; i < Pixels.Length; i++)
            texels[(Height - 1 - i / Width) * Width + i % Width] = (Color)Vector4.Clamp(Pixels[i], Vector4.Zero, Vector4.One);
        texture.FillLevels();
        return new Sprite(texture);
    }
}
