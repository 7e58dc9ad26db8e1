using System.Collections;
using System.Reflection;

namespace Vantor.Bakery.Levels;

/// <summary>The 32-bit FNV-1a folds that tell whether the inputs of a mesh have changed.</summary>
public static class BuildHash
{
    public const uint Basis = Fnv.Offset32;

    /// <summary>Spreads a mesher's build version over all bits of its style hash.</summary>
    public const uint VersionSpread = 2654435761;

    public static void MixU(ref uint h, uint value)
    {
        for (int shift = 0; shift < 32; shift += 8) h = (h ^ (value >> shift & 0xFF)) * Fnv.Prime32;
    }

    public static void MixU(ref uint h, int value) => MixU(ref h, (uint)value);

    public static void MixF(ref uint h, float value) => MixU(ref h, BitConverter.SingleToUInt32Bits(value));

    public static void MixF(ref uint h, params ReadOnlySpan<float> values)
    {
        foreach (float value in values) MixF(ref h, value);
    }

    public static void MixF(ref uint h, Vector2 point) => MixF(ref h, point.X, point.Y);

    public static void MixF(ref uint h, Vector3 point) => MixF(ref h, point.X, point.Y, point.Z);

    public static uint Text(string text) => Fnv.Hash32(text.AsSpan());

    /// <summary>Hashes every public field of a style or record, in declared order. Other assets that it refers to count by name.</summary>
    public static uint Style(object style, params ReadOnlySpan<string> leftOut)
    {
        uint h = Basis;
        if (style != null) MixFields(ref h, style, leftOut);
        return h;
    }

    static void MixFields(ref uint h, object record, ReadOnlySpan<string> leftOut)
    {
        foreach (FieldInfo field in record.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance).OrderBy(f => f.MetadataToken))
        {
            if (!leftOut.Contains(field.Name)) MixValue(ref h, field.GetValue(record));
        }
    }

    static void MixValue(ref uint h, object value)
    {
        switch (value)
        {
            case null: MixU(ref h, Basis); break;
            case float number: MixF(ref h, number); break;
            case IConvertible plain: MixU(ref h, Text(plain.ToString(System.Globalization.CultureInfo.InvariantCulture))); break;
            case Asset asset: MixU(ref h, Text(asset.Name)); break;
            case IList list:
                MixU(ref h, list.Count);
                foreach (object item in list) MixValue(ref h, item);
                break;
            default: MixFields(ref h, value, []); break;
        }
    }
}
