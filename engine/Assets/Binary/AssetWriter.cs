/*
 * Flattens an object graph into bytes by walking the stored fields of each object in turn. The
 * constructor does the whole walk, so Types and Bytes are complete as soon as it returns. Write
 * chooses the form of a value, and the methods for lists, tables and objects come back to it for
 * their contents. Any change to the order or form of what is written needs the same change in
 * AssetReader.
 */
using System.Collections;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>Writes the values of an asset file. Plain data goes out as it lies in memory.</summary>
internal sealed class AssetWriter
{
    readonly MemoryStream stream = new();
    readonly BinaryWriter writer;
    readonly Dictionary<object, int> written = new(ReferenceEqualityComparer.Instance);
    readonly object root;

    public AssetWriter(object root)
    {
        this.root = root;
        writer = new BinaryWriter(stream);
        Write(root, typeof(object));
    }

    public List<Type> Types { get; } = [];
    public ReadOnlySpan<byte> Bytes => stream.GetBuffer().AsSpan(0, (int)stream.Length);

    void Write(object? value, Type type)
    {
        // The order of these tests matters. The root is written out even if it has a path, or its
        // file would only name itself; when something inside points back to it, it is found in the
        // table and becomes Earlier with index 0.
        if (Authoring.IsPlainData(type)) WritePlain(value, type);
        else if (type.IsValueType && Nullable.GetUnderlyingType(type) == null) WriteFields(value!);
        else if (value == null) writer.Write((byte)StoredAs.Null);
        else if (value is Asset { AssetPath: { } path } && value != root) WritePath(path, value.GetType());
        else if (written.TryGetValue(value, out int index))
        {
            writer.Write((byte)StoredAs.Earlier);
            writer.Write7BitEncodedInt(index);
        }
        else WriteInline(value, type);
    }

    void WritePlain(object? value, Type type)
    {
        var one = Array.CreateInstance(type, 1);
        one.SetValue(value, 0);
        writer.Write(Padding.Cleared(one));
    }

    void WritePath(string path, Type type)
    {
        writer.Write((byte)StoredAs.Path);
        writer.Write(StoredTypes.NameOf(type));
        writer.Write(path);
    }

    void WriteInline(object value, Type type)
    {
        writer.Write((byte)StoredAs.Inline);
        // No byte tells which of these branches was taken: the reader works it out from the
        // declared type, so both sides must agree.
        if (type == typeof(string) || type == typeof(ShaderId)) writer.Write(value.ToString()!);
        else if (value is StoredBytes bytes) WriteBytes(bytes);
        else if (Authoring.ElementOf(type) is { } element) WriteList((ICollection)value, element);
        else if (value is IDictionary table)
        {
            // Keys and values come out in matching order, and the reader pairs them by position.
            WriteList(table.Keys, type.GenericTypeArguments[0]);
            WriteList(table.Values, type.GenericTypeArguments[1]);
        }
        else WriteObject(value);
    }

    void WriteList(ICollection items, Type element)
    {
        // Only one count is stored, from which several dimensions could not be restored.
        if (items is Array { Rank: > 1 }) throw new NotSupportedException($"{items.GetType()} cannot be stored; use a flat array.");
        writer.Write7BitEncodedInt(items.Count);
        if (Authoring.IsPlainData(element)) writer.Write(Padding.Cleared(StoredTypes.ToArray(items, element)));
        else foreach (object? item in items) Write(item, element);
    }

    void WriteBytes(StoredBytes bytes)
    {
        using StoredBytes.Lease lent = bytes.Lend();
        writer.Write7BitEncodedInt(lent.Span.Length);
        writer.Write(lent.Span);
    }

    void WriteObject(object value)
    {
        Type type = value.GetType();
        if (value is IEnumerable) throw new NotSupportedException($"{type} cannot be stored; declare an array, a List or a Dictionary.");
        if (!Types.Contains(type)) Types.Add(type);
        writer.Write7BitEncodedInt(Types.IndexOf(type));
        // Numbered from 0 and before its fields are written, so that a circle of references ends
        // in an Earlier entry instead of endless recursion.
        written.Add(value, written.Count);
        WriteFields(value);
    }

    void WriteFields(object value)
    {
        foreach (FieldInfo field in Authoring.StoredFieldsOf(value.GetType())) Write(field.GetValue(value), field.FieldType);
    }
}
