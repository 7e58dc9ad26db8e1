namespace Vantor.Engine;

/// <summary>The glass behind which a screen effect may show the 3D picture: a pixel shows what lies elsewhere in that.</summary>
static class CurvedGlass
{
    static readonly ShaderId curvature = "_Curvature";

    static float Bulge => MathF.Max(Graphics.ScreenEffect.OrNull()?.Properties.GetFloat(curvature) ?? 0f, 0f);

    /// <summary>What a pixel of the screen shows, as a pixel of the flat picture.</summary>
    public static Vector2 Behind(Vector2 pixel)
    {
        float bulge = Bulge;
        if (bulge == 0f) return pixel;
        Vector2 middle = (Vector2)Screen.Size / 2f, outward = (pixel - middle) / middle;
        return middle + middle * outward * ((1f + bulge * outward.LengthSquared()) / (1f + 2f * bulge));
    }

    /// <summary>What of the flat picture surely lies behind a part of the screen; both are shares.</summary>
    public static Rect Behind(Rect part)
    {
        float bulge = Bulge;
        if (bulge == 0f) return part;
        // Whatever is seen lies between its own place and this much nearer to the middle.
        Vector2 middle = new(0.5f);
        return part.Intersection(new Rect(middle + (part.Min - middle) / (1f + 2f * bulge), part.Size / (1f + 2f * bulge)));
    }

    /// <summary>Where on the screen a pixel of the flat picture is seen.</summary>
    public static Vector2 InFront(Vector2 pixel)
    {
        float bulge = Bulge;
        if (bulge == 0f) return pixel;
        Vector2 middle = (Vector2)Screen.Size / 2f, outward = (pixel - middle) / middle * (1f + 2f * bulge);
        float wanted = outward.Length(), seen = wanted;
        for (int step = 0; step < 6; step++) seen -= (seen + bulge * seen * seen * seen - wanted) / (1f + 3f * bulge * seen * seen);
        return wanted == 0f ? middle : middle + middle * outward * (seen / wanted);
    }
}
