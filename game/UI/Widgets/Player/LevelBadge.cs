/*
 * Counts an XP total up on screen and pops a banner the first time the count passes the level it
 * began at. Play and SetInstant both go through Roll, which resets the count and draws once; after
 * that the screen's Tick advances the count, and Apply redraws from its current value. LeveledUp
 * is the latch between the two: Apply sets it, and Tick animates the banner while it holds.
 */
namespace Vantor.UI.Widgets;

/// <summary>Rolls the driver's XP from one count to another, with a flourish at a new level. Its screen ticks it.</summary>
public sealed class LevelBadge : Component
{
    [Authored(Optional = true)] ArcBar fill;
    [Authored(Optional = true)] ArcadeText levelText;
    [Authored(Optional = true)] Text captionLabel, levelLabel, progressLabel, levelUpLabel;
    [Authored(Optional = true)] Node levelUpRoot;
    [Authored] string levelUpText = "LEVEL UP", caption = "DRIVER LEVEL";
    [Authored] float popDuration = 0.38f, popScale = 1.45f;
    [Authored] float pulseAmount = 0.085f, pulseSpeed = 3.6f;    // radians a second

    CountUpValue xp;
    int shownLevel = -1, startLevel;
    float flourishTime;

    public bool LeveledUp { get; private set; }
    public bool Running => xp.Running;

    public void SetInstant(int lifetimeXp) => Roll(lifetimeXp, lifetimeXp, 0f);

    public void Play(int fromXp, int toXp, float duration)
    {
        (LeveledUp, flourishTime) = (false, 0f);
        Roll(Math.Max(0, fromXp), Math.Max(0, toXp), duration);
    }

    public void Tick(float deltaTime)
    {
        if (xp.Tick(deltaTime)) Apply();
        if (!LeveledUp || levelUpRoot == null) return;
        flourishTime += deltaTime;
        float afterPop = flourishTime - popDuration;
        // It grows from 0 to popScale during popDuration, then eases over an equally long time
        // into a pulse about 1. At the defaults it is 1.45 at 0.38 s, and from 0.76 s on it swings
        // between 0.915 and 1.085.
        float scale = afterPop < 0f
            ? popScale * Easing.OutCubic(flourishTime / popDuration)
            : Maths.Lerp(popScale, 1f + pulseAmount * MathF.Sin(afterPop * pulseSpeed), Maths.Clamp01(afterPop / popDuration));
        levelUpRoot.LocalScale = new Vector3(scale, scale, 1f);
    }

    /// <summary>
    /// Setting the shown level back to -1 makes the Apply at the end write the level's texts even
    /// if the level is the same as before.
    /// </summary>
    void Roll(int from, int to, float duration)
    {
        (startLevel, shownLevel) = (PlayerProgression.Evaluate(from).Level, -1);
        ShowFlourish(false);
        xp.Play(from, to, duration);
        Apply();
    }

    void Apply()
    {
        PlayerProgression.Progress progress = PlayerProgression.Evaluate(int.CreateSaturating(xp.Current));
        fill?.Value = progress.Normalized;
        captionLabel?.Value = caption;
        string earned = CurrencyIcons.Xp(progress.XpIntoLevel);
        progressLabel?.Value = progress.XpForNextLevel > 0
            ? $"{earned} / {progress.XpForNextLevel:N0}  TO LEVEL {progress.Level + 1:N0}"
            : earned;
        if (progress.Level == shownLevel) return;

        shownLevel = progress.Level;
        levelText?.Text = $"{shownLevel}";
        levelLabel?.Value = $"LEVEL {shownLevel:N0}";
        // The first level gained in a roll starts the flourish; a later one just changes the
        // number.
        if (LeveledUp || shownLevel <= startLevel) return;
        (LeveledUp, flourishTime) = (true, 0f);
        levelUpLabel?.Value = levelUpText;
        ShowFlourish(true);
    }

    void ShowFlourish(bool shown)
    {
        if (levelUpRoot != null) (levelUpRoot.Active, levelUpRoot.LocalScale) = (shown, Vector3.One);
    }
}
