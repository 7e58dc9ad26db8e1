using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vantor.Engine;

/// <summary>The unused bytes between a struct's fields hold whatever lay there before, and would make equal assets differ.</summary>
internal static class Padding
{
    static readonly ConcurrentDictionary<Type, int[]> offsets = new();

    /// <summary>The memory of an array of plain data, with zeros for its padding.</summary>
    public static ReadOnlySpan<byte> Cleared(Array array)
    {
        Type element = array.GetType().GetElementType()!;
        int[] unused = offsets.GetOrAdd(element, UnusedOffsets);
        if (unused.Length == 0) return StoredTypes.BytesOf(array);

        byte[] bytes = StoredTypes.BytesOf(array).ToArray();
        for (int start = 0, size = RuntimeHelpers.SizeOf(element.TypeHandle); start < bytes.Length; start += size)
        {
            foreach (int offset in unused) bytes[start + offset] = 0;
        }
        return bytes;
    }

    static int[] UnusedOffsets(Type type)
    {
        byte[] marks = StoredTypes.BytesOf(Marked(type)).ToArray();
        return [.. Enumerable.Range(0, marks.Length).Where(offset => marks[offset] == 0)];
    }

    /// <summary>An array of one value, in which every byte that belongs to a field is 1.</summary>
    static Array Marked(Type type)
    {
        var one = Array.CreateInstance(type, 1);

        // Inline arrays and fixed buffers hold more than the one field that they declare.
        bool solid = type.IsPrimitive || type.IsEnum || Nullable.GetUnderlyingType(type) != null
            || type.IsDefined(typeof(InlineArrayAttribute)) || type.IsDefined(typeof(UnsafeValueTypeAttribute));
        if (solid)
        {
            StoredTypes.BytesOf(one).Fill(1);
            return one;
        }

        object value = one.GetValue(0)!;
        foreach (FieldInfo field in Authoring.StoredFieldsOf(type)) field.SetValue(value, Marked(field.FieldType).GetValue(0));
        one.SetValue(value, 0);
        return one;
    }
}
