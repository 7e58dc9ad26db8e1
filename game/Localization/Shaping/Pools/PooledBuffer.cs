namespace Vantor.Localization.Shaping;

/// <summary>A growing run of values in a borrowed array. Its owner embeds it and never copies it, since a copy would share the array.</summary>
public struct PooledBuffer<T>
{
    const int LeastCapacity = 4;

    public T[] data;
    public int count;

    public readonly int Capacity => data?.Length ?? 0;
    public readonly Span<T> Span => data.AsSpan(0, count);

    /// <summary>Any slot of the array, also one beyond the count.</summary>
    public readonly ref T this[int index] => ref data[index];

    public void Rent(int capacity)
    {
        Return();
        if (capacity > 0) data = ArrayPool<T>.Rent(capacity);
    }

    public void Return()
    {
        ArrayPool<T>.Return(data);
        this = default;
    }

    /// <summary>Empties it and leaves the values lying in the array.</summary>
    public void FakeClear() => count = 0;

    public readonly void ClearData() => Span.Clear();

    public void Clear()
    {
        ClearData();
        count = 0;
    }

    public void EnsureCapacity(int required)
    {
        if (Capacity < required) Grow(required);
    }

    /// <summary>The slots that this adds hold whatever the array held.</summary>
    public void EnsureCount(int required)
    {
        EnsureCapacity(required);
        count = Math.Max(count, required);
    }

    public void Grow(int required)
    {
        T[] larger = ArrayPool<T>.Rent(Math.Max(required, Math.Max(2 * Capacity, LeastCapacity)));
        Span.CopyTo(larger);
        ArrayPool<T>.Return(data);
        data = larger;
    }

    public void Add(T item)
    {
        EnsureCapacity(count + 1);
        data[count++] = item;
    }

    public void Insert(int index, T item)
    {
        if (index < 0 || index > count) throw new ArgumentOutOfRangeException(nameof(index));
        EnsureCapacity(count + 1);
        Array.Copy(data, index, data, index + 1, count++ - index);
        data[index] = item;
    }

    public void RemoveAt(int index) => RemoveRange(index, 1);

    /// <summary>What lies outside the buffer is ignored.</summary>
    public void RemoveRange(int index, int removeCount)
    {
        if (index < 0 || index >= count || removeCount < 1) return;
        removeCount = Math.Min(removeCount, count - index);
        count -= removeCount;
        Array.Copy(data, index + removeCount, data, index, count - index);
    }

    /// <summary>The last value takes the removed one's place.</summary>
    public void SwapRemoveAt(int index)
    {
        if (index < 0 || index >= count) return;
        data[index] = data[--count];
        data[count] = default!;
    }

    public readonly void Sort(Comparison<T> comparison) => Span.Sort(comparison);

    public readonly void Sort(int index, int length, IComparer<T> comparer)
    {
        if (length > 1) Array.Sort(data, index, length, comparer);
    }
}
