/*
 * Lays a small texture over the car's side view, z across and y up from the bottom of the body's
 * bounds, and computes each texel by itself. Paint gathers the bounds and wheel hubs, and At turns
 * a place into the three amounts.
 */
using Vantor.Car;
using Vantor.Car.Look;

namespace Vantor.Bakery.Cars;

/// <summary>Paints where one car gathers dirt (red), scratches (green) and rust (blue), as seen from its side.</summary>
public static class WearMask
{
    const int Width = 128, Height = 48;

    public static Texture Paint(Node car)
    {
        Bounds body = CarVisualCustomizationApplicator.WearMesh(CarVisualCustomizationApplicator.FindWearBody(car)).Bounds;
        Vector2[] hubs =
            [.. car.FindAllInChildren<WheelController>().Select(wheel => new Vector2(wheel.Node.Position.Z, wheel.Node.Position.Y))];
        var mask = new Texture(Width, Height) { Filter = TextureFilter.Bilinear };
        var texels = mask.Edit<Color32>();
        for (int i = 0; i < texels.Length; i++)
        {
            // Half a texel is added to sample at centres: texel 130 is column 2, row 1, so its
            // share is (2.5/128, 1.5/48).
            var share = new Vector2((i % Width + .5f) / Width, (i / Width + .5f) / Height);
            texels[i] = At(new Vector2(body.Min.Z, body.Min.Y) + share * new Vector2(body.Size.Z, body.Size.Y), share, hubs);
        }
        return mask;
    }

    /// <param name="hubs">A hub's height is its wheel's radius.</param>
    static Color At(Vector2 place, Vector2 share, Vector2[] hubs)
    {
        float low = 1 - Maths.SmoothRamp(0, .55f, share.Y), sill = 1 - Maths.SmoothRamp(.04f, .2f, share.Y);
        float ends = Maths.SmoothRamp(.38f, .5f, Math.Abs(share.X - .5f));
        // Measured from the tyre's edge: full up to .05 m outside it, gone at .24 m. Max throws on
        // an empty list, so the car needs a wheel.
        float arch = hubs.Max(hub => 1 - Maths.SmoothRamp(.05f, .24f, Vector2.Distance(place, hub) - hub.Y));
        // An ellipse centred .55 m from the hub towards negative z.
        float spray =
            hubs.Max(hub => 1 - Maths.SmoothRamp(.3f, 1, ((place - hub + new Vector2(.55f, 0)) / new Vector2(.85f, .5f)).Length()));
        float widest = 1 - Maths.SmoothRamp(.05f, .3f, Math.Abs(share.Y - .35f));
        return new Color(.15f + .5f * low + .35f * spray, .25f + .45f * widest + .3f * ends,
            .15f + .8f * Math.Max(arch, sill) + .15f * ends);
    }
}
