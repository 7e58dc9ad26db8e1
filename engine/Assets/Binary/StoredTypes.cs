using System.Collections;
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Vantor.Engine;

/// <summary>What precedes a reference in an asset file.</summary>
internal enum StoredAs : byte { Null, Earlier, Path, Inline }

/// <summary>What the writer and the reader of asset files agree on about a type.</summary>
internal static class StoredTypes
{
    static readonly ConcurrentDictionary<Type, uint> layouts = new(), defaults = new();

    public static string NameOf(Type type) => $"{type.FullName}, {type.Assembly.GetName().Name}";

    public static uint LayoutOf(Type type) => layouts.GetOrAdd(type, static t => AssetFile.Checksum(Encoding.UTF8.GetBytes(Describe(t))));

    /// <summary>A file also keeps the values that its recipe left alone, so it is stale once a class starts with others.</summary>
    public static uint DefaultsOf(Type type) =>
        defaults.GetOrAdd(type, static t => AssetFile.Checksum(new AssetWriter(Authoring.Create(t)).Bytes));

    /// <summary>The memory of an array of plain data.</summary>
    public static Span<byte> BytesOf(Array array) => MemoryMarshal.CreateSpan(
        ref MemoryMarshal.GetArrayDataReference(array), array.Length * RuntimeHelpers.SizeOf(array.GetType().GetElementType()!.TypeHandle));

    public static Array ToArray(ICollection items, Type element)
    {
        if (items is Array same) return same;
        var array = Array.CreateInstance(element, items.Count);
        items.CopyTo(array, 0);
        return array;
    }

    static string Describe(Type type) =>
        string.Join(';', Authoring.StoredFieldsOf(type).Select(field => $"{field.Name}:{DescribeField(field.FieldType)}"));

    // Classes are entered in the file by themselves; structs and enumerations are part of whatever holds them.
    static string DescribeField(Type type)
    {
        if (type.IsEnum) return string.Join(',', Enum.GetNames(type).Select(name => $"{name}={Enum.Parse(type, name):D}"));
        if (type == typeof(StoredBytes)) return DescribeField(typeof(byte[]));
        if (type.IsArray) return DescribeField(type.GetElementType()!) + "[]";
        if (type.IsValueType && !type.IsPrimitive) return $"({Describe(type)})";
        return type.Name + string.Concat(type.GenericTypeArguments.Select(DescribeField));
    }
}
