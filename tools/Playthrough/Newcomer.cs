using Vantor.Cutscenes;
using Vantor.Race;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.Framework;
using Vantor.UI.Hud;
using Vantor.UI.Race;
using Vantor.UI.Rewards;
using Vantor.UI.Tutorial;
using static Vantor.Race.DriftBattlePrototypeController;

namespace Vantor.Tools;

/// <summary>A player who does what the game asks: hears scenes out, answers cards, follows guides, drives, and tries again.</summary>
public sealed class Newcomer(ScriptedPlayer player, InputDevice device = InputDevice.Pointer)
{
    const int MostRetries = 5, MostTaps = 200;

    /// <summary>After so many losses somebody else drives: for a beginner somebody practised, and for him, who does the same each time, a beginner.</summary>
    const int TriesEach = 3;

    const float ReadingSeconds = 0.8f, LineSeconds = 0.1f, WholeLineSeconds = 4f;

    int retries;
    (int, DrivingTutorialDirector.ChasePhase) lessonSeen;
    float lookAt = float.PositiveInfinity;

    /// <summary>Raised with a name for each scene, card and screen that is met, while it is in sight.</summary>
    public event Action<string> Meeting;

    /// <summary>Raised before each move, for whoever wants to interfere.</summary>
    public event Action Moving;

    /// <summary>Raised as the results of a race are left, with true for a loss.</summary>
    public event Action<PostRaceResult, bool> Judged;

    /// <summary>Drives as late and as roughly as a person does.</summary>
    public bool IsABeginner { get; set; }

    /// <summary>Hears every line to its end, and meets each on its own.</summary>
    public bool IsAttentive { get; set; }

    public ScriptedPlayer Player => player;
    public Hands Hands { get; } = new(player, device);

    /// <summary>Dialogue ids, card titles and screens' names, in order.</summary>
    public List<string> Met { get; } = [];

    public static bool IsRacing => RacingHudScreenView.Current != null && GameManager.Instance.CurrentState == GameState.Racing
        && MenuNavigator.Instance.CurrentScreen == MenuNavigator.RacingHud;

    /// <summary>Nothing is asked of the player, and nothing is on its way.</summary>
    public bool IsFree => player.IsSettled && !DialoguePlayer.IsPlaying && !CutsceneRunner.IsActive && !TutorialHighlighter.IsActive
        && !player.Popups.IsOpen && !RewardOverlays.AnyVisible && LevelUpScreenView.Instance is not { ShowingOrAboutTo: true };

    /// <param name="what">Completes "never came to …".</param>
    public Newcomer CarryOn(Func<bool> reached, string what, float seconds = 900f)
    {
        retries = 0;

        // Counted in frames, which run on through a restart.
        for (int giveUp = Time.FrameCount + (int)(seconds / player.FrameSeconds); !reached(); Act())
        {
            if (Time.FrameCount > giveUp) throw player.Failure($"Never came to {what}, after {string.Join(", ", Met.TakeLast(8))}");
        }
        return this;
    }

    /// <summary>Until that screen is at rest and leaves the next move to the player.</summary>
    public Newcomer CarryOnTo(Type screen) => CarryOn(() => player.CurrentScreen == screen && IsFree, screen.Name);

    public void GoBack()
    {
        CarryOn(() => IsFree, "a free hand");
        player.Back();
    }

    /// <summary>Takes a moment to look at something new.</summary>
    public Newcomer Read(string name)
    {
        Hands.LetGo();
        player.Wait(ReadingSeconds);
        Meet(name);
        return this;
    }

    public void Meet(string name)
    {
        Met.Add(name);
        Meeting?.Invoke(name);
    }

    void Act()
    {
        Moving?.Invoke();
        if (TutorialHighlighter.WaitsForTap) AnswerCard();
        else if (DialoguePlayer.IsPlaying) HearDialogue();
        else if (RewardOverlays.AnyVisible) TakeReward();
        else if (CutsceneRunner.IsActive || (!IsRacing && !player.IsSettled)) Watch();
        else if (player.Popups.IsOpen) AcceptPopup();
        else if (IsRacing) Race();
        else if (TutorialHighlighter.Highlights is [{ Target: not null }, ..]) FollowGuide();
        else if (player.Navigator.CurrentView is PostRaceScreenView results) LeaveResults(results);
        else if (DailyMissionsScreenView.IsPostRaceRollUp) LeaveMissions();
        else if (WheelSpinScreenView.IsMissionRewardClaim) ClaimSpin();
        else if (player.CurrentScreen == MenuNavigator.TuneUp) Read("tune-up").Player.Back();
        else Watch();
    }

    void Watch()
    {
        Hands.LetGo();
        player.Frame();
    }

    void AnswerCard()
    {
        var title = Scenes.Find<TutorialHighlightOverlayView>().MessageTitle;
        Read(title.IsRunning ? title.Value : "spotlight");
        Hands.Confirm();
    }

    void HearDialogue()
    {
        var dialogue = DialoguePlayer.Current;
        Read(dialogue.Id);
        while (DialoguePlayer.IsPlaying && DialoguePlayer.Current == dialogue)
        {
            Hands.LetGo();
            player.Wait(IsAttentive ? WholeLineSeconds : LineSeconds);
            if (IsAttentive && DialoguePlayer.IsPlaying) Meeting?.Invoke("line");
            Hands.Confirm();
        }
    }

    void TakeReward()
    {
        Read(LevelUpScreenView.Instance.Visible ? "level-up" : "reward");
        for (int taps = 0; RewardOverlays.AnyVisible && !TutorialHighlighter.WaitsForTap && !DialoguePlayer.IsPlaying; taps++)
        {
            if (taps == MostTaps) throw player.Failure("The reward cannot be tapped away");
            Hands.Confirm();
            player.Wait(LineSeconds);
        }
    }

    void LeaveMissions()
    {
        Read("missions");
        if (!RewardOverlays.AnyVisible) player.Press(Key.Enter);
    }

    void ClaimSpin()
    {
        Read("wheel");
        if (WheelSpinScreenView.IsDailyClaim && !RewardOverlays.AnyVisible) player.TapNow("spinButton");
        else player.Back();
    }

    void AcceptPopup()
    {
        Read("popup");
        if (Input.WantsText) player.Type(SeasonPlayer.DriverName);
        // What costs money waits for an arrow first.
        if (player.Popups.Top.Buttons.Any(button => button.Button.Guarded)) player.Press(Key.Down);
        player.Press(Key.Enter).Settle();
    }

    void Race()
    {
        if (DriftBattlePrototypeController.Instance is { Phase: not BattlePhase.Attempt } battle)
        {
            if (battle.Phase == BattlePhase.Verdict) AnswerVerdict();
            else Watch();
            return;
        }
        var spot = TutorialHighlighter.Highlights.Count > 0 ? TutorialHighlighter.Highlights[0] : null;
        if (spot?.Caption != null && Time.UnscaledNow - spot.ShownAt < ReadingSeconds) Read(spot.Caption);
        if (DrivingTutorialDirector.Instance is { Lessons.Count: > 0 } lesson && (lesson.LessonIndex, lesson.Phase) != lessonSeen)
            (lessonSeen, lookAt) = ((lesson.LessonIndex, lesson.Phase), Time.Now + ReadingSeconds);
        if (Time.Now >= lookAt) Glance();
        Hands.AreABeginners = IsABeginner == retries < TriesEach;
        if (spot is { Active: true, Target: not null }) Hands.FireNitro();
        else Hands.Drive();
    }

    void AnswerVerdict()
    {
        string next = RacingHudScreenView.Current.DriftBattle.StretchCardShown ? "stretchNextButton" : "retryButton";
        if (!player.IsSettled || player.Navigator.CurrentView.Node.FindDescendant(next) is not { IsActiveInTree: true })
        {
            Watch();
            return;
        }
        Read("verdict");
        if (next == "retryButton" && ++retries > MostRetries) throw player.Failure($"Lost \"{StoryRaceContext.Active.Title}\" {retries} times");
        player.Tap(next);
    }

    void Glance()
    {
        lookAt = float.PositiveInfinity;
        Meeting?.Invoke("road");
    }

    void FollowGuide()
    {
        Read("guide");
        if (TutorialHighlighter.Highlights is [{ Target: { } target }, ..] && !DialoguePlayer.IsPlaying) player.Tap(target.Node);
    }

    void LeaveResults(PostRaceScreenView results)
    {
        Hands.Confirm();
        Read("results");
        if (results.Node.FindDescendant("primaryButton").Get<Button>() is not { IsUsable: true }) return;
        bool lostMatch = results.Result is { IsLoss: true, Secondary: ResultAction.DriftRetryMatch };
        bool lost = lostMatch || results.Result.Primary is ResultAction.Retry or ResultAction.JobRetry;
        Judged?.Invoke(results.Result, lost);
        if (lost && ++retries > MostRetries) throw player.Failure($"Lost \"{StoryRaceContext.Active.Title}\" {retries} times");
        player.Tap(lostMatch ? "secondaryButton" : "primaryButton");
        player.WaitUntil(() => player.CurrentScreen != MenuNavigator.PostRace || DialoguePlayer.IsPlaying || RewardOverlays.AnyVisible, "the results to be left");
    }
}
