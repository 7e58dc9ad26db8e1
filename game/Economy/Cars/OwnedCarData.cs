namespace Vantor.Economy;

public enum CarAcquisitionSource { Starter, Dealer, Used, Reward, WheelSpin, Superspin, GoldDealer }

/// <summary>One car in the player's garage. Its look and build are kept under its instance id, not its model.</summary>
public sealed class OwnedCarData
{
    public string instanceId;
    public string carId;
    public CarAcquisitionSource source;
    public long acquiredUtcTicks;
    public int paidSilver;
    public int paidGold;
    public int referencePrice;
    public int upgradeSilverSpent;
    public List<string> underglowStyles = [];
    public List<string> lightWeaveAnimations = [];
    public List<string> tireCompounds = [];
    public long odometerMeters;
}

/// <summary>A sold car that can still be bought back, with the items that left on it.</summary>
public sealed class SoldCarData
{
    public OwnedCarData car;
    public bool stripped;
    public int salePrice;
    public long soldUtcTicks;
    public List<OwnedItemData> items = [];
}
