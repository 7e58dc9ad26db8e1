/*
 * Cycles through a shuffled pool of offers, showing each one's photo and price while a bar fills.
 * ResetRotator loads the pool and shows the first offer; after that the owner must call Tick each
 * frame, and Release to let the photo go.
 */
using System.Runtime.InteropServices;
using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

/// <summary>A car on the shop's front page.</summary>
public readonly record struct Offer(CarPreviewRequest Preview, int Price, bool Gold)
{
    public string PriceText => new CarPrice(Price, Gold).Text;
}

/// <summary>A box on the front page that shows the cars of one department in turn, in a new order each time round.</summary>
public sealed class OfferRotator : Component
{
    const float ShortestPeriod = 0.5f;

    [Authored] ShopPhoto photo;
    [Authored] Text price;
    [Authored] Node priceTag;
    [Authored] Image progress;

    readonly List<Offer> pool = [];
    int cursor;
    float elapsed;

    /// <summary>
    /// Offers are copied, so later changes to the caller's list have no effect; null counts as
    /// empty.
    /// </summary>
    public void ResetRotator(IReadOnlyList<Offer> offers)
    {
        pool.Clear();
        pool.AddRange(offers ?? []);
        Shuffle();
        elapsed = 0f;
        ShowNext();
    }

    public void Tick(float deltaTime, float rotationSeconds)
    {
        if (pool.Count == 0) return;
        // The floor also keeps the division below from meeting zero.
        float period = MathF.Max(rotationSeconds, ShortestPeriod);
        elapsed += deltaTime;
        progress.FillAmount = elapsed / period;
        if (elapsed < period) return;
        // The overshoot carries over: 5.2 seconds of a 5 second period leaves 0.2. A very long
        // frame still moves on by one offer only.
        elapsed %= period;
        ShowNext();
    }

    public void Release() => photo.Release();

    void Shuffle()
    {
        Chance.Source.Shuffle(CollectionsMarshal.AsSpan(pool));
        cursor = 0;
    }

    void ShowNext()
    {
        // The round is over, so a new order is drawn; its first offer may be the one just shown.
        // An empty pool clears the box.
        if (cursor >= pool.Count) Shuffle();
        Offer? offer = pool.Count > 0 ? pool[cursor++] : null;
        price.Value = offer?.PriceText ?? "";
        priceTag.Active = offer != null;
        progress.FillAmount = 0f;
        photo.Show(offer?.Preview ?? default);
    }
}
