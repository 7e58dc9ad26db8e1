using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Widgets;

namespace Vantor.UI.CityMap;

// Which pins are on the map, and what each of them says.
public sealed partial class VuviriCityMapScreenView
{
    [Authored] Template pinTemplate;
    [Authored] Color nextColor = new(1f, 0.63f, 0.18f);

    // A pin is made when it is first needed: most of a career's are never on the map together.
    LabelSlot[] labels = [];
    bool[] onMap = [];
    int nextPin = -1;

    /// <summary>The pins that are on the screen, each with its number.</summary>
    public IEnumerable<(int Pin, LabelSlot Label)> ShownPins => labels.Index().Where(pair => pair.Item is { Node.Active: true });

    void ExpandEventPins()
    {
        (labels, onMap) = (new LabelSlot[MapPins.EventCount], new bool[MapPins.EventCount]);
        places = new PinPlace[labels.Length];
        spacing = new PinSpacing();
        spacing.Add(garagePlace = new PinPlace(garagePin.Rect, garagePin.Pointer));
    }

    LabelSlot MakeLabel(int pin)
    {
        var label = pinTemplate.Instantiate<LabelSlot>(pinRoot);
        label.Group.Alpha = 0f;    // it has no place yet
        BindButton(label.Button, () => SelectEvent(pin));
        spacing.Add(places[pin] = new PinPlace(label.Rect, label.Pointer));
        return label;
    }

    bool PinOnMap(int pin) =>
        (MapPins.EventVisible(pin) || (pin == beat?.Pin && !beat.PinGone)) && presenter.PinOnShownTrack(pin)
        && !presenter.PinAwaitsReveal(pin);

    void ShowLabels()
    {
        nextPin = MapPins.NextStoryPin;
        // After the season only they lead on, unless there is a hot offer's row.
        bool allLeadOn = MapCareerEvents.StoryComplete && SideWork.HotOfferId == null;
        for (int pin = 0; pin < labels.Length; pin++)
        {
            onMap[pin] = PinOnMap(pin);
            if (!onMap[pin]) continue;
            LabelSlot label = labels[pin] ??= MakeLabel(pin);
            (label.Node.Name, label.Node.Active) = (MapPins.IdOf(pin)!, true);
            label.ApplyArt(pin);
            label.Show(StateOf(pin));
            label.ShowGlow(beat?.GlowFor(pin) ?? pin == (SelectedPin >= 0 ? SelectedPin : nextPin),
                pin == SelectedPin ? MapLook.StyleOf(label.Family).rim : nextColor);
            label.Button.LeadsOn = SelectedPin < 0 && (allLeadOn || pin == nextPin);
            if (beat == null) label.NextGlow.Node.SetFlatScale(1f);
        }
    }

    PinState StateOf(int pin)
    {
        if (pin == beat?.Pin)
            return new PinState(Locked: false, null, OffersStar: !beat.ChipGone && beat.GainsStars, beat.Leaves && beat.ChipGone);

        // A lock that the new stars open stays shut until they have landed, and then fades.
        int required = MapPins.StarsRequired(pin);
        bool held = beat is { LocksGone: false } && beat.Opens(required);
        bool starGate = held || MapPins.EventAt(pin) is not { } definition || !MapCareerEvents.StarsMet(definition);
        return new PinState(
            held || MapPins.IsLocked(pin), starGate ? MapTexts.StarGateText(StarsCounted, required) : null, MapPins.OffersStar(pin));
    }

    void PulseOpenPin()
    {
        if (SelectedPin >= 0 && labels[SelectedPin] is { } open)
            open.NextGlow.Node.SetFlatScale(1.06f + 0.06f * MathF.Sin(5f * Time.UnscaledNow));
    }
}
