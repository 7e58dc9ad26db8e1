/*
 * Bind works out one of four states for a career challenge, fills in the texts, picture, route,
 * driver and rivals, and ends in Apply, which does the showing, hiding and colouring for that
 * state. Apply takes only a state, so what it needs of the challenge is kept from the last Bind in
 * mode, keyArt and starPriced. The card can thus be restyled without binding again, but its texts
 * and pictures stay as Bind left them.
 */
using Vantor.Car.Preview;
using Vantor.Story;

namespace Vantor.UI.Widgets;

/// <summary>Dresses a selection card as the preview of a career race: its road, its rivals, how hard it is and what it pays.</summary>
public sealed partial class CareerLevelPreviewCard : CareerCard
{
    public enum PreviewState { Next, Locked, Completed, StarGate }

    [Authored] Node lockedOverlay, starGate, starCost, starEarned, completedOverlay, nextFrame, nextBadge, soloGroup, packGroup, rewardsRow;
    [Authored] Text starGateCountText, starCostText, nextBadgeText, cashValue, xpValue;
    [Authored] Image ribbon, driverSilhouette, soloCar;
    [Authored] Graphic heroBackdrop, plate, plateTopLine;
    [Authored] UiRect hero;
    [Authored] float rewardsRowHeight = 46f;
    [Authored(Optional = true)] Material silhouetteMaterial;
    [Authored] Color lockedRibbon = new(0.24f, 0.29f, 0.36f), silhouette = new(0.02f, 0.03f, 0.05f);
    [Authored] Color backdropColor = new(0.07f, 0.13f, 0.23f), nextBackdropColor = new(0.93f, 0.42f, 0.1f);
    [Authored] Color plateColor = new(0.03f, 0.04f, 0.07f, 0.86f), nextPlateColor = new(0.23f, 0.1f, 0.03f, 0.94f);
    [Authored] Color topLineColor = new(0.36f, 0.78f, 1f, 0.55f), nextTopLineColor = new(1f, 0.6f, 0.18f);
    [Authored] Color completedTopLineColor = new(0.18f, 0.75f, 0.44f);

    StoryRaceMode mode;
    Sprite? keyArt;
    bool starPriced;

    public PreviewState State { get; private set; }

    public void Bind(
        CareerChallengeDefinition challenge, bool completed, bool locked, CarDefinition playerCar,
        List<CarPreviewHandle> handles, string badge)
    {
        // The first match wins: a race both completed and locked shows as Completed, and stars are
        // checked only for one that is neither, so a locked race does not show the star gate.
        var state = completed ? PreviewState.Completed
            : locked ? PreviewState.Locked
            : LacksStars(challenge) ? PreviewState.StarGate : PreviewState.Next;
        mode = challenge?.Mode ?? StoryRaceMode.Sprint;
        // ConditionsFor runs only if both the challenge and its track exist, as the
        // null-conditional chain skips the argument too; otherwise keyArt is null and Apply shows
        // the backdrop.
        keyArt = challenge?.Track?.KeyArtFor(challenge.ConditionsFor());
        starPriced = CareerStars.Required(challenge) > 0;

        nextBadgeText.Value = badge;
        starGateCountText.Value = StarCount(challenge);
        starCostText.Value = CareerStars.Required(challenge).ToString();
        cashValue.Value =
            LocaleFormatting.Integer(challenge == null ? 0 : RaceCycle.TypicalWin(RaceConfigFactory.FromCareerChallenge(challenge)));
        xpValue.Value = (challenge?.XpReward ?? 0).ToString();
        Card?.SetContent("", state == PreviewState.Locked ? null : keyArt);
        ShowRoute(ribbon, challenge?.Track);
        ShowDriver(driverSilhouette, challenge);
        // Only the next race hands over its challenge, and with it its rivals; the other states
        // pass null.
        ShowRivals(soloGroup, soloCar, packGroup, state == PreviewState.Next ? challenge : null, handles);
        BindBars(challenge, playerCar);
        Apply(state);
    }

    public void Apply(PreviewState state)
    {
        State = state;
        bool next = state == PreviewState.Next, locked = state == PreviewState.Locked, completed = state == PreviewState.Completed;
        // True for Locked and StarGate, the two states that lose the plate.
        bool gated = !next && !completed;
        Card?.SetLocked(gated, immediate: true);
        Show(next, nextFrame, rewardsRow, nextBadge, driverSilhouette.Node);
        Show(completed, starEarned, completedOverlay);
        Show(locked, lockedOverlay);
        Show(locked && starPriced, starCost);
        Show(state == PreviewState.StarGate, starGate);
        Show(!gated, plate.Node);
        Show(!locked, ribbon.Node);
        Show(locked || keyArt == null, heroBackdrop.Node);
        Show(hasRivalCar, performanceFill.Node);
        Show(hasRivalCar && gapShown, performanceGap.Node);

        // The hero fills what the plate and the rewards row leave. For Next, with the row at 46,
        // its bottom edge rises by the plate's height and its top edge drops by 46; for Locked and
        // StarGate both offsets are 0.
        hero.SetOffsets(hero.OffsetMin.WithY(gated ? 0f : plate.Rect.Height), hero.OffsetMax.WithY(next ? -rewardsRowHeight : 0f));
        heroBackdrop.Color = next ? nextBackdropColor : backdropColor;
        ribbon.Color = locked ? lockedRibbon : RouteTint(mode);
        plate.Color = next ? nextPlateColor : plateColor;
        plateTopLine.Color = next ? nextTopLineColor : completed ? completedTopLineColor : topLineColor;
        // OfType drops empty slots. Colour and material are written in both cases, so a card that
        // leaves Locked sheds the silhouette.
        foreach (var car in packCars.Append(soloCar).OfType<Image>())
            (car.Color, car.Material) = locked ? (silhouette, silhouetteMaterial) : (Color.White, null);
        ApplyGlow(next);
    }

    static void Show(bool shown, params ReadOnlySpan<Node?> parts)
    {
        foreach (var part in parts)
            part?.Active = shown;
    }
}
