using Vantor.UI.Widgets;

namespace Vantor.UI.Popups;

public sealed partial class PopupBodyView
{
    const float DefaultButtonWeight = 1.2f;

    [Authored(Optional = true)] UiRect buttonsRoot;
    [Authored(Optional = true)] Template buttonPrefab;
    [Authored] SlabKind payPlate = SlabKind.Pay, cancelPlate = SlabKind.Cancel, actPlate = SlabKind.Act;
    [Authored] float bottomPadding = 16f, twoLineRowHeight = 140f;

    readonly List<PopupButtonView> buttons = [];
    Vector2 authoredRowPosition;
    float rowExtra;

    public UiRect ButtonsRoot => buttonsRoot;
    public Template ButtonPrefab => buttonPrefab;
    public UiRect ActiveButtonsRoot => Content is { OwnsButtons: true } ? Content.ButtonsRoot : buttonsRoot;
    public IReadOnlyList<PopupButtonView> Buttons => buttons;

    int DefaultIndex => Math.Clamp(request.DefaultButtonIndex, 0, buttons.Count - 1);
    bool IsChoiceAmongEquals => request.Buttons.All(button => button.Style == PopupButtonStyle.Default);
    PopupButtonView? DefaultButton => buttons.Count > 0 ? buttons[DefaultIndex] : null;

    public void SetButton(int index, string label, bool enabled)
    {
        if ((uint)index >= buttons.Count) return;
        buttons[index].SetLabel(label);
        buttons[index].SetInteractable(enabled);
    }

    /// <summary>Presses the default button if a finger could. Otherwise a text field that has let go of the keyboard gets it back.</summary>
    public void InvokeDefault()
    {
        if (!IsMoving && !hidden && DefaultButton?.Button is { IsUsable: true } button && KeyCursor.Reaches(button)) button.Click();
        else FocusPrimaryControl();
    }

    // The key that asked for a name may be pressed twice, and whoever has typed something does not mean the way out.
    void SubmitField()
    {
        if (IsNew || request.Buttons.ElementAtOrDefault(request.DefaultButtonIndex) is { ValidatesInput: false }) FocusPrimaryControl();
        else InvokeDefault();
    }

    void Press(int index)
    {
        if (!IsMoving) buttonClicked(index);
    }

    void PressBackdrop()
    {
        if (!IsMoving && !hidden) backdropClicked();
    }

    /// <summary>
    /// Enter, Space or the pad's south button. A text field submits by itself, and a plain notice is tapped away. Where nothing is the
    /// default, or only the way out while another answer shines, the player is shown what the next press takes.
    /// </summary>
    public void Submit()
    {
        if (request.Input != null && Input.WasPressed(Key.Enter))
        {
            // After a click beside it the field has to hear of the key first.
            if (!hidden) FocusPrimaryControl();
        }
        else if (request is { Buttons.Count: 0, ContentPrefab: null }) PressBackdrop();
        else if (DefaultButton is { Button.Guarded: false } && (IsWayOn(DefaultIndex) || !buttons.Exists(static button => button.Button.Guarded)))
            InvokeDefault();
        else KeyCursor.Wake();
    }

    /// <summary>Sizes the panel again, after the content has changed its wish.</summary>
    public void Refit()
    {
        if (Content != null) ApplyRowBand();
    }

    public SlabKind PlateFor(PopupButtonStyle style) => style switch
    {
        PopupButtonStyle.Act => actPlate,
        PopupButtonStyle.Pay => payPlate,
        _ => cancelPlate,
    };

    // A plain button beside others is the way out, but for a dangerous one, beside which it is the way to take.
    PopupButtonStyle EffectiveStyle(PopupButtonDefinition definition)
    {
        if (IsChoiceAmongEquals || definition.Style != PopupButtonStyle.Default) return definition.Style;
        return request.Buttons.Any(other => other.Style == PopupButtonStyle.Danger) ? PopupButtonStyle.Act : PopupButtonStyle.Cancel;
    }

    void BuildButtons()
    {
        UiRect row = ActiveButtonsRoot;
        Template template = Content.OwnsButtons ? Content.ButtonPrefab : buttonPrefab;
        if (request.Buttons.Count > 0 && (row == null || template == null))
            throw new InvalidOperationException($"{Node.Name} has no authored button row or button template.");
        authoredRowPosition = buttonsRoot?.Position ?? Vector2.Zero;
        buttonsRoot?.Node.Active = false;
        row?.Node.Active = request.Buttons.Count > 0;

        // Whoever only reads a friend's card does not mean to part with them.
        bool leadsOn = Enumerable.Range(0, request.Buttons.Count).Any(IsWayOn);
        foreach ((int index, PopupButtonDefinition definition) in request.Buttons.Index())
        {
            var view = template.Instantiate<PopupButtonView>(row!.Node)!;
            view.Node.Name = template.Name;
            view.Bind(definition, () => Press(index));
            PopupButtonStyle style = EffectiveStyle(definition);
            if (style != PopupButtonStyle.Default) view.SetPlate(PlateFor(style));
            view.Button.Guarded = request.Buttons.Count > 1 && (style == PopupButtonStyle.Pay || !leadsOn);
            buttons.Add(view);
        }
        // Beside a dangerous way the arrows' frame begins at the other, however long the words are; a mere way out may wait.
        DefaultButton?.Button.LeadsOn = IsWayOn(DefaultIndex) || request.Buttons.Any(static button => button.Style == PopupButtonStyle.Danger);
        if (row == buttonsRoot && buttons.Count > 0) FitRowHeight();
    }

    // Each button gets its share by the length of its words, the way to take a little more; among equals there is none.
    // The way out stands on the left.
    void ShareRow()
    {
        int favoured = IsChoiceAmongEquals ? -1 : DefaultIndex;
        float[] weights = [.. buttons.Select((button, index) => button.WantedWidth * (index == favoured ? DefaultButtonWeight : 1f))];
        if (buttons.Count == 2 && IsWayOn(0) != IsWayOn(1)) WidenWayOn(weights, IsWayOn(0) ? 0 : 1);
        float total = weights.Sum(), left = 0f;
        foreach (int i in Enumerable.Range(0, buttons.Count).OrderBy(IsWayOn))
        {
            float right = left + weights[i] / total;
            buttons[i].Node.Rect().Cover(new Vector2(left, 0f), new Vector2(right, 1f));
            left = right;
        }
    }

    // A short word must not make the way to take the smaller one, as long as the other's words keep their room.
    void WidenWayOn(float[] weights, int wayOn)
    {
        float wayOut = weights[1 - wayOn], spared = wayOut * (ActiveButtonsRoot.Width / buttons[1 - wayOn].WantedWidth - 1f);
        weights[wayOn] = MathF.Max(weights[wayOn], MathF.Min(wayOut, spared));
    }

    bool IsWayOn(int index) => EffectiveStyle(request.Buttons[index]) != PopupButtonStyle.Cancel;

    void FitRowHeight()
    {
        ShareRow();
        Layouts.RebuildNow(buttonsRoot.Node);

        // Captions of two lines stand beside each other in one size.
        var lengthy = buttons.FindAll(button => button.IsCrowded || button.LabelLineCount > 1);
        lengthy.ForEach(button => button.Wrap());
        if (lengthy.Count > 0) ShareRow();
        Layouts.RebuildNow(buttonsRoot.Node);
        if (!buttons.Exists(button => button.LabelLineCount > 1)) return;
        rowExtra = MathF.Max(0f, twoLineRowHeight - buttonsRoot.Height);
        buttons.ForEach(button => button.KeepLabelSize((buttonsRoot.Height + rowExtra) / buttonsRoot.Height));
        buttonsRoot.Height += rowExtra;
    }

    void ApplyRowBand()
    {
        bool usesOwnRow = buttons.Count > 0 && ActiveButtonsRoot == buttonsRoot;
        float band = usesOwnRow ? bottomPadding + rowExtra : 0f;
        panel.Size = Content.PreferredPanelSize + new Vector2(0f, band);
        contentSlot.OffsetMin = contentSlot.OffsetMin.WithY(band);
        if (usesOwnRow) buttonsRoot.Position = authoredRowPosition + new Vector2(0f, bottomPadding + rowExtra * buttonsRoot.Pivot.Y);
    }

    void OfferButtons(bool offered)
    {
        ActiveButtonsRoot?.Node.Active = offered && buttons.Count > 0;
        foreach (PopupButtonView button in buttons) button.SetInteractable(offered);
    }
}
