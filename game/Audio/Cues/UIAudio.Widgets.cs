/*
 * Wires buttons, toggles and sliders to their interface sounds. The Add methods take a handler off
 * before putting it on, which works only because the same delegate is used each time: shared
 * static ones for buttons and toggles, and one per slider kept in Now.sliderListeners. Slider
 * moves pass through SliderMoved, which remembers the last step and its time in Now.sliderState to
 * decide whether to tick.
 */
namespace Vantor.Audio;

// The sounds that a widget gets by being registered. Registering twice never doubles one.
public static partial class UIAudio
{
    const int SliderPruneThreshold = 16, SliderSteps = 20;
    const float SliderStepSeconds = 0.042f;

    static readonly Action ClickAction = () => PlayFallback(UICue.Click, 0);

    static readonly Action RefusalAction = () => Play(UICue.Denied);

    // A toggle that code has switched is silent.
    static readonly Action<bool> ToggleAction = on =>
    {
        // Counts a change as the player's while the pointer is held or has just been released.
        if (Input.IsPointerHeld || Input.WasPointerReleased) Toggled(on);
    };

    public static void AddClickSound(Button button)
    {
        if (button == null) return;
        button.Clicked -= ClickAction;
        button.Clicked += ClickAction;
    }

    /// <summary>For a button that pays, and is switched off while the player cannot.</summary>
    public static void AddRefusalSound(Button button)
    {
        if (button == null) return;
        button.Refused -= RefusalAction;
        button.Refused += RefusalAction;
    }

    public static void AddToggleSound(Toggle toggle)
    {
        if (toggle == null) return;
        toggle.Changed -= ToggleAction;
        toggle.Changed += ToggleAction;
    }

    public static void AddSliderSound(Slider slider)
    {
        if (slider == null) return;
        if (!Now.sliderListeners.TryGetValue(slider, out Action<float>? listener))
        {
            PruneDeadSliders();
            // The lambda captures its slider, so it has to be stored: a fresh one would not match
            // on removal, and the sound would double.
            Now.sliderListeners[slider] = listener = _ => SliderMoved(slider);
        }
        slider.Changed -= listener;
        slider.Changed += listener;
    }

    public static void Toggled(bool on) => Play(on ? UICue.ToggleOn : UICue.ToggleOff);

    /// <summary>Ticks when a slider in the player's hand crosses one of its steps or reaches an end.</summary>
    public static void SliderMoved(Slider slider)
    {
        if (slider == null || !(Input.IsPointerHeld || KeyCursor.Target == slider.Node)) return;
        float range = slider.Maximum - slider.Minimum, position = range > 0f ? Maths.Clamp01((slider.Value - slider.Minimum) / range) : 0f;
        // On a slider from 0 to 1, a value of 0.37 gives step 7. The small addition keeps a value
        // meant to lie on a step, such as 0.15, from rounding down to the one below.
        int step = Maths.FloorToInt(position * SliderSteps + 0.0001f);
        if (!Now.sliderState.TryGetValue(slider, out (int Step, float Time) last))
        {
            // The first move has no earlier step to compare with, so it is recorded in silence.
            PruneDeadSliders();
            Now.sliderState[slider] = (step, Time.UnscaledNow);
            return;
        }
        bool atLimit = position is <= 0f or >= 1f;
        // Steps closer together than 0.042 s are skipped, except at an end. A skipped step is not
        // recorded, so the next move can still tick for it.
        if (step == last.Step || (!atLimit && Time.UnscaledNow - last.Time < SliderStepSeconds)) return;
        Now.sliderState[slider] = (step, Time.UnscaledNow);
        Play(atLimit ? UICue.SliderLimit : UICue.SliderStep);
    }

    static void PruneDeadSliders()
    {
        Prune(Now.sliderListeners);
        Prune(Now.sliderState);
    }

    static void Prune<T>(Dictionary<Slider, T> table)
    {
        // Small tables are left alone, so dead sliders may linger in them. Removing during the
        // loop is allowed by Dictionary in modern .NET; adding would not be.
        if (table.Count <= SliderPruneThreshold) return;
        foreach (Slider slider in table.Keys)
            if (!slider.IsAlive()) table.Remove(slider);
    }
}
