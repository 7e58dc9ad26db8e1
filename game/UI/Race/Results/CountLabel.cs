using System.Globalization;

namespace Vantor.UI.Race;

/// <summary>Writes a number that counts up into a label, without allocating.</summary>
sealed class CountLabel(Text label, string prefix)
{
    readonly float largest = label.FontSize;

    /// <summary>-1 while nothing is written.</summary>
    public int Shown { get; private set; } = -1;

    public void Forget() => Shown = -1;

    /// <summary>Takes the size at which the last number fits, or the figure would shrink and swell on its way there.</summary>
    public void FitTo(int last)
    {
        label.FontSize = largest;
        label.FontSize *= MathF.Min(1f, label.TextBox.Width / label.Measure($"{prefix}{last:N0}").X);
    }

    public void Write(float value)
    {
        int number = Math.Max(Maths.RoundToInt(value), 0);
        if (number == Shown) return;
        Shown = number;
        Span<char> buffer = stackalloc char[64];
        prefix.CopyTo(buffer);
        number.TryFormat(buffer[prefix.Length..], out int length, "N0", CultureInfo.CurrentCulture);
        label.SetCharacters(buffer[..(prefix.Length + length)]);
    }
}
