/*
 * Fills the pre-race screen with the course, the rewards, the rival, the car and the text lines.
 * RefreshSelection reads the active contexts once and passes the config and the rival on to the
 * Show methods, while PreRaceTexts reads the contexts for itself. ShowRival chooses the rival's
 * picture, and ShowCar decides when it may be seen. The widgets are optional, so a layout can
 * leave some out and the null checks pass over them.
 */
using Vantor.Car.Preview;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Online;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

public partial class PreRaceScreenView
{
    const int CarPicturePixels = 1024;
    const float AloneScale = 0.9f;

    [Authored(Optional = true)] ArcadeText trackName;
    [Authored(Optional = true)] Graphic trackPreview, trackRender;
    [Authored(Optional = true)] Text modeValue, descriptionText, opponentName, silverRewardValue, xpRewardValue;
    [Authored(Optional = true)] Node opponentNameBox, rewardsRow, silverReward, xpReward;
    [Authored(Optional = true)] Image opponentGraphic, carPicture;

    readonly List<CarPreviewHandle> previewHandles = [];
    /// <summary>
    /// The picture that the widget carried when it was bound. OnBind saves it, because ShowRival
    /// overwrites the sprite.
    /// </summary>
    Sprite? unknownDriverArt;

    public void RefreshSelection()
    {
        RaceConfig? config = StoryRaceContext.Active;
        // A records or versus run has no story rival and pays no story rewards, even if a story
        // config is active.
        bool freeOfStory = RecordsRaceContext.Active || VersusContext.IsActive;
        RaceOpponent? rival = freeOfStory ? null : PreRaceTexts.RivalOf(config);
        ShowCourse(SelectionState.SelectedTrack, config);
        ShowRewards(freeOfStory || config is { IsDrivingTutorial: true } ? null : config);
        ShowRival(rival);
        ShowCar(config, rival);

        PreRaceTexts texts = PreRaceTexts.ForComingRun();
        SetText(modeValue, texts.Mode);
        SetText(descriptionText, texts.Description);
        SetText(opponentName, texts.Opponent);
        (opponentNameBox ?? opponentName?.Node)?.Active = texts.Opponent != "";

        // The way back is withheld only for a driving tutorial; without a config it is offered.
        // OffersBack reads the stored value, so it is set before the navigator refreshes, and only
        // a change causes that refresh.
        bool offered = config is not { IsDrivingTutorial: true };
        if (offered == backOffered) return;
        backOffered = offered;
        MenuNavigator.RefreshBackState();
    }

    void ShowCourse(TrackDefinition track, RaceConfig? config)
    {
        // The stage of the config wins over the selected one, and an empty id counts as none. A
        // full loop has no stage, so the track's short name is shown for it.
        string? stageId = string.IsNullOrEmpty(config?.TrackStageId) ? SelectionState.SelectedStageId : config.TrackStageId;
        Sprite? small = track?.SelectPreviewImage ?? track?.PreviewImage;
        string? course = config is { UseFullLoop: true } ? track?.ShortName : track?.CourseTitle(stageId);
        trackName?.Text = course?.ToUpperInvariant() ?? "-";
        trackPreview?.ShowSprite(small);
        trackRender?.ShowSprite(track?.KeyArtFor(StoryRaceContext.ConditionsFor(track)) ?? small);
    }

    /// <summary>
    /// Null stands for a run that pays nothing: both amounts become zero, which hides each reward
    /// and the whole row. With cash but no experience, the row stays and only the experience is
    /// hidden.
    /// </summary>
    void ShowRewards(RaceConfig? paying)
    {
        (int cash, int xp) = paying == null ? (0, 0) : (RaceCycle.TypicalWin(paying), paying.XpReward);
        SetText(silverRewardValue, $"+{cash:n0}");
        SetText(xpRewardValue, $"+{xp:n0}");
        silverReward?.Active = cash > 0;
        xpReward?.Active = xp > 0;
        rewardsRow?.Active = cash > 0 || xp > 0;
    }

    void ShowRival(RaceOpponent? rival)
    {
        // Tries the artwork of the unknown face, then the driver's full-body picture, then the
        // saved one. Without a rival the picture is hidden.
        Sprite? art = rival == null ? null : rival.UnknownFace?.Artwork ?? DriverArtwork.FullBody(rival.Driver) ?? unknownDriverArt;
        opponentGraphic?.Sprite = art;
        opponentGraphic?.Node.Active = art != null;
    }

    // The rival stands behind the car that he drives; without one, the car that the player will drive stands there.
    void ShowCar(RaceConfig? config, RaceOpponent? rival)
    {
        // The old previews are released before the early return, so that they are not kept when
        // there is no picture to fill.
        CarPreviewCards.ReleaseAll(previewHandles);
        if (carPicture == null) return;

        // Starts from the player's build of the rival's car or, without one, of the selected car.
        // A rival who does not use the player's build replaces this with his own loadout, and a
        // loaner car counts only when there is no rival.
        CarPreviewRequest request = CarPreviewRequest.ForPlayersBuild(rival?.Car ?? SelectionState.SelectedCar);
        if (rival is { Car: not null, UsePlayerBuild: false }) request = CarPreviewRequest.ForBotDriver(rival.Driver, rival.Car);
        else if (rival == null && config?.LoanerCar is { } loaner) request = CarPreviewRequest.ForBotDriver(config.LoanerLoadout, loaner);
        carPicture.Color = CarPreviewCards.LightIn(StoryRaceContext.ConditionsFor(SelectionState.SelectedTrack));

        // A car that has no driver to hide is small enough for its wing and its widest wheels to be in the picture.
        carPicture.Node.LocalScale = new Vector3(rival == null ? AloneScale : 1f);

        // He is drawn to the thigh, so he waits for the car that hides his lower edge.
        opponentGraphic?.Enabled = false;
        CarPreviewCards.BindImage(carPicture, request.WithDetail(CarPicturePixels), previewHandles, landed: ShowDriver);
        // No handle means that there is no preview to wait for, so the driver is shown at once and
        // does not stay hidden.
        if (previewHandles.Count == 0) ShowDriver();
    }

    void ShowDriver() => opponentGraphic?.Enabled = true;
}
