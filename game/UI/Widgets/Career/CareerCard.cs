/*
 * Gives derived career cards common ways to show a race's colour, stars, route, driver, rivals and
 * glow. A derived card calls these helpers with its own images; they do not build on each other,
 * so their order is free. Without a challenge the driver's face is cleared and the rivals' nodes
 * are hidden. Just the glow needs memory: its colour and material from before the first change are
 * kept to go back to.
 */
using Vantor.Car.Preview;
using Vantor.Rendering;
using Vantor.Story;

namespace Vantor.UI.Widgets;

/// <summary>
/// What the cards of career races share: the mode's colour, the rivals' cars, the faceless driver and the warm glow of what is next.
/// </summary>
public abstract class CareerCard : Component
{
    [Authored(Optional = true)] Y2KHologramGraphic driverHologram;
    [Authored] protected Image[] packCars = [];
    [Authored] RivalCarView[] packViews = [RivalCarView.HeadOn, RivalCarView.Hero, RivalCarView.Mirrored];
    [Authored] Color sprintTint = new(0.22f, 0.77f, 0.94f), battleTint = new(1f, 0.33f, 0.33f);
    [Authored] Color chaseTint = new(1f, 0.37f, 0.64f), deliveryTint = new(1f, 0.64f, 0.2f);
    [Authored] Color nextGlowColor = new(1f, 0.62f, 0.18f);
    [Authored(Optional = true)] Material nextGlowMaterial;

    (Color Color, Material? Material)? plainGlow;

    protected SelectionCard? Card => field ??= Node.Get<SelectionCard>();

    /// <summary>
    /// Modes without a case of their own take the sprint colour.
    /// </summary>
    public Color RouteTint(StoryRaceMode mode) => mode switch
    {
        StoryRaceMode.Delivery => deliveryTint,
        StoryRaceMode.Chase => chaseTint,
        StoryRaceMode.Battle => battleTint,
        _ => sprintTint,
    };

    protected static string StarCount(CareerChallengeDefinition? challenge) => $"{CareerStars.Total}/{CareerStars.Required(challenge)}";

    /// <summary>
    /// Reaching the number is enough: 15 stars of 15 do not count as lacking.
    /// </summary>
    protected static bool LacksStars(CareerChallengeDefinition challenge) => CareerStars.Total < CareerStars.Required(challenge);

    protected static void ShowRoute(Image? route, TrackDefinition? track)
    {
        route?.PreserveAspect = true;
        // The picture made for selection comes first, then the general preview; no track gives
        // null.
        route.ShowSprite(track?.SelectPreviewImage ?? track?.PreviewImage);
    }

    /// <summary>None for no challenge.</summary>
    protected void ShowDriver(Image? driver, CareerChallengeDefinition? challenge)
    {
        var face = challenge == null ? null : DriverArtwork.UnknownFace(challenge.Id, 0)?.Artwork;
        driver?.PreserveAspect = true;
        driver.ShowSprite(face);
        driverHologram?.Palette = Y2KHologramPalette.Shadow;
        // Looked up from the same face as the portrait, so that hologram and portrait belong to
        // one driver.
        driverHologram?.SetPreparedSource(CareerRivalPhotos.FindHologramSource(face));
    }

    /// <summary>None for no challenge.</summary>
    protected void ShowRivals(Node? solo, Image? soloCar, Node pack, CareerChallengeDefinition? challenge, List<CarPreviewHandle> handles)
    {
        var rivals = challenge == null ? [] : RaceConfigFactory.CareerPictureCars(challenge);
        // One rival uses the solo place, two or more the pack; with none, both are hidden.
        solo?.Active = rivals.Count == 1;
        pack?.Active = rivals.Count > 1;
        if (rivals.Count == 1) CareerRivalPhotos.BindSolo(soloCar, rivals[0], handles);
        if (rivals.Count > 1) CareerRivalPhotos.BindPack(packCars, packViews, rivals, handles);
    }

    protected void ApplyGlow(bool next)
    {
        if (Card?.GlowImage is not { } glow) return;
        // Captured before the first change; a later read could return the next-race glow itself.
        var plain = plainGlow ??= (glow.Color, glow.Material);
        glow.Color = (next ? nextGlowColor : plain.Color).WithAlpha(glow.Color.A);
        // Without a material for the next race, the plain one stays and the colour alone marks it.
        glow.Material = (next ? nextGlowMaterial : null) ?? plain.Material;
    }
}
