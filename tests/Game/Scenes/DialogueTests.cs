/*
 * Checks conversations on two levels. DialogueTests drives DialoguePlayer and its overlay directly
 * with small talks made by Talk, and covers text styling, events, typing, the speakers' places and
 * the dimmer. DialogueScreenTests boots the sample screen with a ScriptedPlayer and plays authored
 * dialogues over it, judging by what can be seen. The player and its overlay are reached through
 * static members, so a test has to finish or abort one talk before it starts the next, and take
 * its listeners off again.
 */
using Vantor.Story.Dialogue;
using Vantor.Tests.Story;

namespace Vantor.Tests;

public sealed class DialogueTests : CareerTest
{
    static Text Box => DialoguePlayer.Overlay.BodyLabel;

    /// <summary>
    /// Only a closed pair of asterisks around plain words is a direction: a lone one between spaces
    /// stays, as do a pair with markup inside and an empty pair. Null gives empty text. Brackets
    /// stand for the real tags to keep the rows readable.
    /// </summary>
    [Theory]
    [InlineData("*sighs* No. *leaves*", "[sighs] No. [leaves]")]
    [InlineData("3 * 4 *is* 12", "3 * 4 [is] 12")]
    [InlineData("*<b>no</b>* **", "*<b>no</b>* **")]
    [InlineData(null, "")]
    public void StageDirectionsAreStyled(string text, string styled) =>
        Assert.Equal(styled, DialogueActionTags.Style(text).Replace(DialogueActionTags.Open, "[").Replace(DialogueActionTags.Close, "]"));

    /// <summary>
    /// The underscore stands for a no-break space. Words that open a sentence are tied to what
    /// follows, "I" is tied on to the next word or back to "Stage", and the short closing sentence
    /// "It is a hubcap." is tied throughout. The space before a colour tag stays an ordinary one.
    /// </summary>
    [Theory]
    [InlineData("It ran on. The door opens before he has come to a halt.", "It ran on. The_door opens before he has come to a halt.")]
    [InlineData("Once you have finished twirling, I want to see all five Stage I parts.", "Once you have finished twirling, I_want to see all five Stage_I parts.")]
    [InlineData("By the powers vested in me: the cup. It is a hubcap.", "By the powers vested in me: the cup. It_is_a_hubcap.")]
    [InlineData("Ask him. He is <color=#FF0000>Bagu</color>.", "Ask him. He_is <color=#FF0000>Bagu</color>.")]
    public void ShortSentencesAreKeptTogether(string text, string kept) =>
        Assert.Equal(kept, DialogueUIController.KeepTogether(text).Replace('\u00A0', '_'));

    [Fact]
    public void ListenersHearTheAuthoredLinesThatHold()
    {
        // Callbacks and events go into one list, so their order is checked as well as their
        // number.
        var heard = new List<string>();
        // The condition on "C" has a space after the "!" and a dangling "&&", and must still be
        // read as "not never", which holds.
        var talk =
            Talk(new() { text = "A" }, new() { text = "B", showIf = "event:never" }, new() { text = "C", showIf = "! event:never&&" });
        DialoguePlayer.DialogueStarted += Started;
        DialoguePlayer.DialogueProgressed += Progressed;
        DialoguePlayer.Play(talk, () => heard.Add("done"));
        // Refused while the first talk is on; a second start would show up in the list.
        Assert.False(DialoguePlayer.Play(talk));
        Conversation.HearOut();
        // The flag is not set, so no line is left to say. The callback still runs, but without a
        // start or progress event.
        DialoguePlayer.Play(Talk(new DialogueLine { showIf = "flag:car.stage2_fitted" }), () => heard.Add("nothing to say"));
        DialoguePlayer.Play(talk, () => heard.Add("never"));
        DialoguePlayer.Abort();
        // The events are static and would keep calling these handlers in later tests.
        DialoguePlayer.DialogueStarted -= Started;
        DialoguePlayer.DialogueProgressed -= Progressed;
        // Progress carries the authored index, so the skipped "B" leaves a gap from 0 to 2. The
        // aborted talk reports its start and first line but never its callback.
        Assert.Equal(["start", "0", "2", "done", "nothing to say", "start", "0"], heard);

        // Compares by reference: listeners must get the very definition that was played.
        void Started(DialogueDefinition dialogue) => heard.Add(dialogue == talk ? "start" : "a copy");
        void Progressed(DialogueDefinition dialogue, int line) => heard.Add($"{line}");
    }

    [Fact]
    public void TypingRestsAtFullStopsAndPauses()
    {
        DialoguePlayer.Play(Talk(new DialogueLine { text = "No. Never again", pauseAfterChar = 5, pauseSeconds = 2f }));
        // Each item advances the loop as it is read, so the frames add up. After 10 the text rests
        // at the full stop, "No." being 3 characters; after 20 it has reached the pause at 5, "No.
        // N"; after 110, or 2.2 s, it is still there.
        Assert.Equal([3, 5, 5], new[] { 10, 10, 90 }.Select(ShownAfter));
        // The value for a line that is shown whole, not a count of its letters.
        Assert.Equal(int.MaxValue, ShownAfter(30));

        static int ShownAfter(int frames)
        {
            for (int i = 0; i < frames; i++) GameLoop.Advance(0.02f);
            return Box.VisibleCharacters;
        }
    }

    [Fact]
    public void AConversationThatFollowsKeepsWhoeverSpeaksOn()
    {
        var (tuva, goro, ren) = (Says("tuva"), Says("goro"), Says("ren"));
        // The second talk starts from the callback of the first, so no frame passes in between
        // with nobody speaking.
        DialoguePlayer.Play(Talk(tuva, goro), () => DialoguePlayer.Play(Talk(goro, ren)));
        var (left, right) = (DialoguePlayer.Overlay.SlotOn(DialogueSide.Left), DialoguePlayer.Overlay.SlotOn(DialogueSide.Right));
        // With revealSpeed 0 a press is not spent on finishing the text: the first goes on to
        // Goro's line, the second into the next talk. Goro speaks there too and stays, while Tuva,
        // who does not, is already leaving.
        for (int i = 0; i < 2; i++) Conversation.Press();
        Assert.Equal((tuva.Speaker, true, goro.Speaker, false), (left.Shown, left.Leaving, right.Shown, right.Leaving));
        Conversation.Press();
        // Tuva still steps off behind Ren.
        Assert.Equal((tuva.Speaker, ren.Speaker), (left.Shown, DialoguePlayer.Overlay.SlotOn(DialogueSide.Left).Shown));
        Conversation.HearOut();
        GameLoop.Advance(0.31f);
        Assert.Null(right.Shown);

        static DialogueLine Says(string who) => new() { speaker = ContentRegistry.GetCharacterById(who), text = "Hm", revealSpeed = 0f };
    }

    [Fact]
    public void TheDarkInWhichASceneEndsLifts()
    {
        DialoguePlayer.Dim(1f, Color.Black, 0f, default);
        DialoguePlayer.Overlay.ClearDimOverride();
        GameLoop.AdvanceFor(0.3f);
        // The tolerance allows 0.35 to 0.65, so the dark must be lifting gradually here and not
        // have gone at a stroke.
        Assert.Equal(0.5f, Darkness(), 0.15f);
        GameLoop.AdvanceFor(0.5f);
        Assert.Equal(0f, Darkness());

        static float Darkness() => Sight.All().Find(seen => seen.Graphic.Node.Name == "dimmer").Alpha;
    }

    [Fact]
    public void EveryLineOfTheSeasonFitsItsBox()
    {
        // A narrow window and a name of twelve wide letters make the lines break early and grow
        // tall.
        Screen.Size = new Int2(540, 1260);
        Assert.True(LocalPlayerProfile.TrySetDisplayName("WWWWWWWWWWWW", out _));
        foreach (var dialogue in Assets.LoadAll<DialogueDefinition>("Dialogues"))
        {
            foreach (var line in dialogue.Lines.Where(line => line.Speaker is { IsPlayer: true }))
                Assert.Equal(DialogueSide.Left, line.Side);
            foreach (var line in dialogue.Lines)
            {
                // Through the overlay itself, so that lines which this save would leave out are seen too.
                DialoguePlayer.Dim(0f, Color.Black, 0f, default);
                DialoguePlayer.Overlay.Play(new DialogueDefinition { id = dialogue.Id, lines = [line] }, null, sceneLit: false);
                // A brace left in the text would be a placeholder that was not filled in.
                Assert.True(Box.PreferredHeight <= Box.Rect.Height && !Box.Value.Contains('{'), $"{dialogue.Id}: {Box.Value}");
                DialoguePlayer.Abort();
            }
        }
    }

    static DialogueDefinition Talk(params DialogueLine[] lines) => new() { id = "talk", lines = [.. lines] };
}

public sealed class DialogueScreenTests : SceneTest
{
    [Fact]
    public void ATapAndEachKeyGoOnAndNothingBehindIsReached()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        bool done = false;
        DialoguePlayer.Play("s1.kit.vurov.grid", () => done = true);
        // The prompt follows the device: TAP after a touch, PRESS after a key.
        player.Wait(0.2f).TapAnywhere().Wait(0.5f).WaitForText("TAP TO CONTINUE").Back().Press(Key.Space).WaitForText("If I win");
        player.Wait(3f).Press(PadButton.South).Wait(1f).Press(Key.Enter).WaitForText("PRESS TO FINISH");
        // The last line is on show, but the callback has to wait for the tap that closes it.
        Assert.False(done);
        player.TapAnywhere().Wait(0.4f);
        // None of the presses, Back included, may have reached the sample screen behind the talk.
        Assert.True(done && !player.Sees("A bun?") && player.CurrentScreen.Name == "SampleScreenView");
    }

    [Fact]
    public void OnePictureOfATaleFadesIntoTheNext()
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        DialoguePlayer.Play("intro.hired");
        // Both pictures are present during the fade; 0.3 s later the old one must be gone.
        player.WaitForText("TAP TO CONTINUE").TapAnywhere().WaitUntil(() => Pictures() == 2, "both pictures").Wait(0.3f);
        Assert.Equal(1, Pictures());

        static int Pictures() => Sight.All().Count(seen => seen.Graphic is RawImage && seen.Graphic.Node.Parent.Name == "pictureGroup");
    }

    [Theory]
    [InlineData("s1.cup.drift_sf.before", 0f)]    // the rival's car stands at the left, and who speaks at the right
    [InlineData("s1.sprint.race2.before", 1f)]
    public void InATallWindowThePictureIsCutOnlyBehindWhoeverSpeaks(string dialogue, float wholeEdge)
    {
        var player = ScriptedPlayer.Boot("--screen Sample --save mid");
        DialoguePlayer.Play(dialogue);
        player.WaitForText("TAP TO CONTINUE");
        // Resized with the talk already open, so the picture has to be fitted again on the next
        // frame.
        Screen.Size = new Int2(216, 504);
        player.Frame();
        var place = (RawImage)Sight.All().Find(seen => seen.Graphic is RawImage && seen.Graphic.Node.Parent.Name == "backdropGroup").Graphic;
        Assert.InRange(place.ShownUv.Width, 0.7f, 0.9f);
        // With 0 the left edge of the picture must be uncut, with 1 the right edge; the other side
        // gives up the 10 to 30 percent that do not fit.
        Assert.Equal(wholeEdge, wholeEdge == 0f ? place.ShownUv.Min.X : place.ShownUv.Max.X, 0.001f);
    }
}
