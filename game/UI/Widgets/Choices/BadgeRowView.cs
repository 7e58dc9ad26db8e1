/*
 * Bind fills the row for one badge and can be called again for another, since it writes colours,
 * marks and positions for both outcomes and leaves nothing of the last badge. A tap runs OnTapped,
 * which calls the action of the latest Bind.
 */
namespace Vantor.UI.Widgets;

/// <summary>One row of the badge picker: the badge, how it is earned, and whether it is locked or worn.</summary>
public sealed class BadgeRowView : Component
{
    [Authored] Button button;
    [Authored] Graphic rim;
    [Authored] Image icon;
    [Authored] Node lockMark;
    [Authored] Text nameLabel, hintLabel, stateLabel;
    [Authored] Color rimColor = new(0.176f, 0.435f, 0.69f), wornRimColor = new(0.349f, 1f, 0.749f);
    [Authored] Color lockedIconColor = new(0.3f, 0.36f, 0.46f);
    [Authored] Color nameColor = new(0.933f, 0.965f, 0.984f), lockedNameColor = new(0.722f, 0.8f, 0.859f);

    [Authored] float nameRise = 31f;

    Action clicked;

    /// <summary>Without a badge it is the row for wearing none.</summary>
    public void Bind(BadgeDefinition? badge, bool held, bool worn, string? noBadgeName, Action onClick)
    {
        (Node.Active, clicked, button.Chosen) = (true, onClick, worn);
        // The row for no badge has nothing to earn, so it is not locked, whatever held says.
        bool locked = badge != null && !held;
        icon.ShowSprite(badge?.CaseSprite);
        icon.Color = held ? Color.White : lockedIconColor;
        lockMark.Active = locked;
        nameLabel?.Value = badge == null ? noBadgeName : badge.DisplayName?.ToUpperInvariant();
        nameLabel?.Color = locked ? lockedNameColor : nameColor;
        bool hinted = !string.IsNullOrEmpty(badge?.HowToEarn);
        // Rises to make room for the hint, or returns to 0 when a row used again has none.
        nameLabel?.Rect.Position = nameLabel.Rect.Position.WithY(hinted ? nameRise : 0f);
        stateLabel.Rect.Position = stateLabel.Rect.Position.WithY(hinted ? nameRise : 0f);
        hintLabel.Node.Active = hinted;
        // "Win 3 races." shows as WIN 3 RACES.
        hintLabel.Value = badge?.HowToEarn?.TrimEnd('.').ToUpperInvariant();
        stateLabel.Value = worn ? "WEARING" : "";
        rim.Color = worn ? wornRimColor : rimColor;
        button?.Interactable = !locked;
        // OnTapped reads the stored action, so the handler is the same at each Bind and BindOnce
        // can remove it before adding; passing onClick itself could stack up calls.
        button.BindWithSound(OnTapped);
    }

    public void Hide() => Node.Active = false;

    void OnTapped() => clicked?.Invoke();
}
