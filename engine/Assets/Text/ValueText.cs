using System.Globalization;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>
/// Values as authors write them: numbers, true and false, names of an enumeration ("A, B" for flags), colours as #RRGGBB(AA) or
/// three or four numbers, turns as three angles, and any other struct of numbers as those numbers in a row ("0.5 1").
/// </summary>
public static class ValueText
{
    static readonly char[] Separators = [' ', ',', '\t', '\n', '\r'];

    public static bool TryParse<T>(string text, out T value)
    {
        object? parsed = Parse(text, typeof(T));
        value = parsed == null ? default! : (T)parsed;
        return parsed != null;
    }

    /// <summary>Null when the text is no such value.</summary>
    public static object? Parse(string text, Type type)
    {
        if (type == typeof(string)) return text;
        if (type == typeof(float)) return float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float f) ? f : null;
        if (type == typeof(bool)) return bool.TryParse(text, out bool flag) ? flag : null;
        if (type.IsEnum) return ParseEnum(text, type);
        if (type.IsPrimitive) return ParsePrimitive(text, type);
        if (type == typeof(Color)) return ParseColor(text);
        if (type == typeof(Color32) && ParseColor(text) is { } color && text.StartsWith('#')) return (Color32)color;
        if (type == typeof(Color32) && Words(text).Length == 3) return ParseRow(text + " 255", type);
        if (type == typeof(Quaternion) && Numbers(text) is [var x, var y, var z]) return Turn.Euler(x, y, z);
        return type.IsValueType ? ParseRow(text, type) : null;
    }

    /// <summary>What a fault message says was expected.</summary>
    public static string Describe(Type type)
    {
        if (type == typeof(string)) return "a text";
        if (type == typeof(bool)) return "true or false";
        if (type == typeof(float) || type == typeof(double)) return "a number";
        if (type.IsEnum) return "one of " + string.Join(", ", Enum.GetNames(type));
        if (type.IsPrimitive) return "a whole number";
        if (type == typeof(Color) || type == typeof(Color32)) return "a colour such as #59D9FF";
        if (type == typeof(Quaternion)) return "three angles";
        if (Authoring.ElementOf(type) != null) return "a list";
        return $"a {type.Name} ({string.Join(", ", Authoring.FieldsOf(type).Select(field => field.Name))})";
    }

    /// <summary>The numbers of a row; null if anything else stands in it.</summary>
    public static float[]? Numbers(string text)
    {
        string[] words = Words(text);
        float[] numbers = new float[words.Length];
        for (int i = 0; i < words.Length; i++)
            if (!float.TryParse(words[i], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[i])) return null;
        return numbers;
    }

    internal static string[] Words(string text) => text.Split(Separators, StringSplitOptions.RemoveEmptyEntries);

    // The parser also takes any number and joins any names, which makes sense for flags only.
    static object? ParseEnum(string text, Type type)
    {
        string[] names = Words(text);
        if (!Enum.TryParse(type, string.Join(',', names), ignoreCase: true, out object? value)) return null;
        return (names.Length == 1 && Enum.IsDefined(type, value)) || type.IsDefined(typeof(FlagsAttribute)) ? value : null;
    }

    static object? ParsePrimitive(string text, Type type)
    {
        try
        {
            return Convert.ChangeType(text, type, CultureInfo.InvariantCulture);
        }
        catch (Exception exception) when (exception is FormatException or OverflowException)
        {
            return null;
        }
    }

    static Color? ParseColor(string text)
    {
        if (text.StartsWith('#')) return Color.TryParse(text, out Color color) ? color : null;
        return Numbers(text) switch
        {
            [var r, var g, var b] => new Color(r, g, b),
            [var r, var g, var b, var a] => new Color(r, g, b, a),
            _ => null,
        };
    }

    static object? ParseRow(string text, Type type)
    {
        string[] words = Words(text);
        FieldInfo[] fields = Authoring.FieldsOf(type);
        if (words.Length != fields.Length) return null;
        object row = Authoring.Create(type);
        for (int i = 0; i < fields.Length; i++)
        {
            if (Parse(words[i], fields[i].FieldType) is not { } value) return null;
            fields[i].SetValue(row, value);
        }
        return row;
    }
}
