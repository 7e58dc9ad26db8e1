using Microsoft.Win32.SafeHandles;
using static Vantor.Engine.Signal.PackedSound;

namespace Vantor.Engine;

/// <summary>
/// One playing of a clip that stays on the disk. Near a second of its pages is read ahead off the mixer's thread, which only unpacks
/// them; a page that is not there in time is silent.
/// </summary>
internal sealed class PageStream : IFrameReader
{
    const int Slots = 20;

    // Read on the spot, in the midst of a frame; the rest follows before they have sounded.
    const int FirstSlots = 4;

    static readonly List<PageStream> open = [];

    readonly SafeFileHandle file;
    readonly PageFormat format;
    readonly int pageCount;
    readonly bool loops;
    readonly byte[] pages;
    readonly int[] pageInSlot = [.. Enumerable.Repeat(-1, Slots)];
    readonly float[] left = new float[PageFrames], right = new float[PageFrames];
    int unpackedPage = -1;
    volatile int playingPage;
    volatile bool closed;

    PageStream(SafeFileHandle file, PageFormat format, int frames, int firstFrame, bool loops)
    {
        (this.file, this.format, this.loops, pages) = (file, format, loops, new byte[Slots * format.PageBytes]);
        pageCount = (frames + PageFrames - 1) / PageFrames;
        playingPage = firstFrame / PageFrames;
    }

    public static PageStream? Open(string builtFile, PageFormat format, int frames, int firstFrame, bool loops)
    {
        try
        {
            SafeFileHandle file = File.OpenHandle(Assets.Locate(builtFile) ?? builtFile, share: FileShare.ReadWrite | FileShare.Delete);
            var stream = new PageStream(file, format, frames, firstFrame, loops);
            stream.ReadAhead(FirstSlots);
            stream.UnpackPage(stream.playingPage);    // a first use sets up the format, which the mixer's thread is spared
            lock (open) open.Add(stream);
            return stream;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"[Sound] {builtFile} cannot be played: {exception.Message}");
            return null;
        }
    }

    /// <summary>Tops up every stream that plays and lets go of those that have ended. Never on the mixer's own thread.</summary>
    public static void ServeAll()
    {
        lock (open)
        {
            for (int i = open.Count - 1; i >= 0; i--)
            {
                open[i].ReadAhead();
                if (!open[i].closed) continue;
                open[i].file.Dispose();
                open.RemoveAt(i);
            }
        }
    }

    public static void CloseAll()
    {
        lock (open) open.ForEach(stream => stream.Close());
        ServeAll();
    }

    public void Close() => closed = true;

    public void ReadAhead(int most = Slots)
    {
        int first = Math.Max(0, playingPage - 1);
        for (int ahead = 0; ahead < most && !closed; ahead++)
        {
            int page = loops ? (first + ahead) % pageCount : first + ahead;
            if (page < pageCount && Array.IndexOf(pageInSlot, page) < 0) Fetch(page, SlotToReuse(first));
        }
    }

    public void Read(int firstFrame, Span<float> pairs)
    {
        for (int i = 0, frame = firstFrame; i < pairs.Length; i += 2, frame++)
        {
            if (frame / PageFrames != unpackedPage) UnpackPage(frame / PageFrames);
            pairs[i] = left[frame % PageFrames];
            pairs[i + 1] = right[frame % PageFrames];
        }
    }

    Span<byte> SlotBytes(int slot) => pages.AsSpan(slot * format.PageBytes, format.PageBytes);

    int SlotToReuse(int first)
    {
        for (int slot = 0; slot < Slots; slot++)
        {
            int ahead = loops ? Maths.Wrap(pageInSlot[slot] - first, pageCount) : pageInSlot[slot] - first;
            if (pageInSlot[slot] < 0 || ahead is < 0 or >= Slots) return slot;
        }
        return 0;
    }

    void Fetch(int page, int slot)
    {
        Volatile.Write(ref pageInSlot[slot], -1);
        try
        {
            int read = RandomAccess.Read(file, SlotBytes(slot), (long)page * format.PageBytes);
            if (read < format.PageBytes && (page < pageCount - 1 || !format.EndsEarly || read == 0))
                throw new EndOfStreamException("The file is cut short.");
            Volatile.Write(ref pageInSlot[slot], page);
        }
        catch (IOException exception)
        {
            Log.Warning($"[Sound] A streamed clip falls silent: {exception.Message}");
            closed = true;
        }
    }

    void UnpackPage(int page)
    {
        unpackedPage = playingPage = page;
        int slot = Array.IndexOf(pageInSlot, page);
        if (slot >= 0)
        {
            format.Unpack(SlotBytes(slot), left, right);
            return;
        }
        Array.Clear(left);
        Array.Clear(right);
    }
}
