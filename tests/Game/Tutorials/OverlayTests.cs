/*
 * Drives the tutorial overlay in a booted app: spotlights and cards through TutorialHighlighter,
 * and notes that ContextualTutorialService shows when TutorialEventBus publishes their signal.
 * Many checks are about timing, so they step single frames or short waits and read opacity, sound
 * cues or visible words in between. UIAudio and the highlighter are static, so a test that listens
 * to cues or sets a tap handler takes it back.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Rewards;
using Vantor.UI.Tutorial;
using Vantor.Vehicle;
using static Vantor.Story.TutorialStepAdvanceMode;

namespace Vantor.Tests.Tutorials;

public sealed class OverlayTests : SceneTest
{
    readonly ScriptedPlayer player;

    public OverlayTests() => player = ScriptedPlayer.Boot("--screen Sample --save mid");

    [Fact]
    public void Only_the_lit_control_can_be_pressed()
    {
        var (lit, dark) = (NewButton(new(-200f, 0f)), NewButton(new(200f, 0f)));
        var (presses, denials) = (new List<string>(), 0);
        lit.Clicked += () => presses.Add("lit");
        dark.Clicked += () => presses.Add("dark");
        // A press outside the light isn't silent: it plays Denied, which is counted here.
        Action<UICue> listen = cue => denials += cue == UICue.Denied ? 1 : 0;
        UIAudio.Played += listen;
        TutorialHighlight highlight = TutorialHighlighter.Show(lit.Node.Rect(), "THIS ONE", dismissOnClick: true);

        // The dark button goes first, because the tap on the lit one dismisses the spotlight that
        // guards it.
        player.WaitForText("THIS ONE").TapAt(dark.Node.Rect().ScreenRect.Center).Tap(lit.Node).Wait(0.5f);

        UIAudio.Played -= listen;
        Assert.Equal(["lit"], presses);
        Assert.Equal((1, false, false), (denials, highlight.Active, TutorialHighlighter.IsActive));
    }

    [Fact]
    public void A_steady_spotlight_allocates_nothing_and_goes_with_its_target()
    {
        Button button = NewButton(default);
        TutorialHighlight highlight = TutorialHighlighter.Show(button.Node.Rect(), "HERE");
        TutorialHighlighter.ShowGesture(TutorialGestureKind.HoldUpLeft);
        var mask = Scenes.Find<TutorialSpotlightGraphic>();
        void Frames()
        {
            // Reading Mesh as well as stepping the frame brings the mask's geometry into the
            // measurement.
            for (int i = 0; i < 150; i++) _ = (player.Frame(), mask.Mesh);
        }
        // One unmeasured run gets first-time allocations out of the way before the count.
        Frames();
        Assert.Equal(0, AllocatedBy(Frames));

        button.Node.Destroy();
        player.Wait(0.1f);
        Assert.False(highlight.Active);
    }

    [Fact]
    public void A_card_is_heard_as_it_comes_and_as_it_is_answered()
    {
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        Button button = NewButton(default);
        button.Clicked += () =>
        {
            TutorialHighlighter.ShowMessage("A NOTE", "Look ahead.", "TAP", dim: true);
            TutorialHighlighter.SetTapAnywhere(TutorialHighlighter.HideMessage);
        };
        // The wait keeps the second tap from joining the first as a double click.
        player.Tap(button.Node).Wait(Pointers.DoubleClickSeconds).TapAnywhere();
        TutorialHighlighter.SetTapAnywhere(null);
        UIAudio.Played -= cues.Add;
        // The card's notice replaces the click of the button that opened it, so the one Click
        // heard is the answer.
        Assert.Equal([UICue.PopupNotice, UICue.Click], cues);
    }

    [Fact]
    public void A_card_fades_with_its_shade()
    {
        TutorialHighlighter.ShowMessage("A NOTE", "Look ahead.", "TAP", dim: true);
        GameLoop.Advance();
        var view = Scenes.Find<TutorialHighlightOverlayView>();
        TutorialHighlighter.HideMessage();
        GameLoop.Advance();
        // A card that vanished at once would be inactive here already, and one that hadn't begun
        // to fade would still have an alpha of 1.
        Assert.True(view.MessagePanel.Node.IsActiveInTree);
        Assert.InRange(view.FadeGroup.Alpha, 0.5f, 0.999f);
        GameLoop.AdvanceFor(0.5f);
        Assert.False(view.MessagePanel.Node.IsActiveInTree);

        // A gesture that is shown later brings no shade back.
        TutorialHighlighter.ShowGesture(TutorialGestureKind.HoldUpLeft);
        Assert.False(view.SpotlightMask.Node.IsActiveInTree);
    }

    [Fact]
    public void The_screen_darkens_evenly_as_a_card_comes()
    {
        TutorialHighlighter.ShowMessage("A NOTE", "Look ahead.", "TAP", dim: true);
        var shade = Scenes.Find<TutorialSpotlightGraphic>();
        float before = 0f;
        // The loop's last clause stores the opacity after each frame, so the body compares
        // neighbours: no step may darken by more than 0.1 or grow lighter.
        for (int frame = 0; frame < 30; frame++, before = shade.DimOpacity)
        {
            player.Frame();
            Assert.InRange(shade.DimOpacity - before, 0f, 0.1f);
        }
        Assert.InRange(before, 0.4f, 1f);
    }

    [Fact]
    public void The_prompt_on_a_card_comes_softly()
    {
        const float ArmSeconds = 0.5f;
        TutorialHighlighter.ShowMessage("A NOTE", "Look ahead.", "TAP", dim: true);
        TutorialHighlighter.SetTapAnywhere(TutorialHighlighter.HideMessage, ArmSeconds);
        // Halfway to arming, a tap doesn't count yet, so the prompt must not invite one.
        player.Wait(ArmSeconds / 2f);
        var prompt = Scenes.Find<TutorialHighlightOverlayView>().MessagePrompt;
        float before = prompt.Alpha, top = 0f;
        Assert.Equal(0f, before);
        for (int frame = 0; frame < 60; frame++, before = prompt.Alpha)
        {
            player.Frame();
            Assert.True(prompt.Alpha - before < 0.15f);
            top = Math.Max(top, prompt.Alpha);
        }
        Assert.True(top > 0.9f);
        TutorialHighlighter.SetTapAnywhere(null);
        TutorialHighlighter.HideMessage();
        // The variable still holds the alpha from just before the hiding, so a sudden cut would
        // show as a large drop.
        player.Frame();
        Assert.True(before - prompt.Alpha < 0.15f);
    }

    [Fact]
    public void A_card_fades_as_a_spotlight_follows()
    {
        TutorialHighlighter.ShowMessage("A NOTE", "Look ahead.", "TAP", dim: true);
        player.Wait(0.5f);
        var card = Scenes.Find<TutorialHighlightOverlayView>().MessagePanel.Node;
        TutorialHighlighter.HideMessage();
        // A spotlight asked for in the same frame must not cut the card's fade short.
        TutorialHighlighter.Show(NewButton(default).Node.Rect(), "HERE");
        GameLoop.Advance();
        Assert.InRange(card.Get<OpacityGroup>().Alpha, 0.5f, 0.999f);
        GameLoop.AdvanceFor(0.5f);
        Assert.False(card.Active);
    }

    [Fact]
    public void A_spotlight_fades_with_its_words()
    {
        TutorialHighlight highlight = TutorialHighlighter.Show(NewButton(default).Node.Rect(), "HERE");
        player.WaitForText("HERE").Wait(0.5f);
        TutorialHighlighter.Dismiss(highlight);
        // The words are still there 0.1 s after the dismissal and gone by 0.3 s.
        Assert.True(player.Wait(0.1f).Sees("HERE"));
        Assert.False(player.Wait(0.2f).Sees("HERE"));
    }

    [Fact]
    public void The_shade_fades_as_the_lit_button_opens_a_popup()
    {
        TutorialHighlighter.Show(NewButton(default).Node.Rect(), "HERE");
        player.Wait(0.5f);
        var shade = Scenes.Find<TutorialSpotlightGraphic>();
        float before = shade.DimOpacity;
        PopupService.Instance.ShowMessage("ASKED", "Sure?");
        player.Frame();
        // One frame may take off between 1 and 20 percent: the shade has begun to fade but hasn't
        // jumped. It gives up touches at once, so it can't block the popup while it fades.
        Assert.InRange(shade.DimOpacity, 0.8f * before, 0.99f * before);
        Assert.False(shade.Touchable);
        player.Wait(0.5f);
        Assert.False(shade.Node.Active);
    }

    [Fact]
    public void With_keys_a_spotlight_says_what_to_choose()
    {
        // A key press first makes keys the device in use, and the leading TAP is then worded as
        // CHOOSE.
        player.Press(Key.Up);
        TutorialHighlighter.Show(NewButton(default).Node.Rect(), "TAP THE GARAGE");
        player.WaitForText("CHOOSE THE GARAGE");
    }

    [Fact]
    public void A_note_waits_until_a_reward_has_been_seen()
    {
        ContextualTutorialService.Listen([Tutorial("note", "go", new TutorialStepDefinition { message = "Read me.", advanceMode = TapAnywhere })]);
        TutorialEventBus.Publish("go");
        player.WaitForText("Read me.");
        // The reward hides the note without ending it; Enter closes the reward, and the note comes
        // back.
        RewardPopup.Show(RewardScenes.PrizeOf(WheelSpinPrizeKind.Gold), null);
        player.Wait(1.5f);
        Assert.False(player.Sees("Read me."));

        player.Press(Key.Enter).WaitForText("Read me.");
    }

    [Fact]
    public void A_note_that_waits_for_a_reward_is_heard_only_as_it_comes()
    {
        ContextualTutorialService.Listen([Tutorial("note", "go", new TutorialStepDefinition { message = "Read me.", advanceMode = TapAnywhere })]);
        List<UICue> cues = [];
        UIAudio.Played += cues.Add;
        Button button = NewButton(default);
        button.Clicked += () =>
        {
            // Both happen within one click, the note first. A notice sounded at the publish would
            // stand before RewardReveal in the list.
            TutorialEventBus.Publish("go");
            RewardPopup.Show(RewardScenes.PrizeOf(WheelSpinPrizeKind.Gold), null);
        };
        player.Tap(button.Node).Wait(0.5f).Press(Key.Enter).WaitForText("Read me.");
        UIAudio.Played -= cues.Add;
        Assert.Equal([UICue.RewardReveal, UICue.Confirm, UICue.PopupNotice], cues);
    }

    [Fact]
    public void A_spotlight_after_a_talk_and_the_arrows_frame_do_not_lie_over_its_last_line()
    {
        Button button = NewButton(default);
        var talk = new DialogueDefinition { lines = [new() { text = "Press that." }] };
        DialoguePlayer.Play(talk, () => TutorialHighlighter.Show(button.Node.Rect(), "HERE"));
        Conversation.HearOut();
        OpacityGroup spotlight = Scenes.Find<TutorialHighlightOverlayView>().FadeGroup;
        OpacityGroup frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame").Get<OpacityGroup>();
        Assert.InRange(spotlight.Alpha, 0f, 0.1f);
        // While the talk is more than half opaque, the key frame stays at half or below; the loop
        // ends once the talk has faded that far.
        for (; DialoguePlayer.Opacity > 0.5f; player.Frame()) Assert.InRange(frame.Alpha, 0f, 0.5f);
        player.Wait(0.5f);
        Assert.Equal(1f, spotlight.Alpha);
        Assert.InRange(frame.Alpha, 0.6f, 1f);
    }

    [Fact]
    public void A_note_below_a_wipe_cannot_be_pressed_away()
    {
        ContextualTutorialService.Listen([Tutorial("note", "go", new TutorialStepDefinition { message = "Read me.", advanceMode = TapAnywhere })]);
        player.TapNow("WIPE");
        TutorialEventBus.Publish("go");
        // Enter is pressed five times, 0.1 s apart, from the start of the wipe. A press that
        // reached the note would remove it before the player could read it.
        for (int i = 0; i < 5; i++) player.Wait(0.1f).Press(Key.Enter);
        Assert.True(player.Settle().Sees("Read me."));
    }

    [Fact]
    public void A_wipe_calls_back_once_while_it_covers()
    {
        List<Rect> covers = [];
        // Each callback adds the fade's rectangle, so a single entry of the screen's size proves
        // both that it ran once and that the fade spanned the screen.
        TutorialHighlighter.WipeScreen(() => covers.Add(Scenes.Find<TutorialHighlightOverlayView>().ScreenFade.Rect.ScreenRect), 0f, 0.1f, 0.2f);
        player.Wait(1f);
        Assert.Equal([new Rect(Vector2.Zero, Screen.Size)], covers);
        Assert.False(TutorialHighlighter.IsScreenFading);
    }

    [Fact]
    public void A_note_is_shown_once_and_not_tapped_away_unread()
    {
        string signal = TutorialSignals.PerformanceStageCompleted(3);
        ContextualTutorialService.ResetProgress();
        TutorialEventBus.Publish(signal);
        // Enter comes at the same moment as the note, too early for it to have been read, so the
        // note must stay.
        Assert.True(player.Press(Key.Enter).Wait(0.5f).Sees("A NOTE FROM ZARUZA"));

        // By now a button does close it, and the note counts as seen even after a restart.
        player.Press(PadButton.South).Restart("--screen Sample --notes");
        TutorialEventBus.Publish(signal);
        Assert.False(ContextualTutorialService.IsRunning);
    }

    [Fact]
    public void A_note_that_makes_way_at_once_leaves_no_shade()
    {
        ContextualTutorialService.ResetProgress();
        TutorialEventBus.Publish(TutorialSignals.PerformanceStageCompleted(3));
        // Hold comes before a frame has passed, so the note leaves before it could be seen;
        // Release shows it again within one frame.
        ContextualTutorialService.Hold();
        Assert.False(player.Frame().Sees("A NOTE FROM ZARUZA"));

        ContextualTutorialService.Release();
        Assert.True(player.Frame().Sees("A NOTE FROM ZARUZA"));
    }

    [Fact]
    public void A_note_points_at_the_button_that_it_speaks_of()
    {
        ContextualTutorialService.ResetProgress();
        // The note has two cards, and each is given half a second before the tap, since an earlier
        // one might not count.
        player.Restart("--screen TuneUp --notes").WaitForText("A NOTE FROM ZARUZA").Wait(0.5f).TapAnywhere();
        player.WaitForText("Fit it now, or later.").Wait(0.5f).CheckScreen().TapAnywhere();
        Assert.False(ContextualTutorialService.IsRunning);
    }

    [Fact]
    public void A_tutorial_without_its_target_gives_way_and_resumes_where_it_stood()
    {
        // The signal "next" ends the tour's first step and triggers the aside as well. With no
        // door to point at, the tour yields to the aside, then stays running with nothing on
        // screen until the target appears.
        ContextualTutorialService.Listen(
        [
            Tutorial("tour", "go", new() { message = "one", advanceMode = SignalReceived, completionSignal = "next" },
                new() { message = "two", targetId = "door" }),
            Tutorial("aside", "next", new TutorialStepDefinition { message = "aside", advanceMode = TapAnywhere }),
        ]);
        TutorialEventBus.Publish("go");
        TutorialEventBus.Publish("next");
        player.WaitForText("aside").Wait(0.5f).TapAnywhere().Wait(0.5f);
        Assert.Equal((true, false), (ContextualTutorialService.IsRunning, TutorialHighlighter.IsActive));

        Button door = NewButton(default);
        door.Node.Add(new TutorialTarget { targetId = "door" });
        player.WaitForText("two").Tap(door.Node);
        // The tour began first but is completed last.
        Assert.Equal(["aside", "tour"], ContextualTutorialService.CompletedIds[^2..]);
    }

    static TutorialDefinition Tutorial(string id, string signal, params TutorialStepDefinition[] steps) =>
        new() { id = id, triggerSignal = signal, steps = [.. steps] };

    /// <summary>
    /// The image is touchable so that taps can hit the button, and each call makes a canvas of its
    /// own.
    /// </summary>
    static Button NewButton(Vector2 at)
    {
        var node = new Node("button", Canvas.Create("test", sortingOrder: 100).Node);
        node.Rect().Position = at;
        node.Add(new Image { Touchable = true });
        return node.Add<Button>();
    }
}
