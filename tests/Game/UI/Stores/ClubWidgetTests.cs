/*
 * Tests the store's building blocks mostly without a whole game: the daily choice of offers, the
 * naming of rewards, the fan of reward tiles and the sticker bag's meshes. Make puts a single
 * template into the scene, and the test then feeds it data and reads back texts, positions or
 * vertex counts. Only the test of the note boots a player, because it needs a real change of
 * screen.
 */
using Vantor.Audio;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class ClubWidgetTests : SceneTest
{
    static readonly ClubRewardVisual Rim = ClubRewardVisual.ForItem(null, "Rim", WheelSpinPrizeKind.Rim);

    /// <summary>
    /// At most six offers are shown, starting at the day modulo their count. Day 11 with 8 offers
    /// starts at 3 and wraps round to 0 after 7. With 4 offers each appears once, and with none the
    /// list is empty and nothing is divided by zero.
    /// </summary>
    [Theory]
    [InlineData(8, 10, "2 3 4 5 6 7")]
    [InlineData(8, 11, "3 4 5 6 7 0")]
    [InlineData(4, 7, "3 0 1 2")]
    [InlineData(0, 7, "")]
    public void The_window_of_offers_moves_on_by_one_a_day(int count, long day, string shown)
    {
        // Reversed, so that the result is right only if it is sorted by sortOrder. The hidden
        // offer added below must neither be shown nor shift the count.
        var catalog = Enumerable.Range(0, count).Reverse().Select(order => new ClubOffer { id = $"{order}", sortOrder = order });
        var offers = ClubStoreScreenView.OffersOfDay(catalog.Append(new ClubOffer { id = "hidden", visible = false }), day);
        Assert.Equal(shown, string.Join(' ', offers.Select(offer => offer.Id)));
    }

    [Fact]
    public void The_note_that_the_wallet_leads_to_is_heard_as_the_store_comes_into_sight()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        List<bool> hidden = [];
        void Hear(UICue cue)
        {
            // Notes, at the moment of the sound, whether the screen is still covered. A single
            // false means that it was heard once and in sight.
            if (cue == UICue.PopupInfo) hidden.Add(player.Navigator.Host.HidesAll);
        }
        UIAudio.Played += Hear;
        player.TapNow("Wallet").WaitFor<ClubStoreScreenView>();
        UIAudio.Played -= Hear;
        Assert.Equal([false], hidden);
    }

    /// <summary>
    /// The rewards are given in nearly the opposite order: the car must come first and the unknown
    /// id last, named after itself. Sakura stays ahead of Crown, as both are rims and were given in
    /// that order.
    /// </summary>
    [Fact]
    public void Rewards_are_named_and_ranked_and_equals_keep_their_order()
    {
        string[] ids = ["nothing", "wheel_club_sakura", "wheel_club_crown", "Citizen"];
        var offer = new ClubOffer { rewards = [.. ids.Select(id => new ClubRewardDisplay { contentId = id })] };
        Assert.Equal(
            ["CITIZEN DASH/CAR", "YORAKU SAKURA/RIMS", "VERREN CROWN/RIMS", "NOTHING/ITEM"],
            ClubRewardVisual.Build(offer).Select(visual => $"{visual.Name}/{visual.KindLabel}"));

        var strip = Make<ClubStoreItemStrip>("UI/Stores/ItemStrip");
        strip.Present(offer);
        // Building again replaces what Present had put there, so only one text may be left.
        strip.Build([ClubRewardVisual.ForCurrency(WheelSpinPrizeKind.Silver, 1000)]);
        Assert.Equal("1,000x SILVER", Assert.Single(strip.Node.FindAllInChildren<Text>(Search.ActiveOnly)).Value);
    }

    /// <summary>
    /// Tiles are listed from back to front, with the first reward last and so on top. Neighbours
    /// stand 124 apart and a tile is 200 wide: two measure 124 + 200 = 324, three 2 * 124 + 200 =
    /// 448. In a narrow room they move closer together, but the measured width stays the same.
    /// </summary>
    [Theory]
    [InlineData(3, 600f, 448f, "-124,-12 124,-12 0,0")]
    [InlineData(3, 300f, 448f, "-64,-12 64,-12 0,0")]
    [InlineData(2, 600f, 324f, "62,0 -62,0")]
    public void Rewards_fan_out_behind_the_first(int count, float room, float measured, string backToFront)
    {
        var showcase = Make<ClubStoreDealShowcase>("UI/Stores/Showcase");
        showcase.Present([.. Enumerable.Repeat(Rim, count)]);
        showcase.Node.Rect().Width = room;
        // Adding zero turns a negative zero into a plain one, which would otherwise be printed as
        // "-0".
        var places = showcase.Node.FindAllInChildren<ClubStoreShowcaseTile>().Select(tile => tile.Body.Position + Vector2.Zero);
        Assert.Equal((measured, backToFront), (showcase.MeasuredWidth, string.Join(' ', places.Select(place => $"{place.X:0},{place.Y:0}"))));
    }

    [Fact]
    public void A_tickers_page_returns_from_the_fan_to_its_own_placement()
    {
        var preview = Make<ClubStoreOfferPreview>("UI/Stores/OfferPreview");
        var showcase = preview.Node.FindInChildren<ClubStoreDealShowcase>();
        // Taken before anything is presented, as the placement that the showcase must return to.
        Rect home = showcase.Node.Rect().ScreenRect;
        ClubRewardVisual silver = ClubRewardVisual.ForCurrency(WheelSpinPrizeKind.Silver, 1000);
        // A lone currency is fanned out as three tiles, and the page takes the width it is given.
        preview.Present(new StoreTeaserPage(StoreTeaserKind.FreeSilver, "Free", "", "", visuals: [silver]), 484f);
        Assert.Equal((3, 484f, "FREE"), (showcase.Count, preview.PageWidth, preview.OfferName));

        // With a width of 0 the page falls back to the panel's own. The single rim needs no fan,
        // so the showcase is back in its first place.
        preview.Present(ClubStoreCatalog.FindOffer("club_rim_crown"), 0f);
        Assert.Equal((1, preview.PanelWidth, home), (showcase.Count, preview.PageWidth, showcase.Node.Rect().ScreenRect));
    }

    [Fact]
    public void A_bag_keeps_its_shape_on_the_canvas_and_its_film_bulges_on_the_shelf()
    {
        var sticker = Assets.Load<Sprite>("UI/Brands/Verren");
        var flat = Make<StickerBagGraphic>("UI/Kit/StickerBag");
        (flat.Rect.Size, flat.PlasticVariant) = (new Vector2(300f), 7);
        flat.Present(sticker, asStickerBag: true);
        Assert.Equal((201, 3f, sticker.Aspect), (Maths.RoundToInt(flat.Mesh.Bounds.Width), flat.Mesh[0].Uv2.Z, flat.Mesh[0].Uv2.X));
        flat.Present(sticker, asStickerBag: false);
        // Without the bag the sticker fills the whole 300 and needs no material of its own; inside
        // the bag the mesh was only 201 wide.
        Assert.Equal((null, 300f), (flat.Material, flat.Mesh.Bounds.Width));

        var layered = Make<StickerBagUI>("UI/Kit/LayeredStickerBag");
        layered.Mode = StickerBagUIMode.MobileLiteOneLayer;
        Assert.Null(layered.Node.FindInChildren<StickerBagFilmGraphic>(Search.ActiveOnly));

        var bag = RetailStoreCatalog.StickerBagDisplayTemplate.Instantiate<StickerBag3D>();
        bag.Sticker = sticker;
        Assert.Equal((4, 140, 702), (bag.CardMesh.VertexCount, bag.FilmMesh.VertexCount, bag.FilmMesh.IndexCount));
        // The film has to stand out from the card, towards negative Z, by a little over a
        // thousandth of a unit.
        Assert.InRange(bag.FilmMesh.Bounds.Min.Z, -0.0015f, -0.0012f);
        Assert.Equal(sticker.Uv.XMax, bag.CardMesh.Read(VertexChannel.Uv1)[3].Z, 3);
    }

    static T Make<T>(string path) where T : Component => Assets.Load<Template>(path).Instantiate<T>();
}
