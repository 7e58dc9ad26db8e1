using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Vantor.Engine;

/// <summary>What a shader's uniform is given: up to four numbers, an array of vectors (a matrix is four), or a texture.</summary>
internal struct PropertyValue
{
    public ShaderId Id;
    public Vector4 Vector;
    public Vector4[]? Array;
    public Texture? Texture;
}

/// <summary>
/// Shader values by name. A uniform takes the first that is set of: the renderer's block for the material slot, the renderer's
/// block, the material, the shader's default, <see cref="Shader.Globals"/>. Setting a value again allocates nothing.
/// </summary>
public sealed class PropertyBlock
{
    [Stored] readonly List<PropertyValue> values = [];

    // For each id's index: its place in the values, plus one. Ids are numbered afresh in every run, so it is not stored.
    ushort[]? places;

    static long changes;

    /// <summary>Grows whenever any block or texture may have changed, so that what was read need not be read again.</summary>
    internal static long Changes => Volatile.Read(ref changes);

    public bool IsEmpty => values.Count == 0;

    /// <summary>What it holds itself, without its fallback.</summary>
    public IEnumerable<ShaderId> Ids => values.Select(value => value.Id);

    /// <summary>Answers for what is not set here.</summary>
    internal PropertyBlock? Fallback { get; set; }

    public bool Has(ShaderId id) => PlaceOf(id) >= 0 || Fallback?.Has(id) == true;

    public void Set(ShaderId id, float value) => Set(id, new Vector4(value, 0, 0, 0));

    public void Set(ShaderId id, Vector2 value) => Set(id, new Vector4(value, 0, 0));

    public void Set(ShaderId id, Vector3 value) => Set(id, new Vector4(value, 0));

    public void Set(ShaderId id, Vector4 value) => Slot(id).Vector = value;

    public void Set(ShaderId id, Texture? value) => Slot(id).Texture = value;

    public void Set(ShaderId id, in Matrix4x4 value) =>
        Set(id, MemoryMarshal.Cast<Matrix4x4, Vector4>(new ReadOnlySpan<Matrix4x4>(in value)));

    /// <summary>The vectors are copied.</summary>
    public void Set(ShaderId id, ReadOnlySpan<Vector4> vectors)
    {
        ref PropertyValue slot = ref Slot(id);
        if (slot.Array == null || slot.Array.Length < vectors.Length) slot.Array = new Vector4[vectors.Length];
        vectors.CopyTo(slot.Array);
        slot.Array.AsSpan(vectors.Length).Clear();
    }

    public float GetFloat(ShaderId id) => GetVector(id).X;

    public Vector4 GetVector(ShaderId id) => TryGet(id, out PropertyValue value) ? value.Vector : default;

    public Color GetColor(ShaderId id) => GetVector(id);

    public Texture? GetTexture(ShaderId id) => TryGet(id, out PropertyValue value) ? value.Texture : null;

    public ReadOnlySpan<Vector4> GetVectors(ShaderId id) => TryGet(id, out PropertyValue value) ? value.Array : default;

    public void Remove(ShaderId id)
    {
        int place = PlaceOf(id);
        if (place < 0) return;
        values[place] = values[^1];
        places![values[place].Id.Index] = (ushort)(place + 1);
        places[id.Index] = 0;
        values.RemoveAt(values.Count - 1);
        NoteChange();
    }

    /// <summary>Makes room for values that are set later, so that nothing is allocated then.</summary>
    public void Reserve(ReadOnlySpan<ShaderId> ids)
    {
        places ??= IndexStoredValues();
        foreach (ShaderId id in ids)
            if (id.Index >= places.Length) Array.Resize(ref places, id.Index + 1);
        values.EnsureCapacity(values.Count + ids.Length);
    }

    public void Clear()
    {
        values.Clear();
        places.AsSpan().Clear();
        NoteChange();
    }

    /// <summary>Lays the other's own values over these.</summary>
    public void Merge(PropertyBlock other)
    {
        foreach (PropertyValue value in other.values)
        {
            ref PropertyValue slot = ref Slot(value.Id);
            (slot.Vector, slot.Texture) = (value.Vector, value.Texture);
            if (value.Array != null) Set(value.Id, value.Array);
        }
    }

    /// <summary>Assets are also loaded on other threads.</summary>
    internal static void NoteChange() => Interlocked.Increment(ref changes);

    internal void AddTexturesTo(ref HashCode hash)
    {
        foreach (PropertyValue value in values)
            if (value.Texture != null) hash.Add(value.Texture.Id);
    }

    /// <summary>Where the value lies until the block changes, or a null reference. Each draw reads dozens, so none is copied.</summary>
    internal ref readonly PropertyValue Find(ShaderId id)
    {
        int place = PlaceOf(id);
        if (place >= 0) return ref CollectionsMarshal.AsSpan(values)[place];
        if (Fallback != null) return ref Fallback.Find(id);
        return ref Unsafe.NullRef<PropertyValue>();
    }

    bool TryGet(ShaderId id, out PropertyValue value)
    {
        ref readonly PropertyValue found = ref Find(id);
        bool isSet = !Unsafe.IsNullRef(in found);
        value = isSet ? found : default;
        return isSet;
    }

    int PlaceOf(ShaderId id)
    {
        places ??= IndexStoredValues();
        return id.Index < places.Length ? places[id.Index] - 1 : -1;
    }

    ushort[] IndexStoredValues()
    {
        if (values.Count == 0) return [];
        ushort[] index = new ushort[values.Max(value => value.Id.Index) + 1];
        for (int i = 0; i < values.Count; i++) index[values[i].Id.Index] = (ushort)(i + 1);
        return index;
    }

    ref PropertyValue Slot(ShaderId id)
    {
        NoteChange();
        if (PlaceOf(id) < 0)
        {
            if (id.Index >= places!.Length) Array.Resize(ref places, id.Index + 16);
            values.Add(new PropertyValue { Id = id });
            places[id.Index] = (ushort)values.Count;
        }
        return ref CollectionsMarshal.AsSpan(values)[places![id.Index] - 1];
    }
}
