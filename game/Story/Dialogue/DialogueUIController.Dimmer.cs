using Vantor.Cutscenes;

namespace Vantor.Story.Dialogue;

// The veil over what lies behind the speakers.
public sealed partial class DialogueUIController
{
    const float LiftSeconds = 0.6f;

    [Authored] Image dimmer;
    [Authored] OpacityGroup dimmerGroup;

    Color defaultDim, dimFrom, dimTo;
    bool dimOverride, dimTweening;
    float dimAge, dimSeconds;
    CutsceneEase dimEase;

    bool HasOwnDim => dimOverride || dimTweening;

    public void SetDim(float alpha, Color color, float seconds, CutsceneEase ease)
    {
        // What a past conversation left on the hidden dimmer was never seen in this scene.
        bool showing = dimmer.Enabled && (phase != Phase.Idle || HasOwnDim);
        (dimFrom, dimTo) = (showing ? dimmer.Color : color.WithAlpha(0f), color.WithAlpha(Maths.Clamp01(alpha)));
        dimOverride = true;
        dimTweening = seconds > 0f;
        dimAge = 0f;
        dimSeconds = seconds;
        dimEase = ease == CutsceneEase.OutBack ? CutsceneEase.InOut : ease;
        ApplyDim(dimTweening ? dimFrom : dimTo);
    }

    /// <summary>The dark in which a scene ends lifts from what follows.</summary>
    public void ClearDimOverride()
    {
        bool lifts = phase == Phase.Idle && dimOverride && dimmer.Enabled;
        if (lifts) SetDim(0f, dimmer.Color, LiftSeconds, CutsceneEase.InOut);
        (dimOverride, dimTweening) = (false, lifts);
        ShowDim();
    }

    void ApplyDefaultDim(bool sceneLit)
    {
        if (dimOverride) return;
        dimTweening = false;
        ApplyDim(sceneLit ? defaultDim.WithAlpha(0f) : defaultDim);
    }

    void TickDim(float dt)
    {
        if (!dimTweening) return;
        dimAge += dt;
        dimTweening = dimAge < dimSeconds;
        ApplyDim(Color.Lerp(dimFrom, dimTo, CutsceneHost.Ease(dimEase, dimAge / dimSeconds)));
    }

    void ApplyDim(Color color)
    {
        (dimmer.Color, dimmer.Enabled) = (color, color.A > 0.001f);
        ShowDim();
    }

    /// <summary>A scene's own dark stays when nobody speaks.</summary>
    void ShowDim()
    {
        dimmerGroup.Alpha = HasOwnDim ? 1f : canvasGroup.Alpha;
        if (phase == Phase.Idle) canvas.Enabled = HasOwnDim && dimmer.Enabled;
    }
}
