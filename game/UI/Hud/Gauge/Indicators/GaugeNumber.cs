/*
 * Writes the smoothed value into a label and scales the node by its position in the range. Write
 * composes the characters in stack buffers, so that a readout that changes every frame builds no
 * string of its own.
 */
using System.Globalization;

namespace Vantor.UI.Hud;

/// <summary>Writes the value, and swells and pulses as it climbs.</summary>
public sealed class GaugeNumber : GaugeIndicator
{
    const int LongestNumber = 96, LongestAffix = 16, MostDigits = 16;

    [Authored] int decimalPlaces, minimumIntegerDigits = 3;
    [Authored] bool useThousandsSeparator;
    [Authored] string prefix = "", suffix = "";
    [Authored] float scaleAtMinimum = 1f, scaleAtMaximum = 1.12f;
    [Authored] float pulseAmount = 0.06f, pulseFrequency = 4f, pulseThreshold = 0.82f;
    [Authored(Optional = true)] Text? label;

    Vector3? authoredScale;
    string format;

    protected override void ApplyValue(float normalized, float rawValue, float time)
    {
        if ((label ??= Node.Get<Text>()) == null) return;
        Write(rawValue);
        float pulse = normalized >= pulseThreshold && pulseAmount > 0f ? 1f + pulseAmount * Wave(pulseFrequency, time) : 1f;
        // The scale found on the first call is kept as the base. Multiplying the current scale
        // instead would let the growth pile up frame by frame.
        Node.LocalScale = (authoredScale ??= Node.LocalScale) * Maths.LerpUnclamped(scaleAtMinimum, scaleAtMaximum, normalized) * pulse;
    }

    static string Zeros(int count) => new('0', Math.Clamp(count, 0, MostDigits));

    // A pattern of zeros pads after the sign. A value that rounds to nothing loses its sign.
    void Write(float value)
    {
        // Built once, so later changes to the digits have no effect. Three whole digits and one
        // decimal give "000.0", which writes 42.5 as 042.5.
        format ??= useThousandsSeparator ? $"N{decimalPlaces}" : $"0{Zeros(minimumIntegerDigits - 1)}.{Zeros(decimalPlaces)}";
        Span<char> number = stackalloc char[LongestNumber], whole = stackalloc char[LongestNumber + 2 * LongestAffix];
        value.TryFormat(number, out int length, format, CultureInfo.InvariantCulture);
        ReadOnlySpan<char> digits = number[..length];
        // -0.4 without decimals comes out as -000 and is shown as 000; -001 keeps its sign.
        if (digits is ['-', .. var rest] && !rest.ContainsAnyInRange('1', '9')) digits = rest;
        whole.TryWrite($"{prefix}{digits}{suffix}", out length);
        label!.SetCharacters(whole[..length]);
    }
}
