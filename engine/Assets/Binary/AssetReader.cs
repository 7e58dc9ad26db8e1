/*
 * Rebuilds an object graph from a run of values that carries no field names, so the declared type
 * of each field decides how the next bytes are read. ReadRoot starts a recursion in which Read
 * picks the form, and ReadInline, ReadFields and ReadArray call back into it for what lies inside.
 * Each step must take up exactly what AssetWriter wrote, in the same order, or all that follows is
 * misread.
 */
using System.Collections;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>Reads back what <see cref="AssetWriter"/> wrote.</summary>
/// <param name="source">Where the same bytes can be had again; null if nowhere.</param>
internal sealed class AssetReader(BinaryReader reader, List<Type> types, AssetSource? source)
{
    readonly List<object> objects = [];

    public Asset ReadRoot()
    {
        var root = (Asset)Read(typeof(Asset))!;
        // Inner assets are told only when the whole graph is filled. The root is left to the
        // caller, and assets loaded by path are not in this list.
        foreach (Asset inner in objects.OfType<Asset>().Where(asset => asset != root)) inner.OnLoaded();
        return root;
    }

    object? Read(Type type)
    {
        // Plain data and structs have no leading byte that tells their form; a nullable struct
        // that holds references has one, as it may be null.
        if (Authoring.IsPlainData(type)) return ReadArray(type, 1).GetValue(0);
        if (type.IsValueType && Nullable.GetUnderlyingType(type) == null) return ReadFields(Authoring.Create(type));
        return (StoredAs)reader.ReadByte() switch
        {
            StoredAs.Null => null,
            StoredAs.Earlier => objects[reader.Read7BitEncodedInt()],
            StoredAs.Path => ReadPath(Type.GetType(reader.ReadString()) ?? type, reader.ReadString()),
            _ => ReadInline(type),
        };
    }

    static Asset? ReadPath(Type type, string path)
    {
        Asset? asset = Assets.Load(path, type);
        if (asset == null) Log.Error($"[Assets] A built asset refers to the {type.Name} \"{path}\", which is missing.");
        return asset;
    }

    object ReadInline(Type type)
    {
        if (type == typeof(string)) return reader.ReadString();
        if (type == typeof(ShaderId)) return ShaderId.Of(reader.ReadString());
        if (type == typeof(StoredBytes)) return ReadBytes();
        if (type.IsArray) return ReadList(type.GetElementType()!);
        if (Authoring.ElementOf(type) is { } element) return Activator.CreateInstance(type, ReadList(element))!;
        if (typeof(IDictionary).IsAssignableFrom(type)) return ReadTable(type);
        object value = Authoring.Create(types[reader.Read7BitEncodedInt()]);
        // Listed before its fields are read, because the writer numbers objects in that order and
        // a field further in may refer back to this one. The root is 0, the first object inside it
        // 1.
        objects.Add(value);
        return ReadFields(value);
    }

    StoredBytes ReadBytes()
    {
        int length = reader.Read7BitEncodedInt();
        if (source == null || length < StoredBytes.LeastDeferred) return new StoredBytes(reader.ReadBytes(length));
        // Only the place is kept; the stream then skips the bytes, so that the next value is read
        // from where it begins.
        var deferred = new StoredBytes(source, reader.BaseStream.Position, length);
        reader.BaseStream.Position += length;
        return deferred;
    }

    IDictionary ReadTable(Type type)
    {
        Array keys = ReadList(type.GenericTypeArguments[0]), values = ReadList(type.GenericTypeArguments[1]);
        var table = (IDictionary)Authoring.Create(type);
        for (int i = 0; i < keys.Length; i++) table[keys.GetValue(i)!] = values.GetValue(i);
        return table;
    }

    Array ReadList(Type element) => ReadArray(element, reader.Read7BitEncodedInt());

    Array ReadArray(Type element, int length)
    {
        var array = Array.CreateInstance(element, length);
        if (Authoring.IsPlainData(element)) reader.BaseStream.ReadExactly(StoredTypes.BytesOf(array));
        else for (int i = 0; i < length; i++) array.SetValue(Read(element), i);
        return array;
    }

    object ReadFields(object value)
    {
        foreach (FieldInfo field in Authoring.StoredFieldsOf(value.GetType())) field.SetValue(value, Read(field.FieldType));
        return value;
    }
}
