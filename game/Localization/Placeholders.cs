/*
 * Replaces placeholders in one pass: Fill finds them by pattern, and Print reads the named member
 * by reflection and formats it with the given provider. Inserted values are not searched again.
 */
using System.Reflection;
using System.Text.RegularExpressions;

namespace Vantor.Localization;

/// <summary>Fills "{name}" and "{name:format}" from the members of an object. Braces that name no member stay as they are.</summary>
static partial class Placeholders
{
    const BindingFlags Members = BindingFlags.Instance | BindingFlags.Public | BindingFlags.IgnoreCase;

    /// <summary>
    /// Group 1 is the name and group 2 the format, which is empty when there is no colon.
    /// </summary>
    [GeneratedRegex(@"\{(\w+)(?::([^{}]*))?\}")]
    private static partial Regex Placeholder { get; }

    [return: NotNullIfNotNull(nameof(text))]
    public static string? Fill(string? text, object? values, IFormatProvider provider) =>
        text == null || values == null ? text : Placeholder.Replace(text, match => Print(match, values, provider));

    static string Print(Match match, object values, IFormatProvider provider)
    {
        object? value;
        switch (values.GetType().GetMember(match.Groups[1].Value, MemberTypes.Field | MemberTypes.Property, Members))
        {
            case [PropertyInfo property, ..]:
                value = property.GetValue(values);
                break;
            case [FieldInfo field, ..]:
                value = field.GetValue(values);
                break;
            default:
                return match.Value;
        }
        // With the invariant provider, 1500 under "{silver:N0}" prints as "1,500". A null value
        // prints as nothing, and a value that is not IFormattable ignores the format.
        return value is IFormattable number ? number.ToString(match.Groups[2].Value, provider) : $"{value}";
    }
}
