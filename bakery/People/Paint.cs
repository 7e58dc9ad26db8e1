namespace Vantor.Bakery.People;

/// <summary>A material: its colour in light, in shadow, of its ink and of its highlight.</summary>
sealed record Paint(Vector3 Lit, Vector3 Dark, Vector3 Ink, Vector3 Shine)
{
    /// <summary>Colours left out follow from the first: shadows lean to violet, never to grey.</summary>
    public static Paint Of(params string[] hex)
    {
        Vector3 lit = Rgb(hex[0]), dark = hex.Length > 1 ? Rgb(hex[1]) : lit * new Vector3(.60f, .59f, .74f);
        return new(lit, dark,
            hex.Length > 2 ? Rgb(hex[2]) : dark * new Vector3(.26f, .22f, .28f) + new Vector3(.02f, .015f, .04f),
            hex.Length > 3 ? Rgb(hex[3]) : Vector3.Min(Vector3.One, lit * 1.18f + new Vector3(.10f, .10f, .11f)));
    }

    static Vector3 Rgb(string hex)
    {
        int v = Convert.ToInt32(hex[1..], 16);
        return new Vector3(v >> 16, v >> 8 & 255, v & 255) / 255;
    }
}
