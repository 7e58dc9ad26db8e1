/*
 * Checks three separate helpers that dress the car shop: the slug made from a name, the tint of a
 * portrait's plate and the materials and fade of the preview stage. They share no state, and the
 * test for each builds the nodes it needs.
 */
using Vantor.Car.Preview;
using Vantor.UI.Stores;
using static Vantor.Car.Preview.UsedCarStagePreviewSelector;

namespace Vantor.Tests;

public sealed class ShopDressingTests : SceneTest
{
    [Theory]
    [InlineData("Alpha Beta 2.0 GT!", "alpha-beta-2-0-gt")]
    [InlineData(" - TRI-7 ", "tri-7")]
    [InlineData("?!", "car")]
    [InlineData(null, "car")]
    public void A_name_becomes_part_of_an_address(string name, string slug) => Assert.Equal(slug, CarShopScreenView.Slug(name));

    [Fact]
    public void A_portraits_plate_takes_a_touch_of_the_paint()
    {
        var plate = new Node("Plate").Add<RawImage>();
        CarPhotoPlate.ApplyPlayerPortraitGradient(plate, car: null);
        Assert.Same(CarPhotoPlate.Gradient, plate.Texture);
        // The red channel is 0.18 + 0.82 × 0.14 = 0.2948, also when there is no car to take paint
        // from.
        Assert.Equal(0.18f + 0.82f * 0.14f, plate.Color.R, 3);
    }

    [Fact]
    public void The_stage_selector_keeps_its_fade_in_order_and_passes_over_an_empty_slot()
    {
        Material[] grounds = [.. Enumerable.Range(0, 8).Select(_ => new Material(null))];
        grounds[7].Properties.Set("_FadeStartMeters", 1f);
        var stage = new Node("Stage");
        var (renderer, selector) = (stage.Add<MeshRenderer>(), stage.Add<UsedCarStagePreviewSelector>());
        selector.Configure(renderer, grounds, grounds[..4]);
        selector.SetFade(9f, 2f, 5f);
        selector.Select(GroundType.ParkingBay, BackgroundType.Workshop);

        Assert.Equal([grounds[7], grounds[3]], renderer.Materials);
        // The fade was asked to start at 9, end at 2 and curve by 5. The start is held to 7, the
        // end is raised to 0.25 beyond it, and the curve is held to 3.
        Assert.Equal((7f, 7.25f, 3f), (selector.FadeStartMeters, grounds[7].Properties.GetFloat("_FadeEndMeters"), selector.FadeCurve));
    }
}
