/*
 * Fills the driver name popup: it writes the texts once in OnBound, then follows the typed text
 * through InputField.Changed and the field's focus through OnFrame. The rules shown here only
 * guide the player; accepting the name is left to the popup's validator and button.
 */
using Vantor.UI.Framework;
using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

/// <summary>The field for a driver name, with a counter and three rules that light up as the name meets them.</summary>
public sealed class DriverNameContent : PopupContentView
{
    [Authored] ArcadeText heading;
    [Authored] Graphic fieldFrame;
    [Authored] GraphicSkin fieldIdle, fieldTyping;
    [Authored] Text counter;
    /// <summary>
    /// Icons and labels share one index, so both need three entries in this order: length,
    /// characters, first letter.
    /// </summary>
    [Authored] Graphic[] ruleIcons = [];
    [Authored] Text[] ruleLabels = [];
    [Authored] Color softColor = new(0.8f, 0.92f, 1f, 0.4f), metColor = new(0.45f, 0.88f, 1f), brokenColor = new(1f, 0.72f, 0.25f);
    [Authored] Color iconOffColor = new(1f, 1f, 1f, 0.12f);

    string idlePlaceholder, typingPlaceholder;

    public override bool SupportsInput => true;

    protected override void OnBound()
    {
        heading.Text = Request.Title.ToUpperInvariant();
        ruleLabels[0].Value = LocalizationService.Get(LocKey.UiPopupRegisterRuleLength, "3 TO 16 CHARACTERS");
        ruleLabels[1].Value = LocalizationService.Get(LocKey.UiPopupRegisterRuleCharacters, "LETTERS, NUMBERS AND _ ONLY");
        ruleLabels[2].Value = LocalizationService.Get(LocKey.UiPopupRegisterRuleStart, "STARTS WITH A LETTER");
        idlePlaceholder = Request.Input?.Placeholder ?? "";
        typingPlaceholder = LocalizationService.Get(LocKey.UiPopupRegisterFieldActive, "YOUR NAME");
        InputField.Changed += ShowRules;
        ShowTyping();
        // Changed has not fired yet for the text the field opens with, so the rules are drawn once
        // by hand.
        ShowRules(InputValue);
    }

    /// <summary>
    /// Focus and the letter keys are polled, so the frame and placeholder follow even when the text
    /// does not change.
    /// </summary>
    protected override void OnFrame() => ShowTyping();

    void ShowTyping()
    {
        bool types = InputField.IsFocused || LetterKeys.IsOpen;
        fieldFrame.Wear(types ? fieldTyping : fieldIdle);
        InputPlaceholder?.Value = types ? typingPlaceholder : idlePlaceholder;
    }

    void ShowRules(string typed)
    {
        // Spaces at either end do not count: " Abc " is judged and counted as 3 characters.
        string name = (typed ?? "").Trim();
        bool begun = name.Length > 0;
        // A name that is still too short is merely unmet, since the player may be typing on; only
        // one beyond the maximum is shown as broken. The other two rules are judged from the first
        // character.
        ShowRule(0, LocalPlayerProfile.NameLengthOk(name), judged: name.Length > LocalPlayerProfile.MaxNameLength);
        ShowRule(1, begun && LocalPlayerProfile.NameCharactersOk(name), judged: begun);
        ShowRule(2, begun && LocalPlayerProfile.NameStartsWithLetter(name), judged: begun);
        counter.Value = $"{name.Length}/{LocalPlayerProfile.MaxNameLength}";
    }

    /// <summary>
    /// Met outranks judged. A broken rule colours only its label, while the icon stays as faint as
    /// for an unjudged one.
    /// </summary>
    void ShowRule(int rule, bool met, bool judged)
    {
        ruleLabels[rule].Color = met ? metColor : judged ? brokenColor : softColor;
        ruleIcons[rule].Color = met ? metColor : iconOffColor;
    }
}
