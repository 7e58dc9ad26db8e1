/*
 * Puts fixed sample data into a loaded page of widgets, so that states such as affordable, locked
 * and selected stand side by side. Fill picks a filler by the page's name, and the filler finds
 * its widgets under the root by type or node name, so the template must hold as many as the filler
 * indexes. Standing and Money also call static contexts and wallets, so their effects are not
 * confined to the page's nodes.
 */
using Vantor.Car.Preview;
using Vantor.Online;
using Vantor.Race;
using Vantor.Story;
using Vantor.UI.Animation;
using Vantor.UI.Popups;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tools;

/// <summary>Fills the pages of the widgets' sheet the way screens would, so that every state is in sight.</summary>
static class WidgetPages
{
    const int OutOfReach = 30;    // a level

    /// <summary>
    /// The order must match the fillers in Fill, which are looked up by the index of a name here.
    /// WidgetsSubject also loads the template by this name.
    /// </summary>
    public static readonly string[] Names = ["Cards", "Choices", "Money", "Light", "Career", "Standing", "Spares"];

    static CarDefinition[] Cars => DriveSetup.Cars;

    public static void Fill(string page, Node root)
    {
        Action<Node>[] fillers = [Cards, Choices, Money, Light, Career, Standing, Spares];
        // An unknown name gives index -1 and throws; WidgetsSubject.Show refuses such names before
        // it calls this. "Money" has index 2 and runs the third filler.
        fillers[Array.IndexOf(Names, page)](root);
    }

    static void Standing(Node root)
    {
        RankedContext.SetStatus(3120, qualified: true);
        BestRecordRow[] top =
        [
            new() { rank = 1, username = "Kaito#0417", value = 83_456 },
            new() { rank = 2, username = "Sixteen_Letters_#0002", value = 84_020 },
            new() { rank = 3, username = "Reina#1200", value = 85_999 },
        ];
        // The first record leaves kind null, so IsDrift is false and its values are milliseconds:
        // 83_456 is 1:23.456. The player's rank of 1204 lies outside its top three, while in the
        // drift record the only top row is the player's own.
        root.FindInChildren<OnlineRecordsCard>().Show(
        [
            new() { track_id = "Vuzezad.s1", rank = 1204, value = 97_310, top = top },
            new() { kind = "drift", track_id = "Akebi.s2", rank = 1, value = 48_200,
                top = [new() { rank = 1, is_me = true, value = 48_200 }] },
        ]);
    }

    static void Cards(Node root)
    {
        var carousel = root.FindInChildren<HorizontalCarousel>();
        carousel.EnsureCardCount(4, Assets.Load<Template>("UI/Kit/CarCard"));
        // Zip stops at the shorter side, so with fewer than four cars the last cards get no
        // details.
        foreach (var (card, car) in carousel.Cards.Zip(Cars))
        {
            card.SetDetails("STAGE II", car.DisplayName.ToUpperInvariant());
            CarPreviewCards.BindLocalSetup(card, car, []);
        }

        carousel.Cards[1].SetPrice(48000, affordable: true);
        carousel.Cards[2].SetLocked(true);
        carousel.Select(1);

        var picker = root.FindInChildren<CatalogPicker>();
        picker.SetCategories(["Engine", "Tuning", "Drivetrain", "Suspension", "Brakes"], "Tuning");
        picker.EnsureCardCount(10);
        foreach (var (card, part) in picker.Cards.Zip(Assets.LoadAll<VehicleUpgradeDefinition>("Upgrades")))
        {
            card.SetContent(part.DisplayName.ToUpperInvariant(), part.Icon);
            card.SetPrice(2400, affordable: card != picker.Cards[2]);
        }

        // Set after the loop, which has already given this card a price; in the other order the
        // price would be set last.
        picker.Cards[3].SetRequiredLevel(OutOfReach);
        picker.Cards[4].SetBrandLogo(Assets.Load<Sprite>("UI/Brands/Yoraku"));
        picker.Select(1);
    }

    static void Choices(Node root)
    {
        var picker = root.FindInChildren<ColorPicker>();
        // Each callback returns the level that a colour or finish asks for: an id such as "pc-4-9"
        // gives 30 and "pc-4-5" gives 1.
        picker.SetLockSource(color => color.Id.EndsWith("-9") ? OutOfReach : 1, finish => finish == "satin" ? OutOfReach : 1);
        picker.SetFinishSource(PaintPresetCatalog.All.Select(ColorPicker.FinishOptionFor), PaintColorCatalog.PaletteFor, "metallic");
        picker.SetSelectedId("pc-4-5");
        picker.SetDetails(_ => CurrencyIcons.Silver(1800), "gloss", "pc-3-2");

        var swatches = root.FindInChildren<SwatchGrid>();
        // Takes positions 8 to 18, counted from the start of the vivid row. Below, the last of
        // these eleven asks for level 30 and the third is selected, so the slice must hold at
        // least three.
        var vivid = PaintColorCatalog.All.Skip(PaintColorCatalog.VividRow * PaintColorCatalog.GridColumns + 8).Take(11).ToList();
        swatches.Build(vivid, null, color => color == vivid[^1] ? OutOfReach : 1);
        swatches.SelectById(vivid[2].Id);

        foreach (var (index, chip) in root.FindAllInChildren<ChoiceChip>().Index())
        {
            chip.SetLabel(index == 0 ? "DAY" : "REVERSE");
            chip.SetOn(index == 0);
        }

        foreach (var (index, card) in root.FindAllInChildren<CarPickCard>().Index())
        {
            // Offset by one, so three cards would need four cars; with too few the index throws.
            var car = Cars[index + 1];
            card.Show(index, car.DisplayName.ToUpperInvariant());
            card.SetOn(index == 1);
            card.ShowTag(index == 1 ? "IN USE" : null);
            CarPreviewCards.BindImage(card.Render, CarPreviewRequest.ForStockCar(car), []);
        }

        // Past the end of the catalogue ElementAtOrDefault gives the default instead of throwing,
        // so surplus rows are still bound. Only the first row is held and worn.
        foreach (var (index, row) in root.FindAllInChildren<BadgeRowView>().Index())
            row.Bind(BadgeCatalog.All.ElementAtOrDefault(index), held: index == 0, worn: index == 0, "NO BADGE", null);
        root.FindInChildren<InfoTip>().Toggle();
    }

    static void Money(Node root)
    {
        foreach (var (index, button) in root.FindAllInChildren<PayButton>().Index())
            button.Set(index == 0 ? CurrencyIcons.Silver(4800) : CurrencyIcons.Gold(1200), affordable: index == 0);
        var tags = root.FindAllInChildren<PriceTag>();
        tags[0].Show(4800, affordable: true);
        tags[1].Show(1200000, affordable: false);
        tags[2].ShowPart(new WorkshopPoints.PartQuote(90000));
        tags[3].ShowRequiredLevel(OutOfReach);

        // The wallets are filled before they are drawn on: SelectCoupons below asks for two of
        // these three coupons, and the silver booster is activated after its grant.
        CouponWallet.Grant(CouponCategory.Rim, 3, "sheet");
        BoosterWallet.Grant(BoosterType.Silver, 2, "sheet");
        BoosterService.TryActivateSilver();
        var offer = new PurchaseOffer("", "", 4800, null, PurchaseCurrency.Silver,
            couponEligibility: CouponEligibility.For(CouponCategory.Rim), confirmedWithCoupons: _ => { });
        offer.SelectCoupons(2);
        root.FindInChildren<CouponSelector>().Bind(offer, null);
        root.FindInChildren<CouponTicketView>().Bind(CouponCategory.SteeringWheel, 5);
        // No finite target lies above float.MaxValue, so the progress agrees with completed
        // whatever the first mission asks for.
        root.FindInChildren<MissionBar>().ShowProgress(DailyMissions.DefinitionAt(0), float.MaxValue, completed: true);
        root.FindInChildren<CurrencyFlyout>().Play(WheelSpinPrizeKind.Silver, tags[0].Node.Rect());
    }

    static void Light(Node root)
    {
        // The burst takes its picture from the node named "prize", with the Uv as well because a
        // sprite may cover only part of its texture.
        var (burst, prize) = (root.FindInChildren<UiRewardBurstGlow>(), root.FindDescendant("prize").Get<Image>().Sprite);
        burst.SetSource(prize.Texture, prize.Uv);
        burst.SetHighlighted(true);
        root.FindInChildren<UiSoftRays>().Show(Color.Parse("#59D9FF"));
        root.FindInChildren<RimSpinner>().PickRandomRim();
        root.FindInChildren<ShineSweep>().SetProgress(0.45f);
        root.FindInChildren<PackedAlphaVideo>().PlayFromStart();
    }

    static void Career(Node root)
    {
        var levels = root.FindAllInChildren<CareerLevelPreviewCard>();
        levels[0].Bind(Challenge(rivals: 3), completed: false, locked: false, Cars[0], [], "NEXT");
        levels[1].Bind(Challenge(rivals: 1), completed: true, locked: false, Cars[^1], [], "");
        levels[2].Bind(Challenge(rivals: 1), completed: false, locked: true, Cars[0], [], "");

        var modes = root.FindAllInChildren<CareerModeCard>();
        modes[0].ShowNext("SPRINT", "AKEBI S2");
        modes[1].ShowLevelProgress(Challenge(rivals: 1), completed: false, [], 2, 3, 5, "UP NEXT  AKEBI S2", suggested: true);
        modes[2].ShowProgress(3, 5, 5, "", suggested: false);
    }

    static void Spares(Node root)
    {
        // "is var" matches whatever For returns and names it, so one call supplies both glyph and
        // count: three copies repeat the tag three times.
        static string Pack(WheelSpinPrizeKind kind, int rank) =>
            CurrencyPackArt.For(kind, rank) is var shot ? string.Concat(Enumerable.Repeat(CurrencyIcons.Tag(shot.Glyph), shot.Copies)) : "";

        var packs = Enumerable.Range(0, 6).Select(rank => Pack(WheelSpinPrizeKind.Gold, rank)).Append(Pack(WheelSpinPrizeKind.Silver, 0));
        root.FindDescendant("packs").Get<Text>().Value = string.Join("   ", packs);

        var goods = RetailStoreCatalog.For(RetailDepartment.Stickers);
        foreach (var (card, item) in root.FindAllInChildren<RetailCatalogItemView>().Zip(goods)) card.Artwork.Sprite = item.Icon;
    }

    static CareerChallengeDefinition.RivalEntry Rival(BotDriverDefinition driver, CarDefinition car) =>
        new() { driver = driver, carOverride = car };

    /// <summary>
    /// Pairs drivers with cars in order, then cuts the list: 3 gives the first three pairs and a
    /// chase, 1 gives one pair and a sprint. The list is shorter if drivers or cars run out.
    /// </summary>
    static CareerChallengeDefinition Challenge(int rivals) => new()
    {
        id = "sheet",
        tier = 3,
        mode = rivals > 1 ? StoryRaceMode.Chase : StoryRaceMode.Sprint,
        track = ContentRegistry.Tracks[0],
        rivals = [.. ContentRegistry.BotDrivers.Zip(Cars, Rival).Take(rivals)],
    };
}
