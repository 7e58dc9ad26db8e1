/*
 * Turns rewards into requests and passes them to one popup screen, which is created when it is
 * first needed. The Show overloads for a texture, a sprite and a wheel prize build a
 * RewardPopupRequest and end in the first Show, which hands it to the host's queue. A prize goes
 * through RequestFor, where its kind and the number of owned copies decide the picture, the
 * caption and the name.
 */
using Vantor.UI.Widgets;

namespace Vantor.UI.Rewards;

/// <summary>Shows what has been granted, one reward after another. Every Show answers false, and never calls back, if it cannot.</summary>
public static class RewardPopup
{
    public const string ResourcePath = "UI/Menu/Screens/RewardPopupScreen";

    /// <summary>
    /// Asking has an effect: it creates the screen if there is none.
    /// </summary>
    public static bool Available => EnsureHost() != null;

    public static void Bootstrap() => EnsureHost();

    public static RewardPopupScreenView? EnsureHost()
    {
        if (RewardPopupScreenView.Instance == null)
            RewardOverlays.Create<RewardPopupScreenView>(ResourcePath, "GlobalRewardPopupScreen", nameof(RewardPopup))?.Bind();
        // Read again after the attempt to create it, and still null if that did not work.
        return RewardPopupScreenView.Instance;
    }

    public static bool Show(RewardPopupRequest request, Action? dismissed = null)
    {
        if (EnsureHost() is { } host) return host.Enqueue(request, dismissed);
        Log.Warning("[RewardPopup] The global reward screen could not be created.");
        return false;
    }

    public static bool Show(Texture texture, int amount, Color? glowColor = null, Action? dismissed = null) =>
        Show(new RewardPopupRequest(texture, amount, glowColor), dismissed);

    public static bool Show(Sprite sprite, int amount, Color? glowColor = null, Action? dismissed = null) =>
        Show(RewardPopupRequest.FromSprite(sprite, amount, glowColor), dismissed);

    public static bool Show(WheelSpinPrize? prize, Action? dismissed = null) => prize != null && Show(RequestFor(prize), dismissed);

    /// <summary>
    /// Kinds outside this list count as 0, so the owned caption is not used for them.
    /// </summary>
    public static int OwnedCopies(WheelSpinPrize prize) =>
        prize.Kind is WheelSpinPrizeKind.Rim or WheelSpinPrizeKind.SteeringWheel or WheelSpinPrizeKind.Hanger
            or WheelSpinPrizeKind.Spoiler or WheelSpinPrizeKind.Exhaust
            ? ItemInventory.CountOf(WheelSpinPrize.ItemKindOf(prize.Kind), prize.DefinitionId)
            : 0;

    public static void HideAll() => RewardPopupScreenView.Instance?.HideImmediate();

    static RewardPopupRequest RequestFor(WheelSpinPrize prize)
    {
        if (prize.TryGetCouponCategory(out CouponCategory category))
            return new(null, RewardPopupRequest.WholePicture, prize.Amount, couponCategory: category);
        if (!PrizePictures.TryResolve(prize, out Texture texture, out Rect uv)) return default;

        // Other kinds show as one piece, whatever Amount says.
        int amount = prize.IsCurrency || prize.Kind == WheelSpinPrizeKind.SilverBooster ? prize.Amount : 1, count = OwnedCopies(prize);

        // What is won once needs no "x1": its name stands large, below a picture that its kind heads.
        string? caption = count >= 2 ? LocalizationService.Format(LocKey.UiRewardsOwnedCount, "×{count} OWNED", new { count })
            : prize.IsCurrency ? "+" + LocaleFormatting.Integer(amount)
            : amount > 1 ? null
            : prize.Kind == WheelSpinPrizeKind.SilverBooster ? BoosterPopupContent.BonusText
            : prize.DisplayName;
        // A single rim has NEW and its kind above and its own name as the caption. With two copies
        // its own name moves above, and the caption is ×2 OWNED. Currency of 500 reads +500 under
        // its kind label.
        return new(texture, uv, amount, RarityPalette.Of(prize.Rarity), caption: caption)
        {
            Name = prize.IsCurrency ? prize.KindLabel
                : caption == prize.DisplayName ? LocalizationService.Format("ui.rewards.new_thing", "NEW {kind}", new { kind = prize.KindLabel })
                : prize.DisplayName,
            Photo = PrizePictures.PhotoOf(prize),
        };
    }
}
