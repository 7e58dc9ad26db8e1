/*
 * Lists the car's stickers on the home view, as cards and as pins on the car itself. RefreshLayers
 * fills the grid with one card for adding and one for each placement. UpdatePins moves the pins to
 * the projected anchors and hides those the camera cannot see. A picked card or a pressed pin both
 * lead to SelectDecal with the placement's index.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

// The stickers that are on the car: a card for each, the lowest first, and a pin over each that the camera sees.
public sealed partial class GarageStickerPanel
{
    const float PinSize = 56f;

    [Authored] UiRect handleLayer;
    [Authored] Template ringHandlePrefab, addCardPrefab;
    [Authored] VerticalCardGrid layerGrid;
    [Authored] Sprite addArt;
    [Authored] Text layerCount;

    /// <summary>
    /// The pin at an index stands for the placement at that index, so the list has to be as long as
    /// the renderer's count before pins are moved.
    /// </summary>
    readonly List<Button> pins = [];

    void RefreshLayers()
    {
        int count = Renderer?.Count ?? 0;
        layerCount.Value = count == 1 ? "1 STICKER" : $"{count} STICKERS";
        // The first card adds a sticker, so every placement's card lies one further on. Three
        // stickers make four cards, and the last card shows placement 2, the topmost.
        layerGrid.EnsureCardCount(count + 1, addCardPrefab);
        for (int i = 0; i <= count; i++)
        {
            SelectionCard card = layerGrid.Cards[i];
            DecalPlacement? placement = Renderer?.PlacementAt(i - 1);
            StickerDefinition? sticker = ContentRegistry.GetStickerById(placement?.StickerId);
            FillCard(card, i == 0 ? "ADD" : TitleOf(sticker, placement!.Text), i == 0 ? addArt : sticker?.Sprite);
            (card as StickerGridCard)?.SetSticker(StickerGridCard.State.None, detail: null, isNew: false, picked: false);
            (card as StickerGridCard)?.SetFavorite(false);
        }
        layerGrid.Select(VerticalCardGrid.NoSelection, immediate: true);
    }

    static void FillCard(SelectionCard card, string title, Sprite? artwork)
    {
        card.SetDetails(null, title);
        card.SetArtwork(artwork);
        card.SetLocked(false, immediate: true);
    }

    // What the player wrote may look like a tag.
    static string TitleOf(StickerDefinition? sticker, string? text = null) =>
        (sticker is { IsText: true } ? $"<noparse>{text.OrIfEmpty(sticker.DisplayName)}</noparse>" : sticker?.DisplayName ?? "-").ToUpperInvariant();

    void OnLayerPicked(int index)
    {
        // A negative index means that no card is selected, and picks count only in the home view.
        if (index < 0 || view != View.Home) return;
        if (index == 0) OpenLibrary();
        else SelectDecal(index - 1, isNew: false);
    }

    void UpdatePins()
    {
        bool shown = view == View.Home && hand == null && Camera != null && Renderer != null;
        handleLayer.Node.Active = shown;
        if (!shown) return;
        EnsurePins(Renderer!.Count);
        for (int i = 0; i < pins.Count; i++)
        {
            bool seen = Renderer.TryGetPlacementWorldAnchor(i, out Vector3 anchor) && FacesCamera(anchor, quickly: true);
            Vector2? place = seen ? handleLayer.WorldToLocal(Camera!, anchor) : null;
            // A point the camera sees may still project outside the layer, and its pin is hidden
            // then.
            pins[i].Node.Active = place is { } point && handleLayer.Local.Contains(point);
            if (place is { } at) pins[i].Node.Rect().LocalPosition = at;
        }
    }

    void EnsurePins(int count)
    {
        if (pins.Count == count) return;
        DestroyPins();
        for (int i = 0; i < count; i++)
        {
            Node node = ringHandlePrefab.Instantiate(handleLayer.Node);
            (node.Name, node.Active, node.Rect().Size) = ("StickerPin" + i, true, new Vector2(PinSize));
            // A for loop has one variable for all its rounds, so without this copy each pin would
            // select the index at which the loop ended.
            int index = i;
            pins.Add(node.Get<Button>()!);
            BindButton(pins[i], () => SelectDecal(index, isNew: false));
        }
    }

    void DestroyPins()
    {
        // The children are copied first, since destroying them while walking the live list could
        // disturb the walk. All children of the layer go, not only those in pins.
        foreach (Node pin in handleLayer.Node.Children.ToArray()) pin.Destroy();
        pins.Clear();
    }
}
