using System.Runtime.InteropServices;

namespace Vantor.Engine.UI;

/// <summary>
/// Orders flat pieces so that those of one kind follow each other in long runs, while any two that overlap keep their order.
/// A kind that waits for no other is drawn whole; where all are waiting, the tallest stack of pieces is worked down first.
/// </summary>
sealed class DrawOrder
{
    readonly List<Piece> pieces = [];
    readonly List<int> covers = [], sorted = [];

    // For each kind: how often its pieces still wait for one of another kind, and how many are not drawn yet.
    readonly List<(int Waits, int Left)> kinds = [];

    public void Clear()
    {
        pieces.Clear();
        covers.Clear();
        sorted.Clear();
        kinds.Clear();
    }

    /// <summary>Adds a piece on top of the others. Kinds are numbered from 0 without gaps.</summary>
    public void Add(int kind, Rect bounds)
    {
        if (kind == kinds.Count) kinds.Add(default);
        CollectionsMarshal.AsSpan(kinds)[kind].Left++;
        pieces.Add(new Piece { Kind = kind, Edges = new Vector4(bounds.XMin, bounds.YMin, -bounds.XMax, -bounds.YMax) });
    }

    /// <summary>The numbers of the pieces in the order of drawing.</summary>
    public ReadOnlySpan<int> Sort()
    {
        for (int i = pieces.Count - 1; i >= 0; i--) FindCovers(i);
        while (sorted.Count < pieces.Count) DrawWhatIsFree(NextKind());
        return CollectionsMarshal.AsSpan(sorted);
    }

    void FindCovers(int index)
    {
        var all = CollectionsMarshal.AsSpan(pieces);
        ref var piece = ref all[index];
        var opposite = -new Vector4(piece.Edges.Z, piece.Edges.W, piece.Edges.X, piece.Edges.Y);
        piece.FirstCover = covers.Count;
        for (int i = index + 1; i < all.Length; i++)
        {
            ref var cover = ref all[i];
            if (!Vector4.LessThanAll(cover.Edges, opposite)) continue;

            int change = cover.Kind == piece.Kind ? 0 : 1;
            covers.Add(i);
            cover.Waits++;
            CollectionsMarshal.AsSpan(kinds)[cover.Kind].Waits += change;
            piece.ChangesAbove = Math.Max(piece.ChangesAbove, cover.ChangesAbove + change);
        }
        piece.EndOfCovers = covers.Count;
    }

    int NextKind()
    {
        int whole = kinds.FindIndex(static kind => kind is { Waits: 0, Left: > 0 });
        if (whole >= 0) return whole;

        (int Kind, int Changes) tallest = (0, -1);
        foreach (ref var piece in CollectionsMarshal.AsSpan(pieces))
        {
            if (piece.IsFree && piece.ChangesAbove > tallest.Changes) tallest = (piece.Kind, piece.ChangesAbove);
        }
        return tallest.Kind;
    }

    void DrawWhatIsFree(int kind)
    {
        var all = CollectionsMarshal.AsSpan(pieces);
        var counts = CollectionsMarshal.AsSpan(kinds);
        for (int i = 0; i < all.Length; i++)
        {
            ref var piece = ref all[i];
            if (piece.Kind != kind || !piece.IsFree) continue;

            piece.IsDrawn = true;
            sorted.Add(i);
            counts[kind].Left--;
            foreach (int cover in CollectionsMarshal.AsSpan(covers)[piece.FirstCover..piece.EndOfCovers])
            {
                all[cover].Waits--;
                if (all[cover].Kind != kind) counts[all[cover].Kind].Waits--;
            }
        }
    }

    struct Piece
    {
        /// <summary>Left, bottom, and right and top negated, so that one comparison tests for overlap.</summary>
        public Vector4 Edges;

        public int Kind, FirstCover, EndOfCovers;

        /// <summary>The pieces below it that are not drawn yet.</summary>
        public int Waits;

        /// <summary>The most changes of kind in any stack of pieces on top of it.</summary>
        public int ChangesAbove;

        public bool IsDrawn;

        public readonly bool IsFree => Waits == 0 && !IsDrawn;
    }
}
