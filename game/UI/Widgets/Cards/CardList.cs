/*
 * Holds a row's cards and, at the same index, the tap handler made for each. Replace swaps the
 * whole set and moves the subscriptions with it. DiscardFrom only destroys nodes, so the list
 * names dead cards until the next Replace.
 */
using Vantor.Audio;

namespace Vantor.UI.Widgets;

/// <summary>The cards of a carousel or grid in their order, each wired to report a tap with its index.</summary>
sealed class CardList(Action<int> tapped)
{
    readonly List<SelectionCard> cards = [];
    readonly List<Action> handlers = [];

    public IReadOnlyList<SelectionCard> All => cards;
    public int Count => cards.Count;

    public SelectionCard this[int index] => cards[index];

    public static void Spawn(Template template, UiRect content, string name) => template.Instantiate(content.Node).Name = name;

    public static void Discard(SelectionCard? card)
    {
        if (!card.IsAlive()) return;
        card.Node.Active = false;
        card.Node.SetParent(null);
        card.Node.Destroy();
    }

    public void Replace(IEnumerable<SelectionCard> found)
    {
        // Runs before the lists are cleared, since only the stored delegate can be unsubscribed; a
        // card kept would otherwise report twice.
        for (int i = 0; i < cards.Count; i++)
            cards[i].OrNull()?.Button?.Clicked -= handlers[i];
        cards.Clear();
        handlers.Clear();
        foreach (var card in found)
        {
            int index = cards.Count;
            cards.Add(card);
            // Added even for a card without a button, so that both lists keep the same indices.
            handlers.Add(() => tapped(index));
            if (card.Button == null) continue;
            UIAudio.AddClickSound(card.Button);
            card.Button.Clicked += handlers[index];
        }
    }

    public void DiscardFrom(int first) => cards[Math.Min(first, Count)..].ForEach(Discard);

    public void ShowSelection(int index, bool immediate)
    {
        for (int i = 0; i < cards.Count; i++)
            cards[i].OrNull()?.SetSelected(i == index, immediate);
    }
}
