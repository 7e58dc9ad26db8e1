using System.Security.Cryptography;
using Vantor.Story;

namespace Vantor.Save;

/// <summary>
/// Knows a save by what the player has done. The clocks of a game that is only left open go on, and its board draws new offers; who
/// would be asked to choose between two such saves could not tell them apart.
/// </summary>
static class SaveProgress
{
    public static string HashOf(PlayerSaveData data)
    {
        (PlayerProfileSaveData profile, StorySaveData story, SideWorkSaveData board) = (data.profile, data.story, data.story.sideWork);
        var kept = (profile.totalPlaySeconds, story.clockHighWaterUnixSeconds, story.clockHighWaterDay, board.lastSeenUtc,
            board.returnBudget, board.serial, board.hotDrawnWindow, board.offers);
        try
        {
            (profile.totalPlaySeconds, story.clockHighWaterUnixSeconds, story.clockHighWaterDay, board.lastSeenUtc) = (0, 0, 0, 0);
            (board.returnBudget, board.serial, board.hotDrawnWindow) = (0, 0, 0);
            board.offers = board.offers.FindAll(IsTouched);
            return Convert.ToHexStringLower(SHA256.HashData(SaveSerializer.BorrowPayload(data)));
        }
        finally
        {
            (profile.totalPlaySeconds, story.clockHighWaterUnixSeconds, story.clockHighWaterDay, board.lastSeenUtc,
                board.returnBudget, board.serial, board.hotDrawnWindow, board.offers) = kept;
        }
    }

    static bool IsTouched(SideWorkOffer offer) =>
        offer.accepted || offer.done || offer.losses > 0 || !string.IsNullOrEmpty(offer.attemptId);
}
