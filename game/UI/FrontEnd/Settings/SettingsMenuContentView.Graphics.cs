/*
 * Wires the rows for graphics mode, render scale, frame rate and the VHS look, and greys out what
 * the device doesn't offer. The frame rate and VHS handlers refresh the rows themselves; mode and
 * render scale rely on the graphics profile's Changed event, which leads to OnGraphicsChanged.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Rendering;

namespace Vantor.UI.FrontEnd;

public sealed partial class SettingsMenuContentView
{
    /// <summary>
    /// The render scale slider moves in whole numbers, so it counts steps, and the scale is the
    /// steps times ScaleStep. The lowest scale is therefore half the highest.
    /// </summary>
    const int LowFrameRate = 30, HighFrameRate = 60, FewestScaleSteps = 10, MostScaleSteps = 20;
    const float ScaleStep = GraphicsProfileController.RenderScaleStep;

    [Authored] SettingsRow qualityRow, renderScaleRow, frameRateRow, vhsRow;

    /// <summary>
    /// A device that reaches no more than 30 has nothing to switch between, so its row only names
    /// its maximum.
    /// </summary>
    static bool HasFrameRateChoice => DeviceCapabilityService.MaxFps > LowFrameRate;

    static string ModeName => GraphicsProfileController.Current.Mode switch
    {
        GraphicsMode.Quality => Text(LocKey.UiSettingsValueQuality, "QUALITY"),
        GraphicsMode.SuperPerformance => Text(LocKey.UiSettingsValueSuperPerformance, "SUPER PERFORMANCE"),
        _ => Text(LocKey.UiSettingsValuePerformance, "PERFORMANCE"),
    };

    static string FrameRateName => HasFrameRateChoice
        ? LocalizationService.Format(LocKey.UiSettingsValueFps, "{fps} FPS", new { fps = PerformanceController.EffectiveFrameRate })
        : LocalizationService.Format(LocKey.UiSettingsValueFpsMax, "{fps} FPS MAX", new { fps = DeviceCapabilityService.MaxFps });

    void BindGraphics()
    {
        qualityRow.OnTap(GraphicsProfileController.CycleMode);
        frameRateRow.OnTap(SwitchFrameRate);
        vhsRow.OnTap(ToggleVhs);
        // Starts at the top only for the moment: RefreshDisplay below moves the slider to the
        // scale in use.
        renderScaleRow.OnSlide(FewestScaleSteps, MostScaleSteps, MostScaleSteps,
            steps => GraphicsProfileController.SetRenderScale(steps * ScaleStep));
        RefreshDisplay();
    }

    void OnGraphicsChanged(EffectiveGraphicsProfile profile) => RefreshDisplay();

    void SwitchFrameRate()
    {
        // Anything above 30 goes down to 30, and the rest goes up to 60.
        PerformanceController.SetTargetFrameRate(PerformanceController.EffectiveFrameRate > LowFrameRate ? LowFrameRate : HighFrameRate);
        RefreshDisplay();
    }

    void ToggleVhs()
    {
        VhsEffect.Enabled = !VhsEffect.Enabled;
        UIAudio.Toggled(VhsEffect.Enabled);
        RefreshDisplay();
    }

    void RefreshDisplay()
    {
        qualityRow.ShowLongValue(Text(LocKey.UiSettingsRowQuality, "GRAPHICS MODE"), ModeName);
        qualityRow.Interactable =
            DeviceCapabilityService.Tier == DevicePerformanceTier.SuperLow || DeviceCapabilityService.Supports(DeviceFeature.QualityMode);
        frameRateRow.ShowLongValue(Text(LocKey.UiSettingsRowFrameRate, "FRAME RATE"), FrameRateName);
        frameRateRow.Interactable = HasFrameRateChoice;
        string vhs = VhsEffect.IsAvailable ? OnOff(VhsEffect.Enabled) : Text(LocKey.UiSettingsValueUnsupported, "UNSUPPORTED");
        vhsRow.ShowLongValue(Text(LocKey.UiSettingsRowVhs, "VHS LOOK"), vhs);
        vhsRow.Interactable = VhsEffect.IsAvailable;
        RefreshRenderScale();
    }

    void RefreshRenderScale()
    {
        float scale = GraphicsProfileController.RenderScale;
        // Set without notice, or showing the scale would set it again. Rounding takes away the
        // small error of the division, so the slider gets a whole step.
        renderScaleRow.Slider.SetWithoutNotice(MathF.Round(scale / ScaleStep));
        renderScaleRow.ShowValue(Text("ui.settings.row_render_scale", "RENDER SCALE"), Percent(scale * 100f));
    }
}
