using System.Reflection;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization.Metadata;

namespace Vantor.Online;

/// <summary>JSON as both sides speak it: no blanks, and a record's fields under their own names.</summary>
public static class WireJson
{
    public static JsonSerializerOptions Options { get; } = new()
    {
        IncludeFields = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepFieldsOnly } },
    };

    public static string Write(object? value) => JsonSerializer.Serialize(value, Options);

    /// <summary>Throws a <see cref="JsonException"/> for text that is not of this shape.</summary>
    public static T? Read<T>(string? json) => JsonSerializer.Deserialize<T>(json ?? "", Options);

    /// <summary>The default for text that is not of this shape.</summary>
    public static T? ReadOrDefault<T>(string? json)
    {
        try
        {
            return Read<T>(json);
        }
        catch (JsonException)
        {
            return default;
        }
    }

    // Beside fields, properties are only views of them.
    static void KeepFieldsOnly(JsonTypeInfo type)
    {
        if (type.Kind != JsonTypeInfoKind.Object || !type.Properties.Any(member => member.AttributeProvider is FieldInfo)) return;
        for (int i = type.Properties.Count - 1; i >= 0; i--)
            if (type.Properties[i].AttributeProvider is not FieldInfo) type.Properties.RemoveAt(i);
    }
}
