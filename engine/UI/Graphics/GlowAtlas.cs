namespace Vantor.Engine.UI;

/// <summary>A rectangle of texels that belongs to one glow.</summary>
readonly record struct GlowCell(Texture Page, Int2 Corner, Int2 Size)
{
    public bool Holds(Int2 size) => size.X <= Size.X && size.Y <= Size.Y;
}

/// <summary>Keeps the pictures of all glows on shared pages, so that they can be drawn in one call.</summary>
static class GlowAtlas
{
    const int PageSize = 1024;

    // Cells come in few sizes, so that one that is given back soon fits another glow.
    const int SizeStep = 16;

    static readonly List<Page> pages = [];

    public static GlowCell Take(Int2 size)
    {
        size = new Int2(RoundUp(size.X), RoundUp(size.Y));
        foreach (var page in pages)
        {
            if (page.Take(size) is { } cell) return cell;
        }
        pages.Add(new Page());
        return pages[^1].Take(size)!.Value;
    }

    /// <summary>Makes the first page, which would hold up the frame of the first glow.</summary>
    public static void Open()
    {
        Return(Take(Int2.One));
        Graphics.Upload(pages[0].Texture);
    }

    public static void Return(GlowCell cell)
    {
        foreach (var page in pages)
        {
            if (page.Texture == cell.Page) page.Return(cell);
        }
    }

    static int RoundUp(int texels) => (texels + SizeStep - 1) / SizeStep * SizeStep;

    /// <summary>Fills up in shelves, each of one height, and starts afresh when its last cell is given back.</summary>
    sealed class Page
    {
        readonly List<GlowCell> free = [];
        int top, taken;

        public Texture Texture { get; } = new(PageSize, PageSize, TextureFormat.R8);

        public GlowCell? Take(Int2 size)
        {
            int place = NarrowestFree(size);
            if (place < 0 && top + size.Y > PageSize) return null;

            var room = place < 0 ? OpenShelf(size.Y) : free[place];
            if (place >= 0) free.RemoveAt(place);
            if (room.Size.X > size.X) free.Add(new GlowCell(Texture, room.Corner + new Int2(size.X, 0), room.Size - new Int2(size.X, 0)));
            taken++;
            return room with { Size = size };
        }

        public void Return(GlowCell cell)
        {
            free.Add(cell);
            if (--taken > 0) return;
            free.Clear();
            top = 0;
        }

        GlowCell OpenShelf(int height)
        {
            top += height;
            return new GlowCell(Texture, new Int2(0, top - height), new Int2(PageSize, height));
        }

        int NarrowestFree(Int2 size)
        {
            int best = -1;
            for (int i = 0; i < free.Count; i++)
            {
                if (free[i].Size.Y == size.Y && free[i].Holds(size) && (best < 0 || free[i].Size.X < free[best].Size.X)) best = i;
            }
            return best;
        }
    }
}
