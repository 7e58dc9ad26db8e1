/*
 * Shows or hides the panel's two optional sections with a fade, and one of them with a slide as
 * well. SetContent and ApplyRankedEloWant set what is wanted; TickSections then moves each section
 * towards it frame by frame, while SnapSections gets there at once.
 */
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

public sealed partial class PlayerPanel
{
    [Authored(Optional = true)] Node rankedEloPanel, dailyMissionsPanel;
    [Authored] float sectionFadeSeconds = 0.22f;

    bool rankedEloWanted, sectionsPrepared;

    OptionalSection RankedEloSection => field ??= new OptionalSection(rankedEloPanel, slidesLeft: true);
    OptionalSection DailyMissionsSection => field ??= new OptionalSection(dailyMissionsPanel, slidesLeft: false);

    /// <summary>The sections that a screen wants. Each shows only once the player has reached it.</summary>
    public void SetContent(PlayerPanelContent content)
    {
        rankedEloWanted = content.HasFlag(PlayerPanelContent.RankedElo);
        // PanelLive is read at this call, whereas the ranked wish is kept in a field and checked
        // again when RankedContext changes.
        DailyMissionsSection.Wanted = content.HasFlag(PlayerPanelContent.DailyMissions) && DailyMissions.PanelLive;
        ApplyRankedEloWant();
        if (!IsRunning || !sectionsPrepared) SnapSections();
        sectionsPrepared = true;
    }

    void ApplyRankedEloWant() => RankedEloSection.Wanted = rankedEloWanted && RankedContext.IsQualified;

    void SnapSections()
    {
        ApplyRankedEloWant();
        // Alpha runs from 0 to 1, so a step of 1 completes any fade.
        MoveSections(step: 1f);
    }

    void TickSections() => MoveSections(sectionFadeSeconds > 0f ? Time.UnscaledFrame / sectionFadeSeconds : 1f);

    void MoveSections(float step)
    {
        RankedEloSection.Tick(step);
        DailyMissionsSection.Tick(step);
    }

    sealed class OptionalSection(Node root, bool slidesLeft)
    {
        readonly OpacityGroup group = root?.GetOrAdd<OpacityGroup>()!;
        /// <summary>
        /// Taken when the section is first used, so the root must still be at its place then.
        /// </summary>
        readonly Vector2 home = root?.Rect().Position ?? Vector2.Zero;

        public bool Wanted { get; set; }

        public void Tick(float step)
        {
            if (root == null) return;
            float alpha = group.Alpha = Maths.MoveTowards(group.Alpha, Wanted ? 1f : 0f, step);
            root.Active = Wanted || alpha > 0.001f;
            group.Interactable = group.BlocksRaycasts = Wanted && alpha > 0.999f;
            if (!slidesLeft) return;
            UiRect rect = root.Rect();
            // With home.X at 20 and a width of 300, an eased alpha of 0 puts it at 20 - 320 =
            // -300.
            rect.Position = home.WithX(home.X - (1f - MenuMotion.Ease(alpha)) * (rect.Width + MathF.Max(home.X, 0f)));
        }
    }
}
