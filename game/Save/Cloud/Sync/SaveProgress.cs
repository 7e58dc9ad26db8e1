using System.Security.Cryptography;
using Vantor.Story;

namespace Vantor.Save;

/// <summary>
/// Knows a save by what the player has done. The clocks of a game that is only left open go on, and each day brings its spins, missions
/// and offers; who would be asked to choose between two such saves could not tell them apart.
/// </summary>
static class SaveProgress
{
    public static string HashOf(PlayerSaveData data)
    {
        PlayerSaveData deeds = data.Clone();
        deeds.profile = data.profile.Clone();
        deeds.profile.totalPlaySeconds = 0;
        deeds.rimShop = new() { favoriteRimIds = data.rimShop.favoriteRimIds };

        StorySaveData story = deeds.story = data.story.Clone();
        (story.clockHighWaterUnixSeconds, story.clockHighWaterDay, story.clockLeadDays) = (0, 0, 0);
        story.boosters = new() { silverOwned = data.story.boosters.silverOwned };
        (story.wheelSpins, story.dailyWheelLastUsedUtcTicks, story.dailyWheelAdSpinUsed) = (0, 0, false);
        story.usedMarketDay = 0;
        story.usedMarketRefreshes = 0;
        story.firstMarketCheapCarChecked = false;
        story.marketStartDay = 0;
        (story.dailyMissions, story.usedMarket, story.marketLastListed) = (null!, null!, null!);

        SideWorkSaveData board = story.sideWork = data.story.sideWork.Clone();
        board.lastSeenUtc = 0;
        board.returnBudget = 0;
        board.serial = 0;
        board.hotDrawnWindow = 0;
        board.offers = null!;
        return Convert.ToHexStringLower(SHA256.HashData(SaveSerializer.BorrowPayload(deeds)));
    }
}
