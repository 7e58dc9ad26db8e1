namespace Vantor.UI.Hud;

/// <summary>Composes readouts that change every frame in one shared buffer, without making a string: begin, append, apply.</summary>
public static class HudText
{
    static readonly char[] Buffer = new char[64];
    static readonly string[] SmallInts = [.. Enumerable.Range(0, 100).Select(value => value.ToString())];
    static int length;

    public static ReadOnlySpan<char> Composed => Buffer.AsSpan(0, length);

    public static void Begin() => length = 0;

    /// <summary>What does not fit is dropped.</summary>
    public static void Append(char character)
    {
        if (length < Buffer.Length) Buffer[length++] = character;
    }

    public static void Append(ReadOnlySpan<char> text)
    {
        foreach (char character in text) Append(character);
    }

    public static void AppendInt(long value, bool grouped = false) => AppendNumber(value, grouped ? "N0" : "D");

    public static void AppendPadded(int value, int digits) => AppendDigits(Math.Max(value, 0), digits);

    /// <param name="scaled">The value times ten to the power of the decimals, as <see cref="Scale"/> gives it.</param>
    public static void AppendFixed(long scaled, int decimals) => AppendFixed(Math.Max(scaled, 0), decimals, wholeDigits: 1);

    /// <summary>Minutes, seconds and their decimals: 1:15.4.</summary>
    public static void AppendClock(long scaled, int decimals)
    {
        (long minutes, long rest) = Math.DivRem(Math.Max(scaled, 0), 60 * Pow10(decimals));
        AppendInt(minutes);
        Append(':');
        AppendFixed(rest, decimals, wholeDigits: 2);
    }

    public static void Apply(Text? label) => label?.SetCharacters(Composed);

    /// <summary>Shows a whole number and its unit. A label that reads so already is left alone.</summary>
    public static void ShowInt(Text? label, long value, string unit = "") => Show(label, "", value, grouped: false, unit);

    /// <summary>Shows a score or a price, with its thousands apart.</summary>
    public static void ShowGrouped(Text label, long value, string sign = "") => Show(label, sign, value, grouped: true, "");

    public static void ShowFixed(Text? label, string sign, float value, int decimals, string unit = "")
    {
        Begin();
        Append(sign);
        AppendFixed(Scale(value, decimals), decimals);
        Append(unit);
        Apply(label);
    }

    /// <summary>A distance between two figures would flicker: the one that is shown stays until another is clearly nearer.</summary>
    public static float Steady(ref float shown, float value, float step)
    {
        if (MathF.Abs(value - shown) > 0.75f * step) shown = step * MathF.Round(value / step);
        return shown;
    }

    public static string SmallInt(int value) => (uint)value < SmallInts.Length ? SmallInts[value] : value.ToString();

    public static long Scale(float value, int decimals) => (long)Math.Round((double)value * Pow10(decimals), MidpointRounding.AwayFromZero);

    public static long Pow10(int decimals) => decimals < 1 ? 1 : 10 * Pow10(decimals - 1);

    static void Show(Text? label, string sign, long value, bool grouped, string unit)
    {
        Begin();
        Append(sign);
        AppendInt(value, grouped);
        Append(unit);
        Apply(label);
    }

    static void AppendFixed(long scaled, int decimals, int wholeDigits)
    {
        (long whole, long fraction) = Math.DivRem(scaled, Pow10(decimals));
        AppendDigits(whole, wholeDigits);
        if (decimals < 1) return;
        Append('.');
        AppendDigits(fraction, decimals);
    }

    static void AppendDigits(long value, int leastDigits)
    {
        for (long rest = value / 10; leastDigits > 1; leastDigits--, rest /= 10)
            if (rest == 0) Append('0');
        AppendNumber(value, "D");
    }

    static void AppendNumber(long value, string format)
    {
        Span<char> digits = stackalloc char[32];
        value.TryFormat(digits, out int count, format);
        Append(digits[..count]);
    }
}
