/*
 * Builds a tree of DataNodes from UTF-8 JSON in one forward pass. Parse moves the reader to the
 * first token, and ReadValue calls itself through ReadRecord and ReadList, each leaving the reader
 * on the last token of its value. Malformed input ends in a call to the fault callback and a null
 * result.
 */
using System.Text;
using System.Text.Json;

namespace Vantor.Engine;

/// <summary>Reads JSON, with comments and trailing commas allowed, and keeps the line of every value.</summary>
internal ref struct JsonData(ReadOnlySpan<byte> text)
{
    static readonly JsonReaderOptions Lenient = new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip };

    readonly ReadOnlySpan<byte> text = text;
    /// <summary>
    /// Must not be readonly: the reader is a mutable struct, and Read would then advance a copy.
    /// </summary>
    Utf8JsonReader reader = new(text, Lenient);
    /// <summary>
    /// The byte offset up to which line breaks are already counted into line.
    /// </summary>
    int line = 1, counted;

    public static DataNode? Parse(ReadOnlySpan<byte> text, Action<int, string> fault)
    {
        // The reader rejects a byte order mark, so it is cut off first.
        var json = new JsonData(text.StartsWith(Encoding.UTF8.Preamble) ? text[Encoding.UTF8.Preamble.Length..] : text);
        try
        {
            json.reader.Read();
            DataNode data = json.ReadValue();
            // Throws if anything but comments or white space follows the value.
            json.reader.Read();
            return data;
        }
        catch (JsonException exception)
        {
            // The exception counts lines from zero and appends its position to the message, which
            // is cut off here.
            fault((int)(exception.LineNumber ?? 0) + 1, exception.Message.Split(" LineNumber:")[0]);
            return null;
        }
        catch (InvalidOperationException)
        {
            // GetString throws this for invalid bytes; the line is that of the last value begun.
            fault(json.line, "expected text in UTF-8");
            return null;
        }
    }

    DataNode ReadValue()
    {
        line += text[counted..(int)reader.TokenStartIndex].Count((byte)'\n');
        counted = (int)reader.TokenStartIndex;
        // Numbers, true and false keep their raw spelling, to be parsed once the field's type is
        // known.
        return reader.TokenType switch
        {
            JsonTokenType.StartObject => ReadRecord(),
            JsonTokenType.StartArray => ReadList(),
            JsonTokenType.Null => new DataNode(line),
            JsonTokenType.String => new DataNode(line) { Text = reader.GetString() },
            _ => new DataNode(line) { Text = Encoding.UTF8.GetString(reader.ValueSpan) },
        };
    }

    DataNode ReadRecord()
    {
        var record = DataNode.Record(line);
        while (reader.Read() && reader.TokenType != JsonTokenType.EndObject)
        {
            string name = reader.GetString()!;
            reader.Read();
            record.Members!.Add((name, ReadValue()));
        }
        return record;
    }

    DataNode ReadList()
    {
        var list = new DataNode(line) { Items = [] };
        while (reader.Read() && reader.TokenType != JsonTokenType.EndArray) list.Items.Add(ReadValue());
        return list;
    }
}
