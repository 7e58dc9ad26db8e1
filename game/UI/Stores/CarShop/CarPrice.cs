namespace Vantor.UI.Stores;

/// <summary>What a car costs, and how the player's balances would pay for it at this moment.</summary>
public readonly record struct CarPrice(int Amount, bool Gold, CurrencyFlow Flow = CurrencyFlow.Unknown)
{
    public string Text => Gold ? CurrencyIcons.Gold(Amount) : CurrencyIcons.Silver(Amount);
    public SilverCoverQuote Cover => SilverCover.Quote(Gold ? 0 : Amount, Flow);
    public bool CanAfford => Gold ? ClubEconomy.CanAfford(Amount) : Cover.Affordable;

    /// <summary>The Gold that would make up for missing Silver.</summary>
    public int CoverGold => Cover is { Affordable: true } quote ? quote.Gold : 0;

    public string PayText => Gold ? Text : SilverCover.Label(Cover);
}
