using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The panel of winnings: up to four tiles, for silver, workshop points, the level and a star.
public sealed partial class PostRaceScreenView
{
    const float TileGap = 28f, TileNarrow = 296f, TileWide = 458f, TileQuad = 215f, PanelWide = 1000f, PanelNarrow = 514f;
    const float TileTallHeight = 364f, TileTallY = -2.3f, CoinIconTallY = 68f, CoinValueTallY = -58f, BoosterTallY = 156f;
    const float CoinShortHeight = 236f, CoinShortY = 61.7f, CoinIconShortY = 19.6f, CoinValueShortY = -70.4f, BoosterShortY = 106f;
    const float BoostedCoinScale = 0.72f, LoneStarScale = 1.7f, LoneStarLift = 110f, AdChipWidth = 276f, AdChipY = -126.4f;
    const float ReplayHomeX = 380f, ReplayHomeY = 857.6f, ReplayAloneY = 340f, ReplayInset = 120f, ReplayChipLift = 56f;
    const float ReasonsAloneDrop = 435f;

    [Authored] OpacityGroup rewardsRow, silverTile, workshopTile, levelTile, starTile, levelUpChip;
    [Authored] UiRect[] tileWells = [];
    [Authored] UiRect coinIcon;
    [Authored] Text silverLabel, silverCaption, payLabel, boosterLabel, workshopLabel, xpLabel, starLabel;
    [Authored] LevelRing levelRing;
    [Authored] Image starSocket;
    [Authored] CurrencyFlyout currencyFlyout;

    CountLabel silverCount;
    Vector2 coinIconSize;
    Winnings winnings;
    bool rewardsFilled;

    // Until then the wallet leaves out what the coins are about to bring, and until it is unveiled a prize of Silver.
    bool silverBanked;

    float silverX, adBaseScale = 1f;

    float SilverY => winnings.AdShown ? CoinShortY : TileTallY;

    void FillRewards()
    {
        RequestRewardedCash();
        Winnings before = winnings;
        winnings = Winnings.Read();
        if (!silverBanked)
        {
            CurrencyWallet.ReleaseSilverNow();
            int prize = StoryRaceContext.LastPrize is { Kind: WheelSpinPrizeKind.Silver, Amount: var amount } ? amount : 0;
            CurrencyWallet.HoldSilver(winnings.SilverEarned + prize);
        }

        workshopLabel.Value = $"+{winnings.Points:N0}";
        xpLabel.Value = $"+{winnings.XpEarned:N0} XP";
        adLabel.Value = ClubEconomy.PostRaceAdMultiplierLabel;
        boosterLabel.Value = $"BOOST +{winnings.Booster:N0}";
        boosterLabel.Node.Active = winnings.Booster > 0;
        coinIcon.Size = coinIconSize * (winnings.Booster > 0 ? BoostedCoinScale : 1f);
        payLabel.Value = DescribePay(StoryRaceContext.LastPay, winnings.Bonus);
        LayOutRewards();
        silverCount.FitTo(winnings.SilverEarned);
        RefreshRewardedCashButton();
        if (winnings.LevelShown && !ringStarted) levelRing.SetInstant(winnings.XpFrom);

        if (!Revealing && rewardsFilled)
        {
            if (winnings.SilverEarned != before.SilverEarned) BeginRecount();
            if ((winnings.XpFrom, winnings.XpTo) != (before.XpFrom, before.XpTo)) ringStarted = false;
        }
        rewardsFilled = true;
    }

    void BankSilver()
    {
        silverBanked = true;
        CurrencyWallet.ReleaseSilver(winnings.SilverEarned);
    }

    /// <summary>
    /// What the silver is for: most of it for the finish, which a loss is paid too. A win tells also when clean driving brought none, since
    /// the map's card counts on it. A drift match pays the same whatever was touched, so it has no share for that.
    /// </summary>
    static string DescribePay(EconomyFormulas.RacePayBreakdown pay, int bonus)
    {
        bool match = StoryRaceContext.Active is { IsDriftBattle: true };
        if (match) pay = pay with { Finish = pay.Finish + pay.Clean + pay.Objective, Clean = 0, Objective = 0 };
        (string For, int Silver)[] parts =
        [
            (pay.Share < 1f ? "DISTANCE" : "FINISH", pay.Finish), ("CLEAN", pay.Clean), ("WIN", pay.Win),
            (StoryRaceContext.Active is { IsWorkshopJob: true } ? "CARGO" : "TARGET", pay.Objective),
            ("HOT", StoryRaceContext.LastHotCash), ("BONUS", bonus),
        ];
        return string.Join(" · ", from part in parts where part.Silver > 0 || (part.For == "CLEAN" && pay.Win > 0 && !match) select $"{part.For} {part.Silver:N0}");
    }

    void LayOutRewards()
    {
        (silverTile.Node.Active, workshopTile.Node.Active) = (winnings.CoinShown, winnings.WorkshopShown);
        (levelTile.Node.Active, starTile.Node.Active) = (winnings.LevelShown, winnings.StarShown);
        UiRect[] tiles =
            [.. from tile in new[] { silverTile, workshopTile, levelTile, starTile } where tile.Node.Active select tile.Node.Rect()];
        float width = tiles.Length == 1 ? PanelNarrow : PanelWide;
        float tileWidth = tiles.Length switch { 4 => TileQuad, 3 => TileNarrow, _ => TileWide };
        (rewardsRow.Node.Active, rewardsRow.Node.Rect().Width) = (tiles.Length > 0, width);
        silverX = TileGap - width / 2f + tileWidth / 2f;
        for (int i = 0; i < tiles.Length; i++)
        {
            tiles[i].Size = new Vector2(tileWidth, TileTallHeight);
            tiles[i].Position = new Vector2(silverX + (tileWidth + TileGap) * i, TileTallY);
        }

        // A lone star is the first: it needs no frame to hold it together with others, and has the picture's foot to itself.
        bool lone = winnings.StarShown && tiles.Length == 1;
        if (lone) tiles[0].Position += new Vector2(0f, LoneStarLift);
        rewardsRow.Node.Get<Plate>()!.Enabled = !lone;
        LayOutWells(lone ? [] : tiles);
        starTile.Node.LocalScale = new Vector3(lone ? LoneStarScale : 1f);

        adBaseScale = MathF.Min(1f, tileWidth / AdChipWidth);
        LayOutSilverTile();
        levelUpChip.Node.Active = winnings.LeveledUp;
        PlaceAboveWinnings();
    }

    // Or in their place, after a race without any.
    void PlaceAboveWinnings()
    {
        bool overChip = gateChip.Node.Active || worstCornerGroup.Node.Active;
        float drop = rewardsRow.Node.Active ? 0f : -ReasonsAloneDrop;
        PlaceFromHome(worstCornerGroup, 0f, drop);
        PlaceFromHome(battleRowsGroup, 0f, drop + (overChip ? RoomForChip : 0f));
        bool alone = !rewardsRow.Node.Active && !worstCornerGroup.Node.Active && !battleRowsGroup.Node.Active;
        float lift = alone ? ReplayAloneY - ReplayHomeY
            : (overChip ? ReplayChipLift : 0f) + (battleRowsGroup.Node.Active ? 0f : drop);
        float aside = rewardsRow.Node.Rect().Width / 2f - ReplayInset;
        PlaceFromHome(linksRow, (stage.NearestIsRight && !alone ? -aside : aside) - ReplayHomeX, lift);
    }

    // They come in with the panel, so that it never stands there empty before the winnings land in it.
    void LayOutWells(UiRect[] tiles)
    {
        for (int i = 0; i < tileWells.Length; i++)
        {
            tileWells[i].Node.Active = i < tiles.Length;
            if (i < tiles.Length) (tileWells[i].Size, tileWells[i].Position) = (tiles[i].Size, tiles[i].Position);
        }
    }

    // The bonus chip takes the tile's lowest third.
    void LayOutSilverTile()
    {
        silverTile.Node.Rect().Height = winnings.AdShown ? CoinShortHeight : TileTallHeight;
        coinIcon.Position = new Vector2(0f, winnings.AdShown ? CoinIconShortY : CoinIconTallY);
        silverLabel.Rect.Position = new Vector2(0f, winnings.AdShown ? CoinValueShortY : CoinValueTallY);
        boosterLabel.Rect.Position = new Vector2(0f, winnings.AdShown ? BoosterShortY : BoosterTallY);
        (silverCaption.Node.Active, adChip.Node.Active) = (!winnings.AdShown, winnings.AdShown);
    }
}
