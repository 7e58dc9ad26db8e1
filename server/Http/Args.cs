/*
 * Reads a call's JSON into typed values and throws Refusal.InvalidRequest for what does not fit.
 * Parse takes only an object as the root; the getters look a name up through the indexer and hand
 * the element to TextOf, NumberOf, IntOf or ItemsOf, which check its kind and size. A missing name
 * gives an undefined element, which those four refuse. Has, OptionalText, Object and Snapshot are
 * the ones that do not throw for it.
 */
using System.Text;
using System.Text.Json;

namespace Vantor.Server;

/// <summary>A call's JSON arguments. Whatever is missing, of another kind or too long is an invalid request.</summary>
public readonly struct Args(JsonElement root)
{
    const int LongestText = 256, ShortText = 64, LargestSnapshot = 128 << 10;

    public static Args Parse(ReadOnlySpan<byte> json)
    {
        // An empty body counts as an object without members, so a call that needs no arguments may
        // send nothing.
        JsonElement parsed = ParseValue(json.IsEmpty ? "{}"u8 : json);
        return parsed.ValueKind == JsonValueKind.Object ? new Args(parsed) : throw Refusal.InvalidRequest;
    }

    public bool Has(string name) => this[name].ValueKind is not (JsonValueKind.Undefined or JsonValueKind.Null);

    public string Text(string name, int longest = LongestText) => TextOf(this[name], longest);

    /// <summary>Empty for null.</summary>
    public string OptionalText(string name) => Has(name) ? Text(name) : "";

    /// <summary>
    /// Takes the spellings that Guid.TryParse knows, such as capitals or braces, and gives back one
    /// form, in lower case with hyphens, so that equal ids are equal texts.
    /// </summary>
    public string Id(string name) => Guid.TryParse(Text(name), out Guid id) ? id.ToString() : throw Refusal.InvalidRequest;

    public long Long(string name) => NumberOf(this[name]);

    public int Int(string name) => IntOf(this[name]);

    /// <summary>
    /// Clamps before the cast, so a whole number beyond int is brought into the range and not
    /// refused: 5000000000 between 1 and 100 gives 100. Math.Clamp throws if least is above most.
    /// </summary>
    public int Clamped(string name, int least, int most) => (int)Math.Clamp(Long(name), least, most);

    public bool Bool(string name) =>
        this[name].ValueKind is JsonValueKind.True or JsonValueKind.False ? this[name].GetBoolean() : throw Refusal.InvalidRequest;

    /// <summary>
    /// Checks nothing yet: if the value is missing or no object, it is the first required getter on
    /// the result that refuses.
    /// </summary>
    public Args Object(string name) => new(this[name]);

    public string[] Texts(string name, int most) => Array.ConvertAll(ItemsOf(this[name], most), item => TextOf(item, LongestText));

    /// <summary>An object of short texts.</summary>
    public Dictionary<string, string> NamedTexts(string name, int most)
    {
        if (this[name].ValueKind != JsonValueKind.Object) throw Refusal.InvalidRequest;
        var texts = new Dictionary<string, string>();
        // A name sent twice keeps its last value and counts once, as the limit below is checked on
        // the finished dictionary.
        foreach (JsonProperty item in this[name].EnumerateObject()) texts[Sound(() => item.Name)] = TextOf(item.Value, ShortText);
        return texts.Count <= most && texts.Keys.All(key => key.Length <= ShortText) ? texts : throw Refusal.InvalidRequest;
    }

    public int[] Ints(string name, int most) => Array.ConvertAll(ItemsOf(this[name], most), IntOf);

    /// <summary>A list of objects that travels inside a text.</summary>
    public Args[] Embedded(string name, int most) =>
        Array.ConvertAll(ItemsOf(ParseValue(Encoding.UTF8.GetBytes(Text(name, int.MaxValue))), most), item => new Args(item));

    /// <summary>A car's build, sent as an object or as a text holding one; empty when it is neither, or too large.</summary>
    public string Snapshot(string name)
    {
        try
        {
            byte[] json =
                Encoding.UTF8.GetBytes(this[name].ValueKind == JsonValueKind.Object ? this[name].GetRawText() : Text(name, int.MaxValue));
            // The limit is 131072 bytes of UTF-8, checked before the parsing. The text goes on as
            // it was sent, spaces included, and is not written anew.
            return json.Length <= LargestSnapshot && ParseValue(json).ValueKind == JsonValueKind.Object
                ? Encoding.UTF8.GetString(json)
                : "";
        }
        catch (Refusal)
        {
            return "";
        }
    }

    JsonElement this[string name]
    {
        get
        {
            // A lambda in a struct cannot capture a parameter of its primary constructor, so the
            // root is copied to a local first.
            JsonElement whole = root;
            // TryGetProperty would throw on a root that is no object, such as that of
            // default(Args), which the Gateway gives to uploads. Such a root is treated as one
            // without members.
            return whole.ValueKind == JsonValueKind.Object ? Sound(() => whole.TryGetProperty(name, out JsonElement value) ? value : default)
                : default;
        }
    }

    /// <summary>Names and texts are only decoded when read, and half a character cannot be.</summary>
    static T Sound<T>(Func<T> read)
    {
        try
        {
            return read();
        }
        catch (InvalidOperationException)
        {
            throw Refusal.InvalidRequest;
        }
    }

    static JsonElement ParseValue(ReadOnlySpan<byte> json)
    {
        try
        {
            return JsonElement.Parse(json);
        }
        catch (JsonException)
        {
            throw Refusal.InvalidRequest;
        }
    }

    // PostgreSQL cannot store a zero character.
    static string TextOf(JsonElement value, int longest) =>
        Sound(value.GetString) is { } text && text.Length <= longest && !text.Contains('\0') ? text : throw Refusal.InvalidRequest;

    /// <summary>
    /// TryGetInt64 throws for other kinds, hence the check of the kind first, and gives false for
    /// fractions and for what exceeds 64 bits.
    /// </summary>
    static long NumberOf(JsonElement value) =>
        value.ValueKind == JsonValueKind.Number && value.TryGetInt64(out long number) ? number : throw Refusal.InvalidRequest;

    static int IntOf(JsonElement value) =>
        NumberOf(value) is >= int.MinValue and <= int.MaxValue and var n ? (int)n : throw Refusal.InvalidRequest;

    /// <summary>
    /// The length is checked before the elements are copied, so an overlong list costs no second
    /// array.
    /// </summary>
    static JsonElement[] ItemsOf(JsonElement value, int most) =>
        value.ValueKind == JsonValueKind.Array && value.GetArrayLength() <= most
            ? [.. value.EnumerateArray()]
            : throw Refusal.InvalidRequest;
}
