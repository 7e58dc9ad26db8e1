using Vantor.Audio;
using Vantor.UI.Framework;

namespace Vantor.UI.Garage;

/// <summary>A panel of the garage, which knows its screen.</summary>
public abstract class GaragePanel : ScreenSection
{
    const float PaleAlpha = 0.4f;

    readonly List<Action> undoings = [];

    /// <summary>What a finger drags over the car, if there is such a thing.</summary>
    public virtual UiRect? Grip => null;

    protected GarageScreenView Garage => (Owner as GarageScreenView)!;
    protected GarageStage Stage => Garage?.Stage!;

    protected static void Wire(Button? button, Action onClick) => BindButton(button, onClick);

    protected static void Wire(Slider slider, float minimum, float maximum, Action<float> onChanged)
    {
        slider.SetRange(minimum, maximum);
        UIAudio.AddSliderSound(slider);
        slider.Changed += onChanged;
    }

    /// <summary>A button that cannot be used now is pale, picture, word and all.</summary>
    protected static void SetUsable(Button button, bool usable)
    {
        button.Interactable = usable;
        button.Node.GetOrAdd<OpacityGroup>().Alpha = usable ? 1f : PaleAlpha;
    }

    /// <summary>For what would outlast the panel. Its controls go with it.</summary>
    protected void WhenUnbound(Action undo) => undoings.Add(undo);

    protected override void OnUnbind()
    {
        undoings.ForEach(undo => undo());
        undoings.Clear();
    }
}
