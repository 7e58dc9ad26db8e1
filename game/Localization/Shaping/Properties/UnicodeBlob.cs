/*
 * Turns the bytes of the property blob into PropertyTable objects. The constructor checks the mark
 * and reads the offsets; after that the tables may be asked for in whatever order, as Read seeks
 * first. The table methods hand Read a delegate that takes one entry from the shared reader, so
 * the order of reads inside a delegate is the byte layout of the entry.
 */
namespace Vantor.Localization.Shaping;

/// <summary>The tables of the property blob, in the order of its header.</summary>
public enum UnicodeTable
{
    Ranges, Mirrors, Brackets, Script, LineBreak, ExtendedPictographic, GeneralCategory, EastAsianWidth, GraphemeBreak,
    IndicConjunctBreak, ScriptExtensions, DefaultIgnorable, EmojiPresentation, EmojiModifierBase,
}

/// <summary>Reads the property blob: a mark, a version, an offset and a spare word for each table, then counted tables.</summary>
sealed class UnicodeBlob
{
    /// <summary>
    /// The smallest entries, those of Members and Mirrors, are two ints, so a table can't hold more
    /// than one entry for 8 bytes.
    /// </summary>
    const int LeastEntryBytes = 8;

    readonly BinaryReader reader;
    readonly uint[] offsets = new uint[Enum.GetValues<UnicodeTable>().Length];

    public UnicodeBlob(byte[] bytes)
    {
        reader = new BinaryReader(new MemoryStream(bytes));
        if (reader.ReadUInt32() != UnicodeDataProvider.Magic) throw new InvalidDataException("Invalid Unicode data blob: magic mismatch.");
        Version = reader.ReadInt32();
        // The low half of the eight bytes is the offset; the cast drops the spare word.
        for (int table = 0; table < offsets.Length; table++) offsets[table] = (uint)reader.ReadUInt64();
    }

    public int Version { get; }

    /// <summary>Entries of a range and one word, whose low bytes hold the value.</summary>
    public PropertyTable<T> Values<T>(UnicodeTable table, Func<uint, T> unpack, T? unlisted = default) =>
        new(Read(table, () => new RangeEntry<T>(reader.ReadInt32(), reader.ReadInt32(), unpack(reader.ReadUInt32()))), unlisted);

    public PropertyTable<bool> Members(UnicodeTable table) =>
        new(Read(table, () => new RangeEntry<bool>(reader.ReadInt32(), reader.ReadInt32(), true)));

    public PropertyTable<int> Mirrors() => Points(UnicodeTable.Mirrors, reader.ReadInt32);

    public PropertyTable<(int Paired, BidiPairedBracketType Type)> Brackets() =>
        Points(UnicodeTable.Brackets, () => (reader.ReadInt32(), (BidiPairedBracketType)(byte)reader.ReadUInt32()));

    public PropertyTable<UnicodeScript[]> ScriptExtensions() =>
        new(Read(UnicodeTable.ScriptExtensions, () => new RangeEntry<UnicodeScript[]>(reader.ReadInt32(), reader.ReadInt32(), Scripts())));

    PropertyTable<T> Points<T>(UnicodeTable table, Func<T> value) => new(Read(table, () =>
    {
        int code = reader.ReadInt32();
        return new RangeEntry<T>(code, code, value());
    }));

    UnicodeScript[] Scripts()
    {
        var scripts = new UnicodeScript[reader.ReadByte()];
        for (int i = 0; i < scripts.Length; i++) scripts[i] = (UnicodeScript)reader.ReadByte();
        // The count byte and the scripts fill whole words: two scripts make 3 bytes and one is
        // skipped, three make 4 and none is.
        for (int filled = scripts.Length + 1; filled % 4 != 0; filled++) reader.ReadByte();
        return scripts;
    }

    T[] Read<T>(UnicodeTable table, Func<T> entry)
    {
        Stream stream = reader.BaseStream;
        // Offset zero marks an absent table, which reads as empty. For Ranges the mark would then
        // be taken as the count and fail the size check below.
        if (offsets[(int)table] == 0 && table != UnicodeTable.Ranges) return [];
        // An offset past the end is pulled back to it, so that the next read throws
        // EndOfStreamException.
        stream.Position = Math.Min(offsets[(int)table], stream.Length);
        uint count = reader.ReadUInt32();

        // Asked before the array is made, which a damaged count would make huge.
        if (count > (stream.Length - stream.Position) / LeastEntryBytes) throw new EndOfStreamException();
        var entries = new T[count];
        for (int i = 0; i < count; i++) entries[i] = entry();
        return entries;
    }
}
