/*
 * Holds what the story keeps between sessions as plain public fields, reached through
 * StorySave.Data and written to directly by code such as StoryClock. Normalize replaces nulls,
 * first in the nested sections and then, through the two Supply methods, in strings and lists, so
 * that readers can count and add without asking. A new list needs a line there as well as its
 * initializer.
 */
namespace Vantor.Story;

/// <summary>The story section of the save: progress, money, cars and items. Field names and order are the stored format.</summary>
public sealed class StorySaveData
{
    /// <summary>
    /// StorySave.HasProfile reads this. ResetProfile puts in a fresh object where it is false
    /// again, and DrivingWearTracker then leaves the car alone.
    /// </summary>
    public bool initialized;    // a game was started with a starter car
    public int cash;    // Silver
    public int xp;
    public int workshopPoints;
    public BoosterSaveData boosters = new();
    /// <summary>
    /// The latest second that StoryClock has given out. It is raised there through Math.Max, so a
    /// device clock that is set back does not take the story's time with it.
    /// </summary>
    public long clockHighWaterUnixSeconds;
    /// <summary>
    /// Kept beside the seconds because a change of time zone can move the local day back while the
    /// seconds go on.
    /// </summary>
    public long clockHighWaterDay;
    public string activeCarInstanceId;
    public string starterCarId;

    public List<string> liftedLockIds = [];
    public List<string> completedMissionIds = [];
    public List<string> mapStarSourceIds = [];
    public string firstRunGhostId;
    public float firstRunBestSeconds;
    public bool vuzezadK2Unlocked;
    public bool vuzezadK2RevealSeen;
    public List<string> seenRegions = [];
    public SideWorkSaveData sideWork = new();
    public double paidFriendRaceStart;
    public string currentMissionId = "";
    public string currentMissionStageId = "";
    public List<string> grantedMissionCashKeys = [];
    public List<string> grantedCashTransactionIds = [];
    public List<string> grantedWheelSpinTransactionIds = [];
    public DailyMissionSaveData dailyMissions = new();
    public int careerRaceWins;
    public List<int> careerWinsByMode = [];
    public List<string> completedCareerChallengeIds = [];
    public List<string> unlockedTrackIds = [];

    public List<OwnedCarData> ownedCars = [];
    public List<OwnedItemData> ownedItems = [];
    public List<string> discoveredStickerIds = [];
    public List<string> favoriteStickerIds = [];

    public int wheelSpins;
    public int tripleWheelSpins;
    public int superWheelSpins;
    public int tripleSuperWheelSpins;
    public bool wheelSpinsSeeded;
    public long dailyWheelLastUsedUtcTicks;
    public bool dailyWheelAdSpinUsed;
    public int wheelSpinsSinceRare;
    public int wheelSpinsSinceCar;
    public bool welcomeSpinTaken;
    public long weekMissionsWeek;
    public int weekMissionsDone;
    public bool weekSuperspinGranted;
    public int weeklySuperspinsEarned;
    public CouponSaveData coupons = new();

    // A day of -1 means "not yet".
    public long usedMarketDay = -1;
    public List<UsedCarListing> usedMarket = [];
    public List<string> marketWishlist = [];
    public List<MarketListedDay> marketLastListed = [];
    public long marketStartDay = -1;
    public bool firstMarketCheapCarChecked;
    public int usedMarketRefreshes;
    public long adViewsDay = -1;
    public List<int> adViews = [];
    public List<SoldCarData> soldCars = [];
    public List<string> closingSceneIds = [];    // of won events, still to be heard
    /// <summary>
    /// With the mark 3.2 days ahead of the device and no lead yet, StoryClock cuts 3.2 + 0.5 to 3
    /// whole days. Less than half a day ahead, it stores 0.
    /// </summary>
    public long clockLeadDays;    // by which the story's time is ahead of the device's
    public int drivingCornersPassed;    // in the first drive, while it is not delivered

    /// <summary>
    /// A shallow copy: lists and nested sections are shared with this object, so an item added
    /// through one shows in the other.
    /// </summary>
    internal StorySaveData Clone() => (StorySaveData)MemberwiseClone();

    /// <summary>
    /// The strings activeCarInstanceId, starterCarId and firstRunGhostId are left alone here and
    /// may stay null.
    /// </summary>
    internal void Normalize()
    {
        (boosters ??= new()).Normalize();
        (coupons ??= new()).Normalize();
        (dailyMissions ??= new()).missions ??= [];
        (sideWork ??= new()).Normalize();
        SupplyProgressLists();
        SupplyPossessionLists();
    }

    void SupplyProgressLists()
    {
        currentMissionId ??= "";
        currentMissionStageId ??= "";
        seenRegions ??= [];
        liftedLockIds ??= [];
        completedMissionIds ??= [];
        mapStarSourceIds ??= [];
        grantedMissionCashKeys ??= [];
        grantedCashTransactionIds ??= [];
        grantedWheelSpinTransactionIds ??= [];
        careerWinsByMode ??= [];
        completedCareerChallengeIds ??= [];
        unlockedTrackIds ??= [];
        closingSceneIds ??= [];
        adViews ??= [];
    }

    void SupplyPossessionLists()
    {
        discoveredStickerIds ??= [];
        favoriteStickerIds ??= [];
        usedMarket ??= [];
        marketWishlist ??= [];
        marketLastListed ??= [];
        // The assignment in the loop's header stores the new list in the field before it is
        // walked. Null entries are stepped over but stay in the list, so readers can still meet
        // them.
        foreach (var car in ownedCars ??= [])
        {
            car?.underglowStyles ??= [];
            car?.lightWeaveAnimations ??= [];
            car?.tireCompounds ??= [];
        }
        foreach (var item in ownedItems ??= []) item?.settings ??= [];
        foreach (var sold in soldCars ??= []) sold?.items ??= [];
    }
}
