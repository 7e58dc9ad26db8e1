/*
 * Checks how popups deal with taps, keys and gamepad presses: which of several popups answers,
 * which presses come too early to count, and where the cursor and the keyboard go afterwards.
 * MenuTest boots the sample screen, whose buttons open some of the popups; others are opened
 * through Player.Popups. Much depends on timing: TapNow, TapAt and Press are used to act before a
 * movement is over, and Settle lets it finish. Player.Device chooses whether Tap works by pointer,
 * keys or gamepad.
 */
using Vantor.Audio;
using Vantor.Story.Dialogue;
using Vantor.UI;
using Vantor.UI.Framework;
using Vantor.UI.Popups;
using Vantor.UI.Stores;
using Vantor.UI.Widgets;

namespace Vantor.Tests;

public sealed class PopupTests : MenuTest
{
    [Fact]
    public void A_newer_popup_covers_the_older_and_each_reports_its_close_once()
    {
        var closed = new List<string>();
        Player.Popups.Closed += (_, request, reason) => closed.Add($"{request.Title}: {reason}");
        Player.Tap("CONFIRM").CheckScreen();
        PopupHandle above = Player.Popups.ShowMessage("Above", "Text");
        // The lower popup's button is still there but lies under the newer one, so the tap is
        // refused with a message that says so.
        Assert.Contains("covered", Assert.Throws<PlayException>(() => Player.Settle().Tap("SELL IT")).Message);

        Player.Back();
        // Back has already closed this popup. The second close must do nothing, or the list below
        // would hold two entries for it.
        above.Close();
        Player.Tap("SELL IT").CheckScreen().TapAnywhere();

        Assert.Equal(["Above: BackButton", "Sell this car?: Button", "Sold: Backdrop"], closed);
        // No popup is open any more, so this "Sold" is read from the screen below.
        Assert.True(Player.Sees("Sold") && !Player.Popups.IsOpen);
    }

    [Fact]
    public void It_stays_dark_behind_a_popup_that_opens_in_the_place_of_another()
    {
        Player.Tap("CONFIRM").TapNow("SELL IT");
        // Adds up the opacity of the backdrops on each of twenty frames. The sum must stay at 1:
        // two that crossed at 0.5 and 0.3 would let the screen shine through, and two full ones
        // would darken it twice.
        for (int frame = 0; frame < 20; frame++, Player.Frame())
            Assert.Equal(1f, Player.Popups.Node.Tree().Where(node => node.Name == "backdropCatcher").Sum(OpacityGroup.AlphaOf));
        Assert.True(Player.Sees("Sold"));
    }

    [Fact]
    public void A_double_click_does_not_answer_the_question_that_it_opened()
    {
        // The button can only be located while its popup is open, so it is opened once just to
        // learn the place.
        Vector2 over = Player.Tap("CONFIRM").Locate("SELL IT");
        // The first tap at that place comes at once, like the second half of a double click, and
        // must be ignored. The same tap after Settle answers.
        Player.Back().TapNow("CONFIRM").TapAt(over).Settle().TapAt(over);
        Assert.True(Player.Settle().Sees("Sold"));

        // Here the answer would come at once and the tap on the backdrop 0.1 seconds later; the
        // popup must survive both.
        Player.Back().TapNow("CONFIRM").TapAt(over).Wait(0.1f).TapAnywhere();
        Assert.True(Player.Sees("SELL IT"));
    }

    [Fact]
    public void A_hurried_second_Escape_does_not_leave_the_screen_below_the_popup()
    {
        Type screen = Player.Tap("CONFIRM").CurrentScreen;
        // The first Escape closes the popup and the second comes while it is still closing. Only a
        // Back after everything has settled may leave the screen.
        Player.Press(Key.Escape).Press(Key.Escape).Settle();
        Assert.Equal((screen, false), (Player.CurrentScreen, Player.Popups.IsOpen));
        Assert.NotEqual(screen, Player.Back().CurrentScreen);
    }

    [Fact]
    public void Typing_is_filtered_and_validated_and_Enter_saves()
    {
        // The digit is filtered out, which leaves "ab", one letter too few to be saved.
        Player.Tap("ASK A NAME").Type("a1b").Tap("SAVE").CheckScreen();
        Assert.True(Player.Sees("at least three"));

        // The letters go on after "ab", and typing takes the complaint away. Enter then saves the
        // name in capitals.
        Player.Type("cdefghijk");
        Assert.False(Player.Sees("at least three"));
        Player.Press(Key.Enter).Settle();
        Assert.Contains("ABCDEFGH", Player.Texts);
    }

    [Fact]
    public void A_key_that_answers_a_popup_is_heard_like_a_tap()
    {
        List<UICue> heard = [];
        Player.Popups.ShowMessage("Sold", "");
        Player.Settle();
        // Subscribes only after the popup has opened and settled, so the sound of opening is not
        // in the list.
        UIAudio.Played += heard.Add;
        Player.Press(Key.Enter).Settle();
        UIAudio.Played -= heard.Add;
        Assert.Equal([UICue.Click], heard);
    }

    [Fact]
    public void Keys_leave_a_popup_alone_that_something_covers()
    {
        bool answered = false;
        PopupHandle popup = Player.Popups.ShowMessage("COULD NOT SAVE", "", acknowledged: () => answered = true);
        // A canvas above the popups with a touch area over the whole screen. It must hold back
        // keys and gamepad as well as taps, though it is no popup itself.
        Node cover = Canvas.Create("A talk", CanvasOrder.Dialogue).Node;
        new Node("Catcher", cover).Add(new TouchArea { Touchable = true }).Rect.Fill();
        Player.Settle().Press(Key.Enter).Press(PadButton.South).Back();
        Assert.True(popup.IsOpen && !answered);

        cover.DestroyNow();
        Player.Frame().Settle().Press(Key.Enter).Settle();
        Assert.True(!popup.IsOpen && answered);
    }

    [Fact]
    public void Whoever_presses_on_through_a_talk_does_not_answer_the_popup_below_it()
    {
        PopupHandle popup = Player.Popups.ShowMessage("COULD NOT SAVE", "");
        DialoguePlayer.Play("s1.kit.vurov.grid");
        while (DialoguePlayer.IsPlaying) Player.Press(Key.Enter).Wait(0.1f);
        // The presses right after the talk, a key, a tap in the corner and an Escape, still belong
        // to someone pressing on. Only after Settle does Enter answer the popup.
        Player.Press(Key.Enter).TapAt(Vector2.One).Press(Key.Escape);
        Assert.True(popup.IsOpen);

        Player.Settle().Press(Key.Enter);
        Assert.False(popup.IsOpen);
    }

    [Fact]
    public void An_invite_that_opens_by_itself_is_not_answered_by_whoever_was_pressing_on()
    {
        PopupHandle popup = Player.Popups.ShowConfirmation("Race Invite", "BOB invited you to race.", "JOIN", null);
        // At 0.4 seconds the invite is visible but must not answer yet, neither to keys nor to a
        // tap on its own button.
        Player.Wait(0.4f).Press(Key.Enter).Press(Key.Escape).TapAt(Player.Locate("JOIN"));
        Assert.True(popup.IsOpen);
        Player.Settle().Press(Key.Enter);
        Assert.False(popup.IsOpen);
    }

    [Fact]
    public void A_popup_that_a_wipe_brought_into_sight_soon_answers()
    {
        Player.TapNow("WIPE").WaitUntil(() => Player.Navigator.Host.IsCovered, "the wipe");
        PopupHandle popup = Player.Popups.ShowMessage("GOLD", "");
        // The popup opened while the wipe covered it. Once the cover is gone, 0.3 seconds are
        // enough, less than an unasked invite needs.
        Player.WaitUntil(() => !Player.Navigator.Host.AnyCoverShown, "the popup").Wait(0.3f).TapAt(Player.Locate("OK"));
        Assert.False(popup.IsOpen);
    }

    [Fact]
    public void Whoever_holds_an_arrow_down_has_not_asked_for_an_invite()
    {
        // Only the key going down is sent and never its release, so the arrow is still held when
        // the invite opens.
        Input.SendKey(Key.Down, down: true);
        Player.Wait(0.5f);
        Input.SendKey(Key.Down, down: true);    // the keyboard repeats it
        PopupHandle popup = Player.Popups.ShowConfirmation("Race Invite", "BOB invited you to race.", "JOIN", null);
        Player.Wait(0.4f).Press(Key.Enter);
        Assert.True(popup.IsOpen);
    }

    [Fact]
    public void Keys_close_a_notice_and_a_bubble_of_help()
    {
        Player.Popups.ShowNotice("LEVEL 12", "Not yet.");
        Assert.False(Player.Settle().Press(Key.Space).Popups.IsOpen);

        // From here on Tap works through the keyboard, so the bubble is opened and closed by keys.
        Player.Device = InputDevice.Keys;
        Node help = Assets.Load<Template>("UI/Kit/InfoTip").Instantiate(Player.Navigator.CurrentView.Node);
        help.Get<InfoTip>().SetText("What it does.");
        Player.Tap(help);
        Assert.True(Player.Sees("What it does."));
        Assert.False(Player.Press(Key.Enter).Settle().Sees("What it does."));

        // A slow press does not close it again.
        Player.Wait(1f);
        // Three key-downs with no release between them make one key held down for a second and a
        // half.
        for (int repeat = 0; repeat < 3; repeat++)
        {
            Input.SendKey(Key.Enter, down: true);
            Player.Wait(0.5f);
        }
        Assert.True(Player.Sees("What it does."));
    }

    [Fact]
    public void A_talk_borrows_the_keyboard_from_the_name_below_it()
    {
        Player.Tap("ASK A NAME").Type("Mik");
        DialoguePlayer.Play("s1.kit.vurov.grid");
        Player.Wait(0.5f);
        // The name popup stays open, but its field must give up text input while the talk runs, or
        // the keys meant for the talk would be typed into the name.
        Assert.False(Input.WantsText);

        DialoguePlayer.Abort();
        // The field gets the keyboard back by itself, with "Mik" still in it, so one more letter
        // makes MIKA.
        Assert.Equal("MIKA", Player.Wait(1f).Type("a").Popups.Top.InputValue);
    }

    [Fact]
    public void The_Enter_that_asks_for_a_name_does_not_answer_and_after_a_vain_one_the_field_still_hears()
    {
        Player.Device = InputDevice.Keys;
        Player.Tap("ASK A NAME");
        // Enter on an empty field would bring the complaint about three letters. Its absence shows
        // that the Enter was not taken as an answer.
        Assert.False(Player.Press(Key.Enter).Sees("at least three"), "after a slow double press");

        // With Save disabled the next Enter achieves nothing, yet the field must keep its focus so
        // that the name can still be typed.
        Player.Wait(0.3f).Popups.Top.SetButton(1, "Save", enabled: false);
        Player.Press(Key.Enter).Type("Mika");
        Assert.Equal("MIKA", Player.Popups.Top.InputValue);
    }

    [Fact]
    public void Enter_confirms_a_name_also_after_a_click_beside_its_field()
    {
        // The tap lands inside the panel, 10 units from its edge, so it takes the focus from the
        // field without closing the popup as a tap on the backdrop would.
        Player.Tap("ASK A NAME").Type("Mika").TapAt(Player.Popups.Top.Panel.ScreenRect.Center.WithY(Player.Popups.Top.Panel.ScreenRect.YMax - 10f));
        Assert.True(Player.Wait(0.5f).Popups.IsOpen && !Input.WantsText);
        Assert.True(Player.Press(Key.Enter).Settle().Sees("MIKA") && !Player.Popups.IsOpen);
    }

    [Fact]
    public void A_busy_popup_cannot_be_left_and_a_failed_action_keeps_it_open()
    {
        // Keeps the context of the Send action, so that the test can end the busy state when it
        // chooses.
        PopupActionContext work = null;
        PopupButtonDefinition[] buttons =
        [
            new("Send", context => (work = context).SetBusy(), closesPopup: false),
            new("Break", _ => throw new InvalidOperationException()),
        ];
        PopupHandle popup = Player.Popups.Show(new PopupRequest("Upload", "Ready?", buttons));
        // The gamepad button starts Send, which makes the popup busy; Back and a tap on the
        // backdrop must then both fail to close it.
        Player.Settle().Press(PadButton.South).Back().TapAnywhere();
        // The waiting text is held back at first and is expected only half a second later, so that
        // quick work does not flash it up.
        Assert.True(popup.IsOpen && !Player.Sees("PLEASE WAIT"), "at once");
        Player.Wait(0.5f);
        Assert.True(popup.IsOpen && Player.Sees("PLEASE WAIT") && !Player.Sees("SEND"));

        work.SetReady();
        // The action throws. The popup must stay open with a message, so the player can try again,
        // and one error is logged.
        Player.Tap("BREAK");
        Assert.True(popup.IsOpen && Player.Sees("Something went wrong"));
        Assert.Single(TakeErrors());
    }

    [Fact]
    public void A_long_message_scrolls_and_its_links_can_be_tapped()
    {
        Player.Tap("LONG TEXT").CheckScreen();
        Text message = Player.Popups.Top.Content.MessageLabel;
        // The link is tapped before the drag, because scrolling would move it away from this
        // point. What the tap did is read at the end, after Back, from the screen below.
        Player.TapAt(message.Rect.LocalToScreen(message.Layout.BoxOf(7).Center + new Vector2(0f, -30f)));
        Player.Drag("bodyViewport", new Vector2(0f, 300f));
        Assert.True(message.Rect.Position.Y > 100f);
        Assert.Contains("rules", Player.Back().Texts);
    }

    [Fact]
    public void A_tap_that_closes_a_menu_over_the_settings_reaches_nothing_behind_them()
    {
        Player.Navigator.GoToMainMenu();
        Player.WaitFor(MenuNavigator.MainMenu).Settle().Tap("settingsButton").Tap("ACCOUNT");
        Vector2 row = Player.Locate("legalRow");
        // The first tap opens a menu over the settings and the second, at the same place, closes
        // it. It must not also press the row behind, and the settings must stay open.
        Player.TapAt(row).Wait(1f).TapAt(row).Wait(1f);
        Assert.Equal((MenuNavigator.MainMenu, true), (Player.CurrentScreen, Player.Sees("SETTINGS")));
    }

    [Fact]
    public void The_player_panel_opens_its_menu_and_a_second_tap_only_closes_it()
    {
        Vector2 panel = Player.Locate("panelButton");
        Assert.True(Player.TapAt(panel).Wait(0.3f).TapAt(panel).Wait(0.3f).CheckScreen().Sees("PROFILE"), "after a slow double click");
        // Taps beside the first point but still on the panel: the menu closes, and the same tap
        // must not open it again. The next tap opens it as usual.
        Assert.False(Player.TapAt(panel - new Vector2(80f, 0f)).Settle().Popups.IsOpen);
        Assert.True(Player.TapAt(panel).Settle().Popups.IsOpen);
        Assert.True(Player.Back().TapAt(panel).Wait(0.1f).TapAt(panel).Settle().Sees("PROFILE"), "after a double click");

        // From keys, or from a touchpad, press and release come together.
        Player.Back();
        Assert.True(Click().Wait(0.2f).Sees("PROFILE"));
        Assert.False(Click().Popups.IsOpen);

        ScriptedPlayer Click()
        {
            // Queues the press without running a frame, so that it reaches the game together with
            // the release.
            Input.SendPointer(new PointerInput(0, PointerAction.Down, panel));
            return Player.Touch(PointerAction.Up, panel).Settle();
        }
    }

    /// <summary>
    /// The order decides which button belongs to the first finger. The outcome must not depend on
    /// it: the page opens, and the menu does not stay behind on top of it.
    /// </summary>
    [Theory]
    [InlineData("panelButton", "clubStoreButton")]
    [InlineData("clubStoreButton", "panelButton")]
    public void A_menu_goes_with_its_page_though_both_buttons_were_let_go_at_once(params string[] buttons)
    {
        Player.Navigator.GoToMainMenu();
        Player.WaitFor(MenuNavigator.MainMenu).Settle();
        Vector2[] places = [.. buttons.Select(Player.Locate)];
        foreach (PointerAction action in new[] { PointerAction.Down, PointerAction.Up })
        {
            // Both fingers are queued before the frame runs, so the two presses fall into one
            // frame and the two releases into the next.
            for (int finger = 0; finger < places.Length; finger++) Input.SendPointer(new PointerInput(finger, action, places[finger]));
            Player.Frame();
        }
        Player.Wait(2f);
        Assert.Equal((MenuNavigator.ClubStore, false), (Player.CurrentScreen, Player.Popups.IsOpen));
    }

    [Fact]
    public void The_arrows_frame_goes_on_to_a_menu_and_back()
    {
        Player.Device = InputDevice.Keys;
        Player.Tap("panelButton");
        Assert.True(KeyCursor.Target.IsWithin(Player.Popups.Top.Node));
        Player.Back().Wait(0.3f);
        // When the menu closes, the cursor must return to the button that opened it.
        Assert.Equal("panelButton", KeyCursor.Target.Name);
    }

    [Fact]
    public void No_frame_flashes_up_as_a_field_is_left()
    {
        Player.Device = InputDevice.Keys;
        Player.Tap("ASK A NAME");
        Node frame = Scenes.Find<KeyCursorFrame>().Node.FindDescendant("frame");
        Input.SendKey(Key.Escape, down: true);
        // The first Frame hands the Escape over. The frame must then stay hidden on each frame
        // until the popup has stopped moving, and come back only afterwards.
        for (Player.Frame(); Player.Popups.IsMoving; Player.Frame()) Assert.False(frame.Active);
        Assert.True(Player.Wait(0.3f).Popups.OpenCount == 0 && frame.Active);
    }

    [Fact]
    public void Keys_mean_the_menu_that_the_mouse_has_opened()
    {
        Player.Navigator.GoToMainMenu();
        // The menu was opened by pointer, so the first arrow has to begin inside it and not on the
        // page below.
        Player.WaitFor(MenuNavigator.MainMenu).Tap("panelButton").Press(Key.Down).Wait(0.3f);
        Assert.True(KeyCursor.Target.IsWithin(Player.Popups.Top.Node));
    }

    [Fact]
    public void An_unreadable_save_is_told_and_a_new_game_can_be_started()
    {
        // Ends the running game before its files are damaged, since a save written afterwards
        // would put them right again.
        GameLoop.Reset();
        foreach (string file in Directory.GetFiles(Folders.Persistent, "*", SearchOption.AllDirectories))
            File.WriteAllText(file, "damaged");
        // Back must not dismiss this notice, as its button is still needed below.
        Player.Restart().WaitForText("CAN'T READ SAVE").Back().CheckScreen();
        TakeErrors();

        Player.Tap("START A NEW GAME").Tap("START NEW GAME");
        // A new game has to lift the block on writing; otherwise nothing that the player does from
        // here on would be saved.
        Assert.False(SaveCoordinator.Current.WritesBlocked || Player.Popups.IsOpen);

        // None of these presses was the title's.
        Player.TapAnywhere().WaitForText("Early Access");
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("--open-held", false)]
    public void One_switch_opens_what_is_held(string option, bool held)
    {
        Player.Restart("--screen Sample " + option);
        // Without the option both notices hold; with it both must let go, so the two values are
        // compared together.
        Assert.Equal((held, held), (ComingSoonNotice.Ranked, ComingSoonNotice.HoldsStore(StoreIntent.Stickers)));
    }

    [Fact]
    public void A_name_can_be_picked_with_the_gamepad_alone()
    {
        var player = ScriptedPlayer.Boot("--screen Sample");
        player.Device = InputDevice.Gamepad;
        // DELETE takes back the J, so M, I, J, DELETE, K, A leave MIKA.
        player.Press(PadButton.Down).Tap("ASK A NAME").Tap("M").Tap("I").Tap("J").Tap("DELETE").Tap("K").Tap("A");
        player.Press(PadButton.East).Wait(Pointers.DoubleClickSeconds);    // puts the letters away, and keeps what they have written
        Assert.True(player.Tap("SAVE").Settle().Wait(0.3f).Sees("MIKA"));
        // The cursor must be back on the button that asked for the name.
        Assert.Equal("ASK A NAME", KeyCursor.Target.FindInChildren<Text>().Value);

        // The letters can be tapped as well.
        player.Tap("ASK A NAME");
        player.Device = InputDevice.Pointer;
        player.Tap("M").Tap("O").Tap("DONE").Tap("SAVE");
        Assert.True(player.Settle().Sees("MO"));

        // Whoever goes on with the keyboard loses none.
        player.Press(PadButton.Down).Press(Key.R).Type("a").Tap("SAVE");
        // The R that switches from gamepad to keyboard must itself count as a letter: MO, then R
        // and a, make MORA.
        Assert.True(player.Settle().Sees("MORA"));
    }

    [Fact]
    public void With_a_gamepad_a_country_is_searched_and_none_that_the_letters_hide_is_led_to()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        player.Device = InputDevice.Gamepad;
        player.Press(PadButton.Down);
        LocationPickerPopup.ShowOptions(regionMode: false, () => { });
        player.Settle().Wait(0.5f).Press(PadButton.Right);
        // The arrow must land on one of the letters and not on a country that lies hidden behind
        // them.
        Assert.Equal("W", KeyCursor.Target.Name);
        // DONE puts the letters away, which has to happen before the country found can be tapped.
        player.Tap("T").Tap("U").Tap("R").Tap("DONE").WaitForText("TURKMENISTAN").Tap("TURKMENISTAN");
        Assert.False(player.Popups.IsOpen);
    }

    [Fact]
    public void With_a_gamepad_the_first_drivers_name_is_written_and_then_confirmed()
    {
        var player = ScriptedPlayer.Boot("--screen MainMenu --save mid");
        player.Device = InputDevice.Gamepad;
        player.Press(PadButton.Down);
        AccountCreationPrompt.TryShowNow();
        // The wait keeps South from counting as a second press on DONE; by then the cursor must
        // have moved on to what confirms the name.
        player.Settle().Wait(0.5f).Tap("M").Tap("I").Tap("K").Tap("DONE").Wait(Pointers.DoubleClickSeconds).Press(PadButton.South);
        player.WaitForText("Welcome to online racing, Mik.");
    }
}
