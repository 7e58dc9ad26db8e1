/*
 * Wraps a PooledBuffer in a class, so that the list can be passed around without copying the
 * struct and sharing its array by mistake. Return hands the array back and leaves an empty list,
 * which borrows again when something is added.
 */
namespace Vantor.Localization.Shaping;

/// <summary>A list whose array is borrowed from the pool.</summary>
public sealed class PooledList<T>(int capacity = 0) : IList<T>
{
    /// <summary>
    /// Must not become readonly, since calls that change the struct would then work on a copy.
    /// </summary>
    PooledBuffer<T> buffer = new() { data = capacity > 0 ? ArrayPool<T>.Rent(capacity) : null! };

    public int Count => buffer.count;
    public int Capacity => buffer.Capacity;
    public bool IsReadOnly => false;
    public Span<T> Span => buffer.Span;

    /// <summary>
    /// Points into the present array. Growth swaps that array for another, so neither this
    /// reference nor a Span may be kept across an Add or Insert.
    /// </summary>
    public ref T this[int index] => ref buffer[index];

    T IList<T>.this[int index] { get => buffer[index]; set => buffer[index] = value; }

    public void Add(T item) => buffer.Add(item);
    public void Clear() => buffer.Clear();
    public void FakeClear() => buffer.FakeClear();
    public void Return() => buffer.Return();
    public void EnsureCapacity(int required) => buffer.EnsureCapacity(required);
    public void EnsureCount(int required) => buffer.EnsureCount(required);
    public void RemoveRange(int index, int removeCount) => buffer.RemoveRange(index, removeCount);
    public void RemoveAt(int index) => buffer.RemoveAt(index);
    public void Insert(int index, T item) => buffer.Insert(index, item);
    public void Sort(Comparison<T> comparison) => buffer.Sort(comparison);
    public void Sort(int index, int length, IComparer<T> comparer) => buffer.Sort(index, length, comparer);
    public bool Contains(T item) => IndexOf(item) >= 0;
    /// <summary>
    /// Looks no further than Count, as the slots beyond may hold old values.
    /// </summary>
    public int IndexOf(T item) => buffer.data == null ? -1 : Array.IndexOf(buffer.data, item, 0, Count);
    public void CopyTo(T[] array, int arrayIndex) => Span.CopyTo(array.AsSpan(arrayIndex));

    public bool Remove(T item)
    {
        int index = IndexOf(item);
        // For a missing item the index is -1, which RemoveRange ignores.
        RemoveAt(index);
        return index >= 0;
    }

    public IEnumerator<T> GetEnumerator()
    {
        (T[] values, int count) = (buffer.data, Count);
        // Array and count are taken when the loop starts, so items added during it are not
        // visited.
        for (int i = 0; i < count; i++) yield return values[i];
    }

    IEnumerator System.Collections.IEnumerable.GetEnumerator() => GetEnumerator();
}
