/*
 * Reads device rules from JSON, for the bundled asset through Load and for server or cached text
 * through Parse. Load throws when the asset is missing or fails its checks, while Parse hands back
 * null for malformed JSON and leaves further checks to its caller.
 */
using System.Text.Json;

namespace Vantor.App;

/// <summary>Rules for particular devices. The built-in ones and those from the server are written alike.</summary>
public sealed class DeviceCompatibilityDatabase
{
    /// <summary>
    /// IncludeFields is needed because the rules are plain public fields, which the serializer
    /// otherwise skips. The cached override is written with these options too.
    /// </summary>
    internal static readonly JsonSerializerOptions Json = new() { IncludeFields = true, ReadCommentHandling = JsonCommentHandling.Skip };

    public int version;
    public DeviceCompatibilityRule[] rules;
    public string[] veryLowGpuPrefixes, lowGpuPrefixes;

    /// <exception cref="InvalidOperationException">It is missing, or any of it is wrong.</exception>
    public static DeviceCompatibilityDatabase Load()
    {
        const string Name = nameof(DeviceCompatibilityDatabase);
        var text = Assets.Load<DataAsset>(Name) ?? throw new InvalidOperationException($"{Name} is missing.");
        if (Parse(text.Text, out _) is not { version: 1, rules: not null } database)
            throw new InvalidOperationException($"{Name} has an invalid schema.");
        if (!database.rules.All(rule => rule is { IsValid: true })) throw new InvalidOperationException($"{Name} has an invalid rule.");
        return database;
    }

    /// <summary>
    /// The JSON literal null gives a null result with no error, so callers must test the result.
    /// </summary>
    internal static DeviceCompatibilityDatabase? Parse(string json, out string? error)
    {
        try
        {
            error = null;
            return JsonSerializer.Deserialize<DeviceCompatibilityDatabase>(json, Json);
        }
        catch (JsonException exception)
        {
            error = exception.Message;
            return null;
        }
    }
}
