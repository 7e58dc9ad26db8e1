using Vantor.Car.Preview;

namespace Vantor.UI.Stores;

public enum CarVisitSource { Dealer, Marketplace }

/// <summary>What the shop hands over when the player goes to look at a car.</summary>
public sealed class CarVisitContext
{
    public CarVisitSource Source;
    public CarDefinition? Car;
    public CarPreviewRequest Appearance;

    /// <summary>The lot that a used car stands in.</summary>
    public UsedStageLook Stage;
    public int Price;

    /// <summary>The price is in Gold, not Silver.</summary>
    public bool Gold;

    /// <summary>The chips of the car's state, parted by "·".</summary>
    public string StateLine;

    /// <summary>Shown under the price.</summary>
    public string ConsequenceLine;

    /// <summary>Null is always.</summary>
    public Func<bool> StillForSale;

    /// <summary>Buying it settles the story's choice of a first car.</summary>
    public bool Starter;
    public CurrencyFlow Flow;

    /// <summary>Takes the Gold that the player has approved, and answers whether the car was bought.</summary>
    public Func<int, bool> Purchase;
}
