/*
 * Fills the name plate for each new line and runs a larger card that slides or fades in, holds and
 * fades out. UpdateNamePlate sets texts, colours and widths, while ShowNamePlate decides whether
 * the plate is seen. ShowNameCard starts the card's clock, which TickNameCard advances until
 * HideNameCard stops it and lets the plate return.
 */
using Vantor.UI.Widgets;

namespace Vantor.Story.Dialogue;

// The name plate on the box, and the card that introduces someone.
public sealed partial class DialogueUIController
{
    const float NameCardInSeconds = 0.28f, NameCardHoldSeconds = 1.8f, NameCardOutSeconds = 0.35f, NameCardTravel = 1080f;
    const float PlateMargin = 44f, PlateLogoRoom = 112f;

    static readonly Color NarratorAccent = new(0.36f, 0.67f, 0.82f);

    [Authored] Plate namePlate;
    [Authored] Image teamLogo;
    [Authored] Text nameLabel, metaLabel;
    [Authored] UiRect nameCardRoot;
    [Authored] OpacityGroup nameCardGroup;
    [Authored] Graphic nameCardAccent;
    [Authored] Text nameCardName, nameCardRole;

    /// <summary>
    /// Seconds since the card appeared; negative means that no card is up.
    /// </summary>
    float nameCardAge = -1f;
    bool nameCardSlides;
    Vector2 nameCardHome;

    void UpdateNamePlate(DialogueLine line)
    {
        // A speaker whose name is hidden is treated like a missing one here: question marks, the
        // narrator's colour and no logo.
        var named = line.HideName ? null : line.Speaker;
        namePlate.Rim = named?.ResolveAccentColor() ?? NarratorAccent;
        nameLabel.Color = named?.ResolveNameColor() ?? TeamDefinition.ForLettering(NarratorAccent);
        nameLabel.Value = named == null ? "???" : (line.FullName ? named.DisplayName : named.ShortName).ToUpperInvariant();
        metaLabel.Value = named == null
            ? LocalizationService.Get("ui.dialogue.identity_unknown", "IDENTITY UNKNOWN")
            : ContentLocalization.CharacterRole(named).ToUpperInvariant();
        // Must come before the indent, which reads teamLogo.Enabled.
        ShowLogo(named?.Team?.Logo);

        float indent = PlateMargin + (teamLogo.Enabled ? PlateLogoRoom : 0f);
        nameLabel.Rect.Position = nameLabel.Rect.Position.WithX(indent);
        metaLabel.Rect.Position = metaLabel.Rect.Position.WithX(indent);
        // Both labels take the wider one's width. With a logo and a widest text of 200, the indent
        // is 156, the labels are 202 and the plate is 156 + 202 + 44 = 402 wide.
        nameLabel.Rect.Width = metaLabel.Rect.Width = Math.Max(nameLabel.PreferredWidth, metaLabel.PreferredWidth) + 2f;
        namePlate.Rect.Width = indent + nameLabel.Rect.Width + PlateMargin;
    }

    void ShowLogo(Sprite? logo) => (teamLogo.Sprite, teamLogo.Enabled) = (logo, logo != null);

    void ShowNameCard(CharacterDefinition character, bool reducedMotion)
    {
        nameCardName.Value = character.DisplayName.ToUpperInvariant();
        nameCardRole.Value = ContentLocalization.CharacterRole(character).ToUpperInvariant();
        nameCardAccent.Color = character.ResolveNameColor();
        (nameCardAge, nameCardSlides, nameCardRoot.Node.Active) = (0f, !reducedMotion, true);
        TickNameCard(0f);
    }

    /// <summary>The one who was introduced has been heard.</summary>
    void LeaveNameCard()
    {
        // Jumps to the end of the hold, 2.08 s, so the fade starts with the next tick; a card
        // already fading keeps its age.
        if (nameCardAge >= 0f) nameCardAge = Math.Max(nameCardAge, NameCardInSeconds + NameCardHoldSeconds);
    }

    void TickNameCard(float dt)
    {
        if (nameCardAge < 0f) return;
        nameCardAge += dt;
        float entered = nameCardAge / NameCardInSeconds;
        float gone = Maths.Clamp01((nameCardAge - NameCardInSeconds - NameCardHoldSeconds) / NameCardOutSeconds);
        // A sliding card is opaque halfway through its 0.28 s entry; gone later takes the alpha
        // from 1 to 0 over 0.35 s.
        nameCardGroup.Alpha = (nameCardSlides ? Math.Min(2f * entered, 1f) : Easing.OutCubic(entered)) - gone;
        nameCardRoot.Position = nameCardHome - Vector2.UnitX * (nameCardSlides ? NameCardTravel * Easing.InCubic(1f - entered) : 0f);
        if (gone >= 1f) HideNameCard();
    }

    void HideNameCard()
    {
        (nameCardAge, nameCardRoot.Node.Active) = (-1f, false);
        ShowNamePlate();
    }

    // The card says the same in larger letters, and still lies there when the next one speaks early.
    void ShowNamePlate() => namePlate.Node.Active = Line is { Speaker: not null } && nameCardAge < 0f;
}
