using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Vantor.Data;

/// <summary>The small texts that garage slots hold. They also travel with ghosts, so any of them may be damaged.</summary>
internal static class StoredText
{
    static readonly JsonSerializerOptions Options = new()
    {
        IncludeFields = true,
        NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepFieldsOnly } },
    };

    /// <summary>The numbers of a list with commas; none unless all of them can be read.</summary>
    public static float[] Numbers(string? text)
    {
        string[] parts = text?.Split(',') ?? [];
        var numbers = new float[parts.Length];
        for (int index = 0; index < parts.Length; index++)
        {
            if (!float.TryParse(parts[index], NumberStyles.Float, CultureInfo.InvariantCulture, out numbers[index])) return [];
        }
        return numbers;
    }

    public static string ToJson<T>(T record) => JsonSerializer.Serialize(record, Options);

    public static bool TryReadJson<T>(string? text, [NotNullWhen(true)] out T? record)
    {
        record = default;
        if (string.IsNullOrWhiteSpace(text)) return false;
        try
        {
            record = JsonSerializer.Deserialize<T>(text, Options);
            return record != null;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>Only fields are stored, and vectors and colours spell theirs in lower case.</summary>
    static void KeepFieldsOnly(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object) return;
        foreach (var member in type.Properties.ToArray())
        {
            if (member.AttributeProvider is not System.Reflection.FieldInfo) type.Properties.Remove(member);
            else if (type.Type == typeof(Vector3) || type.Type == typeof(Color)) member.Name = member.Name.ToLowerInvariant();
        }
    }
}
