namespace Vantor.Localization.Shaping;

/// <summary>The value of a property for a stretch of code points, both ends included.</summary>
public readonly record struct RangeEntry<T>(int StartCodePoint, int EndCodePoint, T Value);

/// <summary>One property of all code points: sorted ranges, and what holds for a code point in none of them.</summary>
sealed class PropertyTable<T>(RangeEntry<T>[] ranges, T? unlisted = default)
{
    T[] direct = [];

    public T? this[int code] => (uint)code < (uint)direct.Length ? direct[code] : FindInRange(code, out T? value) ? value : unlisted;

    /// <summary>Lets the Basic Multilingual Plane answer by index.</summary>
    public PropertyTable<T> WithDirectTable(T? unlistedThere = default)
    {
        direct = new T[UnicodeDataProvider.BmpSize];
        Array.Fill(direct, unlistedThere);
        foreach (var (start, end, value) in ranges)
        {
            int first = Math.Max(start, 0), last = Math.Min(end, direct.Length - 1);
            if (first <= last) Array.Fill(direct, value, first, last - first + 1);
        }
        return this;
    }

    public PropertyTable<TPart> Select<TPart>(Func<T, TPart> part) =>
        new(Array.ConvertAll(ranges, range => new RangeEntry<TPart>(range.StartCodePoint, range.EndCodePoint, part(range.Value))));

    public bool FindInRange(int code, [MaybeNullWhen(false)] out T value)
    {
        for (int low = 0, high = ranges.Length - 1; low <= high;)
        {
            int middle = (low + high) / 2;
            if (code < ranges[middle].StartCodePoint) high = middle - 1;
            else if (code > ranges[middle].EndCodePoint) low = middle + 1;
            else
            {
                value = ranges[middle].Value;
                return true;
            }
        }
        value = default;
        return false;
    }
}
