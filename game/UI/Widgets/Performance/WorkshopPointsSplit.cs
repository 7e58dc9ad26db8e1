/*
 * Keeps a slider and its labels in step with a PurchaseOffer, which owns the chosen amount. Bind
 * must come before Refresh, which reads the offer; player moves go to the offer first and then to
 * the caller's callback.
 */
using Vantor.Audio;
using Vantor.UI.Popups;

namespace Vantor.UI.Widgets;

/// <summary>The slider by which a share of a price is paid in workshop points.</summary>
public sealed class WorkshopPointsSplit : Component
{
    [Authored] Text caption, valueLabel;
    [Authored] Slider slider;

    PurchaseOffer offer;
    Action changed;
    bool binding;

    public void Bind(PurchaseOffer purchase, Action refresh)
    {
        // A null offer marks the first Bind, so rebinding does not subscribe twice.
        if (offer == null)
        {
            slider.Changed += OnMoved;
            UIAudio.AddSliderSound(slider);
        }
        (offer, changed) = (purchase, refresh);
        Refresh();
    }

    public void Refresh()
    {
        Node.Active = offer.MaxWorkshopPoints > 0;
        if (!Node.Active) return;
        // Setting the range may move the slider's value and raise Changed; the flag keeps that
        // from overwriting the offer's selection.
        binding = true;
        slider.WholeNumbers = true;
        slider.SetRange(0f, offer.MaxWorkshopPoints);
        slider.SetWithoutNotice(offer.SelectedWorkshopPoints);
        binding = false;
        ShowLabels();
    }

    void OnMoved(float value)
    {
        if (binding) return;
        offer.SelectWorkshopPoints((int)MathF.Round(value));
        ShowLabels();
        changed?.Invoke();
    }

    void ShowLabels()
    {
        caption.Value = LocalizationService.Format(
            "ui.workshop_points.split", "WORKSHOP POINTS · {owned} OWNED",
            new { owned = LocaleFormatting.Integer(WorkshopPoints.Balance) });
        valueLabel.Value = CurrencyIcons.WorkshopPoints(offer.SelectedWorkshopPoints);
    }
}
