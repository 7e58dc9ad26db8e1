using System.Collections.Concurrent;
using Microsoft.Win32.SafeHandles;
using static Vantor.Engine.Signal.PackedSound;

namespace Vantor.Engine;

/// <summary>
/// One playing of a clip that stays on the disk. Three seconds of its pages are read ahead off the mixer's thread, which only unpacks
/// them; a page that is not there in time is silent.
/// </summary>
internal sealed class PageStream : IFrameReader
{
    const int Slots = 72, RoomsKept = 8;

    // Enough to begin with; the rest follows before they have sounded.
    const int FirstSlots = 4;

    // Those of a busy disk may take long, so the game's thread never holds this lock while frames are seen.
    static readonly List<PageStream> open = [];
    static readonly List<Room> rooms = [];
    static readonly ConcurrentQueue<PageStream> begun = new();
    static readonly AutoResetEvent anyBegun = new(false);

    readonly string builtFile;
    readonly PageFormat format;
    readonly int pageCount;
    readonly bool loops;
    SafeFileHandle? file;
    Room room = Room.None;
    int unpackedPage = -1;
    volatile int playingPage;
    volatile bool ready, closed, failed;

    /// <summary>Used again and again, so that no sound leaves garbage.</summary>
    sealed record Room(byte[] Pages, int[] PageInSlot, float[] Left, float[] Right)
    {
        public static Room None { get; } = new([], [], [], []);
    }

    PageStream(string builtFile, PageFormat format, int frames, int firstFrame, bool loops)
    {
        (this.builtFile, this.format, this.loops) = (builtFile, format, loops);
        pageCount = (frames + PageFrames - 1) / PageFrames;
        playingPage = firstFrame / PageFrames;
    }

    public bool IsReady => ready;

    /// <param name="atOnce">Reads the first pages on the spot; null if that fails. Otherwise whoever serves the streams does.</param>
    public static PageStream? Open(string builtFile, PageFormat format, int frames, int firstFrame, bool loops, bool atOnce)
    {
        var stream = new PageStream(builtFile, format, frames, firstFrame, loops);
        if (!atOnce)
        {
            begun.Enqueue(stream);
            anyBegun.Set();
            return stream;
        }
        lock (open)
        {
            stream.Begin();
            if (stream.file != null) open.Add(stream);
        }
        return stream.file == null ? null : stream;
    }

    /// <summary>For the thread that serves the streams: until one has begun to play, or for so long.</summary>
    public static void WaitForNext(int milliseconds) => anyBegun.WaitOne(milliseconds);

    /// <summary>Tops up every stream that plays and lets go of those that have ended. Never on the mixer's own thread.</summary>
    public static void ServeAll()
    {
        lock (open)
        {
            while (begun.TryDequeue(out PageStream? stream))
            {
                if (!stream.closed) stream.Begin();
                open.Add(stream);
            }
            for (int i = open.Count - 1; i >= 0; i--)
            {
                open[i].ReadAhead();
                if (!open[i].closed) continue;
                open[i].LetGo();
                open.RemoveAt(i);
            }
        }
    }

    /// <summary>Once nothing is mixed any more.</summary>
    public static void CloseAll()
    {
        begun.Clear();
        lock (open) open.ForEach(stream => stream.Close());
        ServeAll();
    }

    public void Close() => closed = true;

    public void ReadAhead(int most = Slots)
    {
        int first = Math.Max(0, playingPage - 1);
        for (int ahead = 0; ahead < most && !closed && !failed; ahead++)
        {
            int page = loops ? (first + ahead) % pageCount : first + ahead;
            if (page < pageCount && Array.IndexOf(room.PageInSlot, page) < 0) Fetch(page, SlotToReuse(first));
        }
    }

    public void Read(int firstFrame, Span<float> pairs)
    {
        for (int i = 0, frame = firstFrame; i < pairs.Length; i += 2, frame++)
        {
            if (frame / PageFrames != unpackedPage) UnpackPage(frame / PageFrames);
            pairs[i] = room.Left[frame % PageFrames];
            pairs[i + 1] = room.Right[frame % PageFrames];
        }
    }

    void Begin()
    {
        int bytes = Slots * format.PageBytes, free = rooms.FindIndex(left => left.Pages.Length == bytes);
        room = free >= 0 ? rooms[free] : new Room(new byte[bytes], new int[Slots], new float[PageFrames], new float[PageFrames]);
        if (free >= 0) rooms.RemoveAt(free);
        Array.Fill(room.PageInSlot, -1);
        try
        {
            file = File.OpenHandle(Assets.Locate(builtFile) ?? builtFile, share: FileShare.ReadWrite | FileShare.Delete);
            ReadAhead(FirstSlots);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Sound] {builtFile} cannot be played: {exception.Message}");
            failed = true;
        }
        UnpackPage(playingPage);    // a first use sets up the format, which the mixer's thread is spared
        ready = true;
    }

    void LetGo()
    {
        file?.Dispose();
        if (room != Room.None && rooms.Count < RoomsKept) rooms.Add(room);
    }

    Span<byte> SlotBytes(int slot) => room.Pages.AsSpan(slot * format.PageBytes, format.PageBytes);

    int SlotToReuse(int first)
    {
        for (int slot = 0; slot < Slots; slot++)
        {
            int ahead = loops ? Maths.Wrap(room.PageInSlot[slot] - first, pageCount) : room.PageInSlot[slot] - first;
            if (room.PageInSlot[slot] < 0 || ahead is < 0 or >= Slots) return slot;
        }
        return 0;
    }

    void Fetch(int page, int slot)
    {
        Volatile.Write(ref room.PageInSlot[slot], -1);
        try
        {
            int read = RandomAccess.Read(file!, SlotBytes(slot), (long)page * format.PageBytes);
            if (read < format.PageBytes && (page < pageCount - 1 || !format.EndsEarly || read == 0))
                throw new EndOfStreamException("The file is cut short.");
            Volatile.Write(ref room.PageInSlot[slot], page);
        }
        catch (IOException exception)
        {
            Log.Warning($"[Sound] A streamed clip falls silent: {exception.Message}");
            failed = true;
        }
    }

    void UnpackPage(int page)
    {
        unpackedPage = playingPage = page;
        int slot = Array.IndexOf(room.PageInSlot, page);
        if (slot >= 0)
        {
            format.Unpack(SlotBytes(slot), room.Left, room.Right);
            return;
        }
        Array.Clear(room.Left);
        Array.Clear(room.Right);
    }
}
