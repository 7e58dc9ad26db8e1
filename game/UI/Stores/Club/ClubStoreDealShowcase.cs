/*
 * Lays out an offer's artwork in one of three ways: in slots placed by hand, as a computed fan of
 * tiles, or as a single wide picture. Each Present call clears the last content, fills tiles and
 * sets MeasuredWidth, which the owner reads to size its panel. A resize runs the fan's or the
 * picture's arrangement again, and pictureAspect tells which of them is current.
 */
using Vantor.Car.Look;

namespace Vantor.UI.Stores;

/// <summary>The artwork of an offer: its rewards fanned out behind the best one, in slots placed by hand, or one wide picture.</summary>
public sealed class ClubStoreDealShowcase : Component, IResizeHandler
{
    const float LeastPictureMeasure = 0.1f;

    [Authored] UiRect container;
    [Authored] Template tileTemplate;
    [Authored(Optional = true)] ClubStoreShowcaseTile[] authoredSlots = [];
    [Authored] float heroScale = 1f;

    /// <summary>As shares of the front tile's width.</summary>
    [Authored] float ringSpread = 0.62f, minSpread = 0.32f, ringDrop = 0.06f;
    [Authored] float ringScale = 0.76f, ringTilt = 5f;
    [Authored] int stackCopies = 2;

    readonly List<ClubStoreShowcaseTile> tiles = [];
    /// <summary>
    /// Above zero only while a picture is shown; Clear sets it to 0, and PresentPicture keeps it at
    /// 0.1 or more.
    /// </summary>
    float pictureAspect, pictureHeightScale;
    Vector2 pictureOffset;

    public float MeasuredWidth { get; private set; }
    public int Count => tiles.Count;

    public void Present(ClubOffer? offer) => Present(ClubRewardVisual.Build(offer));

    public void Present(IReadOnlyList<ClubRewardVisual> items)
    {
        Clear();
        if (authoredSlots.Length > 0)
        {
            // Zip stops at the shorter side, so surplus rewards are left out and surplus slots
            // stay hidden from Clear.
            foreach (var (slot, item) in authoredSlots.Zip(items)) Show(slot, item, showAmount: false);
            MeasuredWidth = container.Width;
            return;
        }
        if (tileTemplate == null) return;
        // A single pile is drawn as several equal tiles, three with two stackCopies, and only the
        // front one shows the amount.
        if (items is [{ Amount: > 1 } pile]) items = [.. Enumerable.Repeat(pile, stackCopies + 1)];

        // The last one made is drawn in front.
        for (int i = items.Count - 1; i >= 0; i--) Show(NewTile(), items[i], showAmount: i == 0);
        Arrange();
    }

    public void PresentPicture(ClubRewardVisual visual, float aspect, float heightScale, Vector2 offset)
    {
        Clear();
        Show(authoredSlots.Length > 0 ? authoredSlots[0] : NewTile(), visual, showAmount: false);
        (pictureAspect, pictureHeightScale) = (MathF.Max(LeastPictureMeasure, aspect), MathF.Max(LeastPictureMeasure, heightScale));
        pictureOffset = offset;
        ArrangePicture();
    }

    public void Clear()
    {
        foreach (ClubStoreShowcaseTile slot in authoredSlots) slot?.Node.Active = false;
        // Slots placed by hand are only hidden, for reuse; tiles made from the template are
        // retired.
        foreach (ClubStoreShowcaseTile tile in tiles.Except(authoredSlots)) tile.Node.Retire();
        tiles.Clear();
        pictureAspect = MeasuredWidth = 0f;
    }

    void IResizeHandler.OnResized()
    {
        // Slots placed by hand need no arranging.
        if (pictureAspect > 0f) ArrangePicture();
        else if (authoredSlots.Length == 0) Arrange();
    }

    // Slots count from the front. An even number of tiles has two in front, half a step to either side.
    static int DepthOf(int slot, bool even) => even ? slot / 2 : (slot + 1) / 2;

    /// <summary>
    /// Steps from the centre: 0, 1, 1, 2, 2 for five tiles, and 0.5, 0.5, 1.5, 1.5 for four.
    /// </summary>
    static float OffsetOf(int slot, bool even) => DepthOf(slot, even) + (even ? 0.5f : 0f);

    /// <summary>
    /// Odd slots go right and even ones left; only the front tile of an odd count stands in the
    /// middle.
    /// </summary>
    static int SideOf(int slot, bool even) => slot == 0 && !even ? 0 : slot % 2 == 1 ? 1 : -1;

    ClubStoreShowcaseTile? NewTile() => tileTemplate?.Instantiate<ClubStoreShowcaseTile>(container.Node);

    void Show(ClubStoreShowcaseTile? tile, ClubRewardVisual visual, bool showAmount)
    {
        if (tile == null) return;
        tile.Node.Active = true;
        tile.Present(visual, showAmount);
        tiles.Add(tile);
    }

    void Arrange()
    {
        if (tiles.Count == 0) return;
        bool even = tiles.Count % 2 == 0;
        float hero = tileTemplate.Root.Get<UiRect>()!.Width * heroScale, outermost = OffsetOf(tiles.Count - 1, even);
        float spread = hero * ringSpread;
        // The width wanted before any squeezing, so it can exceed the container. A front tile of
        // 200 with a spread of 124 and five tiles wants 200 + 2 × 2 × 124 = 696.
        MeasuredWidth = hero + 2f * outermost * spread;
        // Squeezes the steps to fit: in a container of 500 that spread becomes 300 × 0.5 / 2 = 75.
        // It stops at minSpread, here 64, even if the fan then overflows. A lone tile has no steps
        // to divide by.
        if (outermost > 0f && container.Width > 0f && container.Width < MeasuredWidth)
            spread = MathF.Max(hero * minSpread, (container.Width - hero) * 0.5f / outermost);

        for (int slot = 0; slot < tiles.Count; slot++)
        {
            var (side, depth) = (SideOf(slot, even), DepthOf(slot, even));
            var position = new Vector2(spread * side * OffsetOf(slot, even), -ringDrop * hero * depth);
            // Slots count from the front but the front tile was made last, so the list is read
            // from its end.
            tiles[^(slot + 1)].SetDepth(position, heroScale * MathF.Pow(ringScale, depth), -side * ringTilt * depth);
        }
    }

    void ArrangePicture()
    {
        float height = container.Height * pictureHeightScale;
        // Without a height yet there is nothing to size; a later resize tries again.
        if (tiles is not [var tile, ..] || height <= 0f) return;
        tile.SetBox(new Vector2(height * pictureAspect, height));
        tile.SetDepth(pictureOffset, 1f, 0f);
        // An offset picture needs room on both sides to stay centred: 300 wide and moved by 50
        // measures 400.
        MeasuredWidth = height * pictureAspect + 2f * MathF.Abs(pictureOffset.X);
    }
}
