namespace Vantor.UI.Stores;

/// <summary>What the player has come to the parts store for.</summary>
public enum StoreIntent { Rims, SteeringWheels, Hangers, Stickers, DailyCar }

/// <summary>The pages of the car shop.</summary>
public enum ShopTab { Home, Dealer, Marketplace, Detail }

/// <summary>The places on the club store's page that it can open at.</summary>
public enum StoreSection { Top = 0, Gold = 2, DailyBonus = 3 }
