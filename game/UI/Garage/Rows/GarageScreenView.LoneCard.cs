/*
 * Shows a short note on a parts page that has just one card, with the words chosen by
 * LoneCardWords from the view.
 */
using Vantor.UI.Animation;
using Vantor.UI.Stores;

namespace Vantor.UI.Garage;

// A page of parts with a single card has room for a word on what else could stand there.
public sealed partial class GarageScreenView
{
    [Authored(Optional = true)] ShownFade loneCardNote;
    [Authored(Optional = true)] Text loneCardTitle, loneCardLabel;
    [Authored(Optional = true)] Button loneCardShopButton;

    void ShowLoneCardNote(GarageView view)
    {
        // Any other count, or a view without words, leaves the default tuple, whose null title
        // hides the note.
        var (title, text) = items.Count == 1 ? LoneCardWords(view) : default;
        loneCardNote?.SetShown(title != null);
        // Returns before the labels are touched, so a note that is being hidden keeps its words.
        if (title == null) return;
        SetText(loneCardTitle, title);
        SetText(loneCardLabel, text);
        loneCardShopButton?.Node.Active = view == GarageView.SteeringWheel;
    }

    /// <summary>
    /// The guarded hanger arm must come first: with hangers owned it says that all are in use, and
    /// only a count of zero reaches NO HANGERS YET.
    /// </summary>
    static (string Title, string Text) LoneCardWords(GarageView view) => view switch
    {
        GarageView.FrontHangers or GarageView.RearHangers when ItemInventory.OfKind(ItemKind.Hanger).Count > 0 => (
            Text("ui.garage.hanger.none_free", "ALL IN USE"),
            Text("ui.garage.hanger.none_free_body", "Each of your hangers is on a bumper. Take one off, or get one more.")),
        GarageView.FrontHangers or GarageView.RearHangers => (
            Text("ui.garage.hanger.none", "NO HANGERS YET"),
            Text("ui.garage.hanger.none_body", "They swing from the bumper, in the colors you like.")),
        GarageView.SteeringWheel => (
            Text("ui.garage.steering.none", "NONE OWNED YET"),
            Text("ui.garage.steering.none_body", "The one you fit is the one you steer with.")),
        GarageView.GaugeLayouts => (
            Text("ui.garage.gauge.single", "ONE DIAL"),
            Text("ui.garage.gauge.single_body", "Revs, speed and gear at a single glance.")),
        _ => default,
    };

    void OpenSteeringWheelStore() => OpenStore(StoreIntent.SteeringWheels);
}
